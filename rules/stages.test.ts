/*
 * Pins how an edited list of stages becomes a stored workflow, which stages count as not started,
 * and which colour a stage without one gets. The builder takes the edited stages, the keys that
 * jobs still use and the current stages; it answers with either stages or an error.
 */
import { expect, test } from 'vitest';
import { buildWorkflowStages, defaultStageColor, notStartedStageKeys, type WorkflowStage } from './stages';

const current: WorkflowStage[] = [
  { key: 'scheduled', label: 'Scheduled', order: 1 },
  { key: 'on_site', label: 'On site', order: 2 },
  { key: 'paid', label: 'Paid', order: 3, isTerminal: true },
];

test('a new stage gets a key that no other stage has', () => {
  // The first stage cannot take on_site, though it comes earlier, because a later one already
  // holds that key. The blank label is dropped and the order runs on without a gap. Scheduled may
  // go, as its key is not in use.
  const built = buildWorkflowStages(
    [
      { label: ' On site ', requiresPhoto: true, color: '' },
      { label: 'On  site!' },
      { label: ' ' },
      { label: '***' },
      { key: 'on_site', label: 'At work', color: '#3b82f6' },
      { key: 'paid', label: 'Paid', isTerminal: true },
    ],
    new Set(['on_site']),
    current,
  );
  expect(built).toEqual({
    error: null,
    stages: [
      { key: 'on_site_2', label: 'On site', order: 1, requiresPhoto: true },
      { key: 'on_site_3', label: 'On  site!', order: 2 },
      { key: 'stage', label: '***', order: 3 },
      { key: 'on_site', label: 'At work', order: 4, color: '#3b82f6' },
      { key: 'paid', label: 'Paid', order: 5, isTerminal: true },
    ],
  });
});

const end = { key: 'paid', label: 'Paid', isTerminal: true };
// An ending stage with a blank label does not count as one. The names in the last message follow
// the order of the current stages, not that of the keys in use.
test.each([
  [[], [], { key: 'errors.workflow.needsAStage' }],
  [[{ label: 'A' }, { label: ' ', isTerminal: true }], [], { key: 'errors.workflow.needsAnEndingStage' }],
  [[end], ['on_site'], { key: 'errors.workflow.moveJobsOutOne', values: { stages: 'On site' } }],
  [
    [end],
    ['on_site', 'scheduled'],
    { key: 'errors.workflow.moveJobsOutMany', values: { stages: 'Scheduled, On site' } },
  ],
])('a workflow that cannot be stored: %j', (edited, keysInUse, error) => {
  expect(buildWorkflowStages(edited, new Set(keysInUse), current)).toEqual({ stages: [], error });
});

test('not started are the first two stages, by place where the order was never stored', () => {
  expect(notStartedStageKeys(current)).toEqual(['scheduled', 'on_site']);
  expect(notStartedStageKeys(current.map(({ order, ...stage }) => stage))).toEqual(['scheduled', 'on_site']);
  // The ending stage is among the first two here and is still left out.
  expect(
    notStartedStageKeys([
      { ...end, order: 1 },
      { key: 'b', label: 'B', order: 2 },
    ]),
  ).toEqual(['b']);
});

test('a stage without a colour gets one by its key, else by its place', () => {
  expect(defaultStageColor('paid', 3)).toBe('#22c55e');
  // Plain objects inherit a property called constructor, so this key must not be taken for one
  // with a colour of its own.
  expect(defaultStageColor('constructor', 8)).toBe('#3b82f6');
  expect(defaultStageColor(undefined, -1)).toBe('#3b82f6');
});

import { performance } from 'node:perf_hooks';
import type { Phone } from './phone';
import { nameOf, onScreen, openModal, outline, type Shown } from './screen';
import type { ViewNode } from './view-tree';

/** What is looked for, as it is written or read out. */
type Words = string | RegExp;

const PATIENCE_MS = 20_000;

const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

const matches = (name: string | null, words: Words) =>
  name !== null && (typeof words === 'string' ? name === words : words.test(name));

/** The control that a touch on the view reaches. */
function controlOf(shown: Shown | null): ViewNode | undefined {
  for (let at = shown; at; at = at.within) if (at.node.props.onClick) return at.node;
}

/** What a person does with the phone: looks, taps, types and goes back. */
export function handsOn(phone: Phone) {
  const { views } = phone;
  let typed = 0;
  let answered = 0;

  async function until<Found>(look: () => Found | undefined, failure: string): Promise<Found> {
    const end = Date.now() + PATIENCE_MS;
    for (;;) {
      const found = look();
      if (found !== undefined) return found;
      if (Date.now() > end || phone.log.errors.length > 0)
        throw new Error(`${failure}\nOn the screen:\n${outline(views)}`);
      await pause(20);
    }
  }

  const all = (words: Words) => onScreen(views).filter(({ node }) => matches(nameOf(node), words));

  function touchOf({ tag }: ViewNode, moved = 0) {
    // All views lie at one place here: a touch beside them never seems to hit what has just moved there.
    const point = { pageX: -10, pageY: -10, locationX: 5 + moved, locationY: 5 };
    return { identifier: 0, target: tag, timestamp: performance.now(), force: 1, ...point };
  }

  async function press(node: ViewNode, moved = 0) {
    const down = touchOf(node);
    phone.touch(node, 'topTouchStart', { ...down, touches: [down], changedTouches: [down] });
    await pause(20);
    const up = touchOf(node, moved);
    if (moved) phone.touch(node, 'topTouchMove', { ...up, touches: [up], changedTouches: [up] });
    phone.touch(node, 'topTouchEnd', { ...up, touches: [], changedTouches: [up] });
    await pause(10);
  }

  return {
    find: (words: Words) => until(() => all(words).at(-1), `Not there: ${words}`),
    isThere: (words: Words) => all(words).length > 0,
    gone: (words: Words) =>
      until(() => (all(words).length === 0 ? true : undefined), `Still there: ${words}`),

    /** Waits until a page is there and has got what it asked the service for. */
    settled() {
      let quietSince = 0;
      return until(() => {
        const isThere = phone.isQuiet() && onScreen(views).some(({ node }) => node.props.role === 'heading');
        quietSince = isThere ? quietSince || Date.now() : 0;
        return isThere && Date.now() - quietSince > 100 ? true : undefined;
      }, 'The page did not come to rest');
    },

    async tap(words: Words, times = 1) {
      const look = () =>
        until(
          () =>
            all(words)
              .map(controlOf)
              .findLast((found) => found && !isDisabled(found)),
          `Nothing to tap: ${words}`,
        );
      await look();
      // Nobody aims faster, and what has only just come is deaf.
      await pause(450);
      const control = await look();
      for (let count = 0; count < times; count++) await press(control);
    },

    /** Draws a line with a finger. */
    async draw(canvas: Words) {
      const { node } = await until(
        () => all(canvas).findLast((found) => found.node.props.role === 'img'),
        `Nothing to draw on: ${canvas}`,
      );
      await press(node, 50);
    },

    /** Answers the next question in the system's own look. */
    async answer(label: string) {
      const question = () => phone.log.dialogs[answered];
      const dialog = await until(question, `No question to answer with "${label}"`);
      answered += 1;
      // Who answers at once has not read it.
      await pause(500);
      dialog.press(label);
    },

    async type(field: Words, text: string) {
      const { node } = await until(
        () => all(field).findLast((found) => found.node.view === 'AndroidTextInput'),
        `No field: ${field}`,
      );
      phone.touch(node, 'topFocus');
      phone.showKeyboard();
      phone.touch(node, 'topChange', { text, eventCount: ++typed });
      await pause(10);
    },

    /** Holds a code before the scanner. */
    async scan(data: string, type = 'qr') {
      const { node } = await until(
        () => onScreen(views).find((shown) => shown.node.view === 'ViewManagerAdapter_ExpoCamera'),
        'No scanner',
      );
      phone.touch(node, 'topBarcodeScanned', { data, type });
    },

    /** The system lets an app that left the front run on for a moment. */
    async putAway() {
      phone.leave();
      await pause(1000);
    },

    async back() {
      const modal = openModal(views);
      if (modal) phone.touch(modal.node, 'topRequestClose');
      else phone.pressBack();
      await pause(50);
    },
  };
}

function isDisabled({ props }: ViewNode): boolean {
  const state = props.accessibilityState;
  return typeof state === 'object' && state !== null && 'disabled' in state && state.disabled === true;
}

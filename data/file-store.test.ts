import 'fake-indexeddb/auto';
import { beforeEach, expect, test, vi } from 'vitest';
import * as files from '@/platform/files';
import { fileExists, forgetFile, keepFile, readJson, removeJson, writeJson } from './file-store';

vi.mock('@/platform/files', { spy: true });

const path = (file: string) => `documents/offline/${file}`;

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});

test('a document is kept under its name with ".json" at the end, also when it has one already', async () => {
  await writeJson('install-id.json', { id: 1 });
  expect(await files.readText(path('install-id.json.json'))).toBe('{"id":1}');
  expect(await readJson('install-id.json')).toEqual({ id: 1 });
  await removeJson('install-id.json');
  expect(await readJson('install-id.json')).toBeNull();
});

test.each([
  ['broken', '{"half', [['new']]],
  ['refused by its reader', '{}', [['new']]],
  ['null', 'null', [['new']]],
])('a document that is %s gives way to the draft that a cut-off write left', async (name, text) => {
  await files.writeText(path(`${name}.json`), text);
  await files.writeText(path(`${name}.tmp`), '["new"]');
  const list = (value: unknown) => {
    if (Array.isArray(value)) return value;
    throw new Error('No list');
  };
  expect(await readJson(name, list)).toEqual(['new']);
});

test('a draft that was read takes its place, before another cut-off write can spoil it', async () => {
  await files.writeText(path('twice.tmp'), '["kept"]');
  expect(await readJson('twice')).toEqual(['kept']);
  // The next write ends in the middle of its draft.
  await files.writeText(path('twice.tmp'), '["kept", "ne');
  expect(await readJson('twice')).toEqual(['kept']);
});

test('what can not be read is set aside, never deleted', async () => {
  vi.setSystemTime(1_700_000_000_000);
  await files.writeText(path('damaged.json'), '{"half');
  expect(await readJson('damaged')).toBeNull();
  expect(await files.readText(path('damaged.unreadable-1700000000000.json'))).toBe('{"half');
  vi.useRealTimers();
});

test('writes and reads of one document keep their order, and a failed one holds up none', async () => {
  vi.mocked(files.replaceText).mockRejectedValueOnce(new Error('The disk is full'));
  const failed = writeJson('order', 0, { critical: true });
  const read = [writeJson('order', 1), readJson('order'), writeJson('order', 2), readJson('order')];
  await expect(failed).rejects.toThrow('The disk is full');
  expect(await Promise.all(read)).toEqual([undefined, 1, undefined, 2]);

  vi.mocked(files.replaceText).mockRejectedValueOnce(new Error('The disk is full'));
  await writeJson('order', 3);
  expect(await readJson('order')).toBe(2);
});

test('tabs that share the store never find a document missing, nor fail to write it', async () => {
  await writeJson('shared', 'first');
  const openTab = async () => {
    vi.resetModules();
    return import('./file-store');
  };
  const [one, other] = [await openTab(), await openTab()];
  const writes = Array.from({ length: 20 }, (_, turn) => one.writeJson('shared', turn, { critical: true }));
  for (let turn = 0; turn < 20; turn++) {
    expect(await other.readJson('shared')).not.toBeNull();
    await other.writeJson('shared', turn, { critical: true });
  }
  await Promise.all(writes);
});

test('a kept file stays in the folder, whatever name it was picked under', async () => {
  await files.writeText('picked', 'photo');
  const kept = await keepFile('picked', '../../50% #1\\boiler.jpg');
  expect(kept).toBe(path('.._.._50_ _1_boiler.jpg'));
  expect(await files.readText(kept)).toBe('photo');
  await forgetFile(kept);
  expect(await fileExists(kept)).toBe(false);
  expect(await keepFile('picked', '..', 'file-1')).toBe(path('file-1/_'));
});

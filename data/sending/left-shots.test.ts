import 'fake-indexeddb/auto';
import { expect, test, vi } from 'vitest';

const folder = vi.hoisted(() => ({ pictures: ['old.jpg'] }));
vi.mock('@/platform/camera', () => ({
  takeLeftShot: async () => null,
  shotsInCache: () => folder.pictures.map((uri) => ({ uri })),
}));

/** The app as it starts, which knows only what the phone has kept. */
async function startApp() {
  vi.resetModules();
  return import('./left-shots');
}

test('a picture that outlived the app leads its member back once, and goes to one place only', async () => {
  const place = 'estimate-photos:1';
  const { noteErrand } = await startApp();
  await noteErrand({ userId: 'tom', place, page: '/estimate/1', note: null, name: 'photo.jpg' });
  folder.pictures.push('new.jpg');

  const { claimShot, findLeftShot } = await startApp();
  expect(await findLeftShot('anna')).toBeNull();
  expect(await findLeftShot('tom')).toBe('/estimate/1');
  // The estimate could not be opened, and the member has gone on with something else.
  expect(await findLeftShot('tom')).toBeNull();
  expect(claimShot('tom', 'expense')).toBeNull();
  expect(claimShot('tom', place)).toMatchObject({ shot: { uri: 'new.jpg' } });
  expect(claimShot('tom', place)).toBeNull();
});

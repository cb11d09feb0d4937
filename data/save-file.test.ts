import { expect, test, vi } from 'vitest';
import { safeFileName, saveRemoteFile, saveTextFile } from './save-file';

const folder = vi.hoisted(() => ({ download: vi.fn(), saveIntoFolder: vi.fn() }));
vi.mock('@/platform/save-file', () => folder);

test.each([
  ['Boiler / Main: 2', 'Boiler  Main 2'],
  ['  Kessel Süd_1.2-b ', 'Kessel Süd_1.2-b'],
  ['котёл 7', 'котёл 7'],
  [' /:* ', 'file'],
  ['n'.repeat(70), 'n'.repeat(60)],
])('"%s" is saved as "%s"', (typed, name) => expect(safeFileName(typed, 'file')).toBe(name));

test('nobody picks a folder for a file that did not arrive, and declining one is no failure to tell', async () => {
  folder.download.mockRejectedValueOnce(new Error('404'));
  await expect(saveRemoteFile('/form.pdf', 'form.pdf', 'application/pdf')).rejects.toMatchObject({
    messageKey: 'mobile.saveFile.failed',
  });
  expect(folder.saveIntoFolder).not.toHaveBeenCalled();

  folder.saveIntoFolder.mockResolvedValueOnce(null);
  await expect(saveTextFile('code.svg', 'image/svg+xml', '<svg/>')).rejects.toMatchObject({
    name: 'SaveCancelled',
  });
});

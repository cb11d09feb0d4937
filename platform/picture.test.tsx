import 'fake-indexeddb/auto';
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { writeText } from './files';
import { Picture } from './picture';

test('a photo that still waits to be sent is shown from where the browser keeps it', async () => {
  vi.spyOn(URL, 'createObjectURL').mockImplementation((file) => `blob:${file instanceof Blob && file.size}`);
  const path = 'documents/offline/boiler.jpg';
  await writeText(path, 'a boiler');
  const { container } = render(<Picture uri={path} cacheKey="1" label="Boiler" style={{ width: 80 }} />);
  await expect.poll(() => container.querySelector('img')?.src).toBe('blob:8');
});

import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import { readBytes } from './files';
import type { PictureProps } from './picture';

const STORE = 'pictures';

export function Picture({ uri, cacheKey, label, whole = false, style }: PictureProps) {
  const source = useKept(uri, cacheKey, whole);
  return (
    <Image
      source={{ uri: source }}
      aria-label={label}
      resizeMode={whole ? 'contain' : 'cover'}
      style={style}
    />
  );
}

/** The address of the browser's own copy, once there is one; also of a file that still waits to be sent. */
function useKept(uri: string, cacheKey: string, whole: boolean): string | undefined {
  const [copy, setCopy] = useState<{ cacheKey: string; url: string }>();
  const remote = uri.startsWith('http');
  const shownAsItIs = remote ? !('caches' in globalThis) : /^(blob|data):/.test(uri);
  useEffect(() => {
    if (shownAsItIs) return;
    let url: string | undefined;
    let left = false;
    const read = remote ? (whole ? keepWhole : keepSmall) : readOwnFile;
    read(uri, cacheKey).then(
      (blob) => {
        if (left) return;
        url = URL.createObjectURL(blob);
        setCopy({ cacheKey, url });
      },
      (error) => console.warn('[pictures] not there', error),
    );
    return () => {
      left = true;
      if (url) URL.revokeObjectURL(url);
    };
  }, [shownAsItIs, remote, uri, cacheKey, whole]);
  if (shownAsItIs) return uri;
  return copy?.cacheKey === cacheKey ? copy.url : undefined;
}

const readOwnFile = async (path: string) => new Blob([new Uint8Array(await readBytes(path))]);

/** Gives the copy under this name, made the first time. */
async function keep(key: string, make: () => Promise<Blob>): Promise<Blob> {
  const store = await caches.open(STORE);
  const name = `/${encodeURIComponent(key)}`;
  const kept = await store.match(name);
  if (kept) return kept.blob();
  const made = await make();
  await store.put(name, new Response(made));
  return made;
}

const keepWhole = (uri: string, cacheKey: string) =>
  keep(cacheKey, async () => {
    const answer = await fetch(uri);
    if (!answer.ok) throw new Error(`The picture's address answers ${answer.status}.`);
    return answer.blob();
  });

let shrinking: Promise<unknown> = Promise.resolve();

const keepSmall = (uri: string, cacheKey: string) =>
  keep(`${cacheKey} small`, async () => {
    const picture = await keepWhole(uri, cacheKey);
    // One after the other: together they would take the processor from the page.
    const small = shrinking.then(() => shrink(picture));
    shrinking = small;
    return small;
  });

const SMALL_WIDTH = 400;
const SMALL_FILE = 200_000;

/** A strip of photos as the camera made them would keep the browser busy for seconds. */
async function shrink(picture: Blob): Promise<Blob> {
  if (picture.size <= SMALL_FILE) return picture;
  try {
    const small = await createImageBitmap(picture, { resizeWidth: SMALL_WIDTH, resizeQuality: 'medium' });
    const canvas = new OffscreenCanvas(small.width, small.height);
    canvas.getContext('bitmaprenderer')?.transferFromImageBitmap(small);
    return await canvas.convertToBlob({ type: 'image/webp' });
  } catch {
    return picture;
  }
}

export async function forgetPictures(): Promise<void> {
  if ('caches' in globalThis) await caches.delete(STORE);
}

import { useEffect, useState } from 'react';
import { Image } from 'react-native';
import type { PictureProps } from './picture';

const STORE = 'pictures';

export function Picture({ uri, cacheKey, label, style }: PictureProps) {
  const source = useKept(uri, cacheKey);
  return <Image source={{ uri: source }} aria-label={label} resizeMode="cover" style={style} />;
}

/** The address of the browser's own copy, once there is one. */
function useKept(uri: string, cacheKey: string): string | undefined {
  const [copy, setCopy] = useState<{ cacheKey: string; url: string }>();
  const canKeep = 'caches' in globalThis && uri.startsWith('http');
  useEffect(() => {
    if (!canKeep) return;
    let url: string | undefined;
    let left = false;
    keep(uri, cacheKey).then(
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
  }, [canKeep, uri, cacheKey]);
  if (!canKeep) return uri;
  return copy?.cacheKey === cacheKey ? copy.url : undefined;
}

async function keep(uri: string, cacheKey: string): Promise<Blob> {
  const store = await caches.open(STORE);
  const name = `/${encodeURIComponent(cacheKey)}`;
  const kept = await store.match(name);
  if (kept) return kept.blob();
  const answer = await fetch(uri);
  if (!answer.ok) throw new Error(`The picture's address answers ${answer.status}.`);
  await store.put(name, answer.clone());
  return answer.blob();
}

export async function forgetPictures(): Promise<void> {
  if ('caches' in globalThis) await caches.delete(STORE);
}

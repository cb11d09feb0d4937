import { useEffect } from 'react';
import type { StatusBarProps } from './status-bar';

/** Colours the browser's own frame. */
export function StatusBar({ background }: StatusBarProps) {
  useEffect(() => {
    const { head, documentElement } = document;
    const meta =
      head.querySelector<HTMLMetaElement>('meta[name=theme-color]') ?? document.createElement('meta');
    meta.name = 'theme-color';
    meta.content = background;
    head.append(meta);
    documentElement.style.backgroundColor = background;
  }, [background]);
  return null;
}

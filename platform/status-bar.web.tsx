import { useEffect } from 'react';
import type { StatusBarProps } from './status-bar';

/** Colours the browser's own frame and tells it which scheme its scroll bars and fields should follow. */
export function StatusBar({ dark, background }: StatusBarProps) {
  useEffect(() => {
    const { head, documentElement } = document;
    const meta =
      head.querySelector<HTMLMetaElement>('meta[name=theme-color]') ?? document.createElement('meta');
    meta.name = 'theme-color';
    meta.content = background;
    head.append(meta);
    documentElement.style.colorScheme = dark ? 'dark' : 'light';
    documentElement.style.backgroundColor = background;
  }, [dark, background]);
  return null;
}

import type { ReactNode } from 'react';

interface SvgProps {
  width?: number | string;
  height?: number | string;
  viewBox?: string;
  'aria-label'?: string;
  children: ReactNode;
}

export function Svg({ 'aria-label': label, ...props }: SvgProps) {
  const meaning = label ? { role: 'img', 'aria-label': label } : { 'aria-hidden': true };
  return <svg {...props} {...meaning} style={{ display: 'block', flexShrink: 0 }} />;
}

export const G = 'g';
export const Path = 'path';
export const Circle = 'circle';
export const Rect = 'rect';

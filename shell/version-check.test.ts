import { expect, it } from 'vitest';
import { compareVersions, serverMoved } from './version-check';

it.each<[string, string, number]>([
  ['1.2', '1.2.0', 0],
  ['1.10.0', '1.9.9', 1],
  ['2.0', '10.0', -1],
  ['1.3-beta', '1.3', 0],
  ['1.x', '1.0.1', -1],
  ['', '0.0.0', 0],
])('version %s against %s', (a, b, expected) => {
  expect(compareVersions(a, b)).toBe(expected);
  expect(compareVersions(b, a)).toBe(0 - expected);
});

it.each<[string, string | null | undefined, boolean]>([
  ['https://a.example', ' HTTPS://A.example// ', false],
  ['https://a.example/', 'https://b.example', true],
  ['https://a.example', 'https://a.example/v2', true],
  ['https://a.example', '', false],
  ['https://a.example', null, false],
  ['https://a.example', undefined, false],
])('an app built for %s, told %s', (builtIn, inForce, moved) => {
  expect(serverMoved(builtIn, inForce)).toBe(moved);
});

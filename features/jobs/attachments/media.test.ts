import { expect, test } from 'vitest';
import { mediaIcon, opensInApp } from './media-kind';
import { playingTime } from './playing-time';

test.each([
  ['image/jpeg', true, 'image-outline'],
  ['video/mp4', true, 'videocam-outline'],
  ['audio/mp4', true, 'mic-outline'],
  ['application/pdf', false, 'document-text-outline'],
  ['text/plain', false, 'document-outline'],
  [null, false, 'document-outline'],
])('a file of type %s opens in the app: %s', (contentType, isOpened, icon) => {
  expect([opensInApp(contentType), mediaIcon(contentType)]).toEqual([isOpened, icon]);
});

test.each([
  [75.9, 0, '1:15'],
  [600, 4210, '10:00 / 70:10'],
  [-0.2, 3, '0:00 / 0:03'],
])('%s of %s seconds read %s', (elapsed, duration, text) => {
  expect(playingTime(elapsed, duration)).toBe(text);
});

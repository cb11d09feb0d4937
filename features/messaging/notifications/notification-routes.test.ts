import { expect, it } from 'vitest';
import { routeForNotification } from './notification-routes';

const ID = '3F2504E0-4f89-41d3-9a0c-0305e82c3301';

it.each<[unknown, string | null]>([
  [`/jobs/${ID}`, `/job/${ID}`],
  [`/jobs/${ID}?tab=notes`, `/job/${ID}`],
  [`/chat/${ID}`, `/message/${ID}`],
  [`/team/${ID}`, `/team/${ID}`],
  ['/jobs?mine=1', '/jobs'],
  ['/notifications', '/notifications'],
  ['/team', null],
  ['/jobs/', null],
  ['/Jobs', null],
  [`/jobs/${ID}/notes`, null],
  [`/invoices/${ID}`, null],
  ['/jobs/../settings', null],
  [`//jobs/${ID}`, null],
  [`https://elsewhere.example/jobs/${ID}`, null],
  [`jobs/${ID}`, null],
  [{ path: '/jobs' }, null],
  [undefined, null],
])('%s opens %s', (path, route) => {
  expect(routeForNotification(path)).toBe(route);
});

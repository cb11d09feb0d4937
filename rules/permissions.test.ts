import { expect, test } from 'vitest';
import { ALL_PERMISSIONS, assertPermission, PERMISSION_GROUPS, roleHasPermission } from './permissions';

test('the role editor offers every permission once', () => {
  const grouped = PERMISSION_GROUPS.flatMap((group) => group.permissions.map(({ key }) => key));
  expect(new Set(ALL_PERMISSIONS).size).toBe(43);
  expect([...grouped].sort()).toEqual([...ALL_PERMISSIONS].sort());
});

test('a key counts only as written', () => {
  expect(roleHasPermission(['Jobs:read', 'jobs:read ', 'jobs'], 'jobs:read')).toBe(false);
  expect(() => assertPermission([], 'jobs:write')).toThrow('Missing permission: "jobs:write"');
  expect(() => assertPermission(['jobs:write'], 'jobs:write')).not.toThrow();
});

/*
 * Checks the size of the permission catalogue, the filtering of a stored list and the error for a
 * missing key.
 */
import { expect, test } from 'vitest';
import {
  ALL_PLATFORM_PERMISSIONS,
  assertPlatformPermission,
  parsePlatformPermissions,
  SUPPORT_PLATFORM_PERMISSIONS,
} from './platform-permissions';

test('the catalogue names every key once', () => {
  // Together with the length below, this rules out a repeated key. Both numbers must change when a
  // key is added or removed.
  expect(new Set(ALL_PLATFORM_PERMISSIONS).size).toBe(36);
  expect(ALL_PLATFORM_PERMISSIONS).toHaveLength(36);
  expect(new Set(SUPPORT_PLATFORM_PERMISSIONS).size).toBe(13);
});

test('a stored list keeps only the keys of the service', () => {
  const stored = ['platform:queue:read', 'jobs:read', 7, 'platform:queue:read'];
  // Foreign keys and values that are not strings drop out, but repeats stay.
  expect(parsePlatformPermissions(stored)).toEqual(['platform:queue:read', 'platform:queue:read']);
  expect(parsePlatformPermissions(null)).toEqual([]);
});

test('a missing permission is named', () => {
  expect(() => assertPlatformPermission(['platform:queue:read'], 'platform:queue:retry')).toThrow(
    'Missing platform permission: "platform:queue:retry"',
  );
  expect(() => assertPlatformPermission(['platform:queue:read'], 'platform:queue:read')).not.toThrow();
});

import { createClient } from '@supabase/supabase-js';
import { expect, test } from 'vitest';
import { BusinessSuspendedError, resolveMembership } from './membership';
import { ALL_PERMISSIONS } from './permissions';

const member = {
  id: 'member-1',
  user_id: 'user-1',
  is_active: true,
  business_id: 'business-1',
  role: 'engineer',
  role_id: null,
  full_name: 'Ana Field',
  role_by_id: null,
  businesses: { status: 'active' },
};
const role = {
  business_id: 'business-1',
  key: 'engineer',
  name: 'Engineer',
  permissions: ['jobs:read'],
  widget_permissions: { profit: false },
};
const refusal = { code: '57014', message: 'canceling statement due to timeout', details: null, hint: null };

/** The backend's client over these tables: the rows that a request's filters leave, or the table's failure. */
function clientAnswering(tables: Record<string, Record<string, unknown>[] | typeof refusal>) {
  const answer = async (input: RequestInfo | URL) => {
    const { pathname, searchParams } = new URL(String(input));
    const table = tables[pathname.split('/').pop() ?? ''] ?? [];
    if (!Array.isArray(table)) return Response.json(table, { status: 500 });
    const filters = [...searchParams].filter(([, test]) => test.startsWith('eq.'));
    return Response.json(table.filter((row) => filters.every(([name, test]) => test === `eq.${row[name]}`)));
  };
  return createClient('http://backend.test', 'key', { global: { fetch: answer } });
}

test.each([
  ['nobody', [], [], null],
  ['one who has left', [{ ...member, is_active: false }], [], null],
  ['somebody else', [{ ...member, user_id: 'user-2' }], [], null],
  [
    'an owner has every right, whatever role row is set',
    [{ ...member, role: 'owner', role_id: 'role-1', role_by_id: role }],
    [],
    { roleName: 'Owner', permissions: ALL_PERMISSIONS, widgetPermissions: null },
  ],
  [
    'the role row that the member names',
    [{ ...member, role_id: 'role-1', role_by_id: { ...role, permissions: null } }],
    [],
    { roleName: 'Engineer', permissions: [], widgetPermissions: { profit: false } },
  ],
  ["the business's role of the member's key", [member], [role], { permissions: ['jobs:read'] }],
  ['no such role', [member], [], { roleName: 'engineer', permissions: [], widgetPermissions: null }],
])('membership: %s', async (_case, members, roles, expected) => {
  const client = clientAnswering({ team_members: members, business_roles: roles });
  const found = await resolveMembership(client, 'user-1');
  expect(found).toEqual(expected && expect.objectContaining({ businessId: 'business-1', ...expected }));
});

test('a suspended business refuses its owner too', async () => {
  const owner = { ...member, role: 'owner', businesses: { status: 'suspended' } };
  const client = clientAnswering({ team_members: [owner] });
  await expect(resolveMembership(client, 'user-1')).rejects.toThrow(BusinessSuspendedError);
});

test.each([
  ['member', { team_members: refusal }],
  ['role', { team_members: [member], business_roles: refusal }],
])('a failed read of the %s is an error, never an empty permission list', async (_row, tables) => {
  await expect(resolveMembership(clientAnswering(tables), 'user-1')).rejects.toMatchObject(refusal);
});

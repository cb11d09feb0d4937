import type { WorkflowStage } from '@/rules';
import type { PermissionKey } from '@/rules/permissions';
import type { NewRow } from '../rows';
import type { Rows, UserIds } from './store';

export const STAGES = [
  { key: 'scheduled', label: 'Scheduled', order: 1 },
  { key: 'travelling', label: 'Travelling', order: 2 },
  { key: 'on_site', label: 'On site', order: 3 },
  { key: 'completed', label: 'Completed', order: 4, isTerminal: true },
] satisfies WorkflowStage[];

export const TECHNICIAN: PermissionKey[] = [
  'customers:read',
  'jobs:read',
  'jobs:write',
  'inventory:read',
  'chat:access',
];

interface Person {
  name: string;
  email: string;
}

interface Firm {
  /** Makes its ids: "business", "workflow", "role", and "member" with a name. */
  id: (...name: string[]) => string;
  business: NewRow<'businesses'>;
  stages: NewRow<'trade_configs'>['workflow_stages'];
  /** What the technician is called. */
  roleName: string;
  owner: Person;
  technician: Person;
  joinedAt: string;
}

/** An owner and a technician with a workflow: all that a firm has before its first customer. */
export function foundFirm(
  { id, business, stages, roleName, joinedAt, ...people }: Firm,
  users: UserIds,
): Rows {
  const inBusiness = { business_id: id('business') };
  const hire = ({ name, email }: Person, role: string, role_id: string | null) => ({
    id: id('member', name),
    ...inBusiness,
    role,
    role_id,
    user_id: users[email],
    full_name: name,
    email,
    joined_at: joinedAt,
  });
  return {
    businesses: [{ id: id('business'), ...business }],
    business_roles: [
      { id: id('role'), ...inBusiness, key: 'technician', name: roleName, permissions: TECHNICIAN },
    ],
    trade_configs: [{ id: id('workflow'), ...inBusiness, workflow_stages: stages }],
    team_members: [hire(people.owner, 'owner', null), hire(people.technician, 'technician', id('role'))],
  };
}

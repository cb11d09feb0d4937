import { z } from 'zod';
import { type MessageKey, message } from '@/i18n';
import type { Sql } from '../database';
import type { Row, TableName } from '../rows';
import type { MemberCall } from './frame';
import { Refusal } from './refusal';

/** What the member reads when there is no such record. */
const GONE = {
  bundles: 'mobile.gone.bundle',
  business_expenses: 'errors.accounting.expenseGone',
  business_tax_rates: 'mobile.gone.catalogueItem',
  checklist_templates: 'errors.jobs.checklistGone',
  customer_equipment: 'errors.jobs.assetGone',
  customer_maintenance_plans: 'mobile.gone.agreement',
  customers: 'errors.mobileApi.customerGone',
  email_messages: 'errors.email.emailGone',
  estimate_templates: 'mobile.gone.template',
  jobs: 'errors.jobs.gone',
  maintenance_plans: 'errors.maintenancePlans.planGone',
  materials: 'mobile.gone.catalogueItem',
  products: 'mobile.gone.catalogueItem',
  safety_form_templates: 'errors.jobs.safetyFormGone',
  services: 'errors.jobs.serviceGone',
  subcontractors: 'mobile.gone.subcontractor',
  supplier_invoices: 'mobile.gone.supplierInvoice',
  suppliers: 'mobile.gone.catalogueItem',
  support_tickets: 'mobile.support.gone',
  team_members: 'mobile.gone.teamMember',
  time_entries: 'errors.timesheets.entryGone',
  time_off_requests: 'errors.team.requestGone',
  vehicles: 'mobile.gone.vehicle',
  warehouses: 'mobile.warehouse.gone',
} as const satisfies Partial<Record<TableName, MessageKey>>;

/** The row with this id; refuses one that is gone or another business's. */
export async function findRow<Table extends keyof typeof GONE>(
  { db, member }: MemberCall,
  table: Table,
  id: string,
  sql: Sql = db,
): Promise<Row<Table>> {
  const isId = z.uuid().safeParse(id).success;
  const [row] = isId
    ? await sql.query<Row<Table>>(`select * from ${table} where id = $1 and business_id = $2`, [
        id,
        member.businessId,
      ])
    : [];
  if (!row) throw new Refusal(404, message(GONE[table]));
  return row;
}

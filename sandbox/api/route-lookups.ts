import type { Sql } from '../database';

/** Takes one of the business's route lookups; false when this month's are spent. A business without a limit has no row. */
export async function spendLookup(sql: Sql, businessId: string): Promise<boolean> {
  const [limit] = await sql.query<{ was_left: boolean }>(
    `update service.route_lookups lookups set left_this_month = greatest(0, before.left_this_month - 1)
     from service.route_lookups before
     where lookups.business_id = $1 and before.business_id = $1
     returning before.left_this_month > 0 as was_left`,
    [businessId],
  );
  return limit?.was_left ?? true;
}

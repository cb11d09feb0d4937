/*
 * Builds the dashboard widgets on goods and deadlines: the stock in the member's van, purchase
 * orders by status, subcontractors' insurance and equipment due for service. The first two let SQL
 * filter and count. The last two fetch their candidates, judge the dates with the shared rules and
 * cut the list at the end. Days are handled as ISO text, which sorts and compares like the dates
 * themselves.
 */
import { message } from '@/i18n';
import {
  addDays,
  addMonthsToIsoDate,
  checkInsurance,
  formatShortDate,
  insuranceNeedsAttention,
} from '@/rules';
import { MOST_ROWS, type Widget } from './scene';

/**
 * Red is for insurance that has expired and service days before today, amber for the other rows of
 * those two lists.
 */
const RED = '#dc2626';
const AMBER = '#d97706';

export const myVanStock: Widget = async ({ sql, memberId, locale, t }) => {
  const [van] = await sql.query<{ id: string }>(
    `select warehouses.id from warehouses join vehicles on vehicles.id = vehicle_id
     where assigned_team_member_id = $1 limit 1`,
    [memberId],
  );
  // Having no van gets its own text, distinct from that of a van with nothing in it.
  if (!van) return { kind: 'list', rows: [], emptyText: t('dashboard.noVanAssigned') };
  // Order and limit apply to the union as a whole, so materials and products share the 5 rows by
  // name. Products have no unit here, and the null keeps the columns of both halves aligned.
  const stock = await sql.query<{ id: string; name: string; quantity: number; unit: string | null }>(
    `select id, name, unit, stock.quantity_on_hand as quantity
     from material_stock_locations stock join materials on materials.id = material_id
     where warehouse_id = $1 and stock.quantity_on_hand > 0
     union all
     select id, name, null, stock.quantity_on_hand
     from product_stock_locations stock join products on products.id = product_id
     where warehouse_id = $1 and stock.quantity_on_hand > 0
     order by name limit ${MOST_ROWS}`,
    [van.id],
  );
  return {
    kind: 'list',
    rows: stock.map(({ id, name, quantity, unit }) => ({
      id,
      title: name,
      meta: [quantity.toLocaleString(locale), unit].filter(Boolean).join(' '),
    })),
    emptyText: t('dashboard.vanStockNone'),
  };
};

/**
 * The order here is the order of the figures, and a status without a label is not shown.
 */
const ORDER_LABELS = {
  draft: message('dashboard.poDraft'),
  ordered: message('dashboard.poOrdered'),
  received: message('dashboard.poReceived'),
};

export const purchaseOrdersOverview: Widget = async ({ sql, businessId }) => {
  // Grouping returns no row for a status without orders; the lookup below fills in 0 for it.
  const orders = await sql.query<{ status: string; count: number }>(
    `select status, count(*) as count from purchase_orders where business_id = $1 group by status`,
    [businessId],
  );
  return {
    kind: 'figures',
    figures: Object.entries(ORDER_LABELS).map(([status, label]) => ({
      label,
      value: orders.find((order) => order.status === status)?.count ?? 0,
    })),
  };
};

export const subcontractorInsurance: Widget = async ({ sql, businessId, today, locale, t }) => {
  // Nulls come first, so subcontractors with no insurance date recorded lead the list, followed by
  // the earliest dates.
  const subcontractors = await sql.query<{
    id: string;
    name: string;
    trade: string | null;
    until: string | null;
  }>(
    `select id, name, trade, insurance_expires_on as until from subcontractors
     where business_id = $1 and is_active order by insurance_expires_on nulls first, name, id`,
    [businessId],
  );
  // Returning an empty array drops the subcontractor, so flatMap filters and maps in one pass.
  const rows = subcontractors.flatMap(({ id, name, trade, until }) => {
    const { status } = checkInsurance(until, today);
    if (!insuranceNeedsAttention(status)) return [];
    return {
      id,
      title: name,
      subtitle: trade,
      route: `/subcontractors/${id}`,
      badge: until ? formatShortDate(until, locale) : t('dashboard.insuranceNotRecorded'),
      badgeColor: status === 'expired' ? RED : AMBER,
    };
  });
  // Cut after the filter, so that insurance in good order takes up none of the 5 places.
  return { kind: 'list', rows: rows.slice(0, MOST_ROWS), emptyText: t('dashboard.insuranceNone') };
};

const DAYS_AHEAD = 30;

export const equipmentServiceDue: Widget = async ({ sql, businessId, today, locale, t }) => {
  // Counts from the latest service, or from installation if there has been none. With neither,
  // since is null despite its type, and the filter below removes it before months are added.
  const equipment = await sql.query<{
    id: string;
    name: string;
    customer: string | null;
    months: number;
    since: string;
  }>(
    `select equipment.id, equipment.name, full_name as customer, service_interval_months as months,
       coalesce(
         (select max(serviced_at) from equipment_service_log where equipment_id = equipment.id), install_date
       )::text as since
     from customer_equipment equipment left join customers on customers.id = customer_id
     where equipment.business_id = $1 and service_interval_months > 0`,
    [businessId],
  );
  // Installed on 15 January with an interval of 6 months, a unit is due on 15 July and appears
  // from 15 June, 30 days ahead. It stays listed once overdue, earliest first, until a newer
  // service moves the day on.
  const due = equipment
    .filter(({ since }) => since !== null)
    .map((each) => ({ ...each, dueOn: addMonthsToIsoDate(each.since, each.months) }))
    .filter(({ dueOn }) => dueOn <= addDays(today, DAYS_AHEAD))
    .sort((a, b) => a.dueOn.localeCompare(b.dueOn));
  return {
    kind: 'list',
    rows: due.slice(0, MOST_ROWS).map(({ id, name, customer, dueOn }) => ({
      id,
      title: name,
      subtitle: customer,
      route: `/asset/${id}`,
      badge: formatShortDate(dueOn, locale),
      badgeColor: dueOn < today ? RED : AMBER,
    })),
    emptyText: t('equipment.dueWidget.empty'),
  };
};

/*
 * Works out a business's accounts for a range of days: revenue, costs, tax position, labour and
 * profit. closeBooks turns the days into moments in the business's zone, and each sum function
 * gets both forms in one Books value, because some tables store a date and others a timestamp.
 * Amounts are added up in whole cents. The route then removes the lines per person for members who
 * may not read payroll.
 */
import { z } from 'zod';
import {
  endOfZonedDayExclusive,
  type InvoiceAmounts,
  invoiceTotals,
  type PayType,
  type SalaryPeriod,
  startOfZonedDay,
  summariseLabour,
  toCents,
} from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { type DayPeriod, profitAndLoss } from '@/rules/profit-and-loss';
import { vatPosition } from '@/rules/web/vat';
import type { Sql } from '../database';
import type { MemberCall, Route } from './frame';
import { zoneOf } from './job';
import { badRequest } from './refusal';

export const accountingRoutes: Route[] = [['GET', '/accounting', 'reports:read', readAccounts]];

/**
 * Use `days` with date columns, where both ends count, and `moments` with timestamp columns, from
 * the first up to but not including the second.
 */
interface Books {
  sql: Sql;
  businessId: string;
  days: DayPeriod;
  /** The same days as moments on the business's clocks; the last one is out. */
  moments: [string, string];
}

const period = z.object({ from: z.iso.date(), to: z.iso.date() });

async function readAccounts({ db, member, query }: MemberCall) {
  const asked = period.safeParse(Object.fromEntries(query));
  if (!asked.success) throw badRequest('errors.validation.checkTheForm');
  const overview = await closeBooks(db, member.businessId, asked.data);
  // The totals of labour stay in the answer either way; only the lines per person are emptied.
  if (roleHasPermission(member.permissions, 'payroll:read')) return { overview };
  // The wage bill is one of the business's figures; who is paid what of it is not.
  return { overview: { ...overview, labour: { ...overview.labour, lines: [] } } };
}

/** What the business has earned, spent and kept on the days. */
export async function closeBooks(sql: Sql, businessId: string, days: DayPeriod) {
  // The zone decides where the days begin. In Berlin, 1 to 30 June 2024 runs from
  // 2024-05-31T22:00Z up to 2024-06-30T22:00Z.
  const zone = await zoneOf(sql, businessId);
  const moments: Books['moments'] = [startOfZonedDay(days.from, zone), endOfZonedDayExclusive(days.to, zone)];
  const books = { sql, businessId, days, moments };

  const revenue = await sumInvoices(books);
  const registered = await isRegistered(books);
  // Needs the registration first, because it decides which tax counts as a cost.
  const costs = await sumCosts(books, registered);
  // payNeverConfigured is taken out of labour and returned at the top level, so it also reaches
  // members who do not get the lines.
  const { payNeverConfigured, ...labour } = await sumLabour(books);
  const profit = profitAndLoss({
    revenueNetCents: revenue.netCents,
    expenseCostCents: costs.totalCostCents,
    labourCents: labour.totalCostCents,
  });
  const vat = vatPosition({
    outputCents: revenue.taxCents,
    inputCents: costs.expensesReclaimableTaxCents + costs.supplierTaxCents,
  });
  // True when invoices of the period carry tax although the business is not registered for it.
  const chargingWhileUnregistered = !registered && revenue.taxCents > 0;
  return {
    payNeverConfigured,
    revenue,
    costs,
    vat: { registered, chargingWhileUnregistered, ...vat },
    labour,
    profit,
  };
}

async function isRegistered({ sql, businessId }: Books): Promise<boolean> {
  const registered = await sql.query(`select 1 from businesses where id = $1 and vat_registered`, [
    businessId,
  ]);
  return registered.length > 0;
}

/** An invoice counts on the day on which it was raised, whenever it is paid. */
async function sumInvoices({ sql, businessId, moments }: Books) {
  const invoices = await sql.query<InvoiceAmounts & { amount_paid: number | null }>(
    `select * from invoices
     where business_id = $1 and status not in ('draft', 'void') and created_at >= $2 and created_at < $3`,
    [businessId, ...moments],
  );
  // Every field starts at zero, so a period without invoices still gives a full set of figures.
  const sums = {
    invoiceCount: invoices.length,
    netCents: 0,
    taxCents: 0,
    paidCents: 0,
    outstandingCents: 0,
    reverseChargedCents: 0,
  };
  for (const invoice of invoices) {
    const { totalCents, taxCents } = invoiceTotals(invoice);
    const netCents = totalCents - taxCents;
    // amount_paid is in whole currency units and may be null, hence the conversion. It is what has
    // been paid on the invoice in total, not only within the period.
    const paidCents = toCents(invoice.amount_paid ?? 0);
    sums.netCents += netCents;
    sums.taxCents += taxCents;
    sums.paidCents += paidCents;
    // Held at zero for each invoice, so that an overpaid one does not hide the debt of another:
    // 120.00 paid on 100.00 adds 0, not -20.00.
    sums.outstandingCents += Math.max(0, totalCents - paidCents);
    if (invoice.tax_treatment === 'reverse_charge') sums.reverseChargedCents += netCents;
  }
  return sums;
}

/** Every amount is before tax. Tax that nobody gives back is a cost of its own. */
async function sumCosts({ sql, businessId, days, moments }: Books, registered: boolean) {
  const inDays = [businessId, days.from, days.to];
  // Runs one aggregate query and gives its sums in cents. A sum over no rows is null, and a query
  // may leave out a column, as the bills do with `back`; both become 0.
  const sums = async (select: string, values: unknown[]) => {
    const [row = {}] = await sql.query<Partial<Record<string, number>>>(select, values);
    return {
      count: row.count ?? 0,
      net: toCents(row.net ?? 0),
      tax: toCents(row.tax ?? 0),
      back: toCents(row.back ?? 0),
    };
  };
  const expenses = await sums(
    `select count(*), sum(amount) as net, sum(tax_amount) as tax,
       sum(tax_amount) filter (where tax_reclaimable) as back
     from business_expenses where business_id = $1 and expense_date between $2 and $3`,
    inDays,
  );
  // A bill without a subtotal gets its net from the total: 120.00 with 20.00 tax counts as 100.00.
  // Without tax as well, the whole total is net.
  const bills = await sums(
    `select count(*), sum(coalesce(subtotal, total - coalesce(tax, 0))) as net, sum(tax) as tax
     from supplier_invoices where business_id = $1 and status <> 'void' and issued_on between $2 and $3`,
    inDays,
  );
  // Job expenses are picked by created_at, so they take the moments rather than the dates.
  const onJobs = await sums(
    `select sum(amount) as net from job_expenses where business_id = $1 and created_at >= $2 and created_at < $3`,
    [businessId, ...moments],
  );
  // Say expenses carry 20.00 tax, 15.00 of it reclaimable, and bills carry 30.00. A registered
  // business bears 5.00 as cost, an unregistered one all 50.00.
  const lostTaxCents = registered ? expenses.tax - expenses.back : expenses.tax + bills.tax;
  return {
    totalCostCents: expenses.net + bills.net + onJobs.net + lostTaxCents,
    expenseCount: expenses.count,
    expensesNetCents: expenses.net,
    supplierInvoiceCount: bills.count,
    supplierNetCents: bills.net,
    jobExpensesCents: onJobs.net,
    expensesReclaimableTaxCents: expenses.back,
    supplierTaxCents: bills.tax,
  };
}

interface Person {
  teamMemberId: string;
  name: string;
  hours: number;
  payType: PayType;
  hourlyRateCents: number | null;
  salaryCents: number | null;
  salaryPeriod: SalaryPeriod;
}

/** Everybody who worked, and those who are paid whether or not they did. */
async function sumLabour({ sql, businessId, days, moments }: Books) {
  // Each work entry is cut to the period: a shift from 22:00 to 02:00 over the final midnight
  // counts two hours. An entry still without clock_out fails the comparison and adds nothing.
  // Members who are no longer active appear if they worked; salaried ones without hours appear
  // only while active.
  const people = await sql.query<Person>(
    `select member.id as "teamMemberId", full_name as name, coalesce(hours, 0) as hours,
       coalesce(pay_type, 'hourly') as "payType", hourly_rate_cents as "hourlyRateCents",
       salary_cents as "salaryCents", coalesce(salary_period, 'month') as "salaryPeriod"
     from team_members member
     left join service.pay_rates on team_member_id = member.id
     cross join lateral (
       select sum(extract(epoch from least(clock_out, $3) - greatest(clock_in, $2))) / 3600 as hours
       from time_entries entry
       where entry.team_member_id = member.id and coalesce(entry_type, 'work') = 'work'
         and clock_in < $3 and clock_out > $2
     ) worked
     where business_id = $1 and (hours > 0 or (is_active and pay_type = 'salary'))
     order by full_name`,
    [businessId, ...moments],
  );
  // One row is enough: the question is whether anybody in the business has pay details.
  const configured = await sql.query(
    `select 1 from service.pay_rates join team_members on id = team_member_id where business_id = $1 limit 1`,
    [businessId],
  );
  const { lines, ...sums } = summariseLabour(people, days);
  // The lines are rebuilt field by field, so that rates and salaries from Person do not travel
  // along with them.
  return {
    ...sums,
    lines: lines.map(({ teamMemberId, name, hours, costCents, missingRate }) => ({
      teamMemberId,
      name,
      hours,
      costCents,
      missingRate,
    })),
    payNeverConfigured: sums.totalHours > 0 && configured.length === 0,
  };
}

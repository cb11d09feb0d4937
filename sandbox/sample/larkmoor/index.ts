/*
 * Loads the whole sample business into the database and its files into storage. Calendar,
 * customers and visits are made first and handed to the modules that need them, so dates and ids
 * agree across areas. The rows of all areas are complete before the first is stored; then they are
 * written in order, followed by the steps that work on the database directly.
 */
import type { Sql } from '../../database';
import type { Storage } from '../../storage';
import { makeCalendar } from '../calendar';
import { store, type UserIds } from '../store';
import { BUSINESS, business, id, ZONE } from './business';
import { catalogue } from './catalogue';
import { makeChats } from './chats';
import { storeCustomerMessages } from './customer-messages';
import { customerRows, makeCustomers } from './customers';
import { makeEquipment } from './equipment';
import { makeEstimates } from './estimates';
import { makeFieldWork } from './field-work';
import { makeFleet } from './fleet';
import { templates } from './forms';
import { makeHours } from './hours';
import { makeInvoices } from './invoices';
import { makeJobs } from './jobs';
import { makeMail } from './mail';
import { makeAgreements, plans } from './maintenance';
import { makeNews } from './news';
import { reportPositions } from './positions';
import { makePurchasing } from './purchasing';
import { makeReviews } from './reviews';
import { chooseSettings } from './settings';
import { makeStock } from './stock';
import { makeTeam } from './team';
import { makeUsage } from './usage';
import { makeVisits } from './visits';

const ANNOUNCEMENT = {
  title: 'Your route in driving order',
  body: 'The schedule can now put today’s jobs in the order in which you drive past them. Tap the route card to try it.',
};

/**
 * The ids in users must exist already: they are passed on to the areas whose rows refer to a user.
 */
export async function loadLarkmoor(sql: Sql, storage: Storage, users: UserIds): Promise<void> {
  // One calendar for everything, in the zone of the business, so that all areas reckon from the
  // same one.
  const calendar = makeCalendar(ZONE);
  const customers = makeCustomers(calendar);
  // Jobs, field work, hours and invoices are all derived from this one list, which is why they
  // tell the same story about a visit.
  const visits = makeVisits(calendar, customers);

  // Each area points only to those above it.
  const areas = [
    business,
    makeTeam(calendar, users),
    plans,
    catalogue,
    makeFleet(calendar),
    makeStock(),
    customerRows(calendar, customers),
    templates,
    makeJobs(calendar, visits),
    makeFieldWork(calendar, visits, users, storage),
    makeEquipment(calendar, customers, visits),
    makeUsage(calendar, visits, users),
    makeHours(calendar, visits),
    makeInvoices(calendar, visits),
    makeEstimates(calendar, storage),
    makeAgreements(calendar),
    makePurchasing(calendar, users),
    makeReviews(calendar, visits),
    makeChats(calendar, storage),
    makeMail(calendar, customers),
    makeNews(calendar, visits, users),
  ];
  // One after the other and not with Promise.all, because rows may refer to those of an earlier
  // area. An error ends the loading here, and the steps below don't run.
  for (const rows of areas) await store(sql, rows);
  // These three get the connection instead of returning rows, and run once all the areas are in
  // place.
  await storeCustomerMessages(sql, calendar);
  await reportPositions(sql);
  await chooseSettings(sql);
  // Only for this business: everybody else's tests would have to click it away.
  await sql.query(
    `insert into service.announcements (id, business_id, title, body) values ($1, $2, $3, $4)`,
    [id('announcement'), BUSINESS, ANNOUNCEMENT.title, ANNOUNCEMENT.body],
  );
}

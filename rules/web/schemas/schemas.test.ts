/*
 * Runs the form schemas against one valid record each, changed a little per case, to pin down what
 * they take, refuse, fill in and drop. The helper merges the changes into the valid record and
 * returns the issues as texts of path and message, which the tables of cases compare. A new schema
 * needs an entry in the forms before a case can name it. The last test checks the list of
 * currencies against the names that Intl knows.
 */
import { expect, test } from 'vitest';
import type { z } from 'zod';
import { parseOrError } from '../../schemas/form-errors';
import {
  businessDetailsSchema,
  businessHoursSchema,
  businessOwnerSettingsSchema,
  businessPreferencesSchema,
  businessSchema,
} from './business';
import { materialSchema, purchaseOrderSchema, serviceSchema } from './catalogue';
import { CURRENCIES } from './currencies';
import { customerSchema, propertySchema } from './customer';
import { heartbeatReportSchema } from './heartbeat';
import { jobSchema, lineItemSchema } from './job';
import { estimateSchema, invoiceSchema } from './sales';
import { subcontractorSchema } from './subcontractor';

/**
 * Holds an upper-case letter among lower-case ones, so the id rule is also shown to accept both.
 */
const id = '0F8fad5b-d9cb-469f-a165-70867728950e';
const business = {
  name: 'Larkmoor Heating',
  slug: 'larkmoor-heating-2',
  timezone: 'Europe/Dublin',
  currency: 'USD',
  language: 'en',
  tradeConfigId: id,
};
const preferences = { bookingLeadTimeHours: 0, invoiceDueDays: 14, estimateExpiryDays: 30 };
/**
 * Sits near the limits on purpose of the rules: a fraction as quantity and a price of zero both
 * pass.
 */
const line = { description: 'Boiler service', quantity: 0.5, unitPrice: 0 };
const job = { customerId: id, tradeConfigId: id, workflowStageKey: 'new', title: 'Leak' };
const address = { line1: '1 High Street', city: 'Cork', region: 'Cork', postalCode: 'T12', country: 'IE' };
const report = {
  host: 'db-1.internal',
  role: 'database',
  cpuCount: 4,
  load1: 0.2,
  memoryTotal: 8,
  memoryAvailable: 4,
  diskTotal: 100,
  diskFree: 50,
};
/**
 * The three nulls are valid because those fields are nullable. Within this module the name hides
 * Node's global process.
 */
const process = { name: 'worker', running: true, healthy: null, cpuPercent: null, memoryBytes: null };

/**
 * With satisfies each entry is checked as a pair of schema and record while the keys stay literal,
 * so problems accepts only names listed here. The order's line also carries a unitPrice, which its
 * schema drops as unknown.
 */
const forms = {
  business: [businessSchema, business],
  hours: [businessHoursSchema, { day: 0, isOpen: false }],
  preferences: [businessPreferencesSchema, preferences],
  owner: [businessOwnerSettingsSchema, {}],
  customer: [customerSchema, { fullName: 'Ada' }],
  property: [propertySchema, { address }],
  line: [lineItemSchema, line],
  job: [jobSchema, job],
  estimate: [estimateSchema, { customerId: id, lineItems: [line] }],
  invoice: [invoiceSchema, { customerId: id, lineItems: [line] }],
  service: [serviceSchema, { name: 'Service' }],
  material: [materialSchema, { name: 'Pipe' }],
  order: [purchaseOrderSchema, { supplierId: id, lineItems: [{ ...line, unitCost: 1 }] }],
  subcontractor: [subcontractorSchema, { name: 'Ben' }],
  report: [heartbeatReportSchema, report],
} satisfies Record<string, [z.ZodType, object]>;

/** The paths and own messages of what the form refuses about a valid record with the changes. */
function problems(form: keyof typeof forms, changes: object) {
  const [schema, valid] = forms[form];
  // The merge is shallow: a change replaces a whole top-level field, so cases on an address or a
  // line spread the valid one again. Setting a field to undefined stands for leaving it out.
  const { error } = schema.safeParse({ ...valid, ...changes });
  // A nested path is joined by dots, as in 'lineItems.0.quantity'. A valid record has no error and
  // gives an empty list.
  return error?.issues.map(({ path, message }) => `${path.join('.')}: ${message}`) ?? [];
}

// Many cases sit right on a limit: a host of 253 characters is one leading character plus the 252
// the pattern allows after it. Both 1 as tax rate and 100 as deposit are still inside their
// ranges.
test.each([
  ['business', { primaryColor: '#1d4ED8', website: 'https://larkmoor.example', email: 'a@larkmoor.example' }],
  ['hours', {}],
  ['preferences', { invoiceNumberNext: 99_999_999, arrivalRadiusMeters: 50, invoiceNumberPrefix: ' A/1 ' }],
  ['preferences', { acceptedPaymentMethods: ['cash', 'bank_transfer'], estimateNumberPrefix: '  ' }],
  ['owner', {}],
  ['customer', { customFields: { gate: 12 } }],
  ['property', {}],
  ['line', { optionGroup: 'Boiler' }],
  ['job', { scheduledStart: '2027-03-01T10:00:00.000Z', scheduledEnd: '2027-03-01T09:00:00Z' }],
  ['estimate', { taxRate: 1, depositPercent: 100, discount: 1e6 }],
  ['invoice', {}],
  ['service', { taxRateId: null }],
  ['material', { markupValue: 20 }],
  ['order', { lineItems: [{ ...line, unitCost: 1, materialId: 'typed' }] }],
  ['subcontractor', { insuranceExpiresOn: '2027-13-45' }],
  ['report', { host: 'a'.repeat(253), dbConnections: null, processes: [process] }],
] as const)('a %s form takes %j', (form, changes) => {
  expect(problems(form, changes)).toEqual([]);
});

// Each change breaks a single check, since the assertion expects exactly one issue. '-ab' has the
// three characters a slug needs and fails on the pattern alone. With as const the form names stay
// literals that problems can take.
test.each([
  ['business', { slug: 'Larkmoor' }, 'slug'],
  ['business', { slug: 'a--b' }, 'slug'],
  ['business', { slug: '-ab' }, 'slug'],
  ['business', { primaryColor: '#12345' }, 'primaryColor'],
  ['business', { currency: 'usd' }, 'currency'],
  ['business', { website: 'javascript:alert(1)' }, 'website'],
  ['preferences', { reviewLink: 'javascript:alert(1)' }, 'reviewLink'],
  ['business', { language: 'xx' }, 'language'],
  ['business', { tradeConfigId: undefined }, 'tradeConfigId'],
  ['business', { address: { ...address, country: 'IRL' } }, 'address.country'],
  ['hours', { day: 7 }, 'day'],
  ['hours', { day: '1' }, 'day'],
  ['preferences', { invoiceDueDays: undefined }, 'invoiceDueDays'],
  ['preferences', { invoiceNumberPrefix: 'A'.repeat(13) }, 'invoiceNumberPrefix'],
  ['preferences', { invoiceNumberPrefix: 'A 1' }, 'invoiceNumberPrefix'],
  ['preferences', { invoiceNumberNext: 0 }, 'invoiceNumberNext'],
  ['preferences', { arrivalRadiusMeters: 150.5 }, 'arrivalRadiusMeters'],
  ['preferences', { acceptedPaymentMethods: ['barter'] }, 'acceptedPaymentMethods.0'],
  ['owner', { jobReminderMinutesBefore: null }, 'jobReminderMinutesBefore'],
  ['owner', { jobLateStartAlertMinutes: 1441 }, 'jobLateStartAlertMinutes'],
  ['customer', { email: '' }, 'email'],
  ['property', { address: { ...address, city: '' } }, 'address.city'],
  ['line', { quantity: 0 }, 'quantity'],
  ['line', { optionGroup: '' }, 'optionGroup'],
  ['job', { scheduledStart: '2027-03-01T10:00:00+01:00' }, 'scheduledStart'],
  ['job', { scheduledStart: '2027-03-01' }, 'scheduledStart'],
  ['job', { assignedTeamMemberIds: [id, 'ada'] }, 'assignedTeamMemberIds.1'],
  ['estimate', { taxRate: 20 }, 'taxRate'],
  ['estimate', { depositPercent: 100.5 }, 'depositPercent'],
  ['invoice', { dueAt: '2027-03-01' }, 'dueAt'],
  ['service', { pricingUnit: 'daily' }, 'pricingUnit'],
  ['service', { taxRateId: 'standard' }, 'taxRateId'],
  ['material', { unit: '' }, 'unit'],
  ['order', { lineItems: [{ ...line, unitCost: 1, quantity: 0 }] }, 'lineItems.0.quantity'],
  ['report', { host: '-a' }, 'host'],
  ['report', { cpuCount: 0 }, 'cpuCount'],
  ['report', { processes: Array(51).fill(process) }, 'processes'],
  ['report', { processes: [{ ...process, healthy: undefined }] }, 'processes.0.healthy'],
] as const)('a %s form refuses %j', (form, changes, field) => {
  // The colon ends the path, so an issue on a longer field name or deeper inside the field does
  // not match.
  expect(problems(form, changes)).toEqual([expect.stringMatching(`^${field}:`)]);
});

test('every failed check is told, the first one first, with its own message', () => {
  const slugRule = 'slug: Slug must be lowercase, alphanumeric, and hyphen-separated';
  // An empty slug is both too short and against the pattern. The built-in message is matched by
  // its beginning, the schema's own in full.
  expect(problems('business', { slug: '' })).toEqual([expect.stringMatching(/^slug: Too small/), slugRule]);
  expect(problems('business', { timezone: '' })).toEqual([
    expect.stringMatching(/^timezone: Too small/),
    'timezone: errors.validation.chooseTimezone',
  ]);
  expect(problems('subcontractor', { insuranceExpiresOn: '2027-01-02T00:00' })).toEqual([
    'insuranceExpiresOn: errors.validation.dateFormat',
  ]);
  // An empty list of lines comes back as the catalogue key given to min, not as a sentence.
  expect(parseOrError(estimateSchema, { customerId: id, lineItems: [] })).toEqual({
    ok: false,
    error: { key: 'errors.validation.addLineItem' },
  });
});

test('what a form leaves out is filled in, and what it cannot set is dropped', () => {
  // Optional fields without a default do not appear in the result. The given prefix is trimmed,
  // while the missing one gets its default.
  expect(businessPreferencesSchema.parse({ ...preferences, estimateNumberPrefix: ' Q- ' })).toEqual({
    ...preferences,
    workingHours: [],
    holidays: [],
    invoiceNumberPrefix: 'INV-',
    invoiceNumberNext: 1,
    estimateNumberPrefix: 'Q-',
    estimateNumberNext: 1,
    acceptedPaymentMethods: [],
    bookingDepositType: 'none',
    autoClockEnabled: false,
    arrivalRadiusMeters: 150,
  });
  // Unknown keys are dropped without an error, so a tax rate sent with a line does not survive,
  // and taxable is filled in.
  expect(lineItemSchema.parse({ ...line, taxRate: 0.2, taxRateId: id })).toEqual({ ...line, taxable: true });
  // Takes out the two fields that the details schema omits, leaving in details what should remain.
  const { slug: _slug, tradeConfigId: _trade, ...details } = business;
  // The slug and trade are sent along and dropped, not refused.
  expect(businessDetailsSchema.parse(business)).toEqual(details);
});

test('every currency is one that can be named', () => {
  // With the fallback 'none' an unknown code gives undefined. The default would return the code
  // itself, and the next check could then never fail.
  const names = new Intl.DisplayNames('en', { type: 'currency', fallback: 'none' });
  expect(CURRENCIES.filter((code) => !names.of(code))).toEqual([]);
  // A set keeps one of each, so the sizes differ as soon as a code is listed twice.
  expect(new Set(CURRENCIES).size).toBe(CURRENCIES.length);
});

/*
 * Validates what a business enters about itself: its identity and address, its working preferences
 * and its owner's settings. Small shared rules for colours, links, number prefixes and minutes are
 * defined once and reused by the exported schemas. The details schema is derived from the full one
 * by leaving out two fields, so a rule changed there holds for both.
 */
import { z } from 'zod';
import { SUPPORTED_LANGUAGES } from '@/i18n';
import { PAYMENT_METHODS } from '../../documents/payments';
import { isValidTimeZone } from '../../time-zones';
import { CURRENCIES } from './currencies';

/**
 * The country is checked for its length alone: 'IE' passes and 'IRL' does not. Each coordinate may
 * be given without the other.
 */
export const addressSchema = z.object({
  line1: z.string().min(1),
  line2: z.string().optional(),
  city: z.string().min(1),
  region: z.string().min(1),
  postalCode: z.string().min(1),
  country: z.string().length(2),
  lat: z.number().optional(),
  lng: z.number().optional(),
});

/**
 * Six hex digits in either case; a shorter form such as '#12345' is refused.
 */
const colour = z.string().regex(/^#[0-9a-fA-F]{6}$/);

/** What a browser may open as a page: a link can also carry a script. */
const webAddress = z.url({ protocol: /^https?$/ });

/**
 * A field's checks all run, so an empty timezone reports both its length and the unknown zone. In
 * the slug a hyphen may only stand between two alphanumeric runs, which refuses 'a--b' and '-ab'.
 */
export const businessSchema = z.object({
  name: z.string().min(1).max(120),
  slug: z
    .string()
    .min(3)
    .max(63)
    .regex(/^[a-z0-9]+(-[a-z0-9]+)*$/, 'Slug must be lowercase, alphanumeric, and hyphen-separated'),
  logoUrl: webAddress.optional(),
  primaryColor: colour.optional(),
  backgroundColor: colour.optional(),
  address: addressSchema.optional(),
  phone: z.string().min(7).max(20).optional(),
  email: z.email().optional(),
  website: webAddress.optional(),
  timezone: z
    .string()
    .min(1)
    .refine((zone) => isValidTimeZone(zone), 'errors.validation.chooseTimezone'),
  currency: z.enum(CURRENCIES),
  language: z.enum(SUPPORTED_LANGUAGES),
  taxNumber: z.string().max(50).optional(),
  tradeConfigId: z.guid(),
});

/** What can still be changed once the business exists. */
export const businessDetailsSchema = businessSchema.omit({ slug: true, tradeConfigId: true });

/**
 * The day must be a number, so '1' is refused. A closed day needs no times.
 */
export const businessHoursSchema = z.object({
  /** 0 is Sunday. */
  day: z.literal([0, 1, 2, 3, 4, 5, 6]),
  isOpen: z.boolean(),
  openTime: z.string().optional(),
  closeTime: z.string().optional(),
});

/**
 * Trimming comes first, so ' A/1 ' is kept as 'A/1' and blanks alone become an empty prefix, which
 * the pattern allows. A space inside, as in 'A 1', is refused.
 */
const numberPrefix = z
  .string()
  .trim()
  .max(12)
  .regex(/^[A-Za-z0-9\-_/.]*$/);
const nextNumber = z.int().min(1).max(99_999_999).default(1);

/**
 * The lead time and the two day counts have no default and must be sent. A default stands in for a
 * missing value, not for null.
 */
export const businessPreferencesSchema = z.object({
  workingHours: z.array(businessHoursSchema).default([]),
  holidays: z.array(z.string()).default([]),
  bookingLeadTimeHours: z.int().min(0).max(168),
  invoiceDueDays: z.int().min(0).max(365),
  estimateExpiryDays: z.int().min(0).max(365),
  invoiceNumberPrefix: numberPrefix.default('INV-'),
  invoiceNumberNext: nextNumber,
  estimateNumberPrefix: numberPrefix.default('EST-'),
  estimateNumberNext: nextNumber,
  termsAndConditions: z.string().max(10_000).optional(),
  reviewLink: webAddress.optional(),
  acceptedPaymentMethods: z.array(z.enum(PAYMENT_METHODS)).default([]),
  defaultTaxRatePercent: z.number().min(0).max(100).optional(),
  defaultMarkupType: z.enum(['percent', 'flat']).optional(),
  defaultMarkupValue: z.number().min(0).optional(),
  bookingDepositType: z.enum(['none', 'fixed', 'percent']).default('none'),
  bookingDepositValue: z.number().min(0).optional(),
  autoClockEnabled: z.boolean().default(false),
  arrivalRadiusMeters: z.int().min(50).max(1000).default(150),
});

/**
 * 1440 is 24 times 60, so 1441 is refused.
 */
const minutesOfOneDay = z.int().min(1).max(1440);

export const businessOwnerSettingsSchema = z.object({
  iban: z.string().max(34).optional(),
  jobLateStartAlertMinutes: minutesOfOneDay.optional(),
  jobOverdueProgressAlertMinutes: minutesOfOneDay.optional(),
  jobReminderMinutesBefore: minutesOfOneDay.default(60),
});

/**
 * Passed on so that the index, which exports everything from here, offers it too; an import alone
 * would not be.
 */
export { PAYMENT_METHODS };

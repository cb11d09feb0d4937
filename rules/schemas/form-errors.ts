import { z } from 'zod';
import { type KeyedMessage, type MessageKey, message } from '@/i18n';

const FIELD_LABEL_KEYS = new Map<string, MessageKey>([
  ['customerId', 'errors.field.customer'],
  ['lineItems', 'errors.field.lineItems'],
  ['taxRate', 'errors.field.taxRate'],
  ['taxRatePercent', 'errors.field.taxRate'],
  ['scheduledStart', 'errors.field.scheduledStart'],
  ['scheduledEnd', 'errors.field.scheduledEnd'],
  ['tradeConfigId', 'errors.field.trade'],
  ['workflowStageKey', 'errors.field.stage'],
  ['unitPrice', 'errors.field.unitPrice'],
  ['costPrice', 'errors.field.costPrice'],
  ['defaultPrice', 'errors.field.defaultPrice'],
  ['quantityOnHand', 'errors.field.quantityOnHand'],
  ['reorderPoint', 'errors.field.reorderPoint'],
  ['supplierId', 'errors.field.supplier'],
  ['fullName', 'errors.field.fullName'],
  ['propertyId', 'errors.field.property'],
  ['name', 'errors.field.name'],
  ['title', 'errors.field.title'],
  ['email', 'errors.field.email'],
  ['phone', 'errors.field.phone'],
  ['quantity', 'errors.field.quantity'],
  ['price', 'errors.field.price'],
  ['amount', 'errors.field.amount'],
  ['description', 'errors.field.description'],
  ['notes', 'errors.field.notes'],
  ['startDate', 'errors.field.startDate'],
  ['endDate', 'errors.field.endDate'],
  ['dueDate', 'errors.field.dueDate'],
  ['body', 'documents.note'],
]);

type Issue = z.core.$ZodIssue;

/** The one message that a form shows for a refused value: that of its first failing field. */
export function firstIssueMessage(failure: { issues: readonly Issue[] }): KeyedMessage {
  const [issue] = failure.issues;
  return (issue && describeIssue(issue)) ?? message('errors.validation.checkTheForm');
}

/** The message for anything that was thrown while a form was saved. */
export function formErrorMessage(error: unknown): KeyedMessage {
  if (error instanceof FormError) return message(error.messageKey, error.messageValues);
  return firstIssueMessage(error instanceof z.ZodError ? error : { issues: [] });
}

export type Parsed<Data> = { ok: true; data: Data } | { ok: false; error: KeyedMessage };

export function parseOrError<Schema extends z.ZodType>(
  schema: Schema,
  input: unknown,
): Parsed<z.output<Schema>> {
  const result = schema.safeParse(input);
  return result.success
    ? { ok: true, data: result.data }
    : { ok: false, error: firstIssueMessage(result.error) };
}

/** A refused form as an error: whatever shows it renders the key, as it does for every keyed error. */
export class FormError extends Error {
  override name = 'FormError';
  readonly messageKey: MessageKey;
  readonly messageValues: KeyedMessage['values'];

  constructor({ key, values }: KeyedMessage) {
    super(key);
    this.messageKey = key;
    this.messageValues = values;
  }
}

/** Gives the parsed value, or throws what is wrong in words; the library's own error reads as JSON. */
export function parseOrThrow<Schema extends z.ZodType>(schema: Schema, input: unknown): z.output<Schema> {
  const parsed = parseOrError(schema, input);
  if (!parsed.ok) throw new FormError(parsed.error);
  return parsed.data;
}

function describeIssue(issue: Issue): KeyedMessage | undefined {
  const format = issue.code === 'invalid_format' ? issue.format : undefined;
  if (format === 'email') return message('errors.validation.email');
  if (format === 'url') return message('errors.validation.url');

  const field = FIELD_LABEL_KEYS.get(issue.path.findLast((part) => typeof part === 'string') ?? '');
  if (!field) return undefined;
  if (format === 'guid' || format === 'uuid') return message('errors.validation.selectOne', { field });

  switch (issue.code) {
    case 'invalid_type':
      // The library tells a missing value from a wrong one in its wording alone.
      return issue.message.endsWith('received undefined')
        ? message('errors.validation.required', { field })
        : undefined;
    case 'too_small':
      if (issue.origin === 'string') return message('errors.validation.required', { field });
      if (issue.origin === 'array') return ownMessage(issue);
      return message('errors.validation.atLeast', { field, min: String(issue.minimum) });
    case 'too_big':
      if (issue.origin === 'string') return message('errors.validation.tooLong', { field });
      return message('errors.validation.atMost', { field, max: String(issue.maximum) });
    case 'custom':
      return ownMessage(issue);
  }
}

/** A check's own message is a key of the catalogue; any other text shows as it stands. */
const ownMessage = (issue: Issue) => (issue.message ? message(issue.message as MessageKey) : undefined);

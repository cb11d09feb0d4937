/*
 * Gathers what the PDF of a safety form shows and hands it to makeReport, which draws it. The job
 * brings the business, its language and time zone, the customer and the address; the form brings
 * the questions. Each visible question becomes an entry whose answer is a text, a tick, a picture
 * or the note that there is none. Nothing is stored here: the caller gets the bytes.
 */
import type { Translator } from '@/i18n';
import { formatAddressOneLine, type PostalAddress } from '@/rules';
import { formatDate, formatDateTime } from '@/rules/date-text';
import { isSafetyFormFieldAnswered, type SafetyFormField, safetyFormProgress } from '@/rules/safety-form';
import { type Entry, makeReport } from '../report';
import { textsIn } from '../texts';
import type { MemberCall } from './frame';

/** A question with what only the report shows of it. */
export interface Question extends SafetyFormField {
  inputLabel?: string;
  gpsAccuracy?: number | null;
}

export interface FormRow {
  id: string;
  job_id: string;
  name: string;
  fields: Question[];
}

interface JobFacts {
  business: string;
  colour: string | null;
  language: string | null;
  zone: string | null;
  number: number | null;
  title: string;
  starts: string | null;
  customer: string | null;
  address: PostalAddress | null;
}

/** The form as its customer gets it, in the business's language. */
export async function makeSafetyFormPdf(call: MemberCall, form: FormRow): Promise<Uint8Array<ArrayBuffer>> {
  // Customer and property may be missing, hence the left joins. The query doesn't ask for the
  // business, so the form must already have been found for this caller.
  const [job] = await call.db.query<JobFacts>(
    `select b.name as business, b.primary_color as colour, b.language, b.timezone as zone, j.number, j.title,
       j.scheduled_start as starts, c.full_name as customer, p.address
     from jobs j join businesses b on b.id = j.business_id
     left join customers c on c.id = j.customer_id left join properties p on p.id = j.property_id
     where j.id = $1`,
    [form.job_id],
  );
  if (!job) throw new Error('The form has lost its job');
  const t = textsIn(job.language);
  // A business that has chosen no language reads its dates as most of the world does.
  const locale = job.language ?? 'en-GB';
  const zone = job.zone ?? 'UTC';
  // Without a start this stays null and drops out of the line below: job 12 called Boiler then
  // reads '#12, Boiler'.
  const day = job.starts && formatDate(job.starts, zone, locale);
  const facts = [
    {
      name: t('common.lookup.kinds.job'),
      value: [job.number && `#${job.number}`, job.title, day].filter(Boolean).join(', '),
    },
    { name: t('common.lookup.kinds.customer'), value: job.customer ?? '' },
    {
      name: t('documents.safetyForm.siteAddress'),
      value: formatAddressOneLine({ ...job.address, country: null }),
    },
  ];

  // Only a colour of six hex digits is passed on: '#1a2b3c' is, while '#fff' or an empty one
  // becomes null. Facts without a value are left out, so no bare heading is printed.
  return makeReport({
    business: job.business,
    colour: /^#[\da-f]{6}$/i.test(job.colour ?? '') ? job.colour : null,
    title: form.name,
    made: t('documents.safetyForm.generated', { when: formatDateTime(Date.now(), zone, locale) }),
    facts: facts.filter(({ value }) => value !== ''),
    entries: safetyFormProgress(form.fields).visibleFields.map((field: Question) => ({
      question: field.label,
      // Beside a short answer stands its unit; the hint of a long one has done its work.
      hint: field.type === 'input' ? field.inputLabel : undefined,
      answer: answerOf(call, field, t),
    })),
    page: (page, total) => t('documents.safetyForm.pageOf', { page, total }),
  });
}

/**
 * Kinds with their own words for a missing answer; the others share a general one.
 */
const NO_ANSWER = {
  checkbox: 'documents.safetyForm.notChecked',
  signature: 'documents.safetyForm.notSigned',
  photo: 'documents.safetyForm.noPhoto',
  gps: 'documents.safetyForm.noLocation',
} as const;

/** The texts of a checkbox bring a drawn box along, for documents that can only hold letters. */
const withoutBox = (text: string) => text.replace(/^\[.?\]\s*/, '');

function answerOf(call: MemberCall, field: Question, t: Translator): Entry['answer'] {
  // Must come first: below, a checkbox is printed as ticked without a look at its value, and a
  // yesno that isn't 'yes' reads as no.
  if (!isSafetyFormFieldAnswered(field)) {
    const key = field.type in NO_ANSWER ? NO_ANSWER[field.type as keyof typeof NO_ANSWER] : undefined;
    return { kind: 'none', text: withoutBox(t(key ?? 'documents.safetyForm.notAnswered')) };
  }
  switch (field.type) {
    case 'checkbox':
      return { kind: 'ticked', text: withoutBox(t('documents.safetyForm.checked')) };
    case 'yesno':
      return { kind: 'text', text: t(`documents.safetyForm.${field.yesNoValue === 'yes' ? 'yes' : 'no'}`) };
    case 'select':
      return { kind: 'text', text: field.selectValue ?? '' };
    case 'gps': {
      // Five decimals are about a metre on the ground. The accuracy is rounded, so 12.6 shows as
      // 13; a measured 0 is shown, and only a missing one is left out.
      const place = [field.gpsLat, field.gpsLng].map((degrees) => degrees?.toFixed(5)).join(', ');
      const metres = field.gpsAccuracy == null ? null : Math.round(field.gpsAccuracy);
      const accuracy = metres === null ? '' : ` ${t('documents.safetyForm.accuracy', { metres })}`;
      return { kind: 'text', text: place + accuracy };
    }
    case 'signature': {
      // The drawing is a data URL, of which only the part after the comma is base64. Without a
      // comma there are no bytes, and picture falls back to its text.
      const [, drawn = ''] = field.signatureData?.split(',') ?? [];
      return picture('signature', Buffer.from(drawn, 'base64'), t);
    }
    case 'photo':
      return picture('photo', call.storage.get('safety-form-photos', field.photoStoragePath ?? '')?.bytes, t);
    default:
      return { kind: 'text', text: field.inputValue?.trim() ?? '' };
  }
}

/** Only these two kinds can be printed; of any other the report says that it is there. */
function picture(kind: 'photo' | 'signature', bytes: Uint8Array | undefined, t: Translator): Entry['answer'] {
  // The first bytes decide, not a file name or a stored type: FF D8 opens a JPEG, 89 50 a PNG.
  // With no bytes at all both are false, so a photo gone from storage gets the text as well.
  const isJpeg = bytes?.[0] === 0xff && bytes[1] === 0xd8;
  const isPng = bytes?.[0] === 0x89 && bytes[1] === 0x50;
  if (bytes && (isJpeg || isPng)) return { kind, bytes };
  const isSigned = kind === 'signature';
  return {
    kind: 'text',
    text: t(isSigned ? 'safetyForms.editor.showWhenSigned' : 'safetyForms.jobCard.photoOnFile'),
  };
}

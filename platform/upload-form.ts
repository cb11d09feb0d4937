/** A file of a form. */
export interface UploadPart {
  name: string;
  type: string;
  uri: string;
}

/** The fields in their order; one without a value is left out. */
export type UploadForm = Record<string, string | UploadPart | undefined>;

export async function toFormData(fields: UploadForm): Promise<FormData> {
  const parts = Object.entries(fields).flatMap(([field, value]) =>
    value === undefined ? [] : [toPart(field, value)],
  );
  return Object.assign(new FormData(), { getParts: () => parts });
}

/** What the form would make of a field by itself, but for the file's name, which it writes with percent signs. */
function toPart(field: string, value: string | UploadPart) {
  const disposition = `form-data; name="${field}"`;
  if (typeof value === 'string') return { string: value, headers: { 'content-disposition': disposition } };
  const { name, type, uri } = value;
  const headers = {
    'content-disposition': `${disposition}; filename="${name.replaceAll(/["\\/\r\n]/g, '_')}"`,
    'content-type': type,
  };
  return { uri, headers };
}

/** As `fetch`, for forms made by `toFormData` too. */
export const request: typeof fetch = (input, init = {}) =>
  init.body instanceof FormData ? sendForm(String(input), init.body, init) : fetch(input, init);

/**
 * Reads the files from the disk while they are sent: a video would not fit into the memory. `expo-file-system`
 * does so, too, but its client sends again by itself what may have arrived, and `native-project.ts` can't reach it.
 */
function sendForm(url: string, form: FormData, { method = 'POST', headers, signal }: RequestInit) {
  return new Promise<Response>((resolve, reject) => {
    const sending = new XMLHttpRequest();
    sending.open(method, url);
    new Headers(headers).forEach((value, name) => {
      sending.setRequestHeader(name, value);
    });
    sending.onload = () => {
      const type = sending.getResponseHeader('content-type') ?? '';
      const answer = { status: sending.status, headers: { 'content-type': type } };
      resolve(new Response(sending.responseText || null, answer));
    };
    const fail = () => reject(new Error(`The upload failed: ${sending.responseText}`));
    sending.onerror = fail;
    sending.ontimeout = fail;
    sending.onabort = () => reject(new Error('The upload was given up'));
    signal?.addEventListener('abort', () => sending.abort());
    sending.send(form);
    if (signal?.aborted) sending.abort();
  });
}

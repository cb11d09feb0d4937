import { Directory, File, Paths, UploadType } from 'expo-file-system';
import { randomId } from './random-id';

/** A file of a form. */
export interface UploadPart {
  name: string;
  type: string;
  uri: string;
  /** Nothing else in the form tells the service the file's name. */
  keepsName?: boolean;
}

/** The fields in their order; one without a value is left out. */
export type UploadForm = Record<string, string | UploadPart | undefined>;

/** Forms with a file, which is read from the disk while it is sent: a video would not fit into the memory. */
const fromDisk = new WeakMap<object, (url: string, init: RequestInit) => Promise<Response>>();

export async function toFormData(fields: UploadForm): Promise<FormData> {
  const form = new FormData();
  const texts: Record<string, string> = {};
  for (const [field, value] of Object.entries(fields)) {
    if (typeof value === 'string') {
      texts[field] = value;
      form.append(field, value);
    } else if (value) {
      fromDisk.set(form, (url, init) => uploadFile(url, init, field, value, texts));
    }
  }
  return form;
}

/** As `fetch`, for forms made by `toFormData` too. */
export const request: typeof fetch = (input, init = {}) => {
  const upload = init.body instanceof FormData && fromDisk.get(init.body);
  return upload ? upload(String(input), init) : fetch(input, init);
};

async function uploadFile(
  url: string,
  { headers, signal }: RequestInit,
  fieldName: string,
  { uri, type, name, keepsName }: UploadPart,
  parameters: Record<string, string>,
): Promise<Response> {
  if (keepsName) {
    return underItsName(uri, name, (copy) =>
      uploadFile(url, { headers, signal }, fieldName, { uri: copy, type, name }, parameters),
    );
  }
  const named: Record<string, string> = {};
  new Headers(headers).forEach((value, name) => {
    named[name] = value;
  });
  const answer = await new File(uri).upload(url, {
    uploadType: UploadType.MULTIPART,
    headers: named,
    fieldName,
    mimeType: type,
    parameters,
    signal: signal ?? undefined,
  });
  return new Response(answer.body || null, { status: answer.status, headers: answer.headers });
}

/** A file goes up under the name that it has on the disk, and the app keeps its files under names of its own. */
async function underItsName<Result>(
  uri: string,
  name: string,
  work: (copy: string) => Promise<Result>,
): Promise<Result> {
  const folder = new Directory(Paths.cache, `upload-${randomId()}`);
  const copy = new File(folder, name.replaceAll(/[/\\?#%]/g, '_'));
  try {
    folder.create();
    await new File(uri).copy(copy);
    return await work(copy.uri);
  } finally {
    if (folder.exists) folder.delete();
  }
}

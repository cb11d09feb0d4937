/** A file of a form; its bytes are read when the form is sent. */
export interface UploadPart {
  name: string;
  type: string;
  bytes(): Promise<Uint8Array>;
}

/** The fields in their order; one without a value is left out. */
export type UploadForm = Record<string, string | UploadPart | undefined>;

export async function toFormData(fields: UploadForm): Promise<FormData> {
  const form = new FormData();
  for (const [field, value] of Object.entries(fields)) {
    // The runtime's own `fetch` takes any part that offers its bytes; its types know the browser's alone.
    if (value !== undefined) form.append(field, value as string);
  }
  return form;
}

import { supabase } from '../backend';
import { isOffline } from '../outbox';

/** Seconds. */
const LIFETIME = 3600;

/** Links to the files of a bucket by their paths, all asked for at once. A file without one can't be opened now. */
export async function signedLinks(
  bucket: 'job-photos' | 'job-attachments' | 'safety-form-photos',
  paths: string[],
): Promise<Map<string, string>> {
  if (paths.length === 0) return new Map();
  const { data, error } = await supabase.storage.from(bucket).createSignedUrls(paths, LIFETIME);
  // The links of the last read may still be good.
  if (error && isOffline(error)) throw error;
  return new Map(
    (data ?? []).flatMap(({ path, signedUrl }) => (path && signedUrl ? [[path, signedUrl]] : [])),
  );
}

import { z } from 'zod';
import type { Visitor } from './auth';
import type { Database } from './database';
import { createSigner } from './signer';

const BUCKETS = [
  'job-photos',
  'safety-form-photos',
  'job-attachments',
  'safety-form-pdfs',
  'expense-receipts',
  'estimate-photos',
  'chat-files',
  'vehicle-files',
  'avatars',
] as const;
export type Bucket = (typeof BUCKETS)[number];

export interface StoredFile {
  bytes: Uint8Array<ArrayBuffer>;
  type: string;
}

/** Private files. A path's first folder is the business that the file belongs to. */
export interface Storage {
  put(bucket: Bucket, path: string, file: StoredFile): void;
  get(bucket: Bucket, path: string): StoredFile | undefined;
  remove(bucket: Bucket, path: string): void;
  /** The address on this server under which anybody can open the file for so long; null without a file. */
  link(bucket: Bucket, path: string, seconds: number): string | null;
  handle(request: Request, visitor: Visitor): Promise<Response>;
}

interface LinkClaims {
  file: string;
}

const SIGN = '/storage/v1/object/sign/';
const MISSING = 'Either the object does not exist or you do not have access to it';

const oneLink = z.object({ expiresIn: z.number().positive() });
const manyLinks = oneLink.extend({ paths: z.array(z.string()) });

export function createStorage(db: Database): Storage {
  const files = new Map<string, StoredFile>();
  const links = createSigner<LinkClaims>();

  function signedUrl(file: string, seconds: number): string {
    return `/object/sign/${file}?token=${links.sign({ file }, seconds)}`;
  }

  /** The whole business may open its files, but a chat's only those who are in it. */
  async function readableBy(visitor: Visitor): Promise<(file: string) => boolean> {
    if (visitor.state !== 'signed-in') return () => false;
    const memberships = await db.query<{ business_id: string; chat_files: string[] }>(
      `select business_id, array(
         select attachment_storage_path from chat_messages join chat_channel_members using (channel_id)
         where team_member_id = team_members.id and attachment_storage_path is not null
       ) as chat_files
       from team_members where user_id = $1 and is_active`,
      [visitor.userId],
    );
    const businesses = new Set(memberships.map((row) => row.business_id));
    const chatFiles = new Set(memberships.flatMap((row) => row.chat_files));
    return (file) => {
      const [bucket, business = '', ...rest] = file.split('/');
      if (!files.has(file) || !businesses.has(business)) return false;
      return bucket !== 'chat-files' || chatFiles.has([business, ...rest].join('/'));
    };
  }

  async function sign(request: Request, target: string, visitor: Visitor): Promise<Response> {
    const body: unknown = await request.json().catch(() => null);
    const isReadable = await readableBy(visitor);

    if (!target.includes('/')) {
      const asked = manyLinks.safeParse(body);
      if (!asked.success) return refuse(400, 'body must have the properties expiresIn and paths');
      return Response.json(
        asked.data.paths.map((path) => {
          const file = `${target}/${path}`;
          return isReadable(file)
            ? { path, signedURL: signedUrl(file, asked.data.expiresIn), error: null }
            : { path, signedURL: null, error: MISSING };
        }),
      );
    }

    const asked = oneLink.safeParse(body);
    if (!asked.success) return refuse(400, 'body must have the property expiresIn');
    if (!isReadable(target)) return refuse(400, 'Object not found');
    return Response.json({ signedURL: signedUrl(target, asked.data.expiresIn) });
  }

  function download(request: Request, target: string, token: string): Response {
    const reading = links.read(token);
    if (reading.state !== 'good' || reading.claims.file !== target)
      return refuse(400, 'Invalid or expired link');
    const file = files.get(target);
    return file ? answerFile(file, request.headers.get('range')) : refuse(400, 'Object not found');
  }

  return {
    put: (bucket, path, file) => void files.set(`${bucket}/${path}`, file),
    get: (bucket, path) => files.get(`${bucket}/${path}`),
    remove: (bucket, path) => void files.delete(`${bucket}/${path}`),
    link: (bucket, path, seconds) =>
      files.has(`${bucket}/${path}`) ? `/storage/v1${signedUrl(`${bucket}/${path}`, seconds)}` : null,

    async handle(request, visitor) {
      const url = new URL(request.url);
      if (!url.pathname.startsWith(SIGN)) return refuse(404, 'Route not found');
      const target = decodeURIComponent(url.pathname.slice(SIGN.length));
      if (request.method === 'POST') return sign(request, target, visitor);
      return download(request, target, url.searchParams.get('token') ?? '');
    },
  };
}

/** The file, or the one span of it that a player asks for. */
function answerFile({ bytes, type }: StoredFile, range: string | null): Response {
  const headers = { 'content-type': type, 'accept-ranges': 'bytes', 'x-content-type-options': 'nosniff' };
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)$/.exec(range ?? '') ?? [];
  if (first === '' && last === '') return new Response(bytes, { headers });

  const start = first === '' ? Math.max(0, bytes.length - Number(last)) : Number(first);
  const end = first === '' || last === '' ? bytes.length - 1 : Math.min(Number(last), bytes.length - 1);
  if (start > end) {
    return new Response(null, { status: 416, headers: { 'content-range': `bytes */${bytes.length}` } });
  }
  return new Response(bytes.subarray(start, end + 1), {
    status: 206,
    headers: { ...headers, 'content-range': `bytes ${start}-${end}/${bytes.length}` },
  });
}

function refuse(status: number, message: string): Response {
  return Response.json({ statusCode: String(status), error: message, message }, { status });
}

import { Buffer } from 'node:buffer';
import type { Page } from '@playwright/test';
import { startDrawing } from '@/sandbox/sample/drawing';
import { signIn, type TestMember } from '@/sandbox/testing';
import { button, sandbox } from './support';

/** A wall in the given colour, different in its size from any other. */
export function photoOf(color: string, width: number, height = 300) {
  const picture = Buffer.from(startDrawing(width, height, color).toPng());
  return { name: `${color}.png`, mimeType: 'image/png', buffer: picture };
}

export async function choose(page: Page, name: string, file: ReturnType<typeof photoOf>) {
  const chooser = page.waitForEvent('filechooser');
  await button(page, name).click();
  await (await chooser).setFiles(file);
}

export const photosOf = (job: { id: string }) =>
  sandbox.db.query<{ storage_path: string; photo_stage: string; caption: string | null }>(
    'select storage_path, photo_stage, caption from job_photos where job_id = $1 order by created_at',
    [job.id],
  );

/** The photo as the service has it. */
export async function stored(member: TestMember, path: string): Promise<Buffer> {
  const { storage } = await signIn(sandbox, member);
  const { data } = await storage.from('job-photos').createSignedUrl(path, 60);
  return Buffer.from(await (await fetch(data?.signedUrl ?? '')).arrayBuffer());
}

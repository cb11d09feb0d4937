import { z } from 'zod';
import { message } from '@/i18n';
import type { WorkflowStage } from '@/rules';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
import { badRequest, Refusal } from './refusal';

/** The job's way through its workflow, and who signed it off. */
export const fieldWorkRoutes: Route[] = [
  ['POST', '/jobs/:jobId/stage', 'jobs:write', changeStage],
  ['POST', '/jobs/:jobId/signature', 'jobs:write', keepSignature],
];

const stageChange = z.object({ stageKey: z.string(), expectedStageKey: z.string().optional() });

async function changeStage(call: MemberCall) {
  const { stageKey, expectedStageKey } = await readBody(call, stageChange);
  if (stageKey === '') throw badRequest('errors.mobileApi.stageRequired');
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const [trade] = await sql.query<{ workflow_stages: WorkflowStage[] | null }>(
      `select workflow_stages from trade_configs where id = $1`,
      [job.trade_config_id],
    );
    const stages = trade?.workflow_stages ?? [];
    if (expectedStageKey && expectedStageKey !== job.workflow_stage_key) {
      const current = stages.find((stage) => stage.key === job.workflow_stage_key);
      const values = { stage: current?.label ?? job.workflow_stage_key };
      throw new Refusal(409, message('errors.mobileApi.stageSuperseded', values));
    }
    if (!stages.some((stage) => stage.key === stageKey)) {
      throw new Refusal(400, `This job's workflow has no stage "${stageKey}".`);
    }
    await sql.query(`update jobs set workflow_stage_key = $2 where id = $1`, [job.id, stageKey]);
  });
}

const signature = z.object({
  role: z.enum(['customer', 'technician']),
  name: z.string(),
  signatureData: z.string(),
});

async function keepSignature(call: MemberCall) {
  const { role, name, signatureData } = await readBody(call, signature);
  if (name.trim() === '' || !signatureData.startsWith('data:image/png;base64,')) {
    throw badRequest('errors.jobs.signatureNameAndDrawing');
  }
  const job = await findJob(call);
  await call.db.query(
    `update jobs set ${role}_signature_name = $2, ${role}_signature_data = $3, ${role}_signed_at = now()
     where id = $1`,
    [job.id, name.trim(), signatureData],
  );
}

import { useT } from '@/data/translation';
import { type Palette, Tag } from '@/ui';
import type { ResolvedStage } from './workflow-stages';

interface StageChipProps {
  stage: ResolvedStage | undefined;
  /** Stands in for the label of a stage that the workflow doesn't know. */
  fallbackKey: string;
  palette: Palette;
}

export function StageChip({ stage, fallbackKey, palette }: StageChipProps) {
  const t = useT();
  const label = stage?.label ?? fallbackKey;
  return (
    <Tag palette={palette} label={label} color={stage?.color} spoken={`${t('jobs.stageLabel')}: ${label}`} />
  );
}

import { useT } from '@/data/translation';
import { Button, type Palette } from '@/ui';
import { ButtonPair } from '../button-pair';

interface AttachButtonsProps {
  palette: Palette;
  label: string;
  busy: boolean;
  disabled: boolean;
  onPress: () => void;
  onCancel: () => void;
}

/** The end of each way to put a list on the job. */
export function AttachButtons({ palette, label, busy, disabled, onPress, onCancel }: AttachButtonsProps) {
  const t = useT();
  return (
    <ButtonPair>
      <Button
        variant="quiet"
        size="small"
        palette={palette}
        label={t('common.cancel')}
        onPress={onCancel}
        style={{ flex: 1 }}
      />
      <Button
        size="small"
        palette={palette}
        label={label}
        busy={busy}
        disabled={disabled}
        onPress={onPress}
        style={{ flex: 1 }}
      />
    </ButtonPair>
  );
}

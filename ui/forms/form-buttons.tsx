import { useEffect, useRef } from 'react';
import { type HostInstance, View } from 'react-native';
import { useT } from '@/data/translation';
import { bringIntoSight } from '@/platform/in-sight';
import { Button } from '../button';
import { type Palette, textIsLarge, touch } from '../theme/theme';

interface FormButtonsProps {
  palette: Palette;
  /** What the button says that sends the form. */
  label: string;
  busy?: boolean;
  disabled?: boolean;
  onPress: () => void;
  onCancel: () => void;
}

/** The end of a form that has opened in its page: the way out of it, and the way on. Its first field has `autoFocus`. */
export function FormButtons({ palette, onCancel, ...send }: FormButtonsProps) {
  const t = useT();
  const end = useRef<HostInstance>(null);
  useEffect(() => bringIntoSight(end.current), []);
  const half = { flexGrow: 1, flexShrink: 1, flexBasis: textIsLarge() ? '100%' : 120 } as const;
  return (
    <View ref={end} style={{ flexDirection: 'row', flexWrap: 'wrap', gap: touch.gap }}>
      <Button
        variant="quiet"
        size="small"
        palette={palette}
        label={t('common.cancel')}
        // A failure would have no place to stand.
        disabled={send.busy}
        style={half}
        onPress={onCancel}
      />
      <Button size="small" palette={palette} style={half} {...send} />
    </View>
  );
}

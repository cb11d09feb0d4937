import { useState } from 'react';
import { View } from 'react-native';
import { useT } from '@/data/translation';
import { normaliseBarcode } from '@/rules';
import { Button, Field, Sheet, spacing } from '@/ui';
import type { ScannerProps } from './scanner-view';

/** Where no camera reads codes: a field for one. A reader that types like a keyboard ends it with "return". */
export function TypedCode({ palette, label, onScan, onClose }: ScannerProps) {
  const t = useT();
  const [typed, setTyped] = useState('');
  const code = normaliseBarcode(typed);
  function deliver() {
    if (!code) return;
    onScan(code);
    onClose();
  }
  return (
    <Sheet visible palette={palette} label={label} onClose={onClose}>
      <View style={{ gap: spacing.md }}>
        <Field
          palette={palette}
          label={t('materials.barcode')}
          value={typed}
          onChangeText={setTyped}
          autoFocus
          autoCapitalize="characters"
          autoCorrect={false}
          autoComplete="off"
          onSubmitEditing={deliver}
        />
        <Button palette={palette} label={t('common.period.apply')} disabled={!code} onPress={deliver} />
      </View>
    </Sheet>
  );
}

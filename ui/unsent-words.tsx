import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { copyText } from '@/platform/clipboard';
import { Button } from './button';
import { Card } from './card';
import { describeError } from './errors';
import { type Palette, type } from './theme';
import { useToast } from './toast';

interface UnsentWordsProps {
  palette: Palette;
  /** What it was to become, if not a message. */
  title?: string;
  text: string;
  onDiscard: () => void;
}

/** What the member had typed where nothing can be sent any more. */
export function UnsentWords({ palette, title, text, onDiscard }: UnsentWordsProps) {
  const t = useT();
  const { showToast } = useToast();
  if (text.trim() === '') return null;
  const copy = () =>
    copyText(text).then(
      () => showToast({ title: t('common.copied'), variant: 'success' }),
      (error) => showToast({ title: t('common.copy'), description: describeError(error), variant: 'error' }),
    );
  return (
    <Card palette={palette} title={title ?? t('mobile.message.notSent')}>
      <Text selectable style={[type.body, { color: palette.foreground }]}>
        {text}
      </Text>
      <Button variant="quiet" palette={palette} label={t('common.copy')} onPress={() => void copy()} />
      <Button variant="quiet" palette={palette} label={t('mobile.waiting.discard')} onPress={onDiscard} />
    </Card>
  );
}

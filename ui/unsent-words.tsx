import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { Button } from './button';
import { Card } from './card';
import { CopyButton } from './copy-button';
import { type Palette, type } from './theme/theme';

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
  if (text.trim() === '') return null;
  return (
    <Card palette={palette} title={title ?? t('mobile.message.notSent')}>
      <Text selectable style={[type.body, { color: palette.foreground }]}>
        {text}
      </Text>
      <CopyButton palette={palette} text={text} />
      <Button variant="quiet" palette={palette} label={t('mobile.waiting.discard')} onPress={onDiscard} />
    </Card>
  );
}

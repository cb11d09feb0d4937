import type { ComponentProps } from 'react';
import { describeError } from '@/data/describe-error';
import { useT } from '@/data/translation';
import { copyText } from '@/platform/clipboard';
import { Button } from './button';
import { useToast } from './toast';

interface CopyButtonProps extends Pick<ComponentProps<typeof Button>, 'palette' | 'size' | 'inline'> {
  text: string;
}

/** Lets the member take a text elsewhere. */
export function CopyButton({ text, ...look }: CopyButtonProps) {
  const t = useT();
  const { showToast } = useToast();

  async function copy() {
    try {
      await copyText(text);
      showToast({ title: t('common.copied'), variant: 'success' });
    } catch {
      // The device gives its reasons in its own words.
      showToast({ title: t('common.copy'), description: describeError(), variant: 'error' });
    }
  }

  return <Button variant="quiet" {...look} label={t('common.copy')} onPress={() => void copy()} />;
}

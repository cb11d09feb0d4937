import { Stack, useRouter } from 'expo-router';
import { useT } from '@/data/translation';
import { Button, EmptyState, Screen, usePalette } from '@/ui';

/** For an address that leads nowhere. */
export function NotFoundScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  return (
    <Screen palette={palette} centred>
      <Stack.Screen options={{ title: t('common.notFoundPage.title') }} />
      <EmptyState
        palette={palette}
        title={t('common.notFoundPage.title')}
        body={t('common.notFoundPage.body')}
        action={
          <Button
            palette={palette}
            label={t('common.notFoundPage.home')}
            onPress={() => router.replace('/')}
          />
        }
      />
    </Screen>
  );
}

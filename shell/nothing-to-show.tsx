import { View } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { Button, Notice, Screen, spacing, usePalette } from '@/ui';

/** For a role that opens none of the screens. */
export function NothingToShow() {
  const palette = usePalette();
  const t = useT();
  const { membership, signOut } = useSession();
  const role = membership?.roleName;
  return (
    <Screen palette={palette} scroll centred>
      <Notice
        palette={palette}
        title={t('mobile.noRole.title')}
        body={role ? t('mobile.noRole.bodyNamed', { role }) : t('mobile.noRole.body')}
      >
        <View style={{ marginTop: spacing.lg }}>
          <Button variant="quiet" palette={palette} label={t('mobile.noAccess.signOut')} onPress={signOut} />
        </View>
      </Notice>
    </Screen>
  );
}

import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { Button, usePalette, useSignOut } from '@/ui';
import { FullScreenNotice } from './full-screen-notice';

/** For a role that opens none of the screens. */
export function NothingToShow() {
  const palette = usePalette();
  const t = useT();
  const { membership } = useSession();
  const signOut = useSignOut();
  const role = membership?.roleName;
  return (
    <FullScreenNotice
      palette={palette}
      title={t('mobile.noRole.title')}
      body={role ? t('mobile.noRole.bodyNamed', { role }) : t('mobile.noRole.body')}
    >
      <Button variant="quiet" palette={palette} label={t('mobile.noAccess.signOut')} {...signOut} />
    </FullScreenNotice>
  );
}

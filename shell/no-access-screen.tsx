import { useMutation } from '@tanstack/react-query';
import { type SessionProblem, useSession } from '@/data/session';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Button, RefreshControl, usePalette, useSignOut } from '@/ui';
import { FullScreenNotice } from './full-screen-notice';

interface Explanation {
  title: MessageKey;
  body: MessageKey;
  /** Whether another look may find that it has passed. */
  canPass: boolean;
}

const EXPLANATIONS: Record<SessionProblem, Explanation> = {
  'no-membership': {
    title: 'mobile.noAccess.noMembershipTitle',
    body: 'mobile.noAccess.noMembershipBody',
    canPass: true,
  },
  suspended: {
    title: 'mobile.noAccess.suspendedTitle',
    body: 'mobile.noAccess.suspendedBody',
    canPass: false,
  },
  unavailable: {
    title: 'mobile.noAccess.unavailableTitle',
    body: 'mobile.noAccess.unavailableBody',
    canPass: true,
  },
};

/** Why a signed-in member can't use the app. The route guard leaves it when that has changed. */
export function NoAccessScreen() {
  const palette = usePalette();
  const t = useT();
  const { problem, refresh } = useSession();
  const signOut = useSignOut();
  const anotherLook = useMutation({ mutationFn: refresh });
  const lookAgain = () => anotherLook.mutate();
  const { title, body, canPass } = EXPLANATIONS[problem ?? 'unavailable'];
  return (
    <FullScreenNotice
      palette={palette}
      title={t(title)}
      body={t(body)}
      refreshControl={
        canPass ? (
          <RefreshControl palette={palette} refreshing={anotherLook.isPending} onRefresh={lookAgain} />
        ) : undefined
      }
    >
      {canPass && (
        <Button
          palette={palette}
          label={t('mobile.noAccess.tryAgain')}
          busy={anotherLook.isPending}
          onPress={lookAgain}
        />
      )}
      <Button variant="quiet" palette={palette} label={t('mobile.noAccess.signOut')} {...signOut} />
    </FullScreenNotice>
  );
}

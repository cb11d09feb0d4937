import { useEffect, useEffectEvent, useSyncExternalStore } from 'react';
import { useIsOnline } from '@/data/connectivity';
import { drafts } from '@/data/sending/draft-store';
import type { PlaceName } from '@/data/sending/places';
import { useSession } from '@/data/session';
import type { Position } from '@/platform/location';
import { useKeptAnswer } from './kept-answer';
import { useAnswerSafetyFormLocation } from './safety-forms';

/** Where the member stood when a form asked for it, until the service knows. */
export function useKeptLocation(formId: string, fieldId: string, jobId: string) {
  const { mutateAsync, error } = useAnswerSafetyFormLocation(jobId);
  const place: PlaceName = `safety-location:${formId}:${fieldId}:${jobId}`;
  const kept = useKeptAnswer<Position>(place, (fix) => mutateAsync({ formId, fieldId, ...fix }));
  return { ...kept, error };
}

/** Sends what was found without a signal once there is one, whatever page is open by then. */
export function KeptLocations() {
  const userId = useSession().session?.user.id;
  const all = useSyncExternalStore(drafts.subscribe, drafts.now);
  return all
    .filter((draft) => draft.userId === userId && draft.place.startsWith('safety-location:'))
    .map(({ place }) => <KeptLocation key={place} place={place} />);
}

function KeptLocation({ place }: { place: string }) {
  const [, formId = '', fieldId = '', jobId = ''] = place.split(':');
  const { waits, send } = useKeptLocation(formId, fieldId, jobId);
  const isOnline = useIsOnline();
  const sendAgain = useEffectEvent(() => waits && void send());
  useEffect(() => {
    if (isOnline) sendAgain();
  }, [isOnline]);
  return null;
}

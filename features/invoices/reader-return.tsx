import { useQueryClient } from '@tanstack/react-query';
import { useLocalSearchParams, useRouter } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { useSession } from '@/data/session';
import { useMay } from '@/data/use-may';
import { launchLink, watchLinks } from '@/platform/links';
import { Loading, Screen, usePalette, useToast } from '@/ui';
import {
  forgetOldStarts,
  invoiceOfReturn,
  isReaderCallback,
  openTill,
  rememberReaderCallback,
  settleReaderPayments,
} from './reader-payments';

/** Hears of every payment that comes back from the reader's app, and settles it once somebody is in who may. */
export function ReaderPaymentReturn() {
  const client = useQueryClient();
  const { showToast } = useToast();
  const { session, membership, problem, mfaPending } = useSession();
  const mayTakeMoney = useMay('payments:process');
  const isIn = mayTakeMoney && !problem && !mfaPending;
  const userId = session?.user.id;
  const businessId = membership?.businessId;

  useEffect(() => {
    void launchLink()
      .then(takeUp)
      .then(forgetOldStarts)
      .catch((error) => console.warn('[card reader] the launch link could not be read', error));
    return watchLinks((link) => void takeUp(link));
  }, []);

  useEffect(() => {
    if (isIn && userId && businessId) return openTill({ userId, businessId, client, showToast });
  }, [isIn, userId, businessId, client, showToast]);

  return null;
}

async function takeUp(link: string | null): Promise<void> {
  if (!link || !isReaderCallback(link)) return;
  await rememberReaderCallback(link);
  void settleReaderPayments();
}

/** Where the reader's app comes back to: the way on to the invoice. */
export function SumUpReturn() {
  const palette = usePalette();
  const router = useRouter();
  const values = Object.values(useLocalSearchParams());
  const goOn = useEffectEvent((invoiceId: string | undefined) =>
    invoiceId ? router.dismissTo(`/invoice/${invoiceId}`) : router.replace('/'),
  );
  const find = useEffectEvent(() => invoiceOfReturn(values));
  useEffect(() => {
    let isOpen = true;
    void find().then((invoiceId) => isOpen && goOn(invoiceId));
    return () => {
      isOpen = false;
    };
  }, []);
  return (
    <Screen palette={palette} centred>
      <Loading palette={palette} />
    </Screen>
  );
}

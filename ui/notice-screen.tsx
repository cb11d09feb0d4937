import type { ReactNode } from 'react';
import { type ReadState, readProblem } from '@/data/read-problem';
import { useT } from '@/data/translation';
import { Button } from './button';
import { describeError } from './errors';
import { Loading, Notice } from './notice';
import { Screen } from './screen';
import type { Palette } from './theme';

interface NoticeScreenProps {
  palette: Palette;
  title: string;
  body: string;
  children?: ReactNode;
}

/** A page that has nothing to show but why. */
export function NoticeScreen({ palette, ...notice }: NoticeScreenProps) {
  return (
    <Screen palette={palette} centred>
      <Notice palette={palette} {...notice} />
    </Screen>
  );
}

/** Stands in for a screen that the member's role does not include. */
export function NotYourJob({ palette, why }: { palette: Palette; why: string }) {
  const t = useT();
  return <NoticeScreen palette={palette} title={t('mobile.jobTime.notYourJob')} body={why} />;
}

interface MissingRecordProps {
  palette: Palette;
  read: ReadState & { refetch: () => Promise<unknown> };
  couldNotLoad: string;
  notHere: string;
  notHereBody: string;
}

/** The page of a record that is on its way, could not be read, or does not exist. */
export function MissingRecord({ palette, read, couldNotLoad, notHere, notHereBody }: MissingRecordProps) {
  const t = useT();
  const problem = readProblem(read);
  if (problem) {
    return (
      <NoticeScreen palette={palette} title={couldNotLoad} body={describeError(problem)}>
        <Button palette={palette} label={t('common.errorPage.retry')} onPress={() => void read.refetch()} />
      </NoticeScreen>
    );
  }
  if (read.isPending) {
    return (
      <Screen palette={palette} centred>
        <Loading palette={palette} />
      </Screen>
    );
  }
  return <NoticeScreen palette={palette} title={notHere} body={notHereBody} />;
}

import { Notice } from './notice';
import { Screen } from './screen';
import type { Palette } from './theme/theme';

interface NoticeScreenProps {
  palette: Palette;
  title: string;
  body: string;
}

/** A page that has nothing to show but why. */
export function NoticeScreen({ palette, ...notice }: NoticeScreenProps) {
  return (
    <Screen palette={palette} centred>
      <Notice palette={palette} {...notice} />
    </Screen>
  );
}

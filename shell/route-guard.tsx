import {
  Stack,
  ThemeProvider,
  useCanGoBack,
  useNavigationContainerRef,
  useRouter,
  useSegments,
} from 'expo-router';
import { type ReactNode, useEffect } from 'react';
import { Platform, StyleSheet, View } from 'react-native';
import { useSession } from '@/data/session';
import { doubtRights } from '@/data/session/rights';
import { useT } from '@/data/translation';
import { IconButton, Loading, usePalette, useWayBack } from '@/ui';
import { BiometricLock } from './biometric-lock';
import { isOpen, redirectFor } from './guard-rules';
import { HeaderBar } from './header-bar';
import { headerTitleStyle, navigationTheme } from './navigation-theme';
import { useReleaseSplash } from './splash';

/** Every route of the app, each behind what the session allows. */
export function RouteGuard() {
  const palette = usePalette();
  const session = useSession();
  const segments = useSegments();
  const router = useRouter();
  const canGoBack = useCanGoBack();
  // "/" has nothing to show: it only leads to the first screen.
  useReleaseSplash(!session.loading && segments[0] !== undefined);

  useEffect(() => {
    const target = redirectFor(session, segments[0]);
    if (!target) return;
    // What is left below would still belong to whoever was signed in before.
    if (router.canDismiss()) router.dismissAll();
    router.replace(target);
  }, [session, segments, router]);

  const navigation = useNavigationContainerRef();
  // Whatever page comes to the front may need a right that the member has no longer.
  useEffect(() => navigation.addListener('state', doubtRights), [navigation]);

  const settled =
    !session.loading && redirectFor(session, segments[0]) === null && isOpen(session, segments[0]);
  return (
    <ThemeProvider value={navigationTheme(palette)}>
      {!session.loading && (
        <Stack
          screenLayout={({ route, children }) => <Members segment={route.name}>{children}</Members>}
          screenOptions={{
            headerShown: false,
            headerShadowVisible: false,
            headerTitleStyle: headerTitleStyle(),
            headerLeft: canGoBack ? undefined : () => <BackButton />,
            // The phone has a header of its own.
            header:
              Platform.OS === 'web'
                ? ({ options }) => (
                    <HeaderBar palette={palette} title={options.title} back={<BackButton />}>
                      {options.headerRight?.({})}
                    </HeaderBar>
                  )
                : undefined,
          }}
        />
      )}
      {session.session && !session.mfaPending && <BiometricLock />}
      {!settled && (
        <View style={[StyleSheet.absoluteFill, { backgroundColor: palette.background }]}>
          <Loading palette={palette} />
        </View>
      )}
    </ThemeProvider>
  );
}

/** Withholds a page until the member is fully in, so that no page has to think of who opens its address. */
function Members({ segment, children }: { segment: string; children: ReactNode }) {
  const session = useSession();
  return isOpen(session, segment.split('/')[0]) ? children : null;
}

/** A screen that was opened by its address has nothing to go back to but the start. */
function BackButton() {
  const palette = usePalette();
  const t = useT();
  const goBack = useWayBack('/');
  return (
    <IconButton
      palette={palette}
      icon="arrow-back"
      size={24}
      color={palette.foreground}
      label={t('common.back')}
      onPress={goBack}
    />
  );
}

import { useEffect } from 'react';
import { beginData, DataProvider } from '@/data/data-provider';
import { beginErrorReports, useErrorReporter } from '@/data/error-reports';
import { beginSession, SessionProvider, useSession } from '@/data/session';
import { ReaderPaymentReturn } from '@/features/invoices/reader-return';
import { KeptLocations } from '@/features/jobs/forms/kept-location';
import { WarmCache } from '@/features/jobs/warm-cache';
import { DrawingErrors } from '@/platform/drawing-errors';
import { loadIcons } from '@/platform/icon';
import { setPageLanguage } from '@/platform/page-language';
import { StatusBar } from '@/platform/status-bar';
import { ThemeProvider, ToastProvider, usePalette } from '@/ui';
import { AppFrame } from './app-frame';
import { PushProvider } from './push-provider';
import { holdSplash } from './splash';
import { UpdateGate } from './update-gate';

beginErrorReports();
holdSplash();
loadIcons();
void beginData();
beginSession();

/** The app around its routes: from the device inwards, each layer stands on the one outside it. */
export function RootLayout() {
  useErrorReporter();
  return (
    <DrawingErrors>
      <ThemeProvider>
        <DataProvider>
          <SessionProvider>
            <PushProvider>
              <ToastProvider>
                <ThemedStatusBar />
                <PageLanguage />
                <WarmCache />
                <KeptLocations />
                <ReaderPaymentReturn />
                <UpdateGate>
                  <AppFrame />
                </UpdateGate>
              </ToastProvider>
            </PushProvider>
          </SessionProvider>
        </DataProvider>
      </ThemeProvider>
    </DrawingErrors>
  );
}

function PageLanguage() {
  const { language } = useSession();
  useEffect(() => setPageLanguage(language), [language]);
  return null;
}

function ThemedStatusBar() {
  const { isDark, background } = usePalette();
  return <StatusBar dark={isDark} background={background} />;
}

import { readFileSync } from 'node:fs';
import { performance } from 'node:perf_hooks';
import type WebSocket from 'ws';
import { APP_FOLDER } from '../device';
import type { Listener } from '../engine';
import type { PhoneParts } from '../phone';
import { type ViewNode, WINDOW_METRICS } from '../view-tree';
import { uploadModule } from './uploads';

const nothing = () => undefined;
const doNothing = (names: string) => Object.fromEntries(names.split(' ').map((name) => [name, nothing]));
const events = doNothing('addListener removeListeners');

/** The modules that React Native itself and its libraries bring. */
export const reactNativeModules = (parts: PhoneParts): Record<string, object | null> => ({
  ...systemModules(parts),
  ...reactModules(parts),
  ...networkModules(parts),
  ...viewModules(parts),
});

function systemModules({ log, launchLink, isActive }: PhoneParts) {
  const window = { width: 1080, height: 2400, scale: 2.625, fontScale: 1, densityDpi: 420 };
  const no = (answer: (value: boolean) => void) => answer(false);
  return {
    PlatformConstants: {
      getConstants: () => ({
        isTesting: false,
        reactNativeVersion: { major: 0, minor: 88, patch: 2, prerelease: null },
        Version: 36,
        Release: '16',
        Model: 'Phone',
        Brand: 'phone',
        Manufacturer: 'phone',
        uiMode: 'normal',
      }),
    },
    DeviceInfo: {
      getConstants: () => ({
        Dimensions: { windowPhysicalPixels: window, screenPhysicalPixels: window },
        isEdgeToEdge: true,
      }),
    },
    I18nManager: { getConstants: () => ({ isRTL: false, doLeftAndRightSwapInRTL: true }) },
    AppState: {
      ...events,
      getConstants: () => ({ initialAppState: isActive() ? 'active' : 'background' }),
      getCurrentAppState: (answer: (state: object) => void) =>
        answer({ app_state: isActive() ? 'active' : 'background' }),
    },
    Appearance: { ...events, getColorScheme: () => 'light', setColorScheme: nothing },
    AccessibilityInfo: {
      isReduceMotionEnabled: no,
      isTouchExplorationEnabled: no,
      isAccessibilityServiceEnabled: no,
      isInvertColorsEnabled: no,
      isGrayscaleEnabled: no,
      isHighTextContrastEnabled: no,
      setAccessibilityFocus: nothing,
      announceForAccessibility: nothing,
      getRecommendedTimeoutMillis: (ms: number, answer: (ms: number) => void) => answer(ms),
    },
    StatusBarManager: {
      getConstants: () => ({ HEIGHT: 24, DEFAULT_BACKGROUND_COLOR: 0 }),
      ...doNothing('setColor setTranslucent setStyle setHidden'),
    },
    KeyboardObserver: events,
    Vibration: doNothing('vibrate cancel'),
    SoundManager: doNothing('playTouchSound'),
    DeviceEventManager: { invokeDefaultBackPressHandler: () => log.opened.push('home') },
    DialogManagerAndroid: {
      getConstants: () => ({
        buttonClicked: 'buttonClicked',
        dismissed: 'dismissed',
        buttonPositive: -1,
        buttonNegative: -2,
        buttonNeutral: -3,
      }),
      showAlert(
        texts: Record<string, string>,
        _fail: Listener,
        answer: (action: string, button: number) => void,
      ) {
        const buttons = { buttonPositive: -1, buttonNegative: -2, buttonNeutral: -3 };
        log.dialogs.push({
          title: texts.title,
          message: texts.message,
          press(label) {
            const pressed = Object.entries(buttons).find(([name]) => texts[name] === label);
            if (!pressed) throw new Error(`No button "${label}" in ${JSON.stringify(texts)}`);
            answer('buttonClicked', pressed[1]);
          },
        });
      },
    },
    IntentAndroid: {
      getInitialURL: async () => launchLink(),
      canOpenURL: async () => true,
      openURL: async (url: string) => void log.opened.push(url),
      openSettings: async () => void log.opened.push('settings'),
    },
  };
}

interface ReportedException {
  message: string;
  isFatal: boolean;
  extraData?: { rawStack?: string };
}

function reactModules({ engine, log, crash }: PhoneParts) {
  const { globals, guarded } = engine;
  return {
    SourceCode: { getConstants: () => ({ scriptURL: 'file:///data/app/index.android.bundle' }) },
    ExceptionsManager: {
      reportException({ message, isFatal, extraData }: ReportedException) {
        log.errors.push(`${message}\n${extraData?.rawStack}`);
        if (isFatal) crash();
      },
      ...doNothing('reportFatalException reportSoftException'),
    },
    NativeReactNativeFeatureFlagsCxx: featureFlags(),
    NativeMicrotasksCxx: { queueMicrotask: (work: Listener) => queueMicrotask(guarded(work)) },
    NativeIdleCallbacksCxx: {
      requestIdleCallback: (work: Listener) =>
        globals.setTimeout(() => work({ didTimeout: false, timeRemaining: () => 50 }), 1),
      cancelIdleCallback: (id: number) => globals.clearTimeout(id),
    },
    NativePerformanceCxx: {
      now: () => performance.now(),
      timeOrigin: () => performance.timeOrigin,
      getReactNativeStartupTiming: () => ({}),
      getSupportedPerformanceEntryTypes: () => [],
      getEntries: () => [],
      createObserver: () => ({}),
      ...doNothing('mark measure reportMark reportMeasure getMarkTime timeStamp clearMarks clearMeasures'),
      ...doNothing('observe disconnect'),
    },
  };
}

/** The values that a phone starts with, from React Native's own table. */
function featureFlags() {
  const folder = 'node_modules/react-native/ReactCommon/react/featureflags';
  const table = readFileSync(`${folder}/ReactNativeFeatureFlagsDefaults.h`, 'utf8');
  const flags = table.matchAll(/(?:bool|double) (\w+)\(\) override \{\s*return ([^;]+);/g);
  return Object.fromEntries([...flags].map(([, name, value = '']) => [name, () => JSON.parse(value)]));
}

function networkModules(parts: PhoneParts) {
  const { signal, emit } = parts;
  const sockets = new Map<number, WebSocket>();
  return {
    BlobModule: {
      getConstants: () => ({ BLOB_URI_SCHEME: 'content', BLOB_URI_HOST: 'app.tavrel.blobs' }),
      ...doNothing('addNetworkingHandler addWebSocketHandler removeWebSocketHandler release'),
    },
    FileReaderModule: {},
    Networking: uploadModule(parts),
    WebSocketModule: {
      ...events,
      connect(url: string, _protocols: unknown, _options: unknown, id: number) {
        const socket = signal.connect(url);
        sockets.set(id, socket);
        socket.on('open', () => emit('websocketOpen', { id, protocol: '' }));
        socket.on('message', (data) => emit('websocketMessage', { id, type: 'text', data: String(data) }));
        socket.on('error', ({ message }) => emit('websocketFailed', { id, message }));
        socket.on('close', (code, reason) => emit('websocketClosed', { id, code, reason: String(reason) }));
      },
      send: (text: string, id: number) => sockets.get(id)?.send(text),
      close: (_code: number, _reason: string, id: number) => sockets.get(id)?.close(),
    },
  };
}

/** An animation is at its end at once. */
const ANIMATION_STEPS =
  'startOperationBatch finishOperationBatch createAnimatedNode updateAnimatedNodeConfig dropAnimatedNode ' +
  'startListeningToAnimatedNodeValue stopListeningToAnimatedNodeValue connectAnimatedNodes ' +
  'disconnectAnimatedNodes stopAnimation setAnimatedNodeValue setAnimatedNodeOffset ' +
  'flattenAnimatedNodeOffset extractAnimatedNodeOffset connectAnimatedNodeToView ' +
  'disconnectAnimatedNodeFromView restoreDefaultValues addAnimatedEventToView removeAnimatedEventFromView';

/** What a captured view looks like: one white point. */
const PICTURE = Buffer.from(
  'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGP4DwABAQEAsTj2FAAAAABJRU5ErkJggg==',
  'base64',
);

const holds = (node: ViewNode, view: string): boolean =>
  node.view === view || node.children.some((child) => holds(child, view));

function viewModules({ engine: { globals }, device, views }: PhoneParts) {
  return {
    UIManager: {
      getConstants: () => ({ customBubblingEventTypes: {}, customDirectEventTypes: {} }),
      getConstantsForViewManager: () => null,
      getDefaultEventTypes: () => [],
    },
    NativeDOMCxx: {
      ...(globals.nativeFabricUIManager as object),
      linkRootNode: (tag: number) => ({ tag }),
      isConnected: () => true,
      getParentNode: () => null,
      getChildNodes: () => [],
      getTagName: () => 'RN:View',
      getTextContent: () => '',
      getOffset: () => [null, 0, 0],
      getScrollPosition: () => [0, 0],
      getScrollSize: () => [WINDOW_METRICS.frame.width, WINDOW_METRICS.frame.height],
      getInnerSize: () => [WINDOW_METRICS.frame.width, WINDOW_METRICS.frame.height],
      getBorderWidth: () => [0, 0, 0, 0],
    },
    ImageLoader: {
      getSize: async () => ({ width: 1, height: 1 }),
      prefetchImage: async () => true,
    },
    NativeAnimatedTurboModule: null,
    NativeAnimatedModule: {
      ...events,
      ...doNothing(ANIMATION_STEPS),
      getValue: (_tag: number, answer: (value: number) => void) => answer(0),
      startAnimatingNode: (
        _id: number,
        _tag: number,
        { toValue = 0 }: { toValue?: number },
        done: (end: object) => void,
      ) => globals.setTimeout(() => done({ finished: true, value: toValue }), 1),
    },
    RNSModule: {},
    RNCSafeAreaContext: { getConstants: () => ({ initialWindowMetrics: WINDOW_METRICS }) },
    RNSVGSvgViewModule: {},
    RNSVGRenderableModule: {},
    RNViewShot: {
      async captureRef(tag: number, { result }: { result?: string }) {
        const view = views.findByTag(tag);
        if (!view) throw new Error('No view found with reactTag');
        if (holds(view, 'ViewManagerAdapter_ExpoImage'))
          throw new Error("Software rendering doesn't support hardware bitmaps");
        if (result === 'base64') return PICTURE.toString('base64');
        if (result === 'data-uri') return `data:image/png;base64,${PICTURE.toString('base64')}`;
        const path = `${APP_FOLDER}/cache/ReactNative-snapshot-image${crypto.randomUUID()}.png`;
        device.files.set(path, PICTURE);
        return `file://${path}`;
      },
      releaseCapture: (uri: string) => device.files.delete(uri.replace('file://', '')),
    },
  };
}

import { readFileSync } from 'node:fs';

/** The native code that names each view's properties and events. */
const SOURCES: Record<string, string> = {
  ExpoImage: 'expo-image/android/src/main/java/expo/modules/image/ExpoImageModule.kt',
  ExpoVideo: 'expo-video/android/src/main/java/expo/modules/video/VideoModule.kt',
  ExpoCamera: 'expo-camera/android/src/main/java/expo/modules/camera/CameraViewModule.kt',
};

/** How React hands properties to a view of an Expo module, and hears its events. */
export function expoViews(module: string) {
  const source = SOURCES[module];
  if (!source) return null;
  const code = readFileSync(`node_modules/${source}`, 'utf8');
  const names = (pattern: RegExp) => [...code.matchAll(pattern)].map(([, name = '']) => name);
  const events = names(/"(on[A-Z]\w*)"/g);
  const properties = names(/\bProp(?:Group)?\(\s*"(\w+)"/g);
  return {
    validAttributes: Object.fromEntries([...properties, ...events].map((name) => [name, true])),
    directEventTypes: Object.fromEntries(
      events.map((name) => [name.replace(/^on/, 'top'), { registrationName: name }]),
    ),
  };
}

import type { ConfigContext, ExpoConfig } from 'expo/config';

/** The settings of `app.json`, and what only the machine that builds the app knows. */
export default function withBuildSettings({ config }: ConfigContext): ExpoConfig {
  const googleServicesFile = process.env.FIREBASE_FILE;
  return {
    ...config,
    name: config.name ?? '',
    slug: config.slug ?? '',
    android: { ...config.android, ...(googleServicesFile && { googleServicesFile }) },
  };
}

export const RADIUS_PX = 10;

const both = (triplet: string) => ({ light: triplet, dark: triplet });

/** Every named colour of the app as "hue saturation% lightness%", once for each scheme. */
export const colorTokens = {
  background: { light: '60 4.8% 97.5%', dark: '20 14.3% 4.1%' },
  foreground: { light: '20 14.3% 4.1%', dark: '60 9.1% 97.8%' },
  card: { light: '0 0% 100%', dark: '24 9.8% 10%' },
  cardForeground: { light: '20 14.3% 4.1%', dark: '60 9.1% 97.8%' },
  primary: { light: '161.8 100% 23.9%', dark: '163.1 100% 18.8%' },
  primaryForeground: both('151.8 81% 95.9%'),
  secondary: { light: '240 4.8% 95.9%', dark: '240 3.7% 15.9%' },
  secondaryForeground: { light: '240 5.9% 10%', dark: '0 0% 98%' },
  muted: { light: '60 4.8% 95.9%', dark: '12 6.5% 15.1%' },
  mutedForeground: { light: '25.7 6.1% 44.7%', dark: '27.3 5.8% 62.9%' },
  accent: { light: '60 4.8% 95.9%', dark: '12 6.5% 15.1%' },
  accentForeground: { light: '24 9.8% 10%', dark: '60 9.1% 97.8%' },
  destructive: { light: '357.1 100% 45.3%', dark: '358.8 100% 69.6%' },
  destructiveForeground: both('0 0% 98%'),
  success: both('142 71% 45%'),
  successForeground: both('240 5.9% 10%'),
  warning: both('38 92% 50%'),
  warningForeground: both('240 5.9% 10%'),
  sidebar: both('24 9.8% 10%'),
  sidebarForeground: both('60 9.1% 97.8%'),
  sidebarMuted: both('24 5.4% 63.9%'),
  sidebarAccent: both('12 6.5% 15.1%'),
  border: { light: '20 5.9% 90%', dark: '20 3.9% 13.7%' },
  cardBorder: { light: '20 5.9% 87%', dark: '24 6% 24%' },
  input: { light: '20 5.9% 90%', dark: '20 2.7% 18.5%' },
  ring: { light: '27.3 5.8% 62.9%', dark: '25.7 6.1% 44.7%' },
  logoTile: { light: '161.8 100% 23.9%', dark: '159.4 78.7% 40.6%' },
  logoInk: { light: '0 0% 100%', dark: '154.3 20% 6.9%' },
  mapJob: both('0 72.2% 50.6%'),
  mapPerson: both('221.2 83.2% 53.3%'),
  mapSite: both('215.3 19.3% 34.5%'),
  mapPinInk: both('0 0% 100%'),
};

export type ColorToken = keyof typeof colorTokens;
export type Scheme = 'light' | 'dark';

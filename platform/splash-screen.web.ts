/** A browser shows no launch picture. */
export function holdSplashScreen(): void {}

export function hideSplashScreen(): void {}

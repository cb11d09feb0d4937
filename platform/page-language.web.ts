/** Tells the browser's reader, its hyphenation and its spelling what language the words are in. */
export function setPageLanguage(language: string | null | undefined): void {
  document.documentElement.lang = language || 'en';
}

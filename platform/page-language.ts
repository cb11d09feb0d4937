/** The phone's screen reader speaks the phone's own language. */
export function setPageLanguage(_language: string | null | undefined): void {}

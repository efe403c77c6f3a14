/** Phones go by their own language. */
export function setPageLanguage(_locale: string): void {}

/** The browser breaks lines, chooses glyphs and reads aloud by the language of the page. */
export function setPageLanguage(locale: string): void {
  globalThis.document?.documentElement.setAttribute('lang', locale);
}

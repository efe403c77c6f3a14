/** The browser shows the page at once, without a splash screen. */
export async function keepSplash(): Promise<void> {}

export async function hideSplash(): Promise<void> {}

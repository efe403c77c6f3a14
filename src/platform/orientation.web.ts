/** The browser window keeps its own shape. */
export async function lockPortrait(): Promise<void> {}

/** The page itself shows the start picture (public/index.html). */
export async function keepSplash(): Promise<void> {}

export async function hideSplash(): Promise<void> {
  document.getElementById('splash')?.remove();
}

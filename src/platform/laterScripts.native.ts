/** An installed app has all its scripts. */
export const platformParts: (() => Promise<unknown>)[] = [];
export async function loadWhileIdle(_loads: (() => Promise<unknown>)[]): Promise<void> {}
export const whenLoaded = (run: () => void): void => run();

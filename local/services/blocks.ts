/** When the local network has started. */
export const startedAt = Date.now();

/** How many blocks a chain has gained since then. */
export const countBlocks = (blockTimeMs: number): number =>
  Math.floor((Date.now() - startedAt) / blockTimeMs);

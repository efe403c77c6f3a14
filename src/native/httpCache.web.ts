import type { HttpCacheModule } from './types';

/** A page cannot reach the browser's cache. */
export const httpCache: HttpCacheModule | undefined = undefined;

import { eventBus } from '@/base/eventBus';

/** Whether a signing sheet is open: each listens for its end. The start asks, too, and doesn't load the sign flow. */
export const isSheetOpen = (): boolean => eventBus.listenerCount('SignFlow/hide') > 0;

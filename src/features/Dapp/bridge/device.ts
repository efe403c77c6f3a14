import { selectCurrency, selectLocale } from '@/store/deviceSelectors';
import type { DAppHandler } from './types';

const answerWith =
  (read: () => unknown): DAppHandler =>
  (bridge, messageId) =>
    bridge.invokeAPICallback({ messageId, err: null, result: read() });

export const device: Record<string, DAppHandler> = {
  getCurrentLanguage: answerWith(() => selectLocale()),
  getCurrentCurrency: answerWith(() => selectCurrency()),
};

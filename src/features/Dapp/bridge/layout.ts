import { pickValidOptions } from './pageOptions';
import { toFields } from './payload';
import type { DAppHandler } from './types';

const setOptions: DAppHandler = (bridge, messageId, payload) => {
  const given = toFields(payload);
  bridge.dappView.setWebViewOptions(pickValidOptions((key) => given[key]));
  bridge.invokeAPICallback({ messageId, err: null, result: true });
};

export const layout: Record<string, DAppHandler> = { setOptions };

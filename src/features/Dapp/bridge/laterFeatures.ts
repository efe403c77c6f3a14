import type { DAppHandler } from './types';

// Stands in for what a page's request to a chain leads to, until the app has it.

/** The namespaces whose methods go to a wallet. */
export const scopes = [
  'ethereum',
  'eos',
  'bitcoin',
  'cosmos',
  'tron',
  'polkadot',
  'kusama',
  'tezos',
  'nervos',
] as const;

const refuse: DAppHandler = (bridge, messageId) =>
  bridge.invokeAPICallback({ messageId, err: { message: 'not supported yet' }, result: null });

/** Called with {actionName, payload}. */
export const dappAction: Record<string, DAppHandler> = Object.fromEntries(
  scopes.map((scope) => [scope, refuse]),
);

export const legacyEos: Record<string, DAppHandler> = { transactions: refuse };

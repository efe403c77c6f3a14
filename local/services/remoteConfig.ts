import type { MakeService } from './service';

const exchangeServices = ['market', 'marketV2', 'exchange', 'restful', 'otc', 'txPower', 'referralPool'];

/** Entries that have to name the local network; the app's built-in values serve for all others. */
const makeEntries = (url: string): Record<string, unknown> => ({
  'quandrel-api': {
    ...Object.fromEntries(exchangeServices.map((name) => [name, `${url}/hosts/quandrel/${name}`])),
    publisher: `${url}/hosts/quandrel/publisher/rpc`,
  },
  'domains-whitelist': { VELMORA_ROOT_DOMAINS: ['localhost', '127.0.0.1'] },
});

export const remoteConfig: MakeService = ({ url }) => ({
  isPublic: true,
  get: (path) => makeEntries(url)[path.split('/').at(-1) ?? ''] ?? null,
});

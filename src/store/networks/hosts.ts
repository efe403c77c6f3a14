import { withTimeout } from '@/base/withTimeout';
import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { type BuiltInNetwork, networks } from './builtIn';

/** The parts of a URL that may move to another host, each with the domain of the maker in it. */
const getMovableParts = (main: string, exchange: string): Record<string, string> => ({
  [`https://eth.${main}`]: main,
  [`mainnet.${main}`]: main,
  [`mainnet.${exchange}`]: exchange,
  [`testnet.${exchange}`]: exchange,
  [`https://eosproxy.dev.${exchange}`]: exchange,
  [`${exchange}/rpc`]: exchange,
  [`${main}/rpc`]: main,
  [`dev.${exchange}`]: exchange,
  [`staging.${exchange}`]: exchange,
  [`https://cdn.${main}/`]: main,
  [`https://images.${main}/`]: main,
});

async function findHosts(): Promise<Record<string, string>> {
  const domains = [DOMAINS.main, DOMAINS.exchange];
  const endpoints = await Promise.all(domains.map(getEndpoint));
  return Object.fromEntries(domains.map(({ ident }, index) => [ident, endpoints[index]?.host ?? ident]));
}

let pendingHosts: ReturnType<typeof findHosts> | undefined;

/** Looks the endpoints up once a run. */
export function preLoadGatewayEndpoint(): ReturnType<typeof findHosts> {
  pendingHosts ??= findHosts();
  return pendingHosts;
}

/** Puts the hosts that the gateway chose in the place of the maker's own, anywhere in the value. */
export async function filterGlobalNetworks<Value>(value: Value): Promise<Value> {
  const hosts = await preLoadGatewayEndpoint();
  const parts = getMovableParts(DOMAINS.main.ident, DOMAINS.exchange.ident);
  const pattern = new RegExp(Object.keys(parts).join('|').replaceAll('.', '\\.'), 'g');
  const moved = JSON.stringify(value)?.replace(pattern, (part) => {
    const domain = parts[part] ?? '';
    return part.replace(domain, () => hosts[domain] ?? domain);
  });
  try {
    return JSON.parse(moved);
  } catch {
    return value;
  }
}

/** The very first start waits for the gateway this long; the first merge of the list moves the hosts then. */
const WAIT_LIMIT_MS = 3000;

let pendingNetworks: Promise<BuiltInNetwork[]> | undefined;

/** The built-in networks on the hosts that the gateway chose. */
export function getDefaultNetworks(): Promise<BuiltInNetwork[]> {
  pendingNetworks ??= withTimeout(() => filterGlobalNetworks(networks), WAIT_LIMIT_MS).catch(() => networks);
  return pendingNetworks;
}

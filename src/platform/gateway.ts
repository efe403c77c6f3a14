import axios, { type AxiosInstance } from 'axios';
import { setting } from './settings';

export interface ServedDomain {
  /** The domain's fixed name. */
  ident: string;
  /** Other domains that serve the same, separated by commas. */
  stands: string;
}

export interface Endpoint {
  /** The domain to use in place of the fixed one. */
  host: string;
  /** Moves an address or a bare host of the fixed domain onto `host`. */
  purge(url: string): string;
}

/** The maker's domains that may be served under another name where their own is out of reach. */
export const DOMAINS = {
  main: { ident: setting('MAIN_DOMAIN', 'velmora.example'), stands: setting('MAIN_DOMAIN_STANDS', '') },
  exchange: {
    ident: setting('EXCHANGE_DOMAIN', 'quandrel.example'),
    stands: setting('EXCHANGE_DOMAIN_STANDS', ''),
  },
} satisfies Record<string, ServedDomain>;

const PROBE_LIMIT_MS = 3000;

const picked = new Map<string, Promise<string | undefined>>();

const standsOf = ({ stands }: ServedDomain) => stands.split(/[\s,]+/).filter(Boolean);

/** Whether a host lies on one of the maker's domains, or on one that may stand in for it. */
export const isServedHost = (host: string): boolean =>
  Object.values(DOMAINS)
    .flatMap((domain) => [domain.ident, ...standsOf(domain)])
    .some((domain) => host === domain || host.endsWith(`.${domain}`));

/** Any answer at all shows that the domain can be reached. */
async function probe(host: string): Promise<string> {
  await axios.head(`https://${host}/`, { timeout: PROBE_LIMIT_MS, validateStatus: () => true });
  return host;
}

/** The first host that answers, if any does. The phones' engine may lack `Promise.any`. */
const findReachable = (hosts: string[]) =>
  new Promise<string | undefined>((resolve) => {
    const probes = hosts.map((host) => probe(host).then(resolve, () => undefined));
    void Promise.all(probes).then(() => resolve(undefined));
  });

async function pickHost(domain: ServedDomain): Promise<string | undefined> {
  const stands = standsOf(domain);
  if (stands.length === 0) return undefined;
  try {
    return await probe(domain.ident);
  } catch {
    return findReachable(stands);
  }
}

const escaped = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');

/** Replaces the domain in the host part alone, so that its subdomains move along. */
function purge(url: string, ident: string, host: string): string {
  const domain = new RegExp(`^([a-z][a-z\\d+.-]*://)?((?:[\\w-]+\\.)*)${escaped(ident)}(?=[:/?#]|$)`, 'i');
  return url.replace(domain, (_match, scheme = '', labels = '') => `${scheme}${labels}${host}`);
}

/** The endpoint picked for the domain, once a run; nothing when the domain has no other name. */
export async function getEndpoint(domain: ServedDomain): Promise<Endpoint | undefined> {
  const pick = picked.get(domain.ident) ?? pickHost(domain);
  picked.set(domain.ident, pick);
  const host = await pick;
  // Nothing answered, as without a connection: the next request asks again.
  if (!host && picked.get(domain.ident) === pick) picked.delete(domain.ident);
  return host ? { host, purge: (url) => purge(url, domain.ident, host) } : undefined;
}

/** Lets the client's requests to the maker's domains go through the endpoints picked for them. */
export function withAxiosGateway(client: AxiosInstance): AxiosInstance {
  const domains = Object.values(DOMAINS).filter((domain) => standsOf(domain).length > 0);
  if (domains.length === 0) return client;
  client.interceptors.request.use(async (config) => {
    const endpoints = await Promise.all(domains.map(getEndpoint));
    const move = (url: string | undefined) =>
      url && endpoints.reduce((address, endpoint) => endpoint?.purge(address) ?? address, url);
    return Object.assign(config, { url: move(config.url), baseURL: move(config.baseURL) });
  });
  return client;
}

/** A plain client without the backend's common headers. */
export const gatewayHttpClient = withAxiosGateway(axios.create());

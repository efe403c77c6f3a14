import type { AddressQuery } from '@/services/api/address';
import { api } from '@/services/api/api';

/** What the security service can know of an address, from the mildest to the gravest. */
const types = ['normal', 'unknown', 'warning', 'block'] as const;
export type SecurityType = (typeof types)[number];

export interface Suspects {
  /** Everybody who gets something. */
  addresses: string[];
  /** Those of them who may take tokens from now on: whoever is not on the whitelist counts as unknown. */
  spenders: string[];
}

export interface Risk {
  type: SecurityType;
  /** Those of whom the type tells. */
  addresses: string[];
  /** Nobody vouches for them. */
  spenders: string[];
}

const toType = (type: string) => types.find((known) => known === type) ?? 'unknown';

/** A warning about more of them names all: a page can have thousands in its request. */
const MOST_ASKED = 30;

/** The service says what it knows of several addresses, but not of which: each is asked for by itself. */
async function findMeant(queries: AddressQuery[], type: SecurityType): Promise<string[]> {
  const answers = await Promise.all(queries.map((query) => api.address.getInfo([query]).catch(() => [])));
  const meant = queries.filter((_, index) => answers[index]?.some((info) => toType(info.type) === type));
  return (meant.length > 0 ? meant : queries).map(({ address }) => address);
}

/** The worst that is known. Resolves with nothing when there is nothing to tell; a failed look-up holds nobody up. */
export async function findRisk({ addresses, spenders }: Suspects, caip2: string): Promise<Risk | undefined> {
  const toQueries = (list: string[]) => list.map((address) => ({ address, caip2 }));
  const [infos, entries] = await Promise.all([
    api.address.getInfo(toQueries(addresses)).catch(() => []),
    spenders.length > 0 ? api.address.whitelistCheck(toQueries(spenders)).catch(() => []) : [],
  ]);
  const found = infos.map(({ type }) => toType(type));
  const strangers = spenders.filter((_, index) => entries[index] && entries[index].inWhitelist !== true);
  // What the service tells of an address counts more than the whitelist, but it doesn't say whom it leaves out.
  if (strangers.length > 0 && infos.length < addresses.length) found.push('unknown');
  const type = types.findLast((candidate) => found.includes(candidate));
  if (!type) return undefined;
  const isOneMeant = addresses.length > 1 && addresses.length <= MOST_ASKED && type !== 'unknown';
  return {
    type,
    addresses: isOneMeant ? await findMeant(toQueries(addresses), type) : addresses,
    spenders: strangers.length > 0 ? strangers : spenders,
  };
}

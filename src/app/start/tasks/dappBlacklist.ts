import { is } from '@/base/is';
import { getHostFromUrl } from '@/base/url';
import { api } from '@/services/api/api';
import type { RiskDomain } from '@/services/api/dapps';
import { type DappRisk, dappBlackListsState } from '@/store/localData/dappStates';

const toRisk = ({ level }: RiskDomain): DappRisk => (level === 'BLOCK' ? 'BLOCK' : 'WARNING');

/** A site's name in other letters than ASCII. A row with a path names one page, not its site. */
const OTHER_LETTERS = /^[^/]*[^\0-\x7f][^/]*$/;

/** The name by which a browser knows the site. */
const toHost = ({ domain }: RiskDomain): string =>
  (OTHER_LETTERS.test(domain) && getHostFromUrl(`https://${domain}`)) || domain;

async function update(): Promise<void> {
  const rows = await api.dapps.getBalcklist(0);
  if (rows.length === 0) return;
  const blacklist = Object.fromEntries(rows.map((row) => [toHost(row), toRisk(row)]));
  if (!is.deepEqual(blacklist, dappBlackListsState.get())) dappBlackListsState.set(blacklist);
}

export const dappBlacklist = {
  /** Fetches the domains that the browser warns of or blocks. */
  init(): void {
    update().catch(() => {
      // The last known list stays in force.
    });
  },
};

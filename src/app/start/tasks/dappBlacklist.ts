import { is } from '@/base/is';
import { api } from '@/services/api/api';
import type { RiskDomain } from '@/services/api/dapps';
import { type DappRisk, dappBlackListsState } from '@/store/localData/dappStates';

const toRisk = ({ level }: RiskDomain): DappRisk => (level === 'BLOCK' ? 'BLOCK' : 'WARNING');

async function update(): Promise<void> {
  const rows = await api.dapps.getBalcklist(0);
  if (rows.length === 0) return;
  const blacklist = Object.fromEntries(rows.map((row) => [row.domain, toRisk(row)]));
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

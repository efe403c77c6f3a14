import { captureException } from '@/base/errorReporter';
import { merge2CustomNetwork, merge2SystemNetwork } from '@/chains/networks/remoteMerge';
import type { NetworkRecord } from '@/store/models/types';
import { selectAllNetworks, selectMigratedData } from '@/store/networks/networkSelectors';
import { deleteNetwork, updateMigratedData, updateNetwork } from '@/store/networks/networkStore';
import { Network } from '@/store/networks/types';
import type { MigratedNetwork } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';

interface Join {
  kept: NetworkRecord;
  removed: NetworkRecord;
}

function join(one: NetworkRecord, other: NetworkRecord): Join {
  if (!one.isSystem && !other.isSystem) return { kept: merge2CustomNetwork(one, other), removed: other };
  const [system, custom] = one.isSystem ? [one, other] : [other, one];
  return { kept: merge2SystemNetwork(system, custom), removed: custom };
}

function joinAll([first, ...others]: NetworkRecord[]): Join[] {
  const joins: Join[] = [];
  let kept = first;
  for (const other of others) {
    const next = join(kept as NetworkRecord, other);
    joins.push(next);
    kept = next.kept;
  }
  return joins;
}

function groupByCaip2(networks: NetworkRecord[]): NetworkRecord[][] {
  const groups = new Map<string, NetworkRecord[]>();
  for (const network of networks) groups.set(network.caip2, [...(groups.get(network.caip2) ?? []), network]);
  return [...groups.values()];
}

/** Wallets would otherwise fall back to another chain when their record goes. */
function moveWallets(joins: Join[]): void {
  const target = joins.at(-1)?.kept.id;
  const removedIds = joins.map(({ removed }) => removed.id);
  for (const { id, networkConfig } of selectAllWallets()) {
    if (!target || !removedIds.includes(networkConfig?.currentId ?? '')) continue;
    dispatch(updateWallet({ id, networkConfig: { ...networkConfig, currentId: target } }));
  }
}

/** Tells the user where a network is found now; nothing when it is in the same section as before. */
function toNote({ kept, removed }: Join): MigratedNetwork[] {
  const { caip2, chainName: name, category: source } = removed;
  const dest = kept.network === Network.testnet ? Network.testnet : kept.category;
  return dest === source ? [] : [{ caip2, name, source, dest }];
}

const isAbout =
  (note: MigratedNetwork) =>
  ({ removed }: Join) =>
    note.caip2 === removed.caip2 && note.name === removed.chainName && note.dest === removed.category;

/** Makes one record of all that share a CAIP-2 id. */
export function mergeDuplicateNetworks(): void {
  try {
    const groups = groupByCaip2(selectAllNetworks())
      .map(joinAll)
      .filter((joins) => joins.length > 0);
    if (groups.length === 0) return;

    const joins = groups.flat();
    const notes = selectMigratedData().filter((note) => !joins.some(isAbout(note)));
    groups.forEach(moveWallets);
    for (const { kept, removed } of joins) {
      dispatch(deleteNetwork(removed.id));
      dispatch(updateNetwork(kept));
    }
    dispatch(updateMigratedData([...notes, ...joins.flatMap(toNote)]));
  } catch (error) {
    captureException(error, { tags: { category: 'maintenance' } });
  }
}

import { migratedDataPush, updateWalletsNetwork } from '@/app/start/networkMigration';
import { getRows, type OldDb, readEntry, toObject } from '@/app/start/storedData/oldEntries';
import { ETHEREUM_MAINNET, MAINNET_CHAIN_ID } from '@/base/caip2';
import { isEthereum, isEthereum2 } from '@/base/chainTypes';
import { is } from '@/base/is';
import { calcDiffSetBetweenRPCs } from '@/chains/networks/remoteMerge';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import {
  isNewFormatNetwork,
  type LegacyNetwork,
  type LegacyNode,
  migrateNetworkRPC,
  parseNetworkFromNode,
} from '@/store/networks/legacyNetworks';
import { getAndCreateNetworks, getNetworksDb, upsertNetworksDb } from '@/store/networks/networkStore';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { networkTestnetEnabledDb } from '@/store/networks/selectNetwork';
import { Network, NodeCategory } from '@/store/networks/types';

/** A node that older versions listed, the user's own among them. */
export type OldNode = LegacyNode & { id: string };

type ChainKey = Pick<OldNode, 'chainId' | 'chainType'>;

export const findNetwork = (networks: NetworkRecord[], { chainId, chainType }: ChainKey) =>
  networks.find((network) => network.chainType === chainType && String(network.chainId) === String(chainId));

/** By chain type, the id of the node that the user had selected. */
export const getMigrationBadge = async (): Promise<Record<string, unknown>> =>
  toObject(await readEntry('node'));

const withRpcUrls = (network: NetworkRecord, { customRpcUrlObjs }: NetworkRecord): NetworkRecord => ({
  ...network,
  customRpcUrlObjs: [
    ...network.customRpcUrlObjs,
    ...calcDiffSetBetweenRPCs(network.customRpcUrlObjs, customRpcUrlObjs),
  ],
});

/** The network switcher tells the user where the networks have gone, and shows testnets that were in use. */
function noteMove(node: OldNode, { caip2, network, category }: NetworkRecord): void {
  const dest = network === Network.testnet ? Network.testnet : category;
  const { network: name, category: source } = node;
  const isInPlace = source !== NodeCategory.TESTNET && source.toLowerCase() === dest.toLowerCase();
  if (!isInPlace) migratedDataPush({ caip2, name, source, dest });
}

const isSameCategory = (node: OldNode, network: NetworkRecord) =>
  node.category.toLowerCase() === network.category.toLowerCase();

/** Answers the networks that the user's nodes add or change, and has the wallets follow the selected node. */
export async function migrateEthereum(
  wallets: WalletRecord[],
  nodes: OldNode[],
  networks: NetworkRecord[],
): Promise<NetworkRecord[]> {
  const badge = await getMigrationBadge();
  const selected = nodes.find(({ id }) => id === badge.ETHEREUM);
  const mainnet = networks.find(({ caip2 }) => caip2 === ETHEREUM_MAINNET);

  const changed = new Map<string, NetworkRecord>();
  for (const node of selected ? nodes : []) {
    const known = findNetwork(networks, node);
    const parsed = parseNetworkFromNode(node);
    const current = findNetwork([...changed.values()], node) ?? known;
    if (!current) changed.set(parsed.id, parsed);
    else if (!known || node.category === NodeCategory.CUSTOM) {
      changed.set(current.id, withRpcUrls(current, parsed));
    }

    if (!known) noteMove(node, current ?? parsed);
    else if (Number(node.chainId) !== MAINNET_CHAIN_ID && !isSameCategory(node, known)) noteMove(node, known);
  }

  const result = [...changed.values()];
  const home = (selected && findNetwork([...result, ...networks], selected)) ?? mainnet;
  if (home) updateWalletsNetwork(wallets, home.id);
  return result;
}

export async function migrateOtherChains(
  wallets: WalletRecord[],
  nodes: OldNode[],
  networks: NetworkRecord[],
): Promise<void> {
  const badge = await getMigrationBadge();
  for (const wallet of wallets) {
    const isStaking = isEthereum2(wallet.chainType);
    const chainType = isStaking ? 'ETHEREUM' : wallet.chainType;
    const mainnet = networks.find(
      (network) => network.chainType === chainType && network.network === Network.mainnet,
    );
    if (!mainnet) continue;
    const selected = isStaking ? undefined : nodes.find(({ id }) => id === badge[wallet.chainType]);
    const home = (selected && findNetwork(networks, selected)) ?? mainnet;
    updateWalletsNetwork([wallet], home.id);
  }
}

export async function migrateNetworkFromNode(db: OldDb): Promise<NetworkRecord[]> {
  const nodes = getRows<OldNode>(db.Node);
  const wallets = getRows<WalletRecord>(db.Wallet);
  if (nodes.length === 0 || wallets.length === 0) return [];
  const networks = await getAndCreateNetworks();
  // After a run that failed, the wallets may be on networks of this version already.
  const ids = new Set(networks.map(({ id }) => id));
  const moving = wallets.filter(({ networkConfig }) => !ids.has(networkConfig?.currentId ?? ''));

  const isOfEthereum = ({ chainType }: { chainType: string }) => isEthereum(chainType);
  const isOther = (record: { chainType: string }) => !isOfEthereum(record);
  const result = await migrateEthereum(moving.filter(isOfEthereum), nodes.filter(isOfEthereum), networks);
  await migrateOtherChains(moving.filter(isOther), nodes.filter(isOther), networks);
  return result;
}

/** The networks to store, all in the current form. */
export function mergeNetwork(db: OldDb, nodeNetworks: NetworkRecord[]): NetworkRecord[] {
  const source: (LegacyNetwork | NetworkRecord)[] =
    nodeNetworks.length > 0 ? nodeNetworks : getRows<LegacyNetwork>(db.Network);
  const current = source.filter(isNewFormatNetwork);
  const older = source.filter((network) => !isNewFormatNetwork(network));
  return [...current, ...older.map(migrateNetworkRPC)];
}

export async function migrateDbNetwork(db: OldDb): Promise<void> {
  const networks = mergeNetwork(db, await migrateNetworkFromNode(db));
  const stored = getNetworksDb();
  const isWanted = ({ id, caip2 }: NetworkRecord) =>
    stored.some((network) => network.id === id) || !stored.some((network) => network.caip2 === caip2);
  const missing = networks.filter(isWanted);
  if (missing.length === 0) return;
  const [isWritten] = upsertNetworksDb(
    missing.map((network) => ({ ...network, selectedRpc: getSelectedRpcUrl(network) ?? '' })),
  );
  if (!isWritten) throw new Error('Migrated networks could not be stored');
}

/** Moves the networks into their table, and lets the wallets find theirs there. */
export async function migrateStage3(db: OldDb): Promise<void> {
  const network = await readEntry('network');
  await migrateDbNetwork(db);
  if (!is.objectLike(network) || networkTestnetEnabledDb.getOrigin()) return;
  networkTestnetEnabledDb.upsert(toObject(toObject(toObject(network).settings).testnetEnabled));
}

import { decodeFromCAIP2, isSafeChainId } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { findByChain, isEthereum } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { is } from '@/base/is';
import { type OneOrMore, toList } from '@/base/lists';
import { randomId as genNetworkId } from '@/base/randomId';
import { openRealm, tryRealm } from '@/store/database/realm';
import { NETWORK_TABLE } from '@/store/database/schemas';
import type { NetworkRecord } from '@/store/models/types';
import { DELETE_NETWORKS } from '@/store/slices/network';
import type { MigratedNetwork, Thunk } from '@/store/state';
import { type BuiltInNetwork, getBuiltInNames, getBuiltInSymbol } from './builtIn';
import { getDefaultNetworks } from './hosts';
import { selectNetworkById } from './networkSelectors';
import { getSelectedRpcUrl } from './rpcUrls';

export const UPSERT_NETWORKS = 'UPSERT_NETWORKS';
export const UPDATE_MIGRATED_DATA = 'UPDATE_MIGRATED_DATA';
export const UPDATE_IS_NEW_MIGRATE = 'UPDATE_IS_NEW_MIGRATE';

type NetworkFields = Partial<NetworkRecord> & { id: string };
type NetworkRow = Omit<NetworkRecord, 'chainId'> & { chainId: string };

/** A network whose id, selected RPC URL and visibility may still be chosen. */
export type NewNetwork = Partial<NetworkRecord> & Omit<BuiltInNetwork, 'category'>;

/**
 * Which chain an EVM network is follows from its CAIP-2 id; what the decimals of a coin are, from its chain type.
 * What the app's own networks and their coins are called comes from the app, so that no list passes one off as
 * another.
 */
function withIdentity(network: NetworkRecord): NetworkRecord {
  const { chainType = network.chainType, chainId } = decodeFromCAIP2(network.caip2) ?? {};
  const { nativeCurrency, isSystem, caip2 } = network;
  const decimals = findByChain(DEFAULT_TOKEN_LIST, chainType)?.decimal ?? nativeCurrency?.decimals;
  const symbol = (isSystem && getBuiltInSymbol(caip2)) || nativeCurrency?.symbol;
  const isEvm = isEthereum(chainType) && isSafeChainId(Number(chainId));
  return {
    ...network,
    ...(isSystem && getBuiltInNames(caip2)),
    ...(symbol !== undefined &&
      decimals !== undefined && { nativeCurrency: { ...nativeCurrency, symbol, decimals } }),
    ...(isEvm && { chainType, chainId: Number(chainId) }),
  };
}

const toNetwork = (row: NetworkRow): NetworkRecord =>
  withIdentity({ ...row, chainId: /^\d+$/.test(row.chainId) ? Number(row.chainId) : row.chainId });

const toRow = ({ chainId, ...fields }: NetworkFields) =>
  chainId === undefined ? fields : { ...fields, chainId: String(chainId) };

/** Answers with the records as stored; one that cannot be written is reported and left out. */
const writeNetworks = (networks: NetworkFields[], mode?: 'modified') =>
  tryRealm((realm) =>
    realm.write(() =>
      networks.flatMap((network) => {
        try {
          realm.create(NETWORK_TABLE, toRow(network), mode);
        } catch (error) {
          captureException(error, { tags: { category: 'realm' }, extras: { caip2: network.caip2 } });
          return [];
        }
        const row = realm.objectForPrimaryKey<NetworkRow>(NETWORK_TABLE, network.id);
        return row ? [toNetwork(row)] : [];
      }),
    ),
  );

const readNetworks = () => tryRealm((realm) => realm.objects<NetworkRow>(NETWORK_TABLE).map(toNetwork));

export const createNetworksDb = (networks: OneOrMore<NetworkRecord>) => writeNetworks(toList(networks));

/** Fields that a record leaves out keep their stored values. */
export const upsertNetworksDb = (networks: OneOrMore<NetworkFields>) =>
  writeNetworks(toList(networks), 'modified');

export const getNetworksDb = (): NetworkRecord[] => readNetworks()[1] ?? [];

export const deleteNetworksDb = (ids: OneOrMore<string>) =>
  tryRealm((realm) =>
    realm.write(() =>
      realm.delete(toList(ids).flatMap((id) => realm.objectForPrimaryKey(NETWORK_TABLE, id) ?? [])),
    ),
  );

const toSystemNetwork = (entry: BuiltInNetwork): NetworkRecord => {
  const { chainType, chainId = '' } = decodeFromCAIP2(entry.caip2) ?? {};
  return {
    ...entry,
    id: genNetworkId(),
    chainType: chainType ?? entry.chainType,
    chainId,
    isSystem: true,
    isVisible: true,
    selectedRpc: getSelectedRpcUrl(entry) ?? '',
    rpcUrls: [],
    customRpcUrlObjs: [],
  };
};

let isTableReadable = true;

/** False while the networks come from the built-in table, since the stored ones could not be read. */
export const areNetworksStored = () => isTableReadable;

/**
 * Fills the empty table with the built-in networks. Stored networks are answered as they are; where they
 * cannot be read, the app works with the built-in ones and leaves the table alone.
 */
export async function getAndCreateNetworks(): Promise<NetworkRecord[]> {
  const entries = await getDefaultNetworks();
  await openRealm();
  const [isRead, stored] = readNetworks();
  isTableReadable = isRead;
  if (stored && stored.length > 0) return stored;

  const networks = entries.map(toSystemNetwork);
  if (!isRead) return networks;
  const [isWritten, written] = createNetworksDb(networks);
  return isWritten ? written : networks;
}

/** Writes the database, then tells the store of the records that have changed. */
const saveNetworks =
  (networks: NetworkFields[]): Thunk =>
  (dispatch) => {
    if (networks.length === 0) return;
    const [, written] = upsertNetworksDb(networks);
    const changed = written?.filter((network) => !is.deepEqual(network, selectNetworkById(network.id)));
    if (changed?.length) dispatch({ type: UPSERT_NETWORKS, payload: changed });
  };

export const createNetwork = (networks: OneOrMore<NewNetwork>) =>
  saveNetworks(
    toList(networks).map((network) => ({
      ...network,
      id: network.id ?? genNetworkId(),
      selectedRpc: network.selectedRpc ?? getSelectedRpcUrl(network) ?? '',
      isVisible: network.isVisible ?? true,
    })),
  );

export const updateNetwork = (networks: OneOrMore<NetworkFields>) => saveNetworks(toList(networks));

export const deleteNetwork =
  (given: OneOrMore<string>): Thunk =>
  (dispatch) => {
    const ids = toList(given);
    if (ids.length > 0 && deleteNetworksDb(ids)[0]) dispatch({ type: DELETE_NETWORKS, payload: ids });
  };

export const updateMigratedData = (migrated: MigratedNetwork[]) => ({
  type: UPDATE_MIGRATED_DATA,
  payload: migrated,
});

export const updateIsNewMigrate = (isNewMigrate: boolean) => ({
  type: UPDATE_IS_NEW_MIGRATE,
  payload: isNewMigrate,
});

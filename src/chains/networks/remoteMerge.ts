import type { Action } from 'redux';
import { ENV } from '@/base/buildConfig';
import { decodeFromCAIP2, isSafeChainId } from '@/base/caip2';
import { is } from '@/base/is';
import { isValidURL } from '@/base/validators';
import type { RemoteNetwork } from '@/services/api/networks';
import { selectEnv } from '@/store/localData/globalSelectors';
import { makeLocalData } from '@/store/localData/localData';
import type { NetworkRecord, NetworkRpcUrlObject } from '@/store/models/types';
import { getBuiltInNames } from '@/store/networks/builtIn';
import {
  selectAllNetworks,
  selectDefaultNetworkByEnv,
  selectMigratedData,
} from '@/store/networks/networkSelectors';
import {
  areNetworksStored,
  createNetwork,
  deleteNetwork,
  updateIsNewMigrate,
  updateMigratedData,
  updateNetwork,
} from '@/store/networks/networkStore';
import { compareRPC, getRpcUrls, getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { withFallbackFromNetworksByWallet } from '@/store/networks/selectNetwork';
import { Network, NetworkCategory, NodeCategory } from '@/store/networks/types';
import type { Thunk } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectAllWallets, selectCurrentWallet } from '@/store/wallets/walletSelectors';

export interface NetworkDiff {
  newNetworks: RemoteNetwork[];
  updatedNetworks: NetworkRecord[];
  deletedNetworks: NetworkRecord[];
}

type StoreAction = Thunk | Action;

/** The candidates that the list lacks. */
export function calcDiffSetBetweenRPCs(
  rpcUrlObjs: NetworkRpcUrlObject[] | undefined,
  candidates: NetworkRpcUrlObject[] | undefined,
): NetworkRpcUrlObject[] {
  const urls = getRpcUrls(rpcUrlObjs);
  return (candidates ?? []).filter((candidate) => !urls.some((url) => compareRPC(url, candidate.url)));
}

/** The stored network under the other's definition. The user's own RPC URLs of both stay. */
export function merge2SystemNetwork(definition: RemoteNetwork, stored: NetworkRecord): NetworkRecord {
  // A definition without RPC URLs would leave the network's wallets without a node.
  const rpcUrlObjs = definition.rpcUrlObjs?.length ? definition.rpcUrlObjs : stored.rpcUrlObjs;
  const { customRpcUrlObjs = [] } = definition;
  return {
    ...stored,
    ...definition,
    rpcUrlObjs,
    isSystem: true,
    customRpcUrlObjs: calcDiffSetBetweenRPCs(rpcUrlObjs, [
      ...customRpcUrlObjs,
      ...calcDiffSetBetweenRPCs(customRpcUrlObjs, stored.customRpcUrlObjs),
    ]),
  };
}

export const merge2CustomNetwork = (one: NetworkRecord, other: NetworkRecord): NetworkRecord => ({
  ...one,
  customRpcUrlObjs: [
    ...calcDiffSetBetweenRPCs(other.customRpcUrlObjs, one.customRpcUrlObjs),
    ...other.customRpcUrlObjs,
  ],
});

/** By CAIP-2 id; the first of several counts. */
const indexByCaip2 = <Item extends { caip2: string }>(networks: Item[]) =>
  new Map(networks.map((network) => [network.caip2, network] as const).reverse());

export const getCurrentNetworkIDWithFallback = (): string | undefined =>
  selectCurrentWallet()?.networkConfig?.currentId || selectDefaultNetworkByEnv('ETHEREUM')?.id;

/** By CAIP-2 id: listed networks that the user had before. The list can have taken over the node that he entered. */
const formerOwnDb = makeLocalData<string[]>({ key: 'listedOwnNetworks', default: [] });

const isUsersOwn = ({ customRpcUrlObjs, caip2 }: NetworkRecord) =>
  Boolean(customRpcUrlObjs?.length) || formerOwnDb.get().includes(caip2);

/** One that the list drops is the user's own again, and needs no note. */
function noteFormerOwn(listed: RemoteNetwork[], stored: NetworkRecord[]): void {
  const notes = formerOwnDb.get();
  const own = stored.filter(({ isSystem }) => !isSystem).map(({ caip2 }) => caip2);
  const current = listed.map(({ caip2 }) => caip2).filter((caip2) => [...notes, ...own].includes(caip2));
  if (current.join() !== notes.join()) formerOwnDb.upsert(current);
}

/** Those to delete: without the current one and the last of a chain type. */
function findDropped(unlisted: NetworkRecord[], stored: NetworkRecord[]): NetworkRecord[] {
  const currentId = getCurrentNetworkIDWithFallback();
  const dropped = unlisted.filter((network) => network.id !== currentId && !isUsersOwn(network));
  const droppedSet = new Set(dropped);
  const remainingTypes = new Set(
    stored.filter((network) => !droppedSet.has(network)).map(({ chainType }) => chainType),
  );
  return dropped.filter(
    (network) =>
      remainingTypes.has(network.chainType) || network !== withFallbackFromNetworksByWallet(network, dropped),
  );
}

/** The chain behind a network; no other field of a record can move it to another one. */
function getIdentity(network: Pick<RemoteNetwork, 'caip2' | 'chainType'> & Partial<NetworkRecord>) {
  const { chainType = network.chainType, chainId = network.chainId } = decodeFromCAIP2(network.caip2) ?? {};
  return { chainType, chainId: chainId as NetworkRecord['chainId'] };
}

export function diffNetworks(remoteNetworks: RemoteNetwork[], storedNetworks: NetworkRecord[]): NetworkDiff {
  const remote = indexByCaip2(remoteNetworks);
  const stored = indexByCaip2(storedNetworks);
  const listed = remoteNetworks.filter((network) => remote.get(network.caip2) === network);
  const unlisted = storedNetworks.filter(({ isSystem, caip2 }) => isSystem && !remote.has(caip2));
  const renewed = listed.flatMap((network) => {
    const twin = stored.get(network.caip2);
    if (!twin) return [];
    const merged = {
      ...merge2SystemNetwork(network, twin),
      ...getIdentity(twin),
      id: twin.id,
      selectedRpc: twin.selectedRpc,
    };
    return [{ ...merged, selectedRpc: getSelectedRpcUrl(merged) ?? '' }];
  });
  // Where the user has entered a node, he may have added the network himself.
  const released = unlisted.filter(isUsersOwn).map((network) => ({ ...network, isSystem: false }));

  return {
    newNetworks: listed.filter(({ caip2, rpcUrlObjs }) => !stored.has(caip2) && rpcUrlObjs?.length > 0),
    updatedNetworks: [...renewed, ...released],
    deletedNetworks: findDropped(unlisted, storedNetworks),
  };
}

export function getExistsNetworks(
  { deletedNetworks }: Pick<NetworkDiff, 'deletedNetworks'>,
  storedNetworks: NetworkRecord[],
): NetworkRecord[] {
  const deletedIds = new Set(deletedNetworks.map(({ id }) => id));
  return storedNetworks.filter(({ id }) => !deletedIds.has(id));
}

export function dispatchMultipleActions(actions: StoreAction[]): void {
  for (const action of actions) dispatch(action as Thunk);
}

/** Moves the wallets whose network will not remain; when one finds no other, none moves. */
export function networkGuards(
  diff: Pick<NetworkDiff, 'deletedNetworks'>,
  storedNetworks: NetworkRecord[],
): void {
  const remaining = getExistsNetworks(diff, storedNetworks);
  const remainingIds = new Set(remaining.map(({ id }) => id));
  const homeless = selectAllWallets().filter(
    ({ networkConfig }) => !remainingIds.has(networkConfig?.currentId ?? ''),
  );
  const moves = homeless.map((wallet) => ({
    id: wallet.id,
    networkConfig: {
      ...wallet.networkConfig,
      currentId: withFallbackFromNetworksByWallet(wallet, remaining).id,
    },
  }));
  for (const move of moves) dispatch(updateWallet(move));
}

export function dispatchActionByRemoteNetwork(diff: NetworkDiff): StoreAction[] {
  const newNetworks = diff.newNetworks.map((network) => {
    return { ...network, ...getIdentity(network), isSystem: true };
  });
  return [
    updateNetwork(diff.updatedNetworks),
    createNetwork(newNetworks),
    deleteNetwork(diff.deletedNetworks.map(({ id }) => id)),
  ];
}

/** Keeps the notes about networks that moved to another section, after the last such move in the list. */
export function updateNetworkByCategory(
  remoteNetworks: RemoteNetwork[],
  storedNetworks: NetworkRecord[],
): void {
  const stored = indexByCaip2(storedNetworks);
  const changed = remoteNetworks
    .filter(({ caip2, category }) => category && (stored.get(caip2)?.category ?? category) !== category)
    .at(-1);
  if (!changed) return;

  const dest = changed.network === Network.testnet ? Network.testnet : changed.category;
  const notes = selectMigratedData()
    .map((note) => (note.caip2 === changed.caip2 ? { ...note, dest } : note))
    .filter(
      (note) => note.source === NodeCategory.TESTNET || note.source.toLowerCase() !== note.dest.toLowerCase(),
    );
  if (notes.length > 0) dispatchMultipleActions([updateMigratedData(notes), updateIsNewMigrate(true)]);
}

/** Signatures of these chains name no network: one that is made on a test network also pays on the main one. */
const TWINS = ['fil:t', 'tip174:0000000000000000de1aa88295e1fcf9'];

/** A network under an id that the app doesn't know could be any other one. */
function isListed(network: RemoteNetwork | null): network is RemoteNetwork {
  if (typeof network?.caip2 !== 'string') return false;
  const { caip2 } = network;
  if (TWINS.includes(caip2)) return selectEnv() === ENV.DEVELOPMENT;
  const [, reference] = /^eip155:([1-9]\d*)$/.exec(caip2) ?? [];
  return reference ? isSafeChainId(Number(reference)) : getBuiltInNames(caip2) !== undefined;
}

/** Those with a web address; nothing where there is no list. */
const withUrl = <Item extends { url: string }>(items: Item[] | null | undefined): Item[] | undefined =>
  Array.isArray(items) ? items.filter((item) => isValidURL(item?.url)) : undefined;

const oneOf = <Value extends string>(values: Record<string, Value>, given: Value): Value | undefined =>
  Object.values(values).find((value) => value === given);

/**
 * What the server may say of a network. What isn't named here is the app's own or the user's; what the app can't
 * use stays as it was.
 */
function readRemoteNetwork(listed: RemoteNetwork, order: number): RemoteNetwork {
  const { chainName, network, rpcUrlObjs, blockExplorers } = listed;
  const { nativeCurrency, iconUrls, caip2, chainType, category, omni } = listed;
  const fields = {
    chainName,
    network: oneOf(Network, network),
    rpcUrlObjs: withUrl(rpcUrlObjs),
    blockExplorers: withUrl(blockExplorers),
    nativeCurrency,
    iconUrls,
    caip2,
    chainType,
    category: oneOf(NetworkCategory, category),
    omni,
    order,
  };
  const told = Object.fromEntries(Object.entries(fields).filter(([, value]) => !is.nil(value)));
  return { ...told, ...getBuiltInNames(caip2) } as never;
}

/** Brings the stored networks in line with the wallet server's list. */
export function mergeRemoteNetwork(remoteNetworks: RemoteNetwork[]): void {
  if (!areNetworksStored() || !Array.isArray(remoteNetworks)) return;
  const listed = remoteNetworks.filter(isListed).map(readRemoteNetwork);
  if (listed.length === 0) return;

  const storedNetworks = selectAllNetworks();
  const diff = diffNetworks(listed, storedNetworks);
  networkGuards(diff, storedNetworks);
  dispatchMultipleActions(dispatchActionByRemoteNetwork(diff));
  noteFormerOwn(listed, storedNetworks);
  updateNetworkByCategory(listed, storedNetworks);
}

/*
 * Works out what a page gets to see of the user's wallets: plain address lists for most chains,
 * and for EOS an identity with accounts, keys and the node of the network. Everything is read from
 * the store at the time of the call and nothing is kept here. The lists run through putFirst, so
 * the address passed in leads whenever it is among the wallets of the chain.
 */
import { type ChainType, isEos } from '@/base/chainTypes';
import { findBestPermission } from '@/chains/eos/permissions';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectAllWallets, selectIdentity, selectWalletsByChain } from '@/store/wallets/walletSelectors';

/** Where a page finds the node of a network. */
export interface NetworkAddress {
  host: string | null;
  /** Left out when the address has none. */
  port?: string | null;
  protocol: string | null;
  chainId: NetworkRecord['chainId'];
}

/**
 * Accounts of EOS carry a key and a node; those of other chains have just the two fields of the
 * second shape.
 */
export type ScatterAccount =
  | ({
      name: string;
      address: string;
      blockchain: 'eos';
      authority: 'active';
      publicKey: string;
    } & NetworkAddress)
  | { blockchain: string; address: string };

/** Who the user is to a page that speaks EOS. */
export interface ScatterIdentity {
  accounts: ScatterAccount[];
  kyc: false;
  name: string;
  publicKey?: string;
}

const NAME_LENGTH = 6;

/** Pages take the first account for the user's own. */
function putFirst<Item extends { address: string }>(items: Item[], address: string): Item[] {
  // Both filters keep the order of the rest: with 'b' as the address, a, b, c becomes b, a, c. An
  // address that isn't in the list changes nothing.
  const isFirst = (item: Item) => item.address === address;
  return [...items.filter(isFirst), ...items.filter((item) => !isFirst(item))];
}

const getAddresses = (chainType: ChainType, first: string): string[] =>
  putFirst(selectWalletsByChain(chainType), first).map(({ address }) => address);

/**
 * Cut to one entry, so a page sees a single account however many wallets there are. Without
 * wallets of the chain the list is empty.
 */
export const getEthereumAccounts = (address: string) => getAddresses('ETHEREUM', address).slice(0, 1);
export const getNervosAccounts = (address: string) => getAddresses('NERVOS', address).slice(0, 1);
export const getBitcoinAccounts = (address: string) => getAddresses('BITCOIN', address);
export const getCosmosAccounts = (address: string) => getAddresses('COSMOS', address);
export const getTronAccounts = (address: string) => getAddresses('TRON', address);
export const getTezosAccounts = (address: string) => getAddresses('TEZOS', address);
export const getEosAccounts = (address: string) => getAddresses('EOS', address);

/**
 * The wallets of both chains form one list, Polkadot's before Kusama's except for the one put
 * first.
 */
export const getSubstrateAccounts = (address: string) =>
  putFirst([...selectWalletsByChain('POLKADOT'), ...selectWalletsByChain('KUSAMA')], address).map(
    (wallet) => ({
      address: wallet.address,
      genesisHash: undefined,
      name: wallet.name,
    }),
  );

export function getNetwork(network: NetworkRecord): NetworkAddress {
  const { chainId } = network;
  // Splits the node's address into strings: scheme https, host 'node' and port 8443 give 'https',
  // 'node' and '8443'. Without a port that group is undefined.
  const match = /^(https?):\/\/([^:]+)(?::(\d+))?$/i.exec(getSelectedRpcUrl(network) ?? '');
  // An address that is missing or not http(s) gives nulls, but the page still learns the chain id.
  if (!match) return { host: null, port: null, protocol: null, chainId };
  const [, protocol = null, host = null, port] = match;
  return { host, port, protocol, chainId };
}

/** The key that the EOS account signs with; empty when the wallet can't sign for it. */
export const getActiveKey = ({ permissions, publicKeys }: WalletRecord): string =>
  findBestPermission(permissions, publicKeys, 'active')?.publicKey ?? '';

const describeAccount = (wallet: WalletRecord, network: NetworkRecord): ScatterAccount =>
  isEos(wallet.chainType)
    ? {
        name: wallet.address,
        address: wallet.address,
        blockchain: 'eos',
        authority: 'active',
        publicKey: getActiveKey(wallet),
        ...getNetwork(network),
      }
    : { blockchain: wallet.chainType.toLowerCase(), address: wallet.address };

/**
 * Accounts of other chains have no such field and add nothing to the list, not even a gap.
 */
const getPublicKey = (account: ScatterAccount): string[] =>
  'publicKey' in account ? [account.publicKey] : [];

/** `requested` names the blockchains that the page wants to see; EOS alone without it. */
export function getScatterIdentity(
  address: string,
  network: NetworkRecord,
  requested?: { accounts?: { blockchain?: unknown }[] },
): ScatterIdentity {
  // An empty list counts as none. Entries may be null, as they come from the page, hence the `?.`.
  const blockchains = requested?.accounts?.length
    ? requested.accounts.map((account) => account?.blockchain)
    : ['eos'];
  // Pages write names in lower case, so the stored 'EOS' is compared as 'eos'. A name that no
  // wallet matches is ignored.
  const wallets = selectAllWallets().filter(({ chainType }) => blockchains.includes(chainType.toLowerCase()));
  const accounts = putFirst(wallets, address).map((wallet) => describeAccount(wallet, network));
  // The key of the first EOS account, even when an account of another chain stands before it.
  // Without any EOS account the field is left out of the identity altogether.
  const [publicKey] = accounts.flatMap(getPublicKey);
  return {
    accounts,
    kyc: false,
    name: selectIdentity().identifier.slice(0, NAME_LENGTH),
    ...(publicKey !== undefined && { publicKey }),
  };
}

/**
 * Asks for no blockchains by name, so only EOS accounts come back, in the same order as in the
 * identity.
 */
export const getEosPublicKeys = (address: string, network: NetworkRecord): string[] =>
  getScatterIdentity(address, network).accounts.flatMap(getPublicKey);

/*
 * Derives wallets from one test mnemonic with two key stores and loads them into an app store.
 * `makeWallets` joins the results of both key stores in one list, and `addTestWallets` walks it:
 * for each wallet it first points the chain's network at a node under `url`, then creates the
 * wallet on that network. Both kinds of record come back by chain type.
 */
import type { ChainType } from '@/base/chainTypes';
import { setProvider } from '@/chains/providers/setProvider';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import type { AppStore } from '@/store/configureStore';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { createWallet } from '@/store/wallets/walletActions';

/**
 * The first name replaces the derived address of the EOS wallet below, as EOS accounts go by a
 * name and not by an address made from a key.
 */
export const EOS_NAMES = ['alice1234512', 'bob123451234'] as const;

/**
 * The Tezos path is hardened to its last step because ED25519 keys have no other kind of
 * derivation.
 */
const derivations = [
  { chainType: 'LITECOIN', path: "m/44'/2'/0'/0/0", segWit: 'NONE' },
  { chainType: 'TRON', path: "m/44'/195'/0'/0/0" },
  { chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" },
  { chainType: 'POLKADOT', path: '' },
  { chainType: 'FILECOIN', path: "m/44'/461'/0'/0/0", curve: 'SECP256k1' },
  { chainType: 'TEZOS', path: "m/44'/1729'/0'/0'", curve: 'ED25519' },
];

async function makeWallets() {
  const secret = { mnemonic: PHRASE, password: PASSWORD };
  const labels = { name: 'me', passwordHint: '', source: 'RECOVERED_IDENTITY' };
  const kind = { network: 'MAINNET', segWit: 'P2WPKH' };
  const { identifier } = await legacyKeyStore.recoverIdentity({ ...labels, ...secret, ...kind });
  const chainTypes = ['ETHEREUM', 'BITCOIN', 'EOS', 'COSMOS'];
  const older = await legacyKeyStore.deriveWalletsFromIdentity({
    chainTypes,
    identifier,
    password: PASSWORD,
  });
  const { id } = await callKeyStore('hd_store_import', secret);
  const newer = await callKeyStore('keystore_common_derive', { id, password: PASSWORD, derivations });
  // Older wallets keep all their fields, so `publicKeys` can reach the caller. Newer ones are cut
  // to chain and address, and share the id of the one imported store as `fileId`.
  return [
    ...older.map((wallet) => ({ ...wallet, fileId: wallet.id })),
    ...newer.accounts.map(({ chainType, address }) => ({ chainType, address, fileId: id })),
  ];
}

type ByChain<Item> = Partial<Record<ChainType, Item>>;

/** Puts a wallet of each chain into the store, on the nodes of the local network. */
export async function addTestWallets(store: AppStore, url: string) {
  const wallets: ByChain<WalletRecord> = {};
  const networks: ByChain<NetworkRecord> = {};
  for (const { fileId, ...found } of await makeWallets()) {
    const chainType = found.chainType as ChainType;
    const stored = store.getState().network.networks.find((one) => one.chainType === chainType);
    // The colon of the chain id becomes a dash in the path: `eip155:1` ends in `/nodes/eip155-1`.
    const node = `${url}/nodes/${stored?.caip2.replace(':', '-')}`;
    const network = { ...stored, selectedRpc: node, rpcUrlObjs: [{ url: node }] } as NetworkRecord;
    store.dispatch({ type: 'UPSERT_NETWORKS', payload: [network] });
    setProvider(network);
    const keys = (('publicKeys' in found && found.publicKeys) || []) as { publicKey: string }[];
    // With a threshold of 1 and a weight of 1 for each key, a single key is enough to sign.
    const required_auth = { threshold: 1, keys: keys.map(({ publicKey: key }) => ({ key, weight: 1 })) };
    const permissions = [{ perm_name: 'active', required_auth }];
    const address = chainType === 'EOS' ? EOS_NAMES[0] : found.address;
    const source = 'RECOVERED_IDENTITY';
    const wallet = { ...found, chainType, address, fileId, source, permissions } as WalletRecord;
    store.dispatch(createWallet({ wallet, network }));
    Object.assign(wallets, { [chainType]: wallet });
    Object.assign(networks, { [chainType]: network });
  }
  return { wallets, networks };
}

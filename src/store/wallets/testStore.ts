import { chains } from '@/store/models/chains';
import { dbReducer } from '@/store/models/models';
import type { NetworkRecord } from '@/store/models/types';
import { orm } from '@/store/orm';
import { assetTokenReducer } from '@/store/slices/assetToken';
import { deviceReducer } from '@/store/slices/device';
import { identityReducer } from '@/store/slices/identity';
import { localDataReducer } from '@/store/slices/localData';
import { initialNetworkState } from '@/store/slices/network';
import { walletReducer } from '@/store/slices/wallet';
import type { RootState } from '@/store/state';
import { bindTestStore } from '@/store/testStore';

const makeNetwork = (fields: Partial<NetworkRecord>) =>
  ({
    rpcUrlObjs: [{ url: `https://${fields.id}` }],
    selectedRpc: `https://${fields.id}`,
    ...fields,
  }) as NetworkRecord;

const makeEvmNetwork = (id: string, chainId: number) =>
  makeNetwork({ id, chainType: 'ETHEREUM', chainId, caip2: `eip155:${chainId}`, network: 'mainnet' });

export const mainnet = makeEvmNetwork('mainnet', 1);
export const polygon = makeEvmNetwork('polygon', 137);
export const bitcoin = makeNetwork({
  id: 'bitcoin',
  chainType: 'BITCOIN',
  chainId: 0,
  caip2: 'bip122:000000000019d6689c085ae165831e93',
  network: 'mainnet',
});
export const eos = makeNetwork({
  id: 'eos',
  chainType: 'EOS',
  chainId: 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906',
  caip2: 'eosio:aca376f206b8fc25a6ed44dbdc66547c',
  network: 'mainnet',
});
export const tron = makeNetwork({
  id: 'tron',
  chainType: 'TRON',
  chainId: 195,
  caip2: 'tip174:00000000000000001ebf88508a03865c',
  network: 'mainnet',
});

export const ALICE = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
export const BOB = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
export const USDC = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';

/** The slices of wallets, tokens and transactions with their own reducers; answers the list of all actions. */
export function startWalletStore(networks: NetworkRecord[] = [mainnet, polygon, bitcoin, eos, tron]) {
  const start = { type: 'START' };
  const initialState = {
    db: orm.getEmptyState(),
    localData: {},
    device: deviceReducer(undefined, start),
    network: { ...initialNetworkState, networks },
    wallet: walletReducer(undefined, start),
    assetToken: assetTokenReducer(undefined, start),
    identity: identityReducer(undefined, start),
  } as RootState;

  const { store, actions } = bindTestStore(initialState, (state, action) => ({
    ...state,
    db: dbReducer(state.db, action),
    wallet: walletReducer(state.wallet, action),
    assetToken: assetTokenReducer(state.assetToken, action),
    identity: identityReducer(state.identity, action),
    localData: localDataReducer(state.localData, action),
  }));
  for (const chain of chains) store.dispatch({ type: 'CREATE_CHAIN', payload: chain });
  actions.length = 0;
  return actions;
}

import { beforeEach, expect, it, vi } from 'vitest';
import { decodeFromCAIP2 } from '@/base/caip2';
import { recordIdentity } from '@/features/Identity/recordIdentity';
import { draftWallet } from '@/features/Wallet/create/newWallet';
import { recordWallet } from '@/features/Wallet/recordWallet';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE, testKeyStore } from '@/native/keyStore/testKeyStore';
import { createIdentity } from '@/store/identityActions';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectCurrentWallet,
  selectEosPendingAccounts,
  selectIdentity,
} from '@/store/wallets/walletSelectors';
import { deriveWalletByMnemonicUseKPX } from '@/wallet/accounts/identityWallets';
import { restoreLostRecords } from './lostRecords';
import { startStore } from './testStore';

const app = vi.hoisted(() => ({ parts: {} as Record<string, unknown> }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/services/login/login', () => ({ autoAuthByPassword: async () => {} }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: () => new Promise(() => {}) } }));

const request = {
  name: 'Anna',
  password: PASSWORD,
  passwordHint: '',
  network: 'MAINNET',
  source: 'RECOVERED_IDENTITY',
  segWit: 'P2WPKH',
};

const startAnew = () =>
  startStore(
    networks.map((network) => {
      const place = { id: network.caip2, chainId: decodeFromCAIP2(network.caip2)?.chainId };
      return { ...network, ...place } as NetworkRecord;
    }),
  );

/** All but what only the lost record knew. */
const getLasting = (wallets: WalletRecord[]) =>
  wallets
    .map(({ avatar, name, passwordHint, createdAt, meta, enableDK, ...wallet }) => wallet)
    .sort((one, other) => one.id.localeCompare(other.id));

beforeEach(async () => {
  Object.assign(app.parts, testKeyStore());
  startAnew();
  // One whose making was cut short.
  await legacyKeyStore.createIdentity({ ...request, source: 'NEW_IDENTITY' });
  const answer = await legacyKeyStore.recoverIdentity({ ...request, mnemonic: PHRASE });
  recordIdentity(answer, { name: 'Anna', isBackup: true }, request);
});

it('wallets whose records were lost come back with their keys, those of other identities do not', async () => {
  const { identifier } = selectIdentity();
  await legacyKeyStore.deriveWalletsFromIdentity({ identifier, password: PASSWORD, chainTypes: ['EOS'] });
  await deriveWalletByMnemonicUseKPX({ ...request, mnemonic: PHRASE, kpxChains: ['LITECOIN', 'TRON'] });
  const { complete } = await draftWallet('ETHEREUM', request);
  recordWallet(await complete());
  const [identity, wallets] = [selectIdentity(), selectAllWallets()];
  expect(wallets).toHaveLength(5);

  startAnew();
  dispatch(createIdentity(identity));
  dispatch(switchCurrentWallet('ETHEREUM-of a watched address'));
  await restoreLostRecords();
  expect(getLasting(selectAllWallets())).toEqual(getLasting(wallets));
  expect(selectEosPendingAccounts()).toMatchObject([{ fileId: `identity-${identifier}.EOS` }]);
  expect(selectCurrentWallet().chainType).toBeTruthy();
});

it('a wallet whose row was damaged comes back alone', async () => {
  await deriveWalletByMnemonicUseKPX({ ...request, mnemonic: PHRASE, kpxChains: ['LITECOIN', 'TRON'] });
  const [identity, wallets] = [selectIdentity(), selectAllWallets()];
  const [kept, damaged] = wallets as [WalletRecord, WalletRecord];
  const { db } = startAnew().getState();
  dispatch(createIdentity(identity));
  dispatch(createWallet({ wallet: kept, network: { id: 'eip155:1' } }));
  const state = storeAccessor.getState();
  state.db = { ...db, Wallet: { ...state.db.Wallet, meta: { lost: [damaged.id] } } };
  await restoreLostRecords();
  expect(selectAllWallets().map(({ id }) => id)).toEqual([kept.id, damaged.id]);
});

it('an identity that was lost beside its wallets comes back, to be backed up again', async () => {
  await deriveWalletByMnemonicUseKPX({ ...request, mnemonic: PHRASE, kpxChains: ['LITECOIN'] });
  // Key stores lie in any order.
  const stores = await legacyKeyStore.listStores();
  vi.spyOn(app.parts.WalletAPI as typeof legacyKeyStore, 'listStores').mockResolvedValue(stores.reverse());
  const [{ identifier, ipfsId }, wallets] = [selectIdentity(), selectAllWallets()];
  startAnew();
  dispatch(createWallet(wallets.map((wallet) => ({ wallet, network: { id: 'eip155:1' } }))));
  await restoreLostRecords();
  expect(selectIdentity()).toMatchObject({ identifier, ipfsId, isBackup: false });
});

import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { decodeFromCAIP2 } from '@/base/caip2';
import { type ChainType, isBitcoin } from '@/base/chainTypes';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, testKeyStore } from '@/native/keyStore/testKeyStore';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { networks } from '@/store/networks/builtIn';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { getChainPath, WALLET_TYPES } from '@/store/wallets/paths';
import type { NewWallet } from '@/store/wallets/walletActions';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { draftWallet } from './create/newWallet';
import { importMnemonic, importPrivateKey } from './import/importKey';
import { removeWallet } from './manage/deleteWallet';
import { exportKey, getExports, type KeyKind } from './manage/exportKey';
import { recordWallet } from './recordWallet';

const app = vi.hoisted(() => ({ parts: {} as Record<string, unknown> }));
vi.mock('@/native', () => ({ nativeModule: (name: string) => app.parts[name] }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: { syncDevice: async () => {} } }));

const values = { name: 'savings', password: PASSWORD, passwordHint: 'a horse' };
const chains = WALLET_TYPES.flatMap(({ chainType }) => chainType || []);

beforeEach(() => {
  Object.assign(app.parts, testKeyStore());
  startStore(
    networks.map((network) => {
      const place = { id: network.caip2, chainId: decodeFromCAIP2(network.caip2)?.chainId };
      return { ...network, ...place } as NetworkRecord;
    }),
  );
});

function record(wallet: NewWallet | undefined): WalletRecord {
  if (!wallet) throw new Error('Nothing was imported');
  recordWallet(wallet);
  const stored = selectAllWallets().at(-1);
  if (!stored) throw new Error('Nothing was stored');
  return stored;
}

async function importKeystore(chainType: ChainType, keystore: string): Promise<NewWallet> {
  const labels = { name: '', source: 'KEYSTORE', overwrite: false };
  const request = { ...labels, chainType, keystore, password: PASSWORD };
  const answer = await legacyKeyStore.importWalletFromKeystore(request);
  return { ...answer, fileId: answer.id };
}

function importBack(chainType: ChainType, kind: KeyKind, secret: string) {
  const order = { chainType, password: PASSWORD, passwordHint: '', isP2WPKH: true };
  const chainId = selectDefaultNetworkByEnv(chainType)?.chainId ?? '';
  const path = getChainPath(chainId, chainType, isBitcoin(chainType) ? 'P2WPKH' : 'NONE') ?? '';
  if (kind === 'keystore') return importKeystore(chainType, secret);
  return kind === 'mnemonic'
    ? importMnemonic({ ...order, mnemonic: secret, path }, () => {})
    : importPrivateKey({ ...order, privateKey: secret }, () => {});
}

const backups: Partial<Record<ChainType, KeyKind[]>> = {
  ETHEREUM: ['mnemonic', 'keystore', 'privatekey'],
  BITCOIN: ['mnemonic'],
  COSMOS: ['mnemonic'],
  NERVOS: ['mnemonic'],
  KUSAMA: ['mnemonic'],
  POLKADOT: ['mnemonic'],
};

// An EOS wallet begins with the registration of its account.
it.each(chains.filter((chainType) => chainType !== 'EOS'))(
  'a new %s wallet comes back with its address from all that it exports',
  async (chainType) => {
    const { mnemonic, complete } = await draftWallet(chainType, values);
    const wallet = record(await complete());
    expect(wallet).toMatchObject({ name: 'savings', source: 'MNEMONIC', meta: 'SourceInit' });
    const { backup, others } = getExports(wallet);
    const kinds = [...(backup ? [backup] : []), ...others];
    expect(kinds).toEqual(backups[chainType] ?? ['mnemonic', 'privatekey']);
    const secrets = await Promise.all(
      kinds.map(async (kind) => String(await exportKey(kind, wallet, PASSWORD))),
    );
    expect(secrets[0]).toBe(mnemonic);

    await expect(removeWallet(wallet, 'wrong')).rejects.toThrow('password_incorrect');
    expect(await removeWallet(wallet, PASSWORD)).toBe(false);
    expect(selectAllWallets()).toEqual([]);
    for (const [index, kind] of kinds.entries()) {
      const back = record(await importBack(chainType, kind, secrets[index] ?? ''));
      expect(back.address).toBe(wallet.address);
      await removeWallet(back, PASSWORD);
    }
  },
);

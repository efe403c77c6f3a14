import { expect } from 'vitest';
import { createEosAccount } from '../../local/services/eosAccounts';
import type { State } from '../../local/services/state';
import { ADDRESS_EOS } from '../../src/base/constants';
import type { WalletRecord } from '../../src/store/models/types';
import type { WalletState } from '../../src/store/state';
import type { Phone } from './phone';
import { editTables, find, findText, readSlice } from './steps';

const EOS_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
export const [EOS_PAYER, EOS_RECEIVER] = ['alice1234512', 'bob123451234'] as const;

const COIN = {
  name: 'EOS',
  symbol: 'EOS',
  address: ADDRESS_EOS,
  unit: 'eos',
  decimal: 0,
  mode: 'system',
} as const;

/** Registers an account for the identity's key. */
export async function makeEosWallet(phone: Phone): Promise<void> {
  const readKey = async () => {
    const { eosPendingAccounts } = await readSlice<Partial<WalletState>>(phone, 'wallet');
    return eosPendingAccounts?.[0] as unknown as WalletRecord | undefined;
  };
  await expect.poll(readKey).toBeDefined();
  const key = await readKey();
  const [{ publicKey = '' } = {}] = (key?.publicKeys ?? []) as { publicKey?: string }[];
  const keys = { owner: publicKey, active: publicKey };
  const permissions = Object.keys(keys).map((perm_name) => ({
    perm_name,
    required_auth: { keys: [{ key: publicKey }] },
  }));
  createEosAccount(phone.network.state, EOS_PAYER, keys, 10);
  createEosAccount(phone.network.state, EOS_RECEIVER, keys);
  // The app still notes that the tour is over.
  await phone.page.waitForTimeout(2000);
  await editTables(phone, ({ Wallet, AssetToken }) => {
    const id = `EOS-${EOS_PAYER}`;
    const networkConfig = { currentId: null };
    Wallet.items.push(id);
    Wallet.itemsById[id] = {
      ...(key as WalletRecord),
      id,
      address: EOS_PAYER,
      name: 'Alice',
      networkConfig,
      permissions,
    };

    const owner = { chainType: 'EOS' as const, chainId: EOS_ID, walletId: id, walletAddress: EOS_PAYER };
    const coin = { ...COIN, ...owner, id: `EOS-${EOS_ID}-${EOS_PAYER}-${ADDRESS_EOS}` };
    AssetToken.items.push(coin.id);
    AssetToken.itemsById[coin.id] = { ...coin, balance: '0', isMain: true, precision: 4, visible: 'OPEN' };
  });
}

export const readEos = ({ eos }: State, name: string) => BigInt(eos.accounts.get(name)?.balance ?? 0);

/** The home page shows the resources of the first account. */
export async function passEosTip(phone: Phone): Promise<void> {
  await findText(phone, 'Manage your EOS resources here.').waitFor();
  await find(phone, 'modalBackdrop').click({ position: { x: 10, y: 500 } });
}

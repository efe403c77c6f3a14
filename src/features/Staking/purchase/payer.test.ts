import { beforeEach, expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, polygon, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { findPayer, findPayerProblem } from './payer';

vi.mock('@/platform/alert', () => ({ alert: () => {} }));

beforeEach(() => void startWalletStore());

function addPayer(network: NetworkRecord, ether: string): void {
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network }));
  const place = { chainType: 'ETHEREUM', chainId: network.chainId, walletAddress: ALICE } as const;
  const coin = { address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, isMain: true };
  dispatch(createAssetToken({ ...place, ...coin, balance: ether + '0'.repeat(15) }));
}

it.each([
  ['covers amount and fee', mainnet, '64243', ALICE, undefined],
  ['lacks some of the fee', mainnet, '64242', ALICE, 'buy_insufficient_balance'],
  ['is on another network, whose coin is no ether', polygon, '99000', ALICE, 'network_not_match'],
  ["is none of the user's", mainnet, '99000', BOB, 'buy_insufficient_balance'],
  ['has not been chosen', mainnet, '99000', '', 'address_required'],
])('judges a payer who %s', (_case, network, ether, address, problem) => {
  addPayer(network, ether);
  const bill = { address, amount: '64.24', fee: '0.003' };
  expect(findPayerProblem(bill, 1)).toBe(problem);
  if (!problem) expect(findPayer(bill).address).toBe(ALICE);
  else if (network === mainnet) expect(() => findPayer(bill)).toThrow();
});

import { expect, it, vi } from 'vitest';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { findBlockingTx } from './pendingTransactions';

vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));

const ADDRESS = 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh';
const wallet = { id: `COSMOS-${ADDRESS}`, chainType: 'COSMOS' as const, address: ADDRESS };
const network = {
  id: 'cosmos',
  caip2: 'cosmos:cosmoshub-4',
  chainId: 'cosmoshub-4',
  chainType: 'COSMOS',
  network: 'mainnet',
} as NetworkRecord;

it.each([
  [9, true],
  [11, false],
])('a Cosmos payment that waits for %i minutes blocks others: %s', (minutes, isBlocking) => {
  startWalletStore([network]);
  dispatch(createWallet({ wallet, network }));
  const payment = { chainType: 'COSMOS' as const, chainId: 'cosmoshub-4', txHash: 'A', address: ADDRESS };
  const waiting = { direction: 'SEND' as const, status: 'PENDING', blockNumber: -1 } as const;
  const timestamp = Date.now() / 1000 - minutes * 60;
  const rawSignParams = { sequence: '4' };
  dispatch(createTx({ id: 'a', ...payment, ...waiting, timestamp, rawSignParams }));
  expect(Boolean(findBlockingTx(wallet, network, { sequence: '4' }))).toBe(isBlocking);
});

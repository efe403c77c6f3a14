import { act, renderHook, waitFor } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { type BigNumber, toBN } from '@/base/math';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import type { WalletRecord } from '@/store/models/types';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { useApproval } from './useApproval';

/** A token that changes no allowance that isn't 0, if it is an old one. */
const token = vi.hoisted(() => ({ isOld: false, allowed: 0n, approvals: [] as string[] }));
const contract = vi.hoisted(() => ({ isClosed: false, answer: async () => {} }));
vi.mock('@/features/Zksync/SyncWalletWrapper', () => ({
  SyncWalletWrapper: {
    at: async () => ({
      chainId: 1,
      getMainZkSyncContractAddress: async () => BOB,
      async estimateDepositGas() {
        await contract.answer();
        if (contract.isClosed) throw new Error('execution reverted: L');
        return '300000';
      },
      isApprovalRefused: async () => token.isOld && token.allowed > 0n,
      async approveERC20TokenDeposits(_token: object, amount?: BigNumber) {
        if (token.isOld && token.allowed > 0n && !amount?.isZero()) throw new Error('execution reverted');
        token.approvals.push(amount?.toFixed() ?? 'all');
        token.allowed = amount ? BigInt(amount.toFixed()) : 2n ** 256n - 1n;
        return { hash: '0x1', wait: async () => {} };
      },
    }),
  },
}));

beforeEach(() => {
  startWalletStore();
  vi.spyOn(ethRpcClient, 'request').mockImplementation(
    async () => `0x${token.allowed.toString(16).padStart(64, '0')}`,
  );
});

const open = () => {
  const wallet = { chainType: 'ETHEREUM', address: ALICE } as WalletRecord;
  const dollars = { address: USDC, id: 1, symbol: 'USDC', decimal: 6 };
  return renderHook(({ amount }) => useApproval(wallet, dollars, mainnet, toBN(amount)), {
    initialProps: { amount: 0 },
  });
};

test.each([
  ['an old token', true, ['0', 'all']],
  ['any other', false, ['all']],
])(
  'whoever has limited the allowance of %s can deposit more once it is widened',
  async (_case, isOld, approvals) => {
    Object.assign(token, { isOld, allowed: 10n, approvals: [] });
    const { result, rerender } = open();
    await waitFor(() => expect(result.current.status).toBe('approved'));
    rerender({ amount: 10 });
    expect(result.current.status).toBe('approved');
    rerender({ amount: 11 });
    expect(result.current.status).toBe('unapproved');
    await act(() => result.current.approve());
    expect(token.approvals).toEqual(approvals);
    expect(result.current.status).toBe('justApproved');
  },
);

test('nobody pays for an allowance while the contract takes no deposits', async () => {
  Object.assign(token, { isOld: false, allowed: 0n, approvals: [] });
  const { result } = open();
  await waitFor(() => expect(result.current.status).toBe('unapproved'));
  contract.isClosed = true;
  await act(() => result.current.approve());
  expect([token.approvals, result.current.status]).toEqual([[], 'unapproved']);
});

test('no sheet for an allowance opens once its page has gone', async () => {
  Object.assign(token, { isOld: false, allowed: 0n, approvals: [] });
  const { result, unmount } = open();
  await waitFor(() => expect(result.current.status).toBe('unapproved'));
  Object.assign(contract, { isClosed: false, answer: async () => unmount() });
  await act(() => result.current.approve());
  expect(token.approvals).toEqual([]);
});

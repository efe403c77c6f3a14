import { beforeEach, expect, test, vi } from 'vitest';
import { gatewayHttpClient } from '@/platform/gateway';
import type { NetworkRecord } from '@/store/models/types';
import { ALICE, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { SyncWalletWrapper } from './SyncWalletWrapper';
import { zkConfig } from './zkConfig';

const THIEF = '0x00000000000000000000000000000000000A11cE';
const { contract } = zkConfig.mainnet;

const sendTransaction = vi.hoisted(() => vi.fn(async (_request: { to: string; data: string }) => ({})));
vi.mock('./EthersWallet', () => ({
  createEthersWallet: () => ({ getChainId: async () => 1, sendTransaction }),
}));

beforeEach(() => {
  startWalletStore();
  sendTransaction.mockClear();
});

/** The account at a service that names this contract as zkSync's. */
function openAccount(address: string, mainContract: string) {
  vi.spyOn(gatewayHttpClient, 'post').mockImplementation(async (_url, body) => {
    const tokens = {
      ETH: { address: `0x${'0'.repeat(40)}`, id: 0, decimals: 18 },
      USDC: { address: USDC, id: 1, decimals: 6 },
    };
    const { method } = body as { method: string };
    return { data: { result: method === 'tokens' ? tokens : { mainContract } } } as never;
  });
  return SyncWalletWrapper.at(address, { ...mainnet, selectedRpc: '' } as NetworkRecord);
}

const deposit = (account: SyncWalletWrapper, token: string) =>
  account.deposit({ depositTo: ALICE, token, amount: '5', ethTxOptions: { gasLimit: '1', gasPrice: '1' } });

test("money and allowances go to the build's own contract alone, whatever the service says", async () => {
  const account = await openAccount(ALICE, contract.toLowerCase());
  await deposit(account, 'ETH');
  await account.approveERC20TokenDeposits(USDC);
  const [[paid], [allowed]] = sendTransaction.mock.calls as unknown as [[{ to: string }], [{ data: string }]];
  expect(paid.to).toBe(contract);
  expect(allowed.data.toLowerCase()).toContain(contract.slice(2).toLowerCase());

  sendTransaction.mockClear();
  const deceived = await openAccount(THIEF, THIEF);
  for (const act of [
    () => deposit(deceived, 'ETH'),
    () => deposit(deceived, USDC),
    () => deceived.approveERC20TokenDeposits(USDC),
  ]) {
    await expect(act()).rejects.toThrow('invalid_contract_address');
  }
  expect(sendTransaction).not.toHaveBeenCalled();
});

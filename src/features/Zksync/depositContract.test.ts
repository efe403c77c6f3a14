import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { gatewayHttpClient } from '@/platform/gateway';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { NetworkRecord } from '@/store/models/types';
import { ALICE, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { SyncWalletWrapper } from './SyncWalletWrapper';
import { zkConfig } from './zkConfig';

const THIEF = '0x00000000000000000000000000000000000A11cE';
const { contract } = zkConfig.mainnet;

const prepare = vi.hoisted(() => vi.fn(async (_request: { to: string; data: string }) => ({})));
const approve = vi.hoisted(() => vi.fn(async (_request: { to: string; data: string }) => ({})));
vi.mock('./EthersWallet', () => ({
  createEthersWallet: () => ({ getChainId: async () => 1, prepare, approve }),
}));

beforeEach(() => {
  startWalletStore();
  for (const call of [prepare, approve]) call.mockClear();
});

const ether = { address: ADDRESS_ETH, id: 0, symbol: 'ETH', decimal: 18 };
const dollars = { address: USDC, id: 1, symbol: 'USDC', decimal: 6 };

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

const deposit = (account: SyncWalletWrapper, token: ZksyncToken) =>
  account.prepareDeposit({
    depositTo: ALICE,
    token,
    amount: '5',
    ethTxOptions: { gasLimit: '1', gasPrice: '1' },
  });

test("money and allowances go to the build's own contract alone, whatever the service says", async () => {
  const account = await openAccount(ALICE, contract.toLowerCase());
  await deposit(account, ether);
  await account.approveERC20TokenDeposits(dollars);
  expect(prepare.mock.lastCall?.[0].to).toBe(contract);
  expect(approve.mock.lastCall?.[0].to).toBe(USDC);
  expect(approve.mock.lastCall?.[0].data.toLowerCase()).toContain(contract.slice(2).toLowerCase());

  for (const call of [prepare, approve]) call.mockClear();
  const deceived = await openAccount(THIEF, THIEF);
  for (const act of [
    () => deposit(deceived, ether),
    () => deposit(deceived, dollars),
    () => deceived.approveERC20TokenDeposits(dollars),
  ]) {
    await expect(act()).rejects.toThrow('invalid_contract_address');
  }
  for (const call of [prepare, approve]) expect(call).not.toHaveBeenCalled();
});

/*
 * Checks where deposits and allowances are sent, what gas a deposit gets and when a newly selected
 * node is used. `openAccount` plays the zkSync service by answering its posts, while the mocked
 * `createEthersWallet` plays the Ethereum node and records the urls it is given. The tests act
 * through `SyncWalletWrapper` and then look at what reached those spies. The list of urls outlives
 * a test, so the one that counts them empties it first.
 */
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

/**
 * `vi.mock` is moved above the imports, so whatever its factory uses has to be made with
 * `vi.hoisted`.
 */
const prepare = vi.hoisted(() => vi.fn(async (_request: { to: string; data: string }) => ({})));
const approve = vi.hoisted(() => vi.fn(async (_request: { to: string; data: string }) => ({})));
const node = vi.hoisted(() => ({ urls: [] as string[], estimateGas: vi.fn(), call: vi.fn() }));
vi.mock('./EthersWallet', () => ({
  createEthersWallet(_address: string, url: string) {
    // One entry for each wallet made, so the list shows both which node was used and how often.
    node.urls.push(url);
    return { getChainId: async () => 1, prepare, approve, ...node };
  },
}));

beforeEach(() => {
  startWalletStore();
  // Forgets the calls but keeps the implementations.
  for (const call of [prepare, approve]) call.mockClear();
});

const ether = { address: ADDRESS_ETH, id: 0, symbol: 'ETH', decimal: 18 };
const dollars = { address: USDC, id: 1, symbol: 'USDC', decimal: 6 };

/** The account at a service that names this contract as zkSync's. */
function openAccount(address: string, mainContract: string, selectedRpc = '') {
  vi.spyOn(gatewayHttpClient, 'post').mockImplementation(async (_url, body) => {
    const tokens = {
      ETH: { address: `0x${'0'.repeat(40)}`, id: 0, decimals: 18 },
      USDC: { address: USDC, id: 1, decimals: 6 },
    };
    // Any method but `tokens` is answered with the contract.
    const { method } = body as { method: string };
    return { data: { result: method === 'tokens' ? tokens : { mainContract } } } as never;
  });
  return SyncWalletWrapper.at(address, {
    ...mainnet,
    selectedRpc,
    rpcUrlObjs: [{ url: selectedRpc }],
  } as NetworkRecord);
}

const deposit = (account: SyncWalletWrapper, token: ZksyncToken) =>
  account.prepareDeposit({
    depositTo: ALICE,
    token,
    amount: '5',
    ethTxOptions: { gasLimit: '1', gasPrice: '1' },
  });

test("money and allowances go to the build's own contract alone, whatever the service says", async () => {
  // The service may write the address in another letter case; the deposit still goes to the
  // build's own spelling.
  const account = await openAccount(ALICE, contract.toLowerCase());
  await deposit(account, ether);
  await account.approveERC20TokenDeposits(dollars);
  expect(prepare.mock.lastCall?.[0].to).toBe(contract);
  expect(approve.mock.lastCall?.[0].to).toBe(USDC);
  // An approval is sent to the token, and the spender stands inside the data without its "0x".
  expect(approve.mock.lastCall?.[0].data.toLowerCase()).toContain(contract.slice(2).toLowerCase());

  for (const call of [prepare, approve]) call.mockClear();
  // Opened under another address, because the account of `ALICE` has already been opened with the
  // right contract.
  const deceived = await openAccount(THIEF, THIEF);
  for (const act of [
    () => deposit(deceived, ether),
    () => deposit(deceived, dollars),
    () => deceived.approveERC20TokenDeposits(dollars),
  ]) {
    await expect(act()).rejects.toThrow('invalid_contract_address');
  }
  // The rejections alone wouldn't show that nothing was sent before them.
  for (const call of [prepare, approve]) expect(call).not.toHaveBeenCalled();
});

/**
 * One shared object, compared by identity: as the expected value it also marks the cases in which
 * the estimate must reject.
 */
const refusal = Object.assign(new Error('execution reverted: c'), { code: 3 });

// Each row gives the token, what the estimate throws, the allowance and the result. The node's
// 81000 is taken as it is. The fallback of 300000 applies when the deposit of 5 exceeds an
// allowance of 4, when the allowance can't be read and when the node can't be reached. A refusal
// of ether, or of a token with an allowance of 5, is passed on.
test.each([
  ['takes the deposit', dollars, undefined, 0, '81000'],
  ['refuses ether', ether, refusal, 0, refusal],
  ['refuses an allowed token', dollars, refusal, 5, refusal],
  ['refuses what is more than allowed', dollars, refusal, 4, '300000'],
  ['refuses what nobody can say the allowance of', dollars, refusal, undefined, '300000'],
  ['cannot be asked', ether, new Error('Network Error'), 5, '300000'],
])('the gas of a deposit when the contract %s', async (_case, token, failure, allowance, expected) => {
  const account = await openAccount(ALICE, contract);
  node.estimateGas.mockReset().mockImplementation(async () => {
    if (failure) throw failure;
    return 81_000;
  });
  node.call.mockReset().mockImplementation(async () => {
    if (allowance === undefined) throw new Error('Network Error');
    // A 32-byte word as a contract returns it: an allowance of 4 becomes 63 zeros and a 4.
    return `0x${allowance.toString(16).padStart(64, '0')}`;
  });
  const estimate = account.estimateDepositGas({ tokenAddress: token.address, to: ALICE, value: '5' });
  await (expected === refusal
    ? expect(estimate).rejects.toBe(refusal)
    : expect(estimate).resolves.toBe(expected));
});

test('another node is asked as soon as it is selected', async () => {
  const [first, second] = ['https://one.example', 'https://two.example'];
  await openAccount(ALICE, contract, first);
  // Drops what the first opening recorded, so only the second node can appear below.
  node.urls.length = 0;
  const account = await openAccount(ALICE, contract, second);
  expect(node.urls).toEqual([second]);
  expect(account.zkWallet).toBeDefined();
  // Opening the account again on the same node makes no further wallet.
  await openAccount(ALICE, contract, second);
  expect(node.urls).toEqual([second]);
});

/*
 * Tests the staking summary from the wallets in the store down to the request bodies, with just
 * the HTTP layer replaced. The fake server records what was asked under each URL and answers from
 * a table that a test can change beforehand. Store, records and answers are set up anew before
 * each test.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { parsePubKey2WithdrawalCredential } from './purchase/withdrawalCredential';
import { getStakingInfo } from './stakingInfo';
import { toFixed } from './stakingProviderClient';
import { getValidatorStatusLabel } from './stakingTypes';

/**
 * 96 hexadecimal digits, the 48 bytes of a BLS public key. It has no "0x", so the credential code
 * has to add it before hashing.
 */
const KEY = 'ab'.repeat(48);
/**
 * Vitest moves vi.mock calls above the imports, so an object that their factories share with the
 * tests has to be hoisted too.
 */
const server = vi.hoisted(() => ({
  asked: {} as Record<string, unknown>,
  answers: {} as Record<string, unknown>,
}));
// The host is replaced by its bare name, which makes the recorded URLs short: "ETHEREUM2/apy".
vi.mock('@/services/http/hosts', () => ({ getBlockchainHost: (name: string) => name }));
// An answer missing from the table comes back as undefined data, not as a failed request.
vi.mock('@/services/http/client', () => ({
  post: async (url: string, body: unknown) => {
    server.asked[url] = body;
    return { data: server.answers[url.replace('ETHEREUM2/', '')] };
  },
}));

const plan = {
  title: 'A year',
  unitPrice: '0.12345',
  dollarPrice: 300,
  source: 'CoinGecko',
  payingDays: 365,
};
const order = { origin: 'InfStones', orderId: '7', createAt: '2026-01-01T00:00:00Z', validatorNumber: 1 };
const validator = { validator: KEY, status: 'reserved', expired_at: '2027-01-01', slashed: false };

// The answers are built afresh because a test overwrites one of them.
beforeEach(() => {
  startWalletStore();
  server.asked = {};
  server.answers = {
    balancesAndEarn: { balances: '32.123456', earn: '0.00009' },
    apy: { sp_apy: '4.50', global_apy: '5.209', stake_ratio: 12 },
    profile: {
      purchasePlans: [
        { ...plan, ethPrice: 2500, available: true },
        { ...plan, title: 'Sold out', ethPrice: 2500, available: false },
      ],
      horn: { content: 'Hello', url: '', closeStakeServer: false },
      canStake: true,
    },
    simulatedYield: [{ days: 30, totalDollar: '80.129', totalEth: '32.10009', earn: '0.1009' }],
    ordersByWithdrawalId: [
      { ...order, orderStatus: 'deposited', txHash: '0x1', ethAmount: `32${'0'.repeat(18)}` },
      { ...order, orderStatus: 'reserved', txHash: '', ethAmount: '' },
    ],
    allValidatorsByWithdrawalId: [
      { ...validator, balance: '32.00019' },
      { ...validator, balance: null },
    ],
  };
});

// Of the three wallets one counts: the second has an empty public key and the third is on another
// chain.
it('sums up what the provider tells of the keys that the user holds', async () => {
  const staking = { chainType: 'ETHEREUM2', relatedAddress: ALICE } as const;
  dispatch(
    createWallet([
      { wallet: { ...staking, address: 'aa', publicKey: KEY }, network: mainnet },
      { wallet: { ...staking, address: 'bb', publicKey: '' }, network: mainnet },
      { wallet: { chainType: 'ETHEREUM', address: BOB }, network: mainnet },
    ]),
  );
  // Numbers are cut, not rounded: 32.123456 gives 32.1234, 0.00009 gives 0, and 5.209 at two
  // digits gives 5.2. The sold-out plan and the order without a transaction hash drop out, and a
  // null balance becomes '0'.
  expect(await getStakingInfo()).toEqual({
    assets: { currentAsset: 32.1234, income: 0, targetIncomeRate: 5.2 },
    apy: { infStonesExpectEarningRate: '4.5%', currentNetworkEarningRate: '5.209%', eth2StakingRate: '12%' },
    purchasePlans: [
      {
        ...{ planName: 'A year', price: 0.1234, priceDesc: expect.any(String), source: 'CoinGecko' },
        ...{ ethPrice: 2500, expiryDate: 365 },
      },
    ],
    canStake: true,
    horn: { content: 'Hello', url: '', closeStakeServer: false },
    validators: [
      { ...validator, balance: '32.0001' },
      { ...validator, balance: '0' },
    ],
    orders: [
      {
        ...{ serviceProvider: 'InfStones', id: '7', createAt: Date.UTC(2026, 0, 1), status: 'deposited' },
        ...{ type: 0, hash: '0x1', amount: '32', validatorCount: 1 },
      },
    ],
    simulatedEarns: [{ days: 30, price: '$80.12', eth: 32.1, income: 0.1 }],
  });

  // Comparing the whole record also proves that no further URL was asked.
  const ids = [parsePubKey2WithdrawalCredential(KEY)];
  expect(server.asked).toEqual({
    'ETHEREUM2/balancesAndEarn': { withdrawIds: ids },
    'ETHEREUM2/apy': {},
    'ETHEREUM2/profile': { languageType: 'en-US' },
    'ETHEREUM2/simulatedYield': { amount: 1 },
    'ETHEREUM2/ordersByWithdrawalId': { withdrawalIds: ids },
    'ETHEREUM2/allValidatorsByWithdrawalId': { withdrawalIds: ids, status: 'reserved' },
  });
});

it('gives no summary when a part of it is missing', async () => {
  server.answers.apy = undefined;
  await expect(getStakingInfo()).rejects.toThrow();
  // The other requests had already gone out when the missing part made the summary fail. No wallet
  // was created here, so the list of ids is empty.
  expect(server.asked['ETHEREUM2/balancesAndEarn']).toEqual({ withdrawIds: [] });
  expect(() => toFixed('soon')).toThrow('invalid_response');
});

it('shows a state that it does not know by its own name', () => {
  // Every plain object inherits a "constructor", so an unguarded table lookup would find a
  // function instead of nothing.
  expect(getValidatorStatusLabel('constructor')).toEqual({ text: 'constructor', color: '#33AA47' });
  expect(getValidatorStatusLabel('deposited').color).toBe('#479FF4');
});

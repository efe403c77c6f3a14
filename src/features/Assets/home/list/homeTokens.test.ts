/*
 * Checks the figures of the home page in two parts. The first feeds hand-made tokens to calcTotal,
 * without a store. The second fills a real store with the wallets of two owners and reads it
 * through the selectors, so it also covers which tokens and positions belong to a wallet on a
 * network.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { setPrivacyMode } from '@/store/deviceActions';
import type { AssetTokenRecord, NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken, updateWalletDeFiAssets } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, polygon, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { calcTotal, selectHomeTokenIds, selectHomeTokens, selectWalletTotal } from './homeTokens';

/**
 * Kept as a string, since 10 to the power of 18 lies beyond the integers that a number holds
 * exactly.
 */
const ONE_ETHER = `1${'0'.repeat(18)}`;

/**
 * Worth 10 × 2 = 20 unless a case overrides something, which is why 20.00 in the table means that
 * nothing else was counted.
 */
const token = (fields: Partial<AssetTokenRecord>) =>
  ({ decimal: 0, balance: '10', price: 2, ...fields }) as AssetTokenRecord;

describe('the total of a list of tokens', () => {
  // Additions to the balance are made before the price is applied: staked ATOM gives (10 + 20 + 3
  // + 2) × 2 = 70, locked CKB (10 + 7) × 2 = 34, and Polkadot (10 + 1 + 2 + 4) × 2 = 34. The large
  // balance comes to 9007199254740993 whole units, one more than 2 to the power of 53, so
  // arithmetic with plain numbers would lose the last digit.
  it.each<[string, Partial<AssetTokenRecord>[], string]>([
    ['adds up amounts times prices', [{}, { balance: '5', price: '0.1' }], '20.50'],
    ['leaves out what has no price or balance', [{}, { price: undefined }, { balance: '' }], '20.00'],
    ['leaves out what the rows give no value', [{}, { price: 5e7, riskInfo: { riskLevel: 2 } }], '20.00'],
    ['is unknown without any price', [{ price: undefined }, { balance: undefined }], '~'],
    [
      'is exact for large balances',
      [{ decimal: 18, balance: '9007199254740993000000000000000001', price: 1 }],
      '9\u202f007\u202f199\u202f254\u202f740\u202f993.00',
    ],
    [
      'counts staked ATOM',
      [
        {
          chainType: 'COSMOS',
          delegations: [{ balance: { amount: '20' } }],
          undelegations: [{ entries: [{ balance: '3' }] }],
          rewards: [{ denom: 'uatom', amount: '2' }],
        },
      ],
      '70.00',
    ],
    ['counts locked CKB', [{ chainType: 'NERVOS', locked: '7' }], '34.00'],
    [
      'counts what Polkadot locks and reserves',
      [{ chainType: 'POLKADOT', lockedBalance: '1', vestingBalance: '2', reservedBalance: '4' }],
      '34.00',
    ],
    ['counts such fields on their own chain alone', [{ chainType: 'ETHEREUM', locked: '7' }], '20.00'],
  ])('%s', (_, tokens, total) => {
    expect(calcTotal(tokens.map(token), false)).toBe(total);
  });

  it('takes in DeFi positions, also those that hold everything', () => {
    const defi = { total_value: 1.5, protocol_list: [] };
    expect(calcTotal([token({})], false, defi)).toBe('21.50');
    // A known DeFi value does not rescue a list in which no token has a price: the placeholder is
    // returned before anything is added up.
    expect(calcTotal([token({ price: undefined })], false, defi)).toBe('~');
    // An empty list differs from an unpriced one. It shows the DeFi value alone, or a bare "0"
    // without decimals when there is none.
    expect([calcTotal([], false, defi), calcTotal([], false)]).toEqual(['1.50', '0']);
  });
});

describe('the tokens of a wallet', () => {
  const alice = { id: `ETHEREUM-${ALICE}`, address: ALICE };
  const ETH = '0x0000000000000000000000000000000000000000';
  const own = (walletAddress: string, address: string, fields: Partial<AssetTokenRecord> = {}) => ({
    chainType: 'ETHEREUM' as const,
    chainId: 1,
    walletAddress,
    address,
    symbol: address === ETH ? 'ETH' : 'USDC',
    decimal: 0,
    balance: address === ETH ? ONE_ETHER : '1',
    price: 1,
    visible: 'OPEN' as const,
    ...fields,
  });
  // No state is passed, so each call reads the store as it is at that moment.
  const balancesOn = (network: NetworkRecord) =>
    selectHomeTokens(alice.id, network).map(({ balance }) => balance);

  beforeEach(() => {
    startStore([mainnet, polygon]);
    // Bob's wallet and his balance of 100 are there to show up if a selector mixes owners.
    for (const address of [ALICE, BOB])
      dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address }, network: mainnet }));
    dispatch(createAssetToken([own(ALICE, ETH), own(BOB, ETH, { balance: '100' })]));
  });

  it("hold nobody else's, no hidden ones and none of another network", () => {
    // The balances all differ, so a token that slips through can be told from the number in the
    // failed check.
    dispatch(
      createAssetToken([
        own(ALICE, USDC, { balance: '2' }),
        own(ALICE, USDC, { balance: '30', chainId: 137 }),
        own(ALICE, BOB, { balance: '40', visible: 'CLOSE' }),
        own(BOB, USDC, { balance: '50' }),
      ]),
    );
    expect(balancesOn(mainnet)).toEqual([ONE_ETHER, '2']);
    // One ether and 2 USDC, each at a price of 1.
    expect(selectWalletTotal(alice, mainnet)).toBe('3.00');
    // Each of these positions misses by one part of the key, the first by the address and the
    // second by the chain, so neither may add its 1000.
    dispatch(updateWalletDeFiAssets(BOB, 1, { total_value: 1000, protocol_list: [] }));
    dispatch(updateWalletDeFiAssets(ALICE, 137, { total_value: 1000, protocol_list: [] }));
    expect(selectWalletTotal(alice, mainnet)).toBe('3.00');
    dispatch(setPrivacyMode(true));
    expect(selectWalletTotal(alice, mainnet)).toBe('****');
  });

  it('keep their order, and so the list as it is, when a balance changes', () => {
    const before = selectHomeTokenIds(alice.id, mainnet);
    dispatch(updateAssetToken({ id: before[0] as string, balance: '9' }));
    // Shows that the update has arrived; otherwise the unchanged order below would prove nothing.
    expect(balancesOn(mainnet)).toEqual(['9']);
    expect(selectHomeTokenIds(alice.id, mainnet)).toEqual(before);
  });

  it('are none while an account has never held anything', () => {
    const [id] = selectHomeTokenIds(alice.id, mainnet);
    // Zero and an empty balance both count as no amount. The list becomes empty only because ether
    // is the main coin and the sole token here.
    for (const balance of ['0', '']) {
      dispatch(updateAssetToken({ id: id as string, balance }));
      expect(balancesOn(mainnet)).toEqual([]);
    }
  });
});

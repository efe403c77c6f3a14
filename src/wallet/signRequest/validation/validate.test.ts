import { beforeEach, expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { ADDRESS_EOS, ADDRESS_ETH } from '@/base/constants';
import type { NetworkRecord } from '@/store/models/types';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import {
  ALICE,
  BOB,
  bitcoin,
  eos,
  mainnet,
  polygon,
  startWalletStore,
  tron,
  USDC,
} from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignMode } from '@/wallet/signRequest/signRequest';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';
import { rules } from '@/wallet/signRequest/validation/rules';
import { validateSignFields, validateSignRequest } from './validate';

const { track } = vi.hoisted(() => ({ track: vi.fn() }));
vi.mock('@/services/analytics/analytics', () => ({ analytics: { track } }));

const SATOSHI = '1A1zP1eP5QGefi2DMPTfTL5SLmv7DivfNa';
const ADAM = '12c6DSiU4Rq3P4ZxziKxzrL5LmMBrzjrJX';
const TRON = 'TJCnKsPa7y5okkXvQAidZBzqx3QyQ6sxMW';
const OTHER_TRON = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

const addToken = (
  { chainType, chainId }: NetworkRecord,
  walletAddress: string,
  address: string,
  balance: string,
) =>
  storeAccessor.dispatch(
    createAssetToken({ chainType, chainId, walletAddress, address, balance, symbol: 'X', decimal: 0 }),
  );

beforeEach(() => {
  track.mockClear();
  startWalletStore();
  const wallets: [ChainType, string, NetworkRecord][] = [
    ['ETHEREUM', ALICE, mainnet],
    ['BITCOIN', SATOSHI, bitcoin],
    ['EOS', 'alice', eos],
    ['TRON', TRON, tron],
  ];
  for (const [chainType, address, network] of wallets) {
    storeAccessor.dispatch(createWallet({ wallet: { chainType, address }, network }));
  }
  addToken(mainnet, ALICE, ADDRESS_ETH, '1000');
  addToken(polygon, ALICE, ADDRESS_ETH, '5');
  addToken(mainnet, ALICE, USDC, '70');
  addToken(eos, 'alice', ADDRESS_EOS, '3');
});

const senders: Partial<Record<ChainType, string>> = {
  ETHEREUM: ALICE,
  BITCOIN: SATOSHI,
  EOS: 'alice',
  TRON,
};

const check = (
  chainType: ChainType,
  signParams: object,
  previewParams: PreviewParams = {},
  signMode: SignMode = 'onlineTransaction',
  skipValidFields?: RuleName[],
) => {
  try {
    const from = senders[chainType];
    validateSignRequest(
      signMode,
      { chainType, ...signParams } as SignParams,
      { from, ...previewParams },
      { skipValidFields },
    );
    return 'passes';
  } catch (error) {
    return (error as Error).message;
  }
};

const coin = { feeToken: { symbol: 'ETH' }, symbol: 'ETH' };
const btc = { outputs: [{}], internalUsed: 0, fee: 10, to: ADAM };
const transfer = { name: 'transfer', data: { to: 'bob', quantity: '2.5000 EOS', memo: 'hi' } };

test.each<[string, ...Parameters<typeof check>]>([
  ['passes', 'ETHEREUM', { to: BOB, value: '1000' }, coin],
  ['invalid_address', 'ETHEREUM', { to: 'bob', value: '1' }],
  ['duplicate_address', 'ETHEREUM', { to: ALICE.toLowerCase(), value: '1', amount: '1' }],
  ['passes', 'ETHEREUM', { to: ALICE, value: '0', amount: 0 }],
  ['invalid_amount', 'ETHEREUM', { to: BOB, value: '-1' }],
  // Pages write amounts in hexadecimal.
  ['passes', 'ETHEREUM', { to: BOB, value: '0x3e8' }],
  ['$symbol_insufficient_balance ETH', 'ETHEREUM', { to: BOB, value: '1001' }, coin],
  ['$symbol_insufficient_miner_fee ETH', 'ETHEREUM', { to: BOB, value: '1', gas: 2, gasPrice: 501 }, coin],
  [
    '$symbol_insufficient_balance_and_miner_fee ETH',
    ...(['ETHEREUM', { to: BOB, value: '1', gas: 2, maxFeePerGas: 500 }, coin] as const),
  ],
  ['passes', 'ETHEREUM', { to: USDC, value: '0' }, { ...coin, to: BOB, value: '70', contractAddress: USDC }],
  [
    '$symbol_insufficient_balance USDC',
    ...(['ETHEREUM', { to: USDC }, { to: BOB, value: '71', contractAddress: USDC, symbol: 'USDC' }] as const),
  ],
  // The balance on the network that the request names, not on the one that the wallet uses.
  ['$symbol_insufficient_balance ETH', 'ETHEREUM', { to: BOB, value: '6', chainId: 137 }, coin],
  ['invalid_memo', 'ETHEREUM', { to: BOB, value: '1' }, { memo: 'é'.repeat(129) }],
  ['passes', 'ETHEREUM', { to: BOB, value: '9999' }, {}, 'offlineTransaction'],
  ['invalid_toSignData', 'ETHEREUM', { message: '' }, {}, 'onlinePersonalSign'],
  ['invalid_toSignData', 'ETHEREUM', { typedData: [] }, {}, 'offlineSignAddColdWallet'],
  ['can_not_find_wallet', 'ETHEREUM', { message: 'hi' }, { from: BOB }, 'onlinePersonalSign'],
  ['passes', 'ETHEREUM', { typedData: [{}] }, { from: BOB }, 'onlineSignAddColdWallet'],
  // No wallet signs for it, so nobody would check what.
  ['invalid_chainType', 'ETHEREUM2', { typedData: [{}] }, {}, 'onlineSignAddColdWallet'],

  ['passes', 'BITCOIN', btc],
  ['invalid_outputs', 'BITCOIN', { ...btc, outputs: [] }],
  ['invalid_non_bech32_address', 'BITCOIN', { ...btc, to: 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq' }],
  ['invalid_opreturn', 'BITCOIN', { ...btc, extra: { opReturn: 'ab'.repeat(81) } }],
  ['passes', 'BITCOIN', { ...btc, protocol: 'OMNI', extra: { propertyId: 31 } }],

  ['passes', 'BITCOIN', { ...btc, to: SATOSHI }],
  ['duplicate_address', 'BITCOIN', { ...btc, to: SATOSHI, protocol: 'OMNI', extra: { propertyId: 31 } }],

  ['passes', 'EOS', { to: 'bob', amount: '3' }],
  ['$symbol_insufficient_balance EOS', 'EOS', { to: 'bob', amount: '3.1' }, { symbol: 'EOS' }],
  ['passes', 'EOS', {}, { actions: [transfer] }],
  ['invalid_address', 'EOS', {}, { actions: [{ ...transfer, data: { to: 'No One', quantity: '1 EOS' } }] }],
  ['passes', 'EOS', {}, { actions: [{ name: 'voteproducer', data: {} }] }],
  ['passes', 'EOS', {}, { actions: [{ name: 'transfer', data: { to: 'bob', asset_ids: ['1'] } }] }],

  ['passes', 'TRON', { to: OTHER_TRON, amount: 1 }],
  ['duplicate_address', 'TRON', { to: TRON, amount: 0 }],
  ['passes', 'TRON', {}, {}, 'onlinePersonalSign', ['to', 'amount']],
])('%s: %s %j %j %s', (outcome, ...request) => {
  expect(check(...request)).toBe(outcome);
});

test('a refusal is reported, a missing wallet is not', () => {
  check('TRON', { to: 'nowhere' }, { symbol: 'TRX' });
  expect(track.mock.calls).toEqual([
    ['transfer_send_next$error', { message: 'invalid_address', chainType: 'TRON', symbol: 'TRX' }],
  ]);
  check('TRON', {}, { from: OTHER_TRON });
  expect(track).toHaveBeenCalledOnce();
});

test('fields are checked in the order of their names, with the signer alone asking for the last ones', () => {
  const values = { nonce: 4200000001, gas: 'much', data: '0xabc', password: '' };
  const record = { chainType: 'ETHEREUM', ...values } as const;
  expect(validateSignFields(record, ['nonce', 'gas'])).toEqual({ valid: false, message: 'invalid_nonce' });
  expect(validateSignFields(record, ['gas', 'nonce']).message).toBe('invalid_gas');
  expect(validateSignFields({ ...record, nonce: 4200000000 }, ['nonce'])).toEqual({
    valid: true,
    message: '',
  });
  expect(validateSignFields(record, ['data']).message).toBe('invalid_data');
  expect(validateSignFields(record, ['password']).message).toBe('invalid_password_empty');
  expect(validateSignFields(record, ['fileId']).message).toBe('cannot_sign_with_watching_wallet');
});

test.each([
  [{ gasPrice: '0' }, 'invalid_feeData'],
  [{ gasPrice: '1.5' }, 'invalid_feeData'],
  [{ gasPrice: '9999999999999' }, ''],
  [{ gasPrice: '10000000000000' }, 'excessive_feeData'],
  [{ maxFeePerGas: '9999999999999', maxPriorityFeePerGas: '2' }, ''],
  [{ maxFeePerGas: '10000000000000', maxPriorityFeePerGas: '2' }, 'excessive_feeData'],
])('a price of %j: "%s"', (fees, message) => {
  expect(validateSignFields({ chainType: 'ETHEREUM', ...fees }, ['feeData']).message).toBe(message);
});

test('a network whose coin is worth next to nothing may ask more', () => {
  const price = '3000000000000000';
  const gears = [{ speed: 'AVERAGE', gasPrice: price }];
  Object.assign(storeAccessor.getState().localData, {
    feeGearsAll: { ETHEREUM: { 1: { gears }, 369: { gears } } },
  });
  const check = (gasPrice: string, chainId: number) =>
    validateSignFields({ chainType: 'ETHEREUM', gasPrice, chainId }, ['feeData']).message;
  expect([check(price, 369), check(`${price}0`, 369), check(price, 1)]).toEqual([
    '',
    'excessive_feeData',
    'excessive_feeData',
  ]);
});

test('an OP_RETURN is hex of whole bytes, up to the length that its chain takes', () => {
  const isValid = (opReturn: string, chainType: ChainType) => rules.isValidOpReturn({ opReturn }, chainType);
  expect(['0x', 'abc', 'xyzz', '0xABcd'].map((text) => isValid(text, 'BITCOIN'))).toEqual([
    ...[false, false, false, true],
  ]);
  expect([80, 81].map((bytes) => isValid('ab'.repeat(bytes), 'BITCOIN'))).toEqual([true, false]);
  expect([81, 220, 221].map((bytes) => isValid('ab'.repeat(bytes), 'BITCOINCASH'))).toEqual([
    true,
    true,
    false,
  ]);
});

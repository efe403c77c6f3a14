import { expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_ETH } from '@/base/constants';
import { readScannedPayment } from './scannedPayment';

vi.mock('@/app/links/userCases', () => ({ userCaseTask: {} }));

const BOB = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
const USDC = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
const COSMOS = 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh';

const makeSender = (chainType: ChainType, address: string, symbol: string, decimal: number) => ({
  wallet: { chainType },
  token: { address, symbol, decimal },
  network: { chainId: 1 },
});
const ether = makeSender('ETHEREUM', ADDRESS_ETH, 'ETH', 18);
const usdc = makeSender('ETHEREUM', USDC, 'USDC', 6);
const atom = makeSender('COSMOS', ADDRESS_ATOM, 'ATOM', 6);
const eos = makeSender('EOS', ADDRESS_EOS, 'EOS', 0);
const things = { ...ether, countsUnits: true };
const receivers = new Map([
  [atom, COSMOS],
  [eos, 'alice'],
]);

test.each([
  ['an address', ether, BOB, undefined],
  ['a value in wei', ether, `ethereum:${BOB}@1?value=1500000000000000000`, '1.5'],
  ['a value in exponent form', ether, `ethereum:${BOB}?value=25e16`, '0.25'],
  ['no amount', ether, `ethereum:${BOB}`, undefined],
  ['an amount of nothing', ether, `ethereum:${BOB}?amount=0&value=0`, undefined],
  ['a whole amount', ether, `ethereum:${BOB}?amount=2&value=7`, '2'],
  ['a call of the token', usdc, `ethereum:${USDC}@1/transfer?address=${BOB}&uint256=1234567`, '1.234567'],
  ['a named token', usdc, `ethereum:${BOB}?contractAddress=${USDC}&value=5`, '0.000005'],
  ['no value on a token form', usdc, `ethereum:${BOB}?value=0`, undefined],
  ['another chain', atom, `cosmos:${COSMOS}?amount=3.25`, '3.25'],
  ['another chain without amount', atom, `cosmos:${COSMOS}`, undefined],
  ['an amount with its symbol', eos, 'eos:alice?amount=1.5000%20EOS', '1.5'],
  ['coins on a form that counts things', things, `ethereum:${BOB}?value=2000000000000000000`, '0'],
  ['an address on a form that counts things', things, BOB, undefined],
  ['things', things, `ethereum:${BOB}?amount=3`, '3'],
])('reads %s', (_, sender, text, amount) => {
  const receiver = receivers.get(sender) ?? BOB;
  expect(readScannedPayment(text, sender)).toEqual({ receiver, amount });
});

test('reads the memo, by which an exchange knows its customer', () => {
  const [amount, memo] = ['1.5', '88123 a'];
  expect(readScannedPayment('eos:alice?amount=1.5&memo=88123%20a', eos)).toMatchObject({ amount, memo });
  expect(readScannedPayment(`cosmos:${COSMOS}?amount=1.5&memo=88123%20a`, atom)).toMatchObject({ memo });
});

test.each([
  ['of another chain', ether, `cosmos:${COSMOS}`, 'invalid_$chaintype_qrcode COSMOS'],
  ['of another network', ether, `ethereum:${BOB}@137?value=1`, 'network_not_match'],
  ["with another chain's address", ether, COSMOS, 'invalid_address'],
  ['that is none', ether, 'hello', 'invalid_address'],
  ['for another token', ether, `ethereum:${USDC}/transfer?address=${BOB}&uint256=1`, 'invalid_token_qrcode'],
  ['for another symbol', usdc, `ethereum:${BOB}?token=DAI`, 'invalid_token_qrcode'],
  ['whose wei are no tokens', usdc, `ethereum:${BOB}?value=1000000000`, 'invalid_token_qrcode'],
  ['with an amount that no one has', ether, `ethereum:${BOB}?value=1e999999999`, 'invalid_amount'],
  ['with a negative amount', ether, `ethereum:${BOB}?amount=-1`, 'invalid_amount'],
])('refuses a code %s', (_, sender, text, message) =>
  expect(() => readScannedPayment(text, sender)).toThrow(message),
);

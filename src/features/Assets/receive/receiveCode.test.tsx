/*
 * Checks both ends of a payment request. Typed amounts run through `readReceiveAmount` against a
 * table of results and faults, and codes from `getReceiveCode` are given to `readScannedPayment`,
 * which has to return the same address and amount. That round trip fails when one side changes its
 * format and the other does not follow.
 */
import { expect, test } from 'vitest';
import { readScannedPayment } from '@/features/Transfer/scannedPayment';
import { startWalletStore } from '@/store/wallets/testStore';
import { getReceiveCode, readReceiveAmount } from './receiveCode';

// "1e-7" needs seven decimal places, so it passes with 8 decimals and fails with 6. "1,500" could
// be 1.5 or 1500 and is refused as ambiguous. "1e400" is a number, but lies beyond the limit of 2
// to the power of 256.
test.each<[string, number, ReturnType<typeof readReceiveAmount>]>([
  ['1.5', 18, { amount: '1.5' }],
  [' 2 ', 18, { amount: '2' }],
  ['1,5', 18, { amount: '1.5' }],
  ['1,500', 18, { fault: 'ambiguous_$amount' }],
  ['1\u202f500,5', 18, { amount: '1500.5' }],
  ['0', 18, { amount: '0' }],
  ['-0', 18, { amount: '0' }],
  ['1e3', 18, { amount: '1000' }],
  ['1e-7', 8, { amount: '0.0000001' }],
  ['1e-7', 6, { fault: 'invalid_receive_amount_decimal' }],
  ['1.2345678', 6, { fault: 'invalid_receive_amount_decimal' }],
  ['12345678901234567890.123456789012345678', 18, { amount: '12345678901234567890.123456789012345678' }],
  ...['', ' ', '-1', '5 ETH', '0x10', '1.2.3', 'NaN', 'Infinity', '1e400'].map(
    (text) => [text, 18, { fault: 'invalid_receive_amount' }] as never,
  ),
])('reads the amount "%s" of a token with %d decimals', (text, decimal, answer) => {
  expect(readReceiveAmount(text, decimal)).toEqual(answer);
});

const ETHEREUM = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
const USDC = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
/**
 * On another chain than `usdc`, so requests for chain 10 and for chain 1 both make the round trip.
 */
const ether = { address: '', chainId: 10, decimal: 18, isMain: true, symbol: 'ETH' };
const usdc = { address: USDC, chainId: 1, decimal: 6, symbol: 'USDC' };
const bitcoin = { address: '', chainId: 0, decimal: 8, isMain: true, symbol: 'BTC' };

test.each([
  ['ETHEREUM', ETHEREUM, ether, '12345678901234567890.123456789012345678'],
  ['ETHEREUM', ETHEREUM, ether, '0.000000000000000001'],
  ['ETHEREUM', ETHEREUM, usdc, '0.000001'],
  ['BITCOIN', 'bc1qar0srrr7xfkvy5l643lydnw9re59gtzzwf5mdq', bitcoin, '0.00000001'],
] as const)(
  'the sender of %s reads the request for %o as it was meant',
  (chainType, address, token, amount) => {
    startWalletStore();
    const code = getReceiveCode({ chainType, address, receivedToken: token, amount });
    const sender = { wallet: { chainType }, token, network: { chainId: token.chainId } };
    expect(readScannedPayment(code, sender)).toEqual({ receiver: address, amount });
  },
);

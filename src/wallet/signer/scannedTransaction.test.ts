import { Wallet } from 'ethers';
import { expect, test } from 'vitest';
import { BOB, USDC } from '@/store/wallets/testStore';
import type { TransactionOf } from './requests';
import { checkScannedTransaction } from './scannedTransaction';
import { seal } from './seal';

const cold = new Wallet(`0x${'1'.repeat(64)}`);
const other = new Wallet(`0x${'2'.repeat(64)}`);

const common = { to: BOB, nonce: 3, value: 15n, data: '0x', chainId: 1, gasLimit: 21_000n };
const asked: TransactionOf<'ETHEREUM'> = {
  chainType: 'ETHEREUM',
  address: cold.address,
  to: BOB,
  nonce: '3',
  value: '0xf',
  chainId: 1,
  gas: '21000',
};
const fees = { maxFeePerGas: 30n, maxPriorityFeePerGas: 2n };
const askedFees = { maxFeePerGas: '30', maxPriorityFeePerGas: '2', type: 2 };
const accessList = [{ address: USDC, storageKeys: [] }];

test.each<[string, object, object]>([
  ['an EIP-1559 payment', { ...fees, type: 2 }, askedFees],
  ['a legacy payment', { gasPrice: 30n, type: 0 }, { gasPrice: '30' }],
  ['a payment with an access list', { gasPrice: 30n, type: 1, accessList }, { gasPrice: '30', accessList }],
  ['a legacy payment with a list', { gasPrice: 30n, type: 0 }, { gasPrice: '30', type: 0, accessList }],
])('%s comes back as it was asked for', async (_name, signed, fields) => {
  const text = await cold.signTransaction({ ...common, ...signed });
  const request = seal({ ...asked, ...fields });
  expect(() => checkScannedTransaction(text, request, cold.address.toLowerCase())).not.toThrow();
  expect(() => checkScannedTransaction(text.slice(2), request, cold.address)).not.toThrow();
});

test.each<[string, object]>([
  ['receiver', { to: USDC }],
  ['amount', { value: 16n }],
  ['nonce', { nonce: 4 }],
  ['chain', { chainId: 137 }],
  ['fee', { maxFeePerGas: 31n }],
  ['call', { data: '0x01' }],
])('a payment with another %s is not sent', async (_name, fields) => {
  const text = await cold.signTransaction({ ...common, ...fees, type: 2, ...fields });
  const request = seal({ ...asked, ...askedFees });
  expect(() => checkScannedTransaction(text, request, cold.address)).toThrow('signature_of_another_payment');
});

test('neither the signature of another key nor any other code is sent', async () => {
  const request = seal({ ...asked, ...askedFees });
  const foreign = await other.signTransaction({ ...common, ...fees, type: 2 });
  expect(() => checkScannedTransaction(foreign, request, cold.address)).toThrow('signature_not_match_watch');
  for (const text of ['', 'https://example.com', `0x${'1f'.repeat(65)}`]) {
    expect(() => checkScannedTransaction(text, request, cold.address)).toThrow('invalid_signature');
  }
});

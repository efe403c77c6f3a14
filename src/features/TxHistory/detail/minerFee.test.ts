/*
 * Compares the fee text and its formula for records of different chains and shapes, with one coin
 * of 18 decimals throughout. Cases that expect undefined as formula matter as much as the others:
 * they fix where no calculation may be shown.
 */
import { expect, test } from 'vitest';
import type { Tx } from '@/store/transactions/txRecord';
import { formatMinerFee } from './minerFee';

const coin = { decimal: 18, symbol: 'COIN' };
/**
 * 21000 gas * 20000000000 wei = 420000000000000 wei, or 0.00042 with 18 decimals.
 */
const legacy = { chainType: 'ETHEREUM', fee: '420000000000000', gasUsed: 21000, gasPrice: '20000000000' };
/**
 * The low end is 21000 * (1 + 2000000000) wei, just over 0.000042, and is expected rounded up to
 * 0.00004201. The high end is 21000 * 30000000000 wei = 0.00063.
 */
const rates = {
  gas: 21000,
  baseFeePerGas: '1',
  maxFeePerGas: '30000000000',
  maxPriorityFeePerGas: '2000000000',
};

// For nervos, 1000 shannons over 500 bytes make 2000 per KB, which is 0.00002 CKB. Tezos takes the
// 7 decimals of the record, not the coin's 18.
test.each([
  ['a legacy payment', legacy, '0.00042 COIN', 'GasPrice(20 GWEI) * Gas(21000)'],
  ['a payment on a rollup', { ...legacy, chainId: 10 }, '0.00042 COIN', undefined],
  ['a range', { chainType: 'ETHEREUM', fee: '1', ...rates }, '0.00004201 COIN ~ 0.00063 COIN', undefined],
  ['what was paid', { ...legacy, ...rates, fee: { total: '1000000000000000' } }, '0.001 COIN', undefined],
  ['bitcoin', { chainType: 'BITCOIN', fee: 2260, vsize: 226 }, '0.0000226 COIN', '10.00 sat/b * 226 bytes'],
  ['nervos', { chainType: 'NERVOS', fee: '1000', vsize: 500 }, '0.00001 COIN', '0.00002 CKB/KB * 0.5 KB'],
  ['cosmos', { chainType: 'COSMOS', fee: { amount: [{ amount: '2500' }] } }, '0.0025 COIN', undefined],
  ['cosmos without coins', { chainType: 'COSMOS', fee: { amount: null, gas: '0' } }, '0 COIN', undefined],
  ['filecoin', { chainType: 'FILECOIN', fee: '0.0001' }, '0.0001 COIN', undefined],
  ['tezos', { chainType: 'TEZOS', fee: '1', decimal: 7 }, '0.0000001 COIN', undefined],
])('the fee of %s', (_case, tx, value, formula) => {
  expect(formatMinerFee(tx as unknown as Tx, coin)).toEqual({ value, formula });
});

/*
 * Runs the fee rules over a table of typed texts, each with the validity and message it should
 * give. Small wrappers fix the surrounding fees, so that a row varies one text only.
 */
import { expect, test } from 'vitest';
import { toWei } from '@/chains/fees/eip1559';
import * as rules from './feeRules';

/**
 * In gwei: notes begin above 4 * 50 = 200 for the maximum and above 10 * 3 = 30 for the priority
 * fee.
 */
const [baseFeePerGas, fastestFeePerGas, fastestPriorityFeePerGas] = [toWei(20), toWei(50), toWei(3)];
/**
 * Below the priority fee of 2 a maximum is refused, as 1.9 is; between 2 and the base fee of 20 it
 * only gets a note, as 19 does.
 */
const maxFee = (text: string) =>
  rules.validateMaxFee({
    maxFee: text,
    baseFeePerGas,
    maxPriorityFeePerGas: toWei(2),
    fastestFeePerGas,
  });
/**
 * A maximum of 25 over a base fee of 20 leaves room for 5, so 5.1 gets a note. 31 breaks both
 * limits and shows the one that is checked first.
 */
const priorityFee = (text: string) =>
  rules.validateMaxPriorityFee({
    maxPriorityFee: text,
    baseFeePerGas,
    maxFeePerGas: toWei(25),
    fastestPriorityFeePerGas,
  });
const gas = (text: string) => rules.validateGas(text, 20_000_000);
const gasPrice = (text: string) => rules.validateGasPrice({ gasPrice: text });
const feePrice = (value: string) => rules.validateFeePrice({ value, max: '30', min: '5' });
/**
 * In NanoFIL the base fee is 1.5 and the whole message may cost 1000000. With 500000 gas a rate of
 * 2 just fits, and 2.1 doesn't.
 */
const feeRate = (value: string) =>
  rules.validateFeeRate({ value, maxFee: '1000000000000000', baseFee: '1500000000', gas: 500_000 });
const tip = (text: string) => rules.validateTip({ tip: text, decimal: 10 });

const OK = [true, undefined];
// Expected texts are the key followed by the values of its parameters.
test.each<[check: (text: string) => rules.Validation, text: string, result: unknown[]]>([
  [maxFee, '0', [false, 'invalid_max_fee']],
  [maxFee, '1e2', [false, 'invalid_max_fee']],
  [maxFee, '30.0123456789', [false, 'invalid_max_fee']],
  [maxFee, '1.9', [false, 'invalid_max_fee_lt_priority_fee']],
  [maxFee, '19', [true, 'invalid_max_fee_lt_$base_fee 20']],
  [maxFee, '200', OK],
  [maxFee, '200.000000001', [true, 'invalid_max_fee_gt_$fastest_$times 4 50']],
  [priorityFee, '-1', [false, 'invalid_max_priority_fee']],
  [priorityFee, '', OK],
  [priorityFee, '5', OK],
  [priorityFee, '5.1', [true, 'invalid_max_priority_fee_$mpf_gt_$mf_minus_$base_fee 5.1 25 20']],
  [priorityFee, '31', [true, 'invalid_max_priority_fee_gt_fastest']],
  [gas, '', [false, 'invalid_gas_lt_$min 21000']],
  [gas, 'x', [false, 'invalid_gas']],
  [gas, '21000', OK],
  [gas, '20000001', [false, 'invalid_gas_gt_$max 20000000']],
  [gasPrice, '0', [false, 'invalid_gasPrice']],
  [gasPrice, '1000', OK],
  [feePrice, '12.5', [false, 'invalid_$fee fee_price']],
  [feePrice, '12', OK],
  [feePrice, '31', [true, '$fee_gt_high fee_price']],
  [feePrice, '4', [true, '$fee_lt_low fee_price']],
  [feeRate, '1.4', [false, 'tip_cannot_lt_$baseFee 1.5']],
  [feeRate, '1.5000000001', [false, 'tip_decimals_cannot_more_than_$max 9']],
  [feeRate, '2', OK],
  [feeRate, '2.1', [false, 'tip_cannot_gt_max_fee']],
  [tip, '0', OK],
  [tip, '-1', [false, 'invalid_number']],
  [tip, '0.00000000001', [false, 'tip_decimals_cannot_more_than_$max 10']],
  [tip, '0.0000000001', OK],
])('%o takes "%s": %j', (check, text, result) => {
  const { valid, msg } = check(text);
  expect([valid, msg?.text]).toEqual(result);
  if (msg) expect(msg.type).toBe(valid ? 'normal' : 'warning');
});

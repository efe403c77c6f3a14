import { describe, expect, it } from 'vitest';
import { toBN } from '@/base/math';
import { isValidAmount, isValidRefundAmounts } from './amounts';
import { getAsset } from './figures';
import { checkSoldBytes, getSellPayload } from './ramTrade';
import { arrangeRows, findStakingRow, getDefaultStakingRow, getStakePayload } from './staking';
import { formatCpu, formatRam } from './units';

const ALICE = 'alice1234512';
const BOB = 'bob123451234';
const account = {
  wallet: { address: ALICE },
  token: { address: 'EOS@eosio.token' },
  info: {
    selfDelegatedBandwidth: { cpuWeight: '1.0000 EOS', netWeight: '2.0000 EOS' },
    totalResources: { cpuWeight: '4.0000 EOS', netWeight: '2.0000 EOS' },
    refundRequest: { cpuWeight: '0.3000 EOS', netWeight: 0, requestTime: '' },
  },
} as never;

it.each([
  [formatRam, 1024 ** 2, /^1.024 KB$/],
  [formatRam, 1024 ** 2 + 1, /^1 MB$/],
  [formatCpu, 1_000_000, /^1.000 ms$/],
  [formatCpu, 1_000_001, /^1 s$/],
  [formatCpu, 3_600_000_001, /^1 h$/],
])('writes amounts of a resource in the unit that they exceed', (format, value, text) => {
  expect(format(value)).toMatch(text);
});

it.each([
  ['0.1234', undefined],
  ['1.5', undefined],
  ['0,5', undefined],
  ['', 'amount_must_large_than_zero'],
  ['0.000', 'amount_must_large_than_zero'],
  ['-1', 'invalid_amount'],
  ['1e-1', 'invalid_amount'],
  ['0x1', 'invalid_amount'],
  ['0.12345', 'unvalid_input_amount_and_$precision 4'],
  ['1.5001', 'insufficient_balance'],
])('takes "%s" of 1.5 EOS: %s', (amount, problem) => {
  const check = () => isValidAmount(amount, '1.5', 4);
  if (problem) expect(check).toThrow(problem);
  else expect(check()).toBe(true);
});

it.each([
  ['', '0.5', undefined],
  ['', '', 'amount_must_large_than_zero'],
  ['0.12345', '9', 'unvalid_input_amount_and_$precision 4'],
  ['9', '9', 'too much NET'],
  ['', '9', 'too much CPU'],
])('takes back NET "%s" with CPU "%s": %s', (net, cpu, problem) => {
  const check = () =>
    isValidRefundAmounts({
      net: { amount: net, balance: 1, message: 'too much NET' },
      cpu: { amount: cpu, balance: 1, message: 'too much CPU' },
    });
  if (problem) expect(check).toThrow(problem);
  else expect(check()).toBe(true);
});

describe('a sale of RAM', () => {
  it.each([
    ['1024', undefined],
    ['0', 'invalid_amount'],
    ['100.5', 'please_input_an_integer'],
    ['100.', 'please_input_an_integer'],
    ['1e3', 'please_input_an_integer'],
    ['0x10', 'please_input_an_integer'],
    ['1025', 'insufficient_balance'],
  ])('of "%s" bytes out of 1024: %s', (typed, problem) => {
    if (problem) expect(() => checkSoldBytes(typed, 1024)).toThrow(problem);
    else expect(checkSoldBytes(typed, 1024)).toBe(typed);
  });

  it('tells what it brings once there is a price', () => {
    const estimate = (price: number) => getSellPayload(account, price, '1024').payinfo.previewAmount;
    expect([estimate(2048), estimate(0)]).toEqual(['0.5', '-']);
  });
});

it('splits a stake into parts that add up', () => {
  const split = (amount: string, rate: number) => {
    const stake = { amount: toBN(amount), rate, receiver: BOB, transfer: 0 } as const;
    const { stake_cpu_quantity, stake_net_quantity } = getStakePayload(account, stake).actions[0]?.data ?? {};
    return [stake_cpu_quantity, stake_net_quantity];
  };
  expect(split('10', 0.7)).toEqual(['7.0000 EOS', '3.0000 EOS']);
  expect(split('0.0001', 0.7)).toEqual(['0.0000 EOS', '0.0001 EOS']);
  expect(split('5', 0)).toEqual(['0.0000 EOS', '5.0000 EOS']);
});

it('keeps a reserve of the own stake, less what others stake for the account', () => {
  const rows = arrangeRows(account, [
    { from: ALICE, to: BOB, cpu_weight: '0.5000 EOS', net_weight: '0.0000 EOS' },
  ]);
  // Two EOS give the least that an account needs; others have staked three for its CPU.
  const prices = { cpu: 2000, net: 10_240 };
  expect(getDefaultStakingRow(rows, ALICE, prices)).toMatchObject({
    cpu_weight: '1.0000 EOS',
    net_weight: '1.0000 EOS',
  });
  // Where a stake gives hardly any CPU, none of it is kept.
  expect(getDefaultStakingRow(rows, ALICE, { cpu: 0.9, net: 1 })).toMatchObject({
    cpu_weight: '1.0000 EOS',
    net_weight: '0.0000 EOS',
  });
  const unknown = getDefaultStakingRow(rows, ALICE, { cpu: 0, net: 0 });
  expect(unknown).toMatchObject({ cpu_weight: '0.0000 EOS', net_weight: '0.0000 EOS' });
  expect(getDefaultStakingRow([], ALICE, prices)).toMatchObject({ to: ALICE, cpu_weight: '0.00 EOS' });
  expect(findStakingRow(rows, BOB, ALICE, prices)).toBe(rows[1]);
});

it('adds up free, staked and returning EOS', () => {
  const { total, staked, refunding } = getAsset((account as { info: object }).info, '1.5');
  expect([total, staked, refunding].map(String)).toEqual(['7.8', '6', '0.3']);
});

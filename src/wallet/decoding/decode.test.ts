import { Interface } from 'ethers/abi';
import { beforeEach, expect, test, vi } from 'vitest';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { initTronWeb } from '@/chains/providers/providers';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { startWalletStore } from '@/store/wallets/testStore';
import { decodeDecreaseAllowanceData } from '@/wallet/decoding/tronCallData';
import * as decode from './decode';

const { ActionEnum } = decode;

const TOKEN = {
  hex: '41a614f803b6fd780986a42c78ec9c7f77e6ded13c',
  address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
};
const OWNER = { hex: '41d0b2b0ee2f8b4ab8bfa5c1ea5a8ee3b1c44d2a11' };
const RECEIVER = {
  hex: '418840e6c55b9ada326d211d818c34a994aeced808',
  address: 'TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL',
};

vi.mock('@/i18n/translate', () => ({ t: (key: string) => key }));
vi.mock('@/chains/tron/assets', async (original) => {
  const find = (tokens: Record<string, object>) => async (address: string) => {
    if (!tokens[address]) throw new Error('token_not_found');
    return tokens[address];
  };
  return {
    ...(await original<object>()),
    getTRC10TokenByAddress: find({ 1002000: { symbol: 'BTT', decimal: 6, tokenType: 'trc10' } }),
    getTRC20TokenByAddress: find({
      TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t: { symbol: 'USDT', decimal: 6, tokenType: 'trc20' },
      TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL: { symbol: 'CAT', decimal: 0, tokenType: 'trc721' },
    }),
  };
});

beforeEach(() => {
  startWalletStore();
  initTronWeb('https://tron');
});

const evm = (hex: string) => `0x${hex.slice(2)}`;
const [owner, receiver] = [evm(OWNER.hex), evm(RECEIVER.hex)];
const call = (signature: string, ...values: unknown[]) =>
  new Interface([`function ${signature}`]).encodeFunctionData(signature.replace(/\(.*/, ''), values);

const transfer = call('transfer(address,uint256)', receiver, 1_500_000);
const approve = call('approve(address,uint256)', receiver, 7);
const nftTransfer = call('safeTransferFrom(address,address,uint256)', owner, receiver, 4711);
const contracts = (data?: string, type = 'TriggerSmartContract') => [
  { type, parameter: { value: { data } } },
];

test.each([
  ['TRX', contracts(undefined, 'TransferContract'), ActionEnum.TRANSFER_TRX],
  ['a TRC-10 token', contracts(undefined, 'TransferAssetContract'), ActionEnum.TRANSFER_TRC10],
  ['a token', contracts(transfer), ActionEnum.TRANSFER_TRC20],
  ['a token, without prefix', contracts(transfer.slice(2)), ActionEnum.TRANSFER_TRC20],
  ['an approval in capitals', contracts(approve.slice(2).toUpperCase()), ActionEnum.APPROVE],
  ['an NFT', contracts(nftTransfer), ActionEnum.SAFE_TRANSFER_FROM],
  [
    'an increased approval',
    contracts(call('increaseApproval(address,uint256)', owner, 1)),
    ActionEnum.INCREASE_APPROVAL,
  ],
  ['a permit', contracts('0xd505accf'), ActionEnum.OTHER],
  ['no call data', contracts(), ActionEnum.OTHER],
  ['two transfers', [...contracts(transfer), ...contracts(transfer)], ActionEnum.OTHER],
  ['nothing', [], ActionEnum.OTHER],
])('a transaction with %s is told apart', (_name, list, type) => {
  expect(decode.getActionType(list)).toEqual({ type });
});

const unknown = { to: '~', symbol: 'UNKNOWN', amount: '~' };

test.each([
  ['TRX', 'TRANSFER_TRX', { to_address: RECEIVER.hex, amount: 1_500_000 }, { symbol: 'TRX', amount: '1.5' }],
  ['TRX without amount', 'TRANSFER_TRX', { to_address: RECEIVER.hex }, unknown],
  [
    'a TRC-10 token',
    'TRANSFER_TRC10',
    { to_address: RECEIVER.hex, amount: 25, asset_name: '31303032303030' },
    { symbol: 'BTT', amount: '0.000025', tokenType: 'trc10' },
  ],
  [
    'a token',
    'TRANSFER_TRC20',
    { contract_address: TOKEN.hex, data: transfer },
    { symbol: 'USDT', amount: '1.5', tokenType: 'trc20' },
  ],
  [
    "another account's token",
    'TRANSFER_FROM',
    {
      contract_address: TOKEN.hex,
      data: call('transferFrom(address,address,uint256)', owner, receiver, 2n ** 70n),
    },
    { symbol: 'USDT', amount: '1180591620717411.303424', tokenType: 'trc20' },
  ],
  [
    'an NFT',
    'SAFE_TRANSFER_FROM',
    { contract_address: RECEIVER.hex, data: nftTransfer },
    { symbol: 'CAT', amount: '4711', tokenType: 'trc721' },
  ],
  ['an unknown token', 'TRANSFER_TRC20', { contract_address: OWNER.hex, data: transfer }, unknown],
  ['cut call data', 'TRANSFER_TRC20', { contract_address: TOKEN.hex, data: transfer.slice(0, 80) }, unknown],
  ['call data of another method', 'TRANSFER_FROM', { contract_address: TOKEN.hex, data: transfer }, unknown],
] as const)('a transfer of %s is shown', async (_name, type, value, info) => {
  const address = info === unknown ? {} : { to: RECEIVER.address };
  expect(await decode.getTransferInfo(value, ActionEnum[type])).toEqual({ ...address, ...info });
});

test('an allowance is shown with its spender, or as unknown', async () => {
  expect(await decode.getApproveInfo({ contract_address: TOKEN.hex, data: approve })).toEqual({
    ...{ symbol: 'USDT', decimal: 6, tokenType: 'trc20' },
    spenderAddress: RECEIVER.address,
    amount: '0x7',
  });
  for (const contract_address of [OWNER.hex, undefined]) {
    const info = await decode.getApproveInfo({ contract_address, data: approve });
    expect(info).toEqual({ spenderAddress: '~', symbol: 'UNKNOWN', amount: '~', decimal: 0 });
  }
  await expect(decode.getApproveInfo({ data: transfer })).rejects.toThrow('invalid_data');
  expect(() => decodeDecreaseAllowanceData(approve)).toThrow(/signature/);
});

test.each([
  [UNLIMITED_APPROVE_VALUE, 18, 'unlimited'],
  ['-1', 18, 'unlimited'],
  ['0x0', 18, '0'],
  [10n ** 18n, 18, '1.0000 DAI'],
  ['5', 0, 'unknown'],
  ['5', undefined, 'unknown'],
  ['0', undefined, 'unknown'],
  ['~', 6, 'unknown'],
])('an allowance of %s with %s decimals reads %s', (value, decimals, text) => {
  expect(decode.formatApproveValue(value, 'DAI', decimals)).toBe(text);
});

test('coins that go along with a call are named', async () => {
  expect(await decode.getCallCoins({ data: approve, call_value: 0 })).toEqual([]);
  const coins = { call_value: 2_000_000, call_token_value: 5, token_id: 1002000 };
  expect(await decode.getCallCoins(coins)).toEqual([
    { amount: '2', symbol: 'TRX' },
    { amount: '0.000005', symbol: 'BTT' },
  ]);
  expect(await decode.getCallCoins({ call_token_value: 5, token_id: 1009999 })).toEqual([
    { amount: '5', symbol: 'TRC10 #1009999' },
  ]);
});

test('an amount is shown with the decimals that the wallet has had confirmed, whatever the explorer says', async () => {
  const place = { chainType: 'TRON', chainId: 195, walletAddress: RECEIVER.address } as const;
  dispatch(createAssetToken({ ...place, address: TOKEN.address, symbol: 'USDT', decimal: 5 }));
  const value = { contract_address: TOKEN.hex, data: transfer };
  const readAmount = async () => (await decode.getTransferInfo(value, ActionEnum.TRANSFER_TRC20)).amount;
  expect(await readAmount()).toBe('1.5');
  dispatch(
    updateAssetToken({ id: `TRON-195-${RECEIVER.address}-${TOKEN.address}`, isDecimalConfirmed: true }),
  );
  expect(await readAmount()).toBe('15');
});

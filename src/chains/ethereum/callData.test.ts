import { Interface } from 'ethers/abi';
import { Transaction } from 'ethers/transaction';
import { hexlify, toUtf8Bytes } from 'ethers/utils';
import { describe, expect, test } from 'vitest';
import { UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { toBN } from '@/base/math';
import {
  addHexPrefix,
  compareAddress,
  convertHexToText,
  decodeApproveData,
  encodeApproveData,
  encodeApproveQueryData,
  generateTxHashBySignature,
  isERC20TokenApprove,
  isERC20TokenTransfer,
  isERC721Transaction,
  isHexString,
  isValidData,
  toHex,
} from './callData';

const erc20 = new Interface([
  'function approve(address, uint256)',
  'function increaseAllowance(address, uint256)',
  'function allowance(address, address)',
  'function transfer(address, uint256)',
]);
const nft = new Interface(['function safeTransferFrom(address, address, uint256)']);
const SPENDER = '0x6031564e7b2f5cc33737807b2e58daff870b590b';
const OWNER = '0x1111111111111111111111111111111111111111';

describe('approvals', () => {
  test.each([
    ['0', toBN(0), 0n],
    ['a big number', toBN('1000000000000000000000'), 10n ** 21n],
    ['a number', 255, 255n],
    ['hexadecimal text', UNLIMITED_APPROVE_VALUE, 2n ** 256n - 1n],
    ['a whole word', 'f'.repeat(64), 2n ** 256n - 1n],
  ])('%s is encoded as contracts read it, and back', (_name, amount, value) => {
    const data = encodeApproveData(SPENDER, amount);
    expect(data).toBe(erc20.encodeFunctionData('approve', [SPENDER, value]));
    const decoded = decodeApproveData(data);
    expect(decoded?.spenderAddress).toBe(SPENDER);
    expect(BigInt(decoded?.value ?? '')).toBe(value);
  });

  test.each([
    ['a fraction', SPENDER, toBN('1.8')],
    ['a negative amount', SPENDER, -1],
    ['more than a contract can take', SPENDER, toBN(2).pow(256)],
    ['no number', SPENDER, Number.NaN],
    ['a decimal text, which would be read as hexadecimal', SPENDER, '1000'],
    ['a short spender', SPENDER.slice(0, -2), 1],
    ['a spender that is no address', 'velmora.eth', 1],
  ])('%s is refused', (_name, spender, amount) =>
    expect(() => encodeApproveData(spender, amount)).toThrow(/invalid_(number|address)/),
  );

  test('only whole data of the allowance methods is decoded', () => {
    const increase = erc20.encodeFunctionData('increaseAllowance', [SPENDER, 5]);
    expect(decodeApproveData(increase)).toEqual({
      spenderAddress: SPENDER,
      value: `0x${'5'.padStart(64, '0')}`,
    });
    expect(decodeApproveData(`${increase}ffff`)).toEqual(decodeApproveData(increase));
    expect(decodeApproveData(increase.slice(0, -2))).toBeNull();
    expect(decodeApproveData(erc20.encodeFunctionData('transfer', [SPENDER, 5]))).toBeNull();
    expect(isERC20TokenApprove(increase.toUpperCase())).toBe(false);
  });

  test('the allowance query names the owner first', () => {
    expect(encodeApproveQueryData(SPENDER.toUpperCase().replace('0X', '0x'), OWNER)).toBe(
      erc20.encodeFunctionData('allowance', [OWNER, SPENDER]),
    );
  });
});

test('transfers of tokens and of NFTs are told apart', () => {
  const transfer = erc20.encodeFunctionData('transfer', [SPENDER, 5]);
  expect(isERC20TokenTransfer(transfer)).toBe(true);
  expect(isERC20TokenTransfer(transfer, { isNonStandNFT: true })).toBe(false);
  expect(isERC20TokenTransfer(undefined)).toBe(false);
  expect(isERC721Transaction(nft.encodeFunctionData('safeTransferFrom', [OWNER, SPENDER, 5]))).toBe(true);
});

test('hexadecimal texts', () => {
  expect(['0x', '0xAb1', 'ab', '0xg', 5].map(isHexString)).toEqual([true, true, false, false, false]);
  expect(['', undefined, '0x', '0xab', '0xabc', 'ab'].map(isValidData)).toEqual([
    true,
    true,
    true,
    true,
    false,
    false,
  ]);
  expect([addHexPrefix('ab'), addHexPrefix('0xab'), addHexPrefix('ab', 'BITCOIN'), addHexPrefix(5)]).toEqual([
    '0xab',
    '0xab',
    'ab',
    5,
  ]);
  expect(toHex('1000000000000000000000')).toBe('0x3635c9adc5dea00000');
  expect(() => toHex('0.5')).toThrow('invalid_number');
  expect(compareAddress(SPENDER.slice(2).toUpperCase(), SPENDER)).toBe(true);
  expect(compareAddress(SPENDER, undefined)).toBe(false);
});

test('the hash of a signed transaction is that of the network', () => {
  const signed =
    '0xf86c098504a817c800825208943535353535353535353535353535353535353535880de0b6b3a76400008025a028ef61340bd939bc2195fe537567866003e1a15d3c71ff63e1590620aa636276a067cbe9d8997f761aecb703304b3800ccf555c9f3dc64214b297fb1966a3b6d83';
  expect(generateTxHashBySignature(signed)).toBe(Transaction.from(signed).hash);
});

test.each([
  ['text', hexlify(toUtf8Bytes('Grüße 👋')), 'Grüße 👋'],
  ['text without prefix', '68656c6c6f', 'hello'],
  ['an odd last digit', '0x68656', 'he'],
  ['bytes that are no text', '0x68ff', 'h\ufffd'],
  ['a hash', `0x${'ab'.repeat(32)}`, `0x${'ab'.repeat(32)}`],
  ['a plain message', 'hello', 'hello'],
])('a message to sign shows %s', (_name, message, text) => expect(convertHexToText(message)).toBe(text));

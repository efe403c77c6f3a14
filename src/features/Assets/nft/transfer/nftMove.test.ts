import { Interface } from 'ethers';
import { expect, test, vi } from 'vitest';
import { getReceiver } from '@/base/addresses/addresses';
import { ALICE, BOB } from '@/store/wallets/testStore';
import type { NftContract } from '../NftService';
import { encodeTransferTx, findAmountProblem } from './nftMove';

vi.mock('@/i18n/translate', () => ({ t: (key: string) => key, tt: (key: string) => key }));
vi.mock('../NftService', () => ({ ABIStand: { ERC721: 'ERC721', ERC1155: 'ERC1155', NONE: 'NONE' } }));

const BOAT = 'safeTransferFrom(address,address,uint256)';
const TOOL = 'safeTransferFrom(address,address,uint256,uint256,bytes)';
const OWN = { standard: 'none', functions: { transfer: 'transfer(address to, uint256 id) returns (bool)' } };
const OWN_OF_MANY = {
  standard: 'NONE',
  functions: { transfer: 'move(address from, address to, uint256 id, uint256 count)' },
};
/** More digits than a number keeps. */
const MANY = '9007199254740993';
const [from, to] = [ALICE.toLowerCase(), BOB.toLowerCase()];

test.each<[Partial<NftContract>, string, unknown[]]>([
  [{ ercType: 'ERC721' }, BOAT, [from, to, 7n]],
  [{ ercType: 'ERC1155' }, TOOL, [from, to, 7n, BigInt(MANY), '0x']],
  [{ ercType: 'ERC721', abiMethod: OWN }, 'transfer(address,uint256)', [to, 7n]],
  [
    { ercType: 'ERC1155', abiMethod: OWN_OF_MANY },
    'move(address,address,uint256,uint256)',
    [from, to, 7n, BigInt(MANY)],
  ],
])('an NFT of %o is moved by %s', (fields, method, values) => {
  const contract = { contractAddress: '0x1', ...fields } as NftContract;
  const nft = { contractAddress: '0x1', tokenId: '7' };
  const { result: data } = encodeTransferTx({ nft, contract }, { from: ALICE, to: BOB, amount: MANY });
  const call = new Interface([`function ${method}`]).parseTransaction({ data });
  expect(call?.args.map((value) => (typeof value === 'string' ? value.toLowerCase() : value))).toEqual(
    values,
  );
  if (!contract.abiMethod) {
    expect(getReceiver({ to: '0x1', data, chainType: 'ETHEREUM' }).toLowerCase()).toBe(to);
  }
});

test('a contract of an unknown kind moves nothing', () => {
  const contract = { contractAddress: '0x1', ercType: 'ERC20' };
  const nft = { contractAddress: '0x1', tokenId: '7' };
  expect(() => encodeTransferTx({ nft, contract }, { from, to, amount: '1' })).toThrow('tx not supported');
});

test.each([
  ['1.5', 'invalid_amount'],
  ['abc', 'invalid_amount'],
  ['1e1', 'invalid_amount'],
  ['0', 'symbol_transaction_amount_should_be_gt_amount'],
  ['11', '$symbol_insufficient_balance'],
  ['10', undefined],
])('of ten units, %s can be sent unless: %s', (amount, problem) => {
  expect(findAmountProblem(amount, 10, 'Can')).toBe(problem);
});

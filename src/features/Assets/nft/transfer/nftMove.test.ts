import { Interface } from 'ethers';
import { expect, test, vi } from 'vitest';
import { getReceiver } from '@/base/addresses/addresses';
import { toBN } from '@/base/math';
import { ApiError } from '@/services/http/apiError';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { NftContract } from '../NftService';
import { encodeTransferTx, findAmountProblem, refuseCoins } from './nftMove';

vi.mock('../NftService', () => ({ ABIStand: { ERC721: 'ERC721', ERC1155: 'ERC1155', NONE: 'NONE' } }));

const BOAT = 'safeTransferFrom(address,address,uint256)';
const TOOL = 'safeTransferFrom(address,address,uint256,uint256,bytes)';
const PULL = 'transferFrom(address,address,uint256)';
const own = (transfer?: string) => ({ standard: 'none', functions: { transfer } });
/** More digits than a number keeps. */
const MANY = '9007199254740993';
const [from, to] = [ALICE.toLowerCase(), BOB.toLowerCase()];

test.each<[Partial<NftContract>, string, unknown[]]>([
  [{ ercType: 'ERC721' }, BOAT, [from, to, 7n]],
  [{ ercType: 'ERC1155' }, TOOL, [from, to, 7n, BigInt(MANY), '0x']],
  [
    { abiMethod: own('transfer(address to, uint256 id) returns (bool)') },
    'transfer(address,uint256)',
    [to, 7n],
  ],
  [{ abiMethod: own('transferPunk(address,uint256)') }, 'transferPunk(address,uint256)', [to, 7n]],
  [{ abiMethod: own(PULL) }, PULL, [from, to, 7n]],
  [{ abiMethod: own(BOAT) }, BOAT, [from, to, 7n]],
])('an NFT of %o is moved by %s', (fields, method, values) => {
  const contract = { contractAddress: '0x1', ...fields } as NftContract;
  const nft = { contractAddress: '0x1', tokenId: '7' };
  const amount = fields.ercType === 'ERC1155' ? MANY : '1';
  const { result: data } = encodeTransferTx({ nft, contract }, { from: ALICE, to: BOB, amount });
  const call = new Interface([`function ${method}`]).parseTransaction({ data });
  expect(call?.args.map((value) => (typeof value === 'string' ? value.toLowerCase() : value))).toEqual(
    values,
  );
  if (!contract.abiMethod) {
    expect(getReceiver({ to: '0x1', data, chainType: 'ETHEREUM' }).toLowerCase()).toBe(to);
  }
});

test.each([
  ['of an unknown kind', { ercType: 'ERC20' }],
  ['that gives leave to spend', { abiMethod: own('approve(address,uint256)') }],
  ['that gives all away', { abiMethod: own('setApprovalForAll(address,bool)') }],
  ['that names another order', { abiMethod: own('transfer(uint256,address)') }],
  ['that names no method', { abiMethod: own() }],
  ['that moves one for many', { ercType: 'ERC1155', abiMethod: own(BOAT) }, '2'],
])('a contract %s moves nothing', (_what, fields, amount = '1') => {
  const contract = { contractAddress: '0x1', ercType: 'ERC721', ...fields };
  const nft = { contractAddress: '0x1', tokenId: '7' };
  expect(() => encodeTransferTx({ nft, contract }, { from, to, amount })).toThrow('tx not supported');
});

const SHED = '0x06012c8cf97BEaD5deAe237070F9587f8E7A266d';
const answers = {
  '18 decimals': async () => toBN(18),
  'no decimals': async () => toBN(0),
  'a refusal': () => Promise.reject(Object.assign(new ApiError('execution reverted'), { code: 3 })),
  'no answer': () => Promise.reject(new ApiError('CONNECTION ERROR')),
};

test.each<[keyof typeof answers, string, string | undefined]>([
  ['18 decimals', SHED, 'tx not supported'],
  ['no decimals', SHED, undefined],
  ['a refusal', SHED, undefined],
  ['no answer', SHED, 'CONNECTION ERROR'],
  ['a refusal', USDC, 'tx not supported'],
])('with %s, %s sends its items unless: %s', async (answer, contractAddress, problem) => {
  startWalletStore();
  const wallet = { chainType: 'ETHEREUM', address: ALICE } as WalletRecord;
  dispatch(createWallet({ wallet, network: mainnet }));
  const token = { address: USDC, symbol: 'USDC', decimal: 6, balance: '5000000' };
  dispatch(createAssetToken([{ chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE, ...token }]));
  const nft = { contractAddress, tokenId: '5000000' };
  const contract = { contractAddress, ercType: 'ERC721', abiMethod: own('transfer(address,uint256)') };
  const result = refuseCoins(
    nft,
    contract,
    { wallet, network: mainnet },
    { getTokenDecimals: answers[answer] },
  );
  if (problem) await expect(result).rejects.toThrow(problem);
  else await result;
});

test.each([
  ['1.5', 'invalid_amount'],
  ['abc', 'invalid_amount'],
  ['1e1', 'invalid_amount'],
  ['0', 'symbol_transaction_amount_should_be_gt_amount Can 0'],
  ['11', '$symbol_insufficient_balance Can'],
  ['10', undefined],
])('of ten units, %s can be sent unless: %s', (amount, problem) => {
  expect(findAmountProblem(amount, 10, 'Can')).toBe(problem);
});

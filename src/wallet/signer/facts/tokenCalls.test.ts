import { Interface } from 'ethers/abi';
import { beforeEach, expect, test } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, startWalletStore, USDC } from '@/store/wallets/testStore';
import type { TransactionOf } from '@/wallet/signer/requests';
import { seal } from '@/wallet/signer/seal';
import { type Deed, findReceivers, formatPayment, isUnlimited } from './facts';
import { readFactsOffline } from './readFacts';
import { readTestFacts } from './testFacts';

const CATS = '0x06012c8cf97BEaD5deAe237070F9587f8E7A266d';
const PERMIT2 = '0x000000000022D473030F116dDEE9F6B43aC78BA3';
const EVE = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';

beforeEach(() => {
  startWalletStore();
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  dispatch(createAssetToken({ ...place, address: USDC, symbol: 'USDC', decimal: 6 }));
  dispatch(createAssetToken({ ...place, address: CATS, symbol: 'Cats', decimal: 0 }));
});

const encode = (method: string, args: unknown[]) =>
  new Interface([`function ${method}`]).encodeFunctionData(method.split('(')[0] ?? '', args);
const read = (to: string, data: string) =>
  readTestFacts({ chainType: 'ETHEREUM', address: ALICE, chainId: 1, to, data });

function describe(deed: Deed): string {
  switch (deed.kind) {
    case 'payment':
      return `${formatPayment(deed)} from ${deed.from ?? 'me'} to ${deed.to}`;
    case 'right':
      return `${isUnlimited(deed) ? 'all' : (deed.amount ?? 'whatever is in')} ${deed.asset.symbol} for ${deed.holder}`;
    case 'call':
      return `call ${deed.contract} ${deed.data}`;
    case 'action':
      return deed.rows.map(([, value]) => value).join(' to ');
    default:
      return deed.kind;
  }
}

test.each<[method: string, contract: string, args: unknown[], deeds: string[]]>([
  [
    'safeTransferFrom(address,address,uint256,bytes)',
    CATS,
    [ALICE, EVE, 7, '0xcafe'],
    [`Cats #7 from me to ${EVE}`, `call ${EVE} 0xcafe`],
  ],
  [
    'safeBatchTransferFrom(address,address,uint256[],uint256[],bytes)',
    CATS,
    [BOB, EVE, [7, 8], [1, 20], '0x'],
    [`Cats #7 from ${BOB} to ${EVE}`, `20 x Cats #8 from ${BOB} to ${EVE}`],
  ],
  [
    'transferAndCall(address,uint256,bytes)',
    USDC,
    [EVE, 1_500_000, '0xcafe'],
    [`1.5 USDC from me to ${EVE}`, `call ${EVE} 0xcafe`],
  ],
  ['push(address,uint256)', USDC, [EVE, 1_500_000], [`1.5 USDC from me to ${EVE}`]],
  ['move(address,address,uint256)', USDC, [ALICE, EVE, 1_500_000], [`1.5 USDC from me to ${EVE}`]],
  ['send(address,uint256,bytes)', USDC, [EVE, 1_500_000, '0x'], [`1.5 USDC from me to ${EVE}`]],
  [
    'approveAndCall(address,uint256,bytes)',
    USDC,
    [EVE, 5, '0xcafe'],
    [`5 USDC for ${EVE}`, `call ${EVE} 0xcafe`],
  ],
  ['transferAndCall(address,uint256)', USDC, [EVE, 1_500_000], [`1.5 USDC from me to ${EVE}`]],
  ['approveAndCall(address,uint256)', USDC, [EVE, 5], [`5 USDC for ${EVE}`]],
  [
    'transferFromAndCall(address,address,uint256)',
    USDC,
    [BOB, EVE, 1_500_000],
    [`1.5 USDC from ${BOB} to ${EVE}`],
  ],
  [
    'transferFromAndCall(address,address,uint256,bytes)',
    USDC,
    [ALICE, EVE, 1_500_000, '0xcafe'],
    [`1.5 USDC from me to ${EVE}`, `call ${EVE} 0xcafe`],
  ],
  ['approveDelegation(address,uint256)', USDC, [EVE, 5], [`5 USDC for ${EVE}`]],
  ['setAuthorization(address,bool)', USDC, [EVE, true], [`whatever is in USDC for ${EVE}`]],
  ['allow(address,bool)', USDC, [EVE, true], [`whatever is in USDC for ${EVE}`]],
  ['setOwner(address)', USDC, [EVE], [`whatever is in USDC for ${EVE}`]],
  ['transferOwnership(address)', USDC, [EVE], [`transferOwnership to ${USDC} to ${EVE}`]],
  ['transferShares(address,uint256)', USDC, [EVE, 5], [`USDC to ${EVE}`, `call ${USDC} whole`]],
  ['withdraw(address,uint256,address)', CATS, [USDC, 5, EVE], [`USDC to ${EVE}`, `call ${CATS} whole`]],
  ['withdraw(uint256,address,address)', USDC, [5, EVE, ALICE], [`USDC to ${EVE}`, `call ${USDC} whole`]],
  ['redeem(uint256,address,address)', USDC, [5, EVE, ALICE], [`USDC to ${EVE}`, `call ${USDC} whole`]],
  ['authorizeOperator(address)', USDC, [EVE], [`all USDC for ${EVE}`]],
  [
    'approve(address,address,uint160,uint48)',
    PERMIT2,
    [USDC, EVE, 2n ** 160n - 1n, 99],
    [`all USDC for ${EVE}`, `call ${PERMIT2} `],
  ],
])('%s is read', (method, contract, args, deeds) => {
  const data = encode(method, args);
  const facts = read(contract, data);
  expect(facts.deeds.map((deed) => describe(deed).replace(data, 'whole'))).toEqual(deeds);
  expect(findReceivers(facts)).toEqual([EVE]);
});

test.each([
  ['redeem(uint256,address,address)', [5, ALICE, ALICE]],
  ['setOwner(address)', [ALICE]],
  ['setFallbackHandler(address)', [`0x${'0'.repeat(40)}`]],
])('%s gives nothing to the signer himself, or to nobody', (method, args) => {
  const data = encode(method, args);
  expect(read(USDC, data).deeds).toEqual([{ kind: 'call', contract: USDC, data }]);
});

test('what is taken out is told by its contract where only the asker names it', () => {
  const data = encode('withdraw(address,uint256,address)', [BOB, 5, EVE]);
  const sealed = seal({ chainType: 'ETHEREUM', address: ALICE, chainId: 1, to: CATS, data } as TransactionOf);
  const { deeds } = readFactsOffline(sealed, { token: { symbol: 'USDC' } });
  expect(deeds.map(describe)).toEqual([`${BOB} to ${EVE}`, `call ${CATS} ${data}`]);
});

test('calls that a contract makes in the name of the sender are read one by one', () => {
  const MULTICALL = 'multicall(bytes[])';
  const approval = encode('setApprovalForAll(address,bool)', [EVE, true]);
  const unknown = encode('refund()', []);
  const inner = encode(MULTICALL, [[unknown, approval]]);
  const data = encode(MULTICALL, [[unknown, inner]]);
  const { deeds } = read(CATS, data);
  expect(deeds.map(describe)).toEqual([
    `whatever is in Cats for ${EVE}`,
    `call ${CATS} ${inner}`,
    `call ${CATS} ${data}`,
  ]);
  const unread = encode(MULTICALL, [[unknown]]);
  expect(read(CATS, unread).deeds.map(describe)).toEqual([`call ${CATS} ${unread}`]);
});

test('lists of calls that lie in hundreds of others are refused', () => {
  let data = '0x';
  for (let depth = 0; depth < 200; depth++) data = encode('multicall(bytes[])', [[data]]);
  expect(() => read(CATS, data)).toThrow('invalid_data');
});

test('lists that are packed otherwise than the standard does are refused', () => {
  const method = 'safeBatchTransferFrom(address,address,uint256[],uint256[],bytes)';
  const data = encode(method, [ALICE, EVE, [7], [1], '0x']);
  const word = (value: number) => value.toString(16).padStart(64, '0');
  // The amounts lie where the pieces do.
  const overlapping = data.replace(word(0xe0), word(0xa0));
  const uneven = encode(method, [ALICE, EVE, [7, 8], [1], '0x']);
  for (const refused of [overlapping, uneven, data.slice(0, -64)]) {
    expect(() => read(CATS, refused)).toThrow('invalid_data');
  }
  expect(read(CATS, `${data}cafe`).deeds).toHaveLength(1);
});

import { Interface } from 'ethers/abi';
import { beforeEach, expect, test } from 'vitest';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, startWalletStore, USDC } from '@/store/wallets/testStore';
import { findMainPayment, findReceivers, formatPayment } from '@/wallet/signer/facts/facts';
import { readMessageFacts, readTestFacts } from '@/wallet/signer/facts/testFacts';

const WANTED = '0x06012c8cf97BEaD5deAe237070F9587f8E7A266d';
const EVE = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const usdc = { symbol: 'USDC', decimal: 6, contract: USDC };

beforeEach(() => {
  startWalletStore();
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  dispatch(
    createAssetToken([
      { ...place, address: USDC, ...usdc },
      { ...place, address: WANTED, symbol: 'CATS', decimal: 0 },
    ]),
  );
});

const toFields = (texts: string) =>
  texts.split(', ').map((text) => {
    const [type = '', name = ''] = text.split(' ');
    return { type, name };
  });

function read(types: Record<string, string>, message: object, chainId: unknown = 1, chainIdType = 'uint256') {
  const fields = { EIP712Domain: `${chainIdType} chainId, address verifyingContract`, ...types };
  const typedData = {
    types: Object.fromEntries(Object.entries(fields).map(([name, texts]) => [name, toFields(texts)])),
    primaryType: Object.keys(types)[0],
    domain: { chainId, verifyingContract: USDC },
    message,
  };
  const hash = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  const request = { chainType: 'ETHEREUM', address: ALICE, isHex: true, message: hash };
  return readMessageFacts(request, { typedData }, 'eth_signTypedData');
}

test.each(['TransferWithAuthorization', 'ReceiveWithAuthorization'])('%s is a payment', (kind) => {
  const types = { [kind]: 'address from, address to, uint256 value' };
  // A number that other readers don't take for one.
  const facts = read(types, { from: ALICE.toLowerCase(), to: EVE, value: ' 0b11' });
  expect(facts.deeds[0]).toEqual({ kind: 'payment', asset: usdc, amount: '3', to: EVE });
  expect(findReceivers(facts)).toEqual([EVE]);
  expect(read(types, { from: BOB, to: EVE, value: 3 }).deeds[0]).toMatchObject({ from: BOB });
});

test('the order that a permit is for gives nothing away', () => {
  const facts = read(
    {
      PermitWitness: 'Amount permitted, address spender, Order witness',
      Amount: 'address token, uint256 amount',
      Order: 'address token, address spender, uint256 amount',
    },
    {
      permitted: { token: USDC, amount: 5 },
      spender: EVE,
      witness: { token: WANTED, spender: BOB, amount: 7 },
    },
  );
  expect(facts.deeds.filter(({ kind }) => kind === 'right')).toEqual([
    { kind: 'right', holder: EVE, asset: usdc, amount: '5', isEnd: false },
  ]);
  expect(facts.deeds.at(-1)).toMatchObject({ named: expect.arrayContaining([WANTED, BOB]) });
});

test('a permit for a piece of a collection names it, the first one too', () => {
  const facts = read({ Permit: 'address spender, uint256 tokenId' }, { spender: EVE, tokenId: 0 });
  expect(facts.deeds[0]).toEqual({
    ...{ kind: 'right', holder: EVE, asset: { ...usdc, decimal: null }, amount: '0' },
  });
  expect(findReceivers(facts)).toEqual([EVE]);
});

test.each([
  ['DelegationWithSig', 'address delegatee, uint256 value', { delegatee: EVE, value: 0 }, { value: 5 }],
  ['PermitForAll', 'address operator, bool approved', { operator: EVE, approved: false }, { approved: true }],
  [
    'Authorization',
    'address authorizer, address authorized, bool isAuthorized',
    { authorizer: ALICE, authorized: EVE, isAuthorized: false },
    { isAuthorized: true },
  ],
  [
    'Authorization',
    'address owner, address manager, bool isAllowed',
    { owner: ALICE, manager: EVE, isAllowed: false },
    { isAllowed: true },
  ],
])('%s gives a right, and takes it back from whoever has it (%s)', (kind, fields, end, given) => {
  const facts = read({ [kind]: fields }, { ...end, ...given });
  expect(facts.deeds[0]).toMatchObject({ kind: 'right', holder: EVE, asset: usdc, isEnd: false });
  const ended = read({ [kind]: fields }, end);
  expect(ended.deeds).toMatchObject([{ holder: EVE, isEnd: true }, { kind: 'message' }]);
  expect(ended.deeds[1]).not.toHaveProperty('named');
});

const ITEM =
  'uint8 itemType, address token, uint256 identifierOrCriteria, uint256 startAmount, uint256 endAmount';
const seaport = {
  Order: 'address offerer, Item[] offer, Price[] consideration',
  Item: ITEM,
  Price: `${ITEM}, address recipient`,
};
const ASSETS = 'address sellToken, address buyToken, address receiver';
const cow = { Order: `${ASSETS}, uint256 sellAmount, uint256 buyAmount, uint256 feeAmount` };
const ETH = `0x${'0'.repeat(40)}`;
const inch = {
  Order:
    'address receiver, address makerAsset, address takerAsset, uint256 makingAmount, uint256 takingAmount, uint256 makerTraits',
};
const inchOrder = { makerAsset: USDC, takerAsset: ETH, makingAmount: 9e6, takingAmount: 5 };
const zeroEx = {
  OtcOrder:
    'address makerToken, address takerToken, uint128 makerAmount, uint128 takerAmount, address maker, address taker',
};
const zeroExOrder = { makerToken: USDC, takerToken: ETH, makerAmount: 9e6, takerAmount: 5 };
const item = (itemType: number, token: string, id: number, startAmount: number, endAmount = startAmount) => ({
  ...{ itemType, token, identifierOrCriteria: id, startAmount, endAmount },
});

test.each<[string, Record<string, string>, object, string, number?]>([
  [
    'the coin of a network that the wallet does not know has no name',
    cow,
    { sellToken: USDC, buyToken: ETH, receiver: EVE, sellAmount: 1, buyAmount: 5, feeAmount: 0 },
    `1 ${USDC} for 5 ${ETH}`,
    33139,
  ],
  [
    'fees go along',
    cow,
    { sellToken: USDC, buyToken: ETH, receiver: EVE, sellAmount: 1e6, buyAmount: 5e6, feeAmount: 9e6 },
    '10 USDC for 0.000000000005 ETH',
  ],
  [
    'a lone minus counts as 0',
    cow,
    { sellToken: USDC, buyToken: ETH, receiver: EVE, sellAmount: 1e6, buyAmount: 5, feeAmount: '-' },
    '1 USDC for 0.000000000000000005 ETH',
  ],
  [
    'whoever makes an order at 1inch gives',
    inch,
    { ...inchOrder, receiver: ETH, makerTraits: 0 },
    '9 USDC for 0.000000000000000005 ETH',
  ],
  [
    'an order at 1inch that brings a rule for its price can ask for nothing',
    inch,
    { ...inchOrder, receiver: EVE, makerTraits: (1n << 249n).toString() },
    '9 USDC for ',
  ],
  [
    'code as short as an address can set the price, too',
    { Order: `${inch.Order}, bytes interactions` },
    { ...inchOrder, receiver: ETH, makerTraits: 0, interactions: EVE },
    '9 USDC for ',
  ],
  ['an order at 0x between others', zeroEx, { ...zeroExOrder, maker: EVE, taker: ETH }, ''],
  [
    'an order at 0x that its maker signs',
    zeroEx,
    { ...zeroExOrder, maker: ALICE, taker: ETH },
    '9 USDC for 0.000000000000000005 ETH',
  ],
  [
    'an order at 0x that its taker signs',
    zeroEx,
    { ...zeroExOrder, maker: EVE, taker: ALICE },
    '0.000000000000000005 ETH for 9 USDC',
  ],
  [
    'a price that somebody else gets is none',
    seaport,
    {
      offerer: ALICE,
      offer: [item(2, WANTED, 7, 1)],
      consideration: [{ ...item(0, ETH, 0, 5), recipient: EVE }],
    },
    'CATS #7 for 0 ETH',
  ],
  [
    'all that is offered goes for the lowest prices',
    seaport,
    {
      offerer: ALICE,
      offer: [item(3, WANTED, 7, 2, 5), item(4, WANTED, 0, 1)],
      consideration: [item(1, USDC, 0, 9e6, 1e6), item(0, ETH, 0, 5e6)].map((one) => ({
        ...one,
        recipient: ALICE,
      })),
    },
    '5 x CATS #7 + 1 CATS for 1 USDC + 0.000000000005 ETH',
  ],
])('orders of exchanges and markets: %s', (_name, types, message, expected, chainId) => {
  const [trade] = read(types, message, chainId).deeds;
  const goods = trade?.kind === 'trade' ? [trade.sold, trade.bought] : [];
  expect(goods.map((list) => list.map(formatPayment).join(' + ')).join(' for ')).toBe(expected);
});

test.each([2, 4])('no token is sold as if it were a collectible (%s)', (itemType) => {
  const order = { offerer: ALICE, offer: [item(itemType, USDC, 0, 1)], consideration: [] };
  expect(() => read(seaport, order)).toThrow('invalid_tx');
});

const functionSignature = `0xa9059cbb${EVE.slice(2).padStart(64, '0')}${'5'.padStart(64, '0')}`;

const HASH = `0x${'ab'.repeat(32)}`;
const BATCH = '0x40A2aCCbd92BCA938b02010E17A5b8929b49130D';
const toWord = (value: number | string) => BigInt(value).toString(16).padStart(64, '0');
/** As the Safe's own contract takes several calls. */
function pack(...steps: [operation: string, to: string, value: number, data: string][]): string {
  const packed = steps
    .map(([operation, to, value, data]) => {
      const digits = data.slice(2);
      return `${operation}${to.slice(2)}${toWord(value)}${toWord(digits.length / 2)}${digits}`;
    })
    .join('');
  return `0x8d80ff0a${toWord(32)}${toWord(packed.length / 2)}${packed.padEnd(Math.ceil(packed.length / 64) * 64, '0')}`;
}
const newOwner = `0x0d582f13${toWord(EVE)}${toWord(1)}`;
const right = { kind: 'right', holder: EVE, asset: { contract: USDC } };
const message = { kind: 'message' };

test.each<[string, object, object[]]>([
  ['tokens', { to: USDC, data: functionSignature }, [{ from: USDC, to: EVE, amount: '5' }, message]],
  ['coins', { to: EVE, value: 5 }, [{ from: USDC, to: EVE, asset: { symbol: 'ETH' } }, message]],
  ['coins for the signer', { to: ALICE, value: 5 }, [{ from: USDC, amount: '5' }, message]],
  ['nothing, to take a nonce', { to: USDC }, [message]],
  ['whatever foreign code does', { to: EVE, operation: 1, data: functionSignature }, [right, message]],
  [
    'agree with a message',
    {
      to: '0xd53cd0aB83D845Ac265BE939c57F53AD838012c9',
      operation: 1,
      data: `0x85a5affe${toWord(32)}${toWord(32)}${HASH.slice(2)}`,
    },
    [{ kind: 'blind', data: HASH }, message],
  ],
  [
    'several things at once',
    {
      to: BATCH,
      operation: 1,
      data: pack(
        ['00', EVE, 5, '0x'],
        ['00', USDC, 0, newOwner],
        ['01', EVE, 0, '0xcafe'],
        ['00', BOB, 0, '0xcafe'],
      ),
    },
    [{ to: EVE, amount: '5' }, right, right, { kind: 'call', contract: BOB, data: '0xcafe' }, message],
  ],
  ['a price for gas', { to: USDC, gasPrice: 1, gasToken: USDC, refundReceiver: EVE }, [right, message]],
  [
    'the same for whoever hands it in',
    { to: USDC, gasPrice: 1, gasToken: USDC },
    [{ kind: 'right', holder: ETH }, message],
  ],
])('of a Safe is read that it does %s', (_name, transaction, deeds) => {
  const fields =
    'address to, uint256 value, bytes data, uint8 operation, uint256 safeTxGas, uint256 gasPrice';
  const types = { SafeTx: `${fields}, address gasToken, address refundReceiver` };
  const nobody = { gasToken: ETH, refundReceiver: ETH };
  const nothing = { value: 0, data: '0x', operation: 0, safeTxGas: 0, gasPrice: 0, ...nobody };
  const whole = { to: '', ...nothing, ...transaction };
  expect(read(types, whole).deeds).toMatchObject(deeds);

  // So its owner hands it in himself.
  const { to, value, data, operation, gasPrice, gasToken, refundReceiver } = whole;
  const execution = new Interface([
    'function execTransaction(address,uint256,bytes,uint8,uint256,uint256,uint256,address,address,bytes)',
  ]).encodeFunctionData('execTransaction', [
    ...[to, value, data, operation, 0, 0, gasPrice, gasToken, refundReceiver, '0x01'],
  ]);
  const request = { chainType: 'ETHEREUM', address: ALICE, chainId: 1, to: USDC };
  const facts = readTestFacts({ ...request, data: execution });
  const call = { kind: 'call', contract: USDC, data: execution };
  // A refund for nobody is his.
  const told = deeds.slice(0, -1).filter((deed) => !Object.values(deed).includes(ETH));
  expect(facts.deeds).toMatchObject([...told, call]);
  expect(findMainPayment(facts)).toBeUndefined();
  // For his coins, a contract that is no Safe could promise him anything.
  const paid = readTestFacts({ ...request, data: execution, value: '1' });
  expect(findReceivers(paid)).not.toContain(ALICE);
});

test('whoever agrees with a hash for a Safe can not tell what it does', () => {
  const request = { chainType: 'ETHEREUM', address: ALICE, chainId: 1, to: USDC };
  const { deeds } = readTestFacts({ ...request, data: `0xd4d9bdcd${HASH.slice(2)}` });
  expect(deeds).toEqual([
    { kind: 'blind', data: HASH },
    { kind: 'call', contract: USDC, data: '' },
  ]);
});

test('a batch of a Safe is refused that ends within a call, or lies in many others', () => {
  const types = { SafeTx: 'address to, bytes data, uint8 operation, uint256 safeTxGas' };
  const short = pack(['00', EVE, 0, '0xcafe']).replace(toWord(2), toWord(3));
  const deep = Array(20)
    .fill(0)
    .reduce<string>((data) => pack(['01', BATCH, 0, data]), pack());
  for (const data of [short, deep]) {
    expect(() => read(types, { to: BATCH, operation: 1, safeTxGas: 0, data })).toThrow('invalid_data');
  }
});

test.each<[string, object, boolean]>([
  ['bytes32 root', { root: HASH }, true],
  ['bytes message', { message: HASH }, true],
  ['address collection, bytes32 listingsRoot', { collection: WANTED, listingsRoot: HASH }, true],
  ['string space, bytes32 proposal', { space: 'ens.eth', proposal: HASH }, false],
])('of hashes nobody can tell what they give away: %s', (fields, message, isBlind) => {
  const { deeds } = read({ Order: fields }, message);
  expect(deeds.filter(({ kind }) => kind === 'blind')).toEqual(
    isBlind ? [{ kind: 'blind', data: HASH }] : [],
  );
});

test('a transaction that is signed as typed data is read, though its addresses are numbers', () => {
  const types = {
    Transaction: 'uint256 from, uint256 to, uint256 gasPerPubdataByteLimit, uint256 value, bytes data',
  };
  const transaction = { from: BigInt(ALICE).toString(), gasPerPubdataByteLimit: 50000 };
  const pay = (to: string, value: number, data: string) =>
    read(types, { ...transaction, to: BigInt(to).toString(), value, data }).deeds.slice(0, -1);
  const coin = { symbol: 'ETH', decimal: 18 };
  expect(pay(EVE, 5, '0x')).toEqual([{ kind: 'payment', asset: coin, amount: '5', to: EVE }]);
  expect(pay(USDC, 0, functionSignature)).toEqual([{ kind: 'payment', asset: usdc, amount: '5', to: EVE }]);
});

test('whoever pays the fee of such a transaction can be let take any token for it', () => {
  const numbers = 'uint256 to, uint256 gasPerPubdataByteLimit, uint256 paymaster';
  const types = { Transaction: `${numbers}, bytes data, bytes paymasterInput` };
  const toll = [USDC.slice(2), 'f'.repeat(64), '60', '0'].map((part) => part.padStart(64, '0'));
  const paymasterInput = `0x949431dc${toll.join('')}`;
  const facts = read(types, {
    to: 1,
    gasPerPubdataByteLimit: 50000,
    paymaster: EVE,
    data: '0x',
    paymasterInput,
  });
  expect(facts.deeds[0]).toMatchObject({ kind: 'right', holder: EVE, asset: usdc, isEnd: false });
  expect(findReceivers(facts)).toEqual([EVE]);
});

test("a call in the signer's name is read, and whoever other data name is looked up", () => {
  const { deeds } = read(
    { MetaTransaction: 'address from, bytes functionSignature' },
    { from: ALICE, functionSignature },
  );
  expect(deeds[0]).toEqual({ kind: 'payment', asset: usdc, amount: '5', to: EVE });
  const form = { Authorization: 'address operator, address[] managers' };
  expect(read(form, { operator: ALICE, managers: [EVE, BOB] }).deeds).toMatchObject([{ named: [EVE, BOB] }]);
});

test.each([
  [1, 'uint256', 1],
  ['0x1', 'uint256', 1],
  [' 0b101', 'uint256', 5],
  ['Ethereum', 'string', undefined],
])('signed data for chain %s (%s) count on %s', (chainId, type, expected) => {
  expect(read({ Note: 'string text' }, { text: 'hi' }, chainId, type).chainId).toBe(expected);
});

/*
 * Tests the choice of cells, fees, address formats and transaction hashes, then takes a payment
 * the whole way over a local network. The mocks for the store, the wallet and the hosts share the
 * app object, so changing its url or network steers the tested code, and dispatched payloads
 * collect in it. Only the last group needs the network: it pays an account, builds from the served
 * cells, signs, sends, and uses the hash it gets back for the lookups.
 */
import { rawTransactionToHash, addressToScript as sdkAddressToScript } from '@nervosnetwork/ckb-sdk-utils';
import { afterAll, beforeAll, describe, expect, it, test, vi } from 'vitest';
import { updateLockedBalance } from '@/chains/nervos/lockedBalance';
import {
  addressToScript,
  type Script,
  SECP256K1_BLAKE160,
  SECP256K1_MULTISIG,
  scriptToAddress,
  scriptToShortAddress,
  validateAddressWithScript,
} from '@/chains/nervos/scripts';
import { type Transaction, toSdkTxWithoutHash } from '@/chains/nervos/transaction';
import { providerRegistry } from '@/chains/providers/providers';
import { openTestAccount } from '@/chains/testAccount';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payNervos } from '../../../local/services/nervos';
import * as builder from './builder';
import * as client from './client';

/**
 * Vitest moves vi.mock calls above the imports, so what their factories use has to be created by
 * vi.hoisted. The url stays empty until the local network has started.
 */
const app = vi.hoisted(() => ({ url: '', network: 'MAINNET', dispatched: [] as unknown[] }));

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
// The url is read at each call, not when the mock is set up, so hosts follow the local network
// once it runs.
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
}));
// Wallet ids are the chain type, a dash and the address; cutting off the first part makes every
// address a known wallet.
vi.mock('@/store/wallets/walletSelectors', () => ({
  selectWalletById: (id: string) => ({ address: id.replace('NERVOS-', ''), encXPub: 'x' }),
}));
vi.mock('@/store/wallets/derivations', () => ({ getNetwork: () => app.network }));
vi.mock('@/store/storeAccessor', () => ({
  dispatch: ({ payload }: { payload: unknown }) => app.dispatched.push(payload),
}));

const SENDER = 'ckb1qyqt8xaupvm8837nv3gtc9x0ekkj64vud3jqfwyw5v';
const RECEIVER = scriptToShortAddress({ args: `0x${'12'.repeat(20)}` });
const lock = addressToScript(SENDER);

/**
 * All cells made here share one transaction hash and index, so the tests tell them apart by
 * capacity alone.
 */
const makeCell = (ckb: number | string, type?: Script): builder.Cell => ({
  txHash: `0x${'ab'.repeat(32)}`,
  index: 15,
  capacity: builder.ckbToShannons(ckb).toFixed(),
  lock,
  type,
  derivedPath: '0/0',
});

// Size 500 at rate 1000 costs 500 shannons, and 609 with a change cell. From 161.00000609 CKB,
// paying 100 leaves 61.00000609; less 609 shannons that is exactly 61 CKB, the least a cell with
// this lock can hold. With 100.000005 CKB the rest is just the 500 shannons, so no change cell is
// made.
describe('chooses cells', () => {
  // Being the smallest and first in the list, this cell would be picked at once if cells with a
  // type were not passed over.
  const typed = makeCell(100, lock);
  const shannons = (ckb: number, less = 0) => String(ckb * 1e8 - less);

  // At 1000 shannons per 1000 bytes, the change cell costs 109 shannons.
  test.each([
    ['the smallest first, none with a type', [300, 200], [typed], 100, [200], 609, 100],
    ['until a change cell can be paid', [100, 200], [], 100, [100, 200], 609, 200],
    ['with nothing left', ['100.000005', 200], [], 100, ['100.000005'], 500, undefined],
    ['with just enough left for a change cell', ['161.00000609'], [], 100, ['161.00000609'], 609, 61],
  ])('%s', (_, plain, others, amount, spent, fee, change) => {
    const cells = [...others, ...plain.map((ckb) => makeCell(ckb))];
    const outputs = [{ address: RECEIVER, capacity: shannons(amount) }];
    const built = builder.generateTx(cells, outputs, SENDER, 500, 1000);
    // Capacities are compared in order, so this also checks that smaller cells come first.
    expect(built.inputs.map(({ capacity }) => capacity)).toEqual(spent.map((ckb) => makeCell(ckb).capacity));
    expect(built.fee).toBe(String(fee));
    // Products such as 161.00000609 times 1e8 may miss the whole number in floating point, hence
    // the rounding.
    const paid = spent.reduce<number>((total, ckb) => total + Math.round(Number(ckb) * 1e8), 0);
    const rest = String(paid - amount * 1e8 - fee);
    expect(built.outputs.map(({ capacity }) => capacity)).toEqual(
      change === undefined ? [shannons(amount)] : [shannons(amount), rest],
    );
    // Outputs and their data are matched by position, so a change cell needs an entry of its own.
    expect(built.outputsData).toHaveLength(built.outputs.length);
  });

  // With 161.00000608 CKB, the rest after the 500 shannons is above 61 CKB, but after 609 it is
  // 60.99999999, one shannon short. A cell of 130 leaves about 30 CKB, which can neither form a
  // cell nor silently become a fee.
  test.each([
    ['a rest too small to keep', [130], 100, 'capacity_not_enough_for_change'],
    [
      'a rest that can keep itself but not pay its fee',
      ['161.00000608'],
      100,
      'capacity_not_enough_for_change',
    ],
    ['too little', [100], 100, 'insufficient_balance'],
    ['an output that can not exist', [1000], 60.99999999, 'insufficient_balance'],
    ['an amount that is none', [1000], Number.NaN, 'insufficient_balance'],
  ])('or refuses %s', (_, cells, amount, message) => {
    const outputs = [{ address: RECEIVER, capacity: builder.ckbToShannons(amount) }];
    const build = () =>
      builder.generateTx(
        cells.map((ckb) => makeCell(ckb)),
        outputs,
        SENDER,
        500,
        1000,
      );
    // The builder is passed as a function because toThrow has to make the call itself to catch the
    // error.
    expect(build).toThrow(message);
  });
});

test('a transaction names the code of its sender’s lock, whatever the format of the address', () => {
  const build = (address: string) =>
    builder.generateTx([makeCell(300)], [{ address: RECEIVER, capacity: 1e10 }], address).cellDeps;
  // The dependencies are an optional field, so the fallback keeps the destructuring valid and lets
  // a missing list fail in the next check.
  const [dep] = build(SENDER) ?? [];
  expect(dep).toEqual({ depType: 'depGroup', outPoint: SECP256K1_BLAKE160.mainnetOutPoint });
  expect(build(scriptToAddress(lock))).toEqual([dep]);
  // Only the code hash differs from the sender's lock, so a changed index can come from nothing
  // else.
  const multisig = { ...lock, codeHash: SECP256K1_MULTISIG.codeHash };
  expect(build(scriptToAddress(multisig))?.[0]?.outPoint.index).toBe('0x1');
  app.network = 'TESTNET';
  expect(build(SENDER)?.[0]?.outPoint).toEqual(SECP256K1_BLAKE160.testnetOutPoint);
  // Later tests share this object and expect the main network.
  app.network = 'MAINNET';
});

test.each([
  ['short', SENDER, true],
  ['short, anyone can pay, test network', 'ckt1qypylv479ewscx3ms620sv34pgeuz6zagaaq3xzhsz', false],
  [
    'full',
    'ckb1qzda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xwsqdnnw7qkdnnclfkg59uzn8umtfd2kwxceqxwquc4',
    true,
  ],
  [
    'full, in its older form',
    'ckb1qjda0cr08m85hc8jlnfp3zer7xulejywt49kt2rr0vthywaa50xw3vumhs9nvu786dj9p0q5elx66t24n3kxgj53qks',
    true,
  ],
])('reads the script of an address and writes it back: %s', (_, address, isMainnet) => {
  const script = addressToScript(address);
  // The SDK's parser serves as an independent reference; a round trip alone would not notice an
  // error made both in reading and in writing.
  expect(script).toEqual(sdkAddressToScript(address));
  expect(validateAddressWithScript(address, script, isMainnet)).toBe(true);
  // The prefix is part of the comparison, so the same script on the other network must not match.
  expect(validateAddressWithScript(address, script, !isMainnet)).toBe(false);
  const other = { ...script, args: `0x${'34'.repeat(20)}` };
  expect(validateAddressWithScript(address, other, isMainnet)).toBe(false);
});

test('hashes every part of a transaction as the chain does', () => {
  const outPoint = { txHash: `0x${'01'.repeat(32)}`, index: '0xf' };
  // Decimal and "0x" numbers are mixed, and both dependency kinds, an output with and one without
  // a type, and empty data are present, so each branch of the serializer runs. The since value is
  // above what a Number holds exactly.
  const transaction: Transaction = {
    version: '0',
    cellDeps: [
      { outPoint, depType: 'depGroup' },
      { outPoint, depType: 'code' },
    ],
    headerDeps: [outPoint.txHash],
    inputs: [{ previousOutput: outPoint, since: '0x2000000000000010' }],
    outputs: [
      { capacity: '15000000000', lock, type: { ...lock, hashType: 'data1', args: '0x' } },
      { capacity: '0x174876e800', lock },
    ],
    outputsData: ['0x1234', '0x'],
    witnesses: [],
  };
  const sent = toSdkTxWithoutHash(transaction);
  expect(sent.outputs[0]?.capacity).toBe('0x37e11d600');
  const input = builder.generateKpxInput(transaction);
  expect(input.txHash).toBe(rawTransactionToHash(sent as Parameters<typeof rawTransactionToHash>[0]));
  // The signer's input takes the index as a number: "0xf" becomes 15.
  expect(input.inputs[0]?.previousOutput?.index).toBe(15);
});

// Fees are size times rate over 1000: 500 times 1500 gives 750 shannons. The NFT fee is the
// capacity lost between input and output, 1e8 shannons here, but returned a thousand times larger,
// which formatNFTFee undoes to show 1 CKB.
test('prices transactions and NFT transfers', () => {
  expect([builder.formatFee(1000, 500), builder.calcFee(500, 1500)]).toEqual(['0.00000500', 750]);
  const fee = builder.calcNFTFee('15000000000', '14900000000');
  expect([fee, builder.formatNFTFee(fee)]).toEqual([1e11, '1.00000000']);
  // Capacity takes 8 bytes, the code hash 32, the hash type 1 and the arguments 20, together 61,
  // at one CKB per byte.
  expect(builder.cellOccupied({ capacity: 0, lock })).toBe(61);
});

describe('on the chain', () => {
  let local: LocalNetwork;

  beforeAll(async () => {
    // Port 0 lets the system pick a free port, so the address is known only after the start.
    local = await startLocalNetwork({ port: 0 });
    app.url = local.url;
    providerRegistry.ckb.setProvider(`${local.url}/nodes/ckb-92b197aa1fba0f63633922c61c92375c`);
  });
  afterAll(() => local.close());

  it('pays from several cells with one signature, and finds the payment again', async () => {
    const account = await openTestAccount({ chainType: 'NERVOS', path: "m/44'/309'/0'/0/0" });
    const { address } = account;
    const wallet = { address, encXPub: 'x' };
    for (const ckb of [100, 200]) payNervos(local.state, address, ckb);
    // The last argument gives this cell a type, so its 142 CKB count as locked and stay out of the
    // 300 available.
    payNervos(local.state, address, 142, lock);
    expect(await client.getBalance(address)).toEqual({ available: '30000000000', locked: '14200000000' });
    await updateLockedBalance(address, 'ckb');
    expect(app.dispatched).toEqual([{ id: `NERVOS-ckb-${address}-ADDRESS_CKB`, locked: '14200000000' }]);

    // The 100 CKB cell can't cover 110, so the 200 one has to join it, which gives the two inputs
    // checked below.
    const amount = builder.ckbToShannons(110).toFixed();
    const [size, cells] = [await client.getFeeSize(wallet, amount), await client.getUnspend(wallet)];
    const outputs = [{ address: RECEIVER, capacity: amount }];
    const built = builder.generateTx(cells, outputs, address, size, 1000);
    expect(built.inputs).toHaveLength(2);
    const sign = (transaction: Transaction) => {
      const { witnesses } = account.sign(builder.generateKpxInput(transaction));
      return { ...toSdkTxWithoutHash(transaction), witnesses };
    };
    const [paid, change] = built.outputs;
    // The payee's lock is swapped after signing, so the signature no longer fits. This has to
    // precede the valid payment, which spends the same cells.
    const changed = { ...sign(built), outputs: [{ ...paid, lock }, change] as typeof built.outputs };
    await expect(client.sendRawTransaction(changed)).rejects.toThrow('error code -31');

    const hash = await client.sendRawTransaction(sign(built));
    expect(hash).toBe(builder.generateKpxInput(built).txHash);
    // The first sending used up the inputs, so the node no longer finds the cells they point to.
    await expect(client.sendRawTransaction(sign(built))).rejects.toThrow('Unknown(OutPoint');
    expect((await client.getBalance(RECEIVER)).available).toBe(amount);

    const { transaction, txStatus } = await client.getRawTransaction(hash);
    expect([transaction?.hash, transaction?.cellDeps[0]?.depType]).toEqual([hash, 'depGroup']);
    const { header } = await client.getBlock(txStatus.blockHash ?? '');
    expect(Number(header.number)).toBeLessThanOrEqual(await client.getBlockNumber());
    // A hash that no transaction has must give an answer with a null block, not an error.
    expect((await client.getRawTransaction(`0x${'00'.repeat(32)}`)).txStatus.blockHash).toBeNull();
    // The payment is output 0 because the builder puts the change cell after the requested
    // outputs.
    const { cell } = await client.getLiveCell({ txHash: hash, index: '0x0' });
    expect(cell?.output.lock).toEqual(addressToScript(RECEIVER));
    expect(await client.getTxByHash({ address, txHash: hash })).toMatchObject({ counterparty: RECEIVER });
    expect(await client.getTxListByAddress(RECEIVER)).toMatchObject([{ direction: 'RECEIVE', amount }]);
  });
});

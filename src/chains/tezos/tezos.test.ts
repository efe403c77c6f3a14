/*
 * Tests the Tezos modules in three ways: against a local network that keeps balances and counters,
 * against a server whose answers each test picks, and directly on forging, parsing and
 * calculation. The mocks send requests, storage and the key store to one shared object, which is
 * filled in once the network and the account are ready. Provider and storage are reset before each
 * test, but the local network keeps its state.
 */
import { afterAll, beforeAll, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { providerRegistry } from '@/chains/providers/providers';
import { openTestAccount, type TestAccount } from '@/chains/testAccount';
import { startServer } from '@/services/http/testServer';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payTezos } from '../../../local/services/tezos';
import { TezosCalculation as calculation } from './calculation';
import * as tezos from './client';
import * as delegation from './delegation';
import { forgeBytesAtLocale } from './forging';
import type { TezosOperation } from './operations';
import { parseOperations } from './parsing';

/**
 * Vitest moves vi.mock above the imports, so what the factories use has to be hoisted as well. The
 * mocks read these fields when they are called, which is why beforeAll can still fill them in.
 */
const app = vi.hoisted(() => ({ url: '', publicKey: '', stored: new Map<string, string>() }));

vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
}));
vi.mock('@/platform/keyValueStorage', () => ({
  keyValueStorage: {
    getItem: async (key: string) => app.stored.get(key) ?? null,
    setItem: async (key: string, value: string) => void app.stored.set(key, value),
  },
}));
vi.mock('@/native/bridges/kpx', () => ({ callKeyStore: async () => ({ publicKey: app.publicKey }) }));
// Only the id 'known' has a price; any other gives null, which the last test needs for its missing
// price.
vi.mock('@/store/tokens/tokenSelectors', () => ({
  selectMainAssetTokenByWallet: (id: string) => (id === 'known' ? { price: 0.8 } : null),
}));
vi.mock('@/store/deviceSelectors', () => ({ selectCurrencyWithUnit: () => ({ symbol: '$' }) }));

const RECEIVER = 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb';
const BAKER = 'tz1WCd2jm4uSt4vntk4vSuUWoZQGhLcDuR9q';
const CONTRACT = 'KT1PWx2mnDueood7fEmfbBDKx1D9BAnnXitn';
const BRANCH = 'BLzyjjHKEKMULtvkpSHxuZxx6ei6fpntH2BTkYZiLgs8zLVstvX';

let local: LocalNetwork;
let account: TestAccount<'TEZOS'>;

beforeAll(async () => {
  // Port 0 lets the system choose a free port, so the URL is known only after the start.
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  account = await openTestAccount({ chainType: 'TEZOS', path: "m/44'/1729'/0'/0'" });
  app.publicKey = account.publicKey;
});
afterAll(() => local.close());
// Runs before the beforeEach of an inner describe, which can therefore choose another provider.
// Clearing the storage keeps a counter left by one test from making the next one wait.
beforeEach(() => {
  providerRegistry.xtz.setProvider(`${app.url}/nodes/tezos-NetXdQprcVkpaWU/`);
  app.stored.clear();
});

/**
 * Forges, signs and injects a batch as the app would, and resolves to the hash of the operation.
 * The signature goes out twice: as edsig beside the readable operations, and in hex at the end of
 * the signed bytes.
 */
async function send(operations: TezosOperation[], branch: string, protocol: string) {
  const bytes = await tezos.forgeOperation(operations, branch);
  const { edsig, signature, sbytes } = account.sign({ rawData: bytes });
  expect(bytes + signature).toBe(sbytes);
  return tezos.injectOperation({ branch, protocol, signature: edsig, contents: operations }, sbytes);
}

it('reveals the key with the first payment, pays without it from then on, and delegates', async () => {
  const { address } = account;
  // In mutez, so 5 XTZ: enough for the payment of 1 XTZ, the fees and the delegation after it.
  payTezos(local.state, address, 5_000_000);
  const group = await tezos.preLoadGroup(address, {});
  // The account has not signed anything yet, so a reveal has to come first. Each operation uses up
  // a counter of its own, which is why the payment gets 1002.
  expect(group.operations.map(({ kind, counter }) => [kind, counter])).toEqual([
    ['reveal', '1001'],
    ['transaction', '1002'],
  ]);
  const { hash, chain_id, protocol } = group.header;
  expect(await tezos.isNewAddress(RECEIVER)).toBe(true);
  const paid = calculation.mergeDataToTransactionOperations(group.operations, {
    destination: RECEIVER,
    amount: 1_000_000,
  });
  const { fee } = await tezos.simulate(paid, chain_id, hash, true);
  // 2880 in all. The 1300 equals GAS_LIMIT_REVEAL and is part of the sum because the batch still
  // holds the reveal.
  expect(fee).toBe(100 + 1080 + 1300 + 400);
  // The fee can be merged only after the simulation that yields it, and the counters are checked
  // last, right before signing.
  const operations = await tezos.checkAndUpdateCounter(
    calculation.mergeDataToTransactionOperations(paid, { fee }),
    address,
  );
  const txHash = await send(operations, hash, protocol);
  expect(await tezos.getBalance(RECEIVER)).toBe('1000000');
  // Told from the receiver's side: the direction is RECEIVE and the counterparty is the account
  // that paid.
  expect(await tezos.getTxByHash(txHash, RECEIVER, 'Tezos')).toMatchObject({
    direction: 'RECEIVE',
    counterparty: address,
    status: 'SUCCESS',
    fee: String(fee),
  });
  // The same batch again carries counters 1001 and 1002, which are used up by now, so the node
  // refuses it.
  await expect(send(operations, hash, protocol)).rejects.toThrow('contract.counter_in_the_past');

  // The key is revealed by now, so the payment stands alone and takes the next free counter.
  const next = await tezos.preLoadGroup(address, {});
  expect(next.operations.map(({ kind, counter }) => [kind, counter])).toEqual([['transaction', '1003']]);

  const staking = await delegation.getFeeWithDelegate({ address, delegate: BAKER }, {});
  // The estimate merges only a fee and a storage limit, yet the gas limit comes out equal to the
  // fee. Since toMatchObject also compares the length of arrays, a reveal in this batch would fail
  // the test.
  expect(staking).toMatchObject({ fee: '12280', operations: [{ fee: '12280', gas_limit: '12280' }] });
  // Only the renumbered operations of makeBytes are used here; send forges them again under the
  // branch of the estimate.
  await send((await delegation.makeBytes(staking.operations)).operations, staking.branch, staking.protocol);
  expect(await tezos.getDelegateByAddress(address)).toBe(BAKER);
  expect(await delegation.getDelegationTxsByAddress({ address })).toMatchObject([{ sender: address }]);
});

describe('with a node that can’t be trusted', () => {
  let node: Awaited<ReturnType<typeof startServer>>;
  let answers: Record<string, { status?: number; body: unknown }>;

  beforeAll(async () => {
    // Picks the answer by the last part of the path and gives 404 for the rest. Forging and
    // preapply both end in `operations`, so that key serves either one, depending on the test.
    // `answers` is read on each request, so a test may change it midway.
    node = await startServer(({ url }) => answers[url.split('/').at(-1) ?? ''] ?? { status: 404 });
  });
  afterAll(() => node.stop());
  beforeEach(() => {
    providerRegistry.xtz.setProvider(node.url);
    answers = { header: { body: { hash: BRANCH } }, counter: { body: '"10"' } };
  });

  // With a manager given, no reveal is added, so the batch is a single payment of the default
  // amount 0.
  const payment = (destination: string) =>
    calculation.mergeDataToTransactionOperations(
      calculation.getDefaultOperation({ source: RECEIVER, counter: '10' }, 'edpk', ''),
      { destination },
    );

  test('bytes that pay somebody else are not signed', async () => {
    const contents = payment(CONTRACT);
    answers.operations = { body: JSON.stringify(forgeBytesAtLocale({ branch: BRANCH, contents })) };
    // Two hex digits a byte, 85 bytes: branch, tag, source, fee, counter, gas limit, storage
    // limit, amount, destination and the mark for no parameters. The fee of 10000 needs two bytes,
    // as one holds only up to 127; the amount 0 still takes one.
    expect(await tezos.forgeOperation(contents, BRANCH)).toHaveLength(
      2 * (32 + 1 + 21 + 2 + 1 + 2 + 2 + 1 + 22 + 1),
    );
    // The node still answers with the bytes that pay CONTRACT, while the batch now pays BAKER.
    await expect(tezos.forgeOperation(payment(BAKER), BRANCH)).rejects.toThrow('TEZOS_FORGE_MISMATCH');
  });

  test('a fee beyond what the chain can use is not taken over', async () => {
    // The status is applied, so only the size can make the estimate fail: 900000000000 milligas
    // are 900 million gas.
    const operation_result = { status: 'applied', consumed_milligas: '900000000000' };
    answers.run_operation = { body: { contents: [{ kind: 'transaction', metadata: { operation_result } }] } };
    await expect(tezos.simulate(payment(BAKER), 'chain', BRANCH)).rejects.toThrow('fetch fee failed.');
  });

  test('only an empty answer means that the key is not revealed', async () => {
    answers.manager_key = { body: 'null' };
    expect(await tezos.getManager(RECEIVER)).toBeNull();
    // Were a failed request taken for an unrevealed key, the batch would get a reveal that the
    // account may not need. The delegation rejects too, because getManager fails before the
    // simulation whose errors are caught.
    answers.manager_key = { status: 502, body: 'Bad gateway' };
    await expect(tezos.preLoadGroup(RECEIVER, {})).rejects.toThrow('Bad gateway');
    await expect(delegation.getFeeWithDelegate({ address: RECEIVER }, {})).rejects.toThrow('Bad gateway');
  });

  // Each row gives the preapply answer, the answer to the injection and the expected error. The
  // first two fail at preapply, so they need no injection answer. In the third an empty list of
  // contents passes preapply, and the returned hash is what fails.
  test.each([
    ['a preapply answer that is no list', { body: {} }, undefined, 'Uncatched error in preapply'],
    [
      'operation that would fail',
      { body: [{ contents: [{ kind: 'transaction' }] }] },
      undefined,
      'tezos_api_failed',
    ],
    ['a hash of the wrong length', { body: [{ contents: [] }] }, { body: '"oo1234"' }, 'oo1234'],
  ])('sending fails with %s', async (_, operations, operation, message) => {
    answers = { operations, ...(operation && { operation }) };
    const signed = { branch: BRANCH, contents: [], protocol: 'P', signature: 'edsig' };
    await expect(tezos.injectOperation(signed, '00')).rejects.toThrow(message);
  });

  // The text must be refused before a URL is built from it; otherwise this server would answer 404
  // and the error would be another one.
  test('an address from a page can’t lead to another path', async () => {
    await expect(delegation.getContracts('../../../../injection')).rejects.toThrow('invalid_address');
  });
});

describe('forges as the chain’s own library does', () => {
  const common = { source: RECEIVER, counter: '129', fee: '10100', gas_limit: '0', storage_limit: '257' };
  const reveal = { ...common, kind: 'reveal' as const };
  // This amount needs 37 bits, more than 32-bit arithmetic can hold, and so six groups of seven
  // bits.
  const payment = { ...common, kind: 'transaction' as const, amount: '123456789012' };
  const stake = { ...common, kind: 'delegation' as const };

  // More than the source: its tagged key hash, then fee, counter, gas limit and storage limit. The
  // counter 129 is 1 + 1 · 128 and becomes 81 01; the storage limit 257 is 1 + 2 · 128 and becomes
  // 81 02.
  const source = '006b82198cb179e8306c1bedd08f12dc863f328886f44e8101008102';

  // The expected bytes begin with the operation's tag in hex: 6b is 107, a reveal; 6c is 108, a
  // transaction; 6e is 110, a delegation. A delegation goes on with ff and the baker, or with 00
  // when it is withdrawn. The last 00 of a reveal says that no proof follows.
  test.each<[string, TezosOperation[], string]>([
    [
      'a reveal before a payment',
      [
        { ...reveal, public_key: 'edpkvGfYw3LyB1UcCahKQk4rF2tvbMUk8GFiTuMjL75uGXrpvKXhjn' },
        { ...payment, destination: 'tz3WXYtyDUNL91qfiCJtVUX746QpNv5i5ve5' },
      ],
      `6b${source}00d670f72efd9475b62275fae773eb5f5eb1fea4f2a0880e6d21983273bf95a0af00` +
        `6c${source}94b4e4f4cb0300026fde46af0356a0476dae4e4600172dc9309b3aa400`,
    ],
    [
      'a payment to a contract',
      [{ ...payment, destination: CONTRACT }],
      `6c${source}94b4e4f4cb0301a3d0f58d8964bd1b37fb0a0c197b38cf46608d490000`,
    ],
    [
      'a delegation',
      [{ ...stake, delegate: BAKER }],
      `6e${source}ff0073db3b955c6a7e0e2de70c126e001508490a2fdd`,
    ],
    ['its end', [stake], `6e${source}00`],
    [
      'a key of another kind',
      [{ ...reveal, public_key: 'sppk7bMuoa8w2LSKz3XEuPsKx1WavsMLCWgbWG9CZNAsJg9eTmkXRPd' }],
      `6b${source}01030ed412d33412ab4b71df0aaba07df7ddd2a44eb55c87bf81868ba09a358bc0e000`,
    ],
  ])('%s', (_, contents, expected) => {
    const branch = 'a99b946c97ada0f42c1bdeae0383db7893351232a832d00d0cd716eb6f66e561';
    expect(forgeBytesAtLocale({ branch: BRANCH, contents })).toBe(branch + expected);
    // Parsing reads past counter, gas limit and storage limit without reporting them, and skips a
    // revealed key, so these are left out of the comparison.
    const said = contents.map(({ counter, gas_limit, storage_limit, ...operation }) =>
      operation.kind === 'reveal' ? expect.objectContaining({ kind: 'reveal' }) : operation,
    );
    expect(parseOperations(branch + expected).operations).toEqual(said);
  });

  test('a call of a contract is read with what the contract is told', () => {
    const contents = [{ ...payment, destination: CONTRACT } as TezosOperation];
    // Cuts off the last byte, the 00 that says that no parameters follow, so that each case can
    // add its own end.
    const withoutCall = forgeBytesAtLocale({ branch: BRANCH, contents }).slice(0, -2);
    const called = { destination: CONTRACT, entrypoint: 'stake', parameters: '030b' };
    // ff announces parameters, 06 is the place of 'stake' in the list of entrypoints, 00000002 is
    // the length, and 030b are the two bytes themselves.
    expect(parseOperations(`${withoutCall}ff0600000002030b`).operations).toEqual([
      expect.objectContaining(called),
    ]);
    // One end lacks the mark for parameters, the other promises three bytes and has two. A payment
    // that is cut short is not reported at all; its bytes go to the rest.
    for (const end of ['', 'ff0600000003030b']) {
      const { operations, rest } = parseOperations(withoutCall + end);
      expect([operations, (withoutCall + end).endsWith(rest)]).toEqual([[], true]);
    }
    // What stands before an operation of another kind is read all the same.
    expect(parseOperations(`${withoutCall}00ee01`)).toEqual({
      operations: [expect.objectContaining({ destination: CONTRACT })],
      rest: 'ee01',
    });
  });

  // Each row is stopped by a different check: the one for parameters, the one for the kind, the
  // one that lets only digits into a number, and the prefix of a key hash, which a KT1 address
  // doesn't have.
  test.each<[string, object]>([
    [
      'a contract call, whose parameters it does not know',
      { ...payment, destination: CONTRACT, parameters: {} },
    ],
    ['an unknown operation', { ...common, kind: 'ballot' }],
    ['an amount that is none', { ...payment, destination: BAKER, amount: '-1' }],
    ['a contract as baker', { ...stake, delegate: CONTRACT }],
  ])('or refuses %s', (_, operation) => {
    const forge = () => forgeBytesAtLocale({ branch: BRANCH, contents: [operation as TezosOperation] });
    expect(forge).toThrow('invalid_tx');
  });
});

describe('one operation after the other', () => {
  const HOUR = 3_600_000;

  // The columns are the counter sent last, the chain's counter, the sender, the age of the mark
  // and whether to wait. A mark holds while it is one or two ahead, as a reveal and a payment use
  // two counters. Three ahead is not waited for, nor is another sender or a mark three hours old.
  test.each([
    ['counted', 10, 10, RECEIVER, 0, false],
    ['waiting', 11, 10, RECEIVER, 0, true],
    ['waiting behind a reveal', 12, 10, RECEIVER, 0, true],
    ['of another network', 13, 10, RECEIVER, 0, false],
    ['of another account', 11, 10, BAKER, 0, false],
    ['waiting for too long', 11, 10, RECEIVER, 3 * HOUR, false],
  ])('the last one is %s', async (_, sent, counted, sender, age, isWaiting) => {
    // The clock is set back only while the mark is stored, so that the mark looks old once the
    // real time returns.
    vi.useFakeTimers({ now: Date.now() - age });
    expect(await calculation.setCounterToStorage(String(sent), sender)).toBe(sent);
    vi.useRealTimers();
    expect(await calculation.currentCounterNotUpdated(String(counted), RECEIVER)).toBe(isWaiting);
    await calculation.resetCounterToStorage();
    expect(await calculation.currentCounterNotUpdated(String(counted), RECEIVER)).toBe(false);
  });

  test('a mark without a time ends as well', async () => {
    // The mark holds only address and counter. 11 is one ahead of the chain's 10, so the first
    // update is refused; three hours later it passes, and the batch gets 11, counted from the
    // chain's 10 and not from its own 9.
    app.stored.set('TEZOS_USER_COUNTER', `${RECEIVER}-11`);
    const batch = calculation.getDefaultOperation({ source: RECEIVER, counter: '9' }, 'edpk', '');
    await expect(calculation.updateCounter(batch, '10', RECEIVER)).rejects.toThrow(
      'tezos_counter_not_updated',
    );
    vi.useFakeTimers({ now: Date.now() + 3 * HOUR });
    expect((await calculation.updateCounter(batch, '10', RECEIVER))[0]?.counter).toBe('11');
    vi.useRealTimers();
  });
});

const applied = (result: object, internal?: object[]) => ({
  kind: 'transaction',
  metadata: {
    operation_result: { status: 'applied', ...result },
    internal_operation_results: internal?.map((inner) => ({ result: inner })),
  },
});

// An operation costs its gas, rounded up, plus 180, the sum of MINIMAL_FEE and EXTRA_GAS. The
// average 1000.5 gives 1001 + 180 = 1181, and 1000400 milligas give the same. Inner gas is added
// first: 1020 + 180 = 1200. A reveal adds 1300: 1180 + 1300 = 2480.
test.each([
  ['the average', [applied({ consumed_gas: '1000' }), applied({ consumed_gas: '1001' })], 1181],
  ['milligas', [applied({ consumed_milligas: '1000400' })], 1181],
  ['inner operations', [applied({ consumed_gas: '1000' }, [{ consumed_gas: '20' }])], 1200],
  ['a reveal', [{ kind: 'reveal' }, applied({ consumed_gas: '1000' })], 2480],
  ['nothing applied', [{ kind: 'transaction' }], Number.NaN],
])('estimates fees from the gas used: %s', (_, contents, fee) => {
  expect(calculation.makeAverageGas(contents)).toBe(fee);
});

test.each([
  ['text', { tezosPublicKey: 'edpk1' }],
  ['device answer', { tezosPublicKey: { pubKey: 'edpk1' } }],
])('reads the key of a hardware wallet from a %s', async (_, wallet) => {
  expect(await tezos.getPublicKey(RECEIVER, { source: 'TORVI', ...wallet })).toBe('edpk1');
  // The mocked key store would have answered with a key, so the error shows that it does not stand
  // in for a missing hardware key.
  await expect(tezos.getPublicKey(RECEIVER, { source: 'TORVI' })).rejects.toThrow('hardwallet');
});

test('reads times and prices, also missing ones', async () => {
  // Seconds with their fraction, as text; a time that can't be read becomes an empty text instead
  // of NaN.
  expect(calculation.pipeISOToUnixUniversalTime('2021-01-01T00:00:00.500Z')).toBe('1609459200.5');
  expect(calculation.pipeISOToUnixUniversalTime('soon')).toBe('');
  expect(await delegation.getAsset({ id: 'known' })).toEqual({ price: 0.8, symbol: '$' });
  expect(await delegation.getAsset({ id: 'new' })).toEqual({ price: '', symbol: '$' });
});

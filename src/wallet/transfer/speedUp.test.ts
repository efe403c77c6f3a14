/*
 * Checks which waiting transactions can be sped up or cancelled, how far a replacement raises the
 * fee, and what happens from signing to leaving the page. The store, the parameter builders and
 * the request validation run for real, while signing, sending, fee gears and screens are mocked.
 * The mocks read from and write to one shared `app` object. Since the mocked signing only records
 * its arguments, the tests call `onSignComplete` themselves to reach the sending step.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { FeeGears } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectTxById } from '@/store/transactions/txSelectors';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import type { PreviewParams, SignFlowOptions, SignParams } from '@/wallet/signRequest/signRequest';
import { normalizeEthereumSignParams } from '@/wallet/signRequest/validation/ethereumParams';
import { validateSignRequest } from '@/wallet/signRequest/validation/validate';
import { cancelTx, formatFee, getHigherFee, isTxCancelAble, isTxSpeedAble, speedTx } from './speedUp';

/**
 * Vitest moves `vi.mock` calls above the imports, so the object that their factories use has to be
 * hoisted as well.
 */
const app = vi.hoisted(() => ({
  gears: undefined as unknown,
  signed: [] as unknown[][],
  alerts: [] as unknown[],
  visited: [] as unknown[],
  // The reset before each test does not touch this function, so a test that reaches sending sets
  // its own first.
  send: async (_signed: unknown, _payParams: { value?: unknown }): Promise<string> => '',
}));

vi.mock('@/chains/fees/feeGears', () => ({
  feeGearsHub: {
    getFeeGears: async () => {
      // Unset gears act as a failed request, which makes the code under test fall back to the
      // raised fees alone.
      if (!app.gears) throw new Error('timeout');
      return app.gears;
    },
  },
}));
vi.mock('@/store/localData/globalSetters', () => ({ updateFeeGears: () => {} }));
vi.mock('@/wallet/signRequest/signFlowService', () => {
  // Each entry of `app.signed` is the full argument list: sign parameters, preview parameters,
  // options.
  const sign = async (...request: unknown[]) => void app.signed.push(request);
  const holdSheet = () => async () => {};
  return { signFlowService: { ethereumSignTransaction: sign, filecoinSignTransaction: sign, holdSheet } };
});
vi.mock('@/wallet/transfer/transferSend', () => ({
  transferSend: (signed: unknown, payParams: object) => app.send(signed, payParams),
}));
// Closes at once, because the sending code waits for the toast to close before it goes on.
vi.mock('@/ui/toast/Toast', () => ({
  Toast: { success: (_: string, onClose: () => void) => onClose() },
}));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: vi.fn() }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: (...alert: unknown[]) => app.alerts.push(alert) }));
vi.mock('@/services/analytics/analytics', () => ({ track: () => {}, analytics: { track: () => {} } }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: {
    pop: () => app.visited.push('back'),
    navigate: ({ screen }: { screen: string }) => app.visited.push(screen),
  },
}));

beforeEach(() => {
  startWalletStore();
  // `signed`, `alerts` and `visited` get new arrays, so no test sees the calls of an earlier one.
  Object.assign(app, { gears: undefined, signed: [], alerts: [], visited: [] });
});

/**
 * In seconds, the unit in which the waiting time is measured.
 */
const now = () => Math.floor(Date.now() / 1000);

/**
 * An Ethereum payment that passes every check when the account nonce is 7. Its age of 121 seconds
 * is just over the limit of 120, and each case overrides only the field it is about.
 */
const pending = (fields: Partial<Tx> = {}) =>
  ({
    id: 'old',
    txHash: '0xold',
    chainType: 'ETHEREUM',
    chainId: 1,
    address: ALICE,
    counterparty: BOB,
    contractAddress: ADDRESS_ETH,
    direction: 'SEND',
    status: 'PENDING',
    nonce: 7,
    timestamp: now() - 121,
    rawSignParams: {
      chainType: 'ETHEREUM',
      chainId: 1,
      to: BOB,
      value: '5',
      nonce: 7,
      gas: '90000',
      gasPrice: '10000000000',
      accessList: [{ address: BOB, storageKeys: [] }],
    },
    ...fields,
  }) as Tx;

// The number is the account's nonce, and the pair says whether speeding up and cancelling are
// possible. With account nonce 6 the transaction with nonce 7 is not next in line, so both are
// refused. A payment to oneself, one already sped up and a Filecoin message can still be sped up
// but not cancelled.
test.each<[string, Partial<Tx>, number, [boolean, boolean]]>([
  ['waits for two minutes', {}, 7, [true, true]],
  ['has waited less', { timestamp: now() - 60 }, 7, [false, false]],
  ['waits for an earlier one', {}, 6, [false, false]],
  ['goes to oneself', { counterparty: ALICE }, 7, [true, false]],
  ['was sped up before', { speedTo: 'new' }, 7, [true, false]],
  ['is a Filecoin message', { chainType: 'FILECOIN' }, 7, [true, false]],
  ['was signed elsewhere', { rawSignParams: null }, 7, [false, false]],
  ['is in a block', { status: 'CONFIRMING' }, 7, [false, false]],
  ['is of another chain', { chainType: 'BITCOIN' }, 7, [false, false]],
])('a transaction that %s', (_, fields, accountNonce, able) => {
  const tx = pending(fields);
  expect([isTxSpeedAble(tx, accountNonce), isTxCancelAble(tx, accountNonce)]).toEqual(able);
});

/**
 * Rounded, because a product such as 33.3 * 1e9 may miss the whole number in floating point.
 */
const gwei = (amount: number) => String(Math.round(amount * 1e9));
const withGear = (gear: object, more?: object) =>
  ({ gears: [gear], defaultGear: 0, ...more }) as unknown as FeeGears;
/**
 * Filecoin keeps the message under `input`, from where the fee fields are read.
 */
const message = (fields: object): Partial<Tx> => ({
  chainType: 'FILECOIN',
  rawSignParams: { input: fields },
});
const eip1559 = (maxFeePerGas: string, maxPriorityFeePerGas: string): Partial<Tx> => ({
  rawSignParams: { maxFeePerGas, maxPriorityFeePerGas },
});

// The columns are the changed fields, the gears, the expected fee and its text. A price of 10 gwei
// times 1.11 gives 11.1, which beats a gear of 8 but not one of 12. For Filecoin, a premium of 40
// becomes 40 * 1.25 + 1 = 51 and a cap of 200 becomes 220. A premium of 200 becomes 251, which
// lifts the cap from 220 to 251. With a base fee of 300 and a gear of 60, the cap is 360.
test.each<[string, Partial<Tx>, FeeGears | undefined, object, string]>([
  ['by its factor', {}, withGear({ gasPrice: gwei(8) }), { gasPrice: gwei(11.1) }, '11.1 GWEI'],
  ['to what others pay', {}, withGear({ gasPrice: gwei(12) }), { gasPrice: gwei(12) }, '12 GWEI'],
  [
    'part by part',
    eip1559(gwei(30), gwei(1)),
    withGear({ maxFeePerGas: gwei(20), maxPriorityFeePerGas: gwei(1.5) }),
    { maxFeePerGas: gwei(33.3), maxPriorityFeePerGas: gwei(1.5) },
    '33.3 GWEI',
  ],
  [
    'also of a tip that was nothing',
    eip1559(gwei(30), '0'),
    withGear({ maxFeePerGas: gwei(20), maxPriorityFeePerGas: '0' }),
    { maxFeePerGas: gwei(33.3), maxPriorityFeePerGas: '1' },
    '33.3 GWEI',
  ],
  [
    'without gears',
    message({ gasPremium: '40', gasFeeCap: '200' }),
    undefined,
    { gasPremium: '51', gasFeeCap: '220' },
    '0.00000022 NanoFIL',
  ],
  [
    'with a cap that holds the premium',
    message({ gasPremium: '200', gasFeeCap: '200' }),
    undefined,
    { gasPremium: '251', gasFeeCap: '251' },
    '0.00000025 NanoFIL',
  ],
  [
    'above the base fee',
    message({ gasPremium: '40', gasFeeCap: '200' }),
    withGear({ gasPrice: '60' }, { baseFee: '300' }),
    { gasPremium: '60', gasFeeCap: '360', baseFee: '300' },
    '0.00000036 NanoFIL',
  ],
])('a replacement raises the fee %s', async (_, fields, gears, fee, text) => {
  app.gears = gears;
  const tx = pending(fields);
  expect(await getHigherFee(tx)).toEqual(fee);
  expect(formatFee(fee, tx.chainType ?? 'ETHEREUM')).toBe(text);
});

// `fields` lists what must differ or stay in the signed parameters, and `target` is where the user
// ends up. A cancellation goes to the sender with no value and the gas of a plain transfer.
test.each([
  ['speed-up', speedTx, { to: BOB, value: '5' }, 'back'],
  ['cancellation', cancelTx, { to: ALICE, value: 0, data: '', gas: '21000' }, 'AccountHistory'],
])(
  'a %s has the nonce and network of the transaction that it replaces',
  async (_, replace, fields, target) => {
    const old = pending();
    dispatch(createTx(old));
    await replace(old, { gasPrice: gwei(12) }, mainnet);
    const [signParams, , options] = app.signed[0] as [object, object, SignFlowOptions];
    expect(signParams).toMatchObject({ ...fields, chainId: 1, nonce: 7, gasPrice: gwei(12) });

    // Stores the new record before answering, as a link from the old transaction to the new one is
    // made right after sending.
    app.send = async () => {
      dispatch(createTx(pending({ id: `ETHEREUM-1-0xnew-${ADDRESS_ETH}-SEND`, txHash: '0xnew' })));
      return '0xnew';
    };
    // The second argument supplies `contractAddress`, which the sign parameters built here lack
    // and which forms part of the id of the new record.
    await options.onSignComplete?.({ sign: '0x' }, { contractAddress: ADDRESS_ETH } as never);
    expect(selectTxById('old')?.speedTo).toBe(`ETHEREUM-1-0xnew-${ADDRESS_ETH}-SEND`);
    expect(app.visited).toEqual([target]);

    // A failed send shows the message and leaves `visited` as it was: no second navigation
    // happens.
    app.send = () => Promise.reject({ message: 'refused' });
    await options.onSignComplete?.({ sign: '0x' });
    expect([app.alerts, app.visited]).toEqual([[['', 'refused']], [target]]);
    // With the hardware flag set, the same failure is thrown to the caller instead of shown in an
    // alert.
    const ofHardware = options.onSignComplete?.({ sign: '0x' }, undefined, true);
    await expect(ofHardware).rejects.toEqual({ message: 'refused' });
  },
);

// The last argument of both replacements reports the page as closed. Sending must go ahead twice
// all the same, but neither `pop` nor `navigate` may run, since they would act on whatever page is
// open by then.
test('a replacement whose page has gone is sent, and leaves other pages alone', async () => {
  dispatch(createTx(pending()));
  app.send = vi.fn(async () => '0xnew');
  for (const replace of [speedTx, cancelTx])
    await replace(pending(), { gasPrice: '9' }, mainnet, () => false);
  for (const [, , options] of app.signed) {
    await (options as SignFlowOptions).onSignComplete?.({ sign: '0x' });
  }
  expect(app.send).toHaveBeenCalledTimes(2);
  expect(app.visited).toEqual([]);
});

// Payments to oneself are included because the recipient check has to be skipped for them, while
// the other cases must pass with it in force.
test.each([
  ['a payment', speedTx, BOB, '5'],
  ['a payment to oneself', speedTx, ALICE, '5'],
  ['a cancellation', speedTx, ALICE, '0'],
  ['a payment, by a cancellation', cancelTx, BOB, '5'],
])('the signing sheet takes the replacement of %s', async (_, replace, to, value) => {
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: ALICE }, network: mainnet }));
  const old = pending({ counterparty: to });
  // Recipient and value are set in the raw parameters too, as the replacement is built from those
  // and not from `counterparty`.
  await replace({ ...old, rawSignParams: { ...old.rawSignParams, to, value } }, { gasPrice: '9' }, mainnet);
  const request = app.signed[0] as [SignParams, PreviewParams, SignFlowOptions];
  // Normalizing comes before validation and gets the same three objects, so the check sees the
  // request in the order the sheet would.
  normalizeEthereumSignParams('onlineTransaction', ...request);
  expect(() => validateSignRequest('onlineTransaction', ...request)).not.toThrow();
  // The gas of a cancellation pays for nothing else.
  const [{ gas, accessList }] = request;
  expect([gas, accessList]).toEqual(
    replace === cancelTx ? ['21000', undefined] : ['90000', expect.any(Array)],
  );
});

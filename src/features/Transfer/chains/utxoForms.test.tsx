import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { toLegacyAddress } from '@/base/addresses/cashAddress';
import { type ChainType, isCosmos, type WalletChainType } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_BTC } from '@/base/constants';
import { addressToScript, scriptToShortAddress } from '@/chains/nervos/scripts';
import type { FeeChoice, FeeRateSettingParams, FilecoinSettingParams } from '@/features/Transfer/fee/types';
import type { TransferFormProps } from '@/features/Transfer/useTransferForm';
import { isLoginRefused } from '@/services/login/login';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { updateFeeGears } from '@/store/localData/globalSetters';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import { payBitcoin } from '../../../../local/services/bitcoin';
import { payNervos } from '../../../../local/services/nervos';
import { makeState } from '../../../../local/services/state';
import { TransferBitcoin, TransferBitcoinCash, TransferLitecoin } from './TransferBitcoin';
import { TransferBitcoinOmni } from './TransferBitcoinOmni';
import { TransferCosmos } from './TransferCosmos';
import { TransferFilecoin } from './TransferFilecoin';
import { TransferNervos } from './TransferNervos';

const { showAlert, navigate, sign, server } = vi.hoisted(() => ({
  showAlert: vi.fn(),
  navigate: vi.fn(),
  sign: vi.fn(async (..._request: unknown[]) => {}),
  /** What wallet servers and nodes answer. */
  server: vi.fn<(method: string, params?: Record<string, string>) => unknown>(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate } }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: new Proxy({}, { get: () => sign }),
}));
vi.mock('@/services/login/login', { spy: true });
vi.mock('@/services/http/client', async (load) => ({
  ...(await load<object>()),
  jsonrpc: { get: async (_url: string, method: string, [params]: never[]) => server(method, params) },
}));
vi.mock('@/chains/cosmos/client', () => ({
  cosmosClient: { getAccount: async () => ({ sequence: '1', account_number: '2' }) },
  describeDenom: async () => ({ decimal: 6 }),
}));
vi.mock('@/chains/filecoin/client', async (load) => ({
  ...(await load<object>()),
  getNonce: async () => 3,
  getGasLimit: async (message: never) => server('gasLimit', message),
}));
vi.mock('@/wallet/tokens/tokenActions', () => ({ updateBatchAssetTokenBalanceChunk: () => async () => [] }));

Element.prototype.scrollIntoView = () => {};

let store: AppStore;
beforeAll(async () => {
  await openRealm();
  store = await configureStore(() => {});
});
afterEach(() => {
  cleanup();
  vi.clearAllMocks();
});

const gears = {
  gears: [{ speed: 'AVERAGE', feePrice: '1000' }],
  defaultGear: 0,
  baseFee: '100',
  updatedAt: 1,
};

type Answer = (params: unknown) => unknown;
const answer = (answers: Record<string, unknown>) =>
  server.mockImplementation((method, params) => {
    const found = { 'wallet.getFeeGears': gears, ...answers }[method];
    const result = typeof found === 'function' ? (found as Answer)(params) : found;
    if (result instanceof Error) throw result;
    return result ?? [];
  });

interface Opening {
  chainType: ChainType;
  from: string;
  to: string;
  amount?: string;
  balance: string;
  decimal?: number;
  tokenAddress?: string;
  segWit?: string;
  opReturn?: string;
}

/** Opens the form and waits until it knows receiver and fee. */
async function open(Form: ComponentType<never>, { chainType, from, to, balance, ...opening }: Opening) {
  const coinAddress = isCosmos(chainType) ? ADDRESS_ATOM : ADDRESS_BTC;
  const { amount, decimal = 8, tokenAddress = coinAddress, segWit, opReturn } = opening;
  const network = store
    .getState()
    .network.networks.find((found) => found.chainType === chainType && found.network === 'mainnet');
  if (!network) throw new Error('no network');
  const wallet = { chainType, address: from, source: 'MNEMONIC', name: 'me', segWit } as WalletRecord;
  store.dispatch(createWallet([{ wallet, network }]));
  const { chainId } = network;
  const owner = { chainType, chainId, walletAddress: from, visible: 'OPEN' as const };
  const isMain = tokenAddress === coinAddress;
  const coin = {
    ...owner,
    address: coinAddress,
    symbol: 'COIN',
    decimal: 8,
    isMain: true,
    balance: '900000',
  };
  const token = { ...coin, address: tokenAddress, decimal, isMain, balance };
  store.dispatch(createAssetToken(isMain ? [token] : [coin, token]));
  const payParams = {
    ...{ chainType, chainId, contractAddress: tokenAddress, from, decimal, to, amount },
    selectedWallet: selectWalletById(genWalletId(chainType, from)),
    selectedAssetToken: selectAssetTokenById(
      genAssetTokenId({ chainType, chainId, walletAddress: from, tokenAddress }),
    ),
  } as TransferFormProps['payParams'];
  const Screen = Form as ComponentType<TransferFormProps>;
  render(
    <Provider store={store as never}>
      <Screen payParams={payParams} opReturn={opReturn} />
    </Provider>,
  );
  await screen.findByTestId('toFeeSetting');
}

const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));

async function pressNext(): Promise<void> {
  const isOff = () => screen.getByTestId('transferSubmit').getAttribute('aria-disabled') === 'true';
  await waitFor(() => expect(isOff()).toBe(false));
  await press('transferSubmit');
  await waitFor(() => expect(sign.mock.calls.length + showAlert.mock.calls.length).toBeGreaterThan(0));
}

const getProblem = () => showAlert.mock.lastCall?.[1];
const getRequest = <Chain extends WalletChainType>() => sign.mock.lastCall as [TransactionParams<Chain>];
const fillTotal = async () => {
  act(() => screen.getByTestId('transferAmount').focus());
  await press('fillTotal');
};

const bitcoins = {
  chainType: 'BITCOIN' as const,
  from: '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu',
  to: '1BoatSLRHtKNngkdXEeobR76b53LETtpyT',
  balance: '900000',
};
const chain = makeState();
const COIN_VALUE = 900_000;
const give = (value: number) => {
  payBitcoin(chain, 'BITCOIN', bitcoins.from, value);
  const { txHash, vout, amount } = chain.bitcoin.coins.at(-1) ?? {};
  return { txHash, vout, amount };
};
const coin = give(COIN_VALUE);
const coinAnswers = {
  'wallet.getFeeSize': ({ estimateMode }: Record<string, string>) => (estimateMode === 'TOTAL' ? 300 : 200),
  'wallet.getUnspent': {
    unspents: [coin],
    // Some servers write numbers as texts.
    feeSize: '226',
    internalUsed: 0,
  },
  getrawtransaction: (hash: unknown) => ({ hex: chain.bitcoin.raw.get(String(hash)) }),
};

test('all bitcoins are sent with the fee that they were reckoned with', async () => {
  answer(coinAnswers);
  await open(TransferBitcoin as never, bitcoins);
  await fillTotal();
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ amount: '600000', fee: '300000' });
});

test('fee levels that arrive while the coins are looked up leave the payment as it is', async () => {
  answer(coinAnswers);
  await open(TransferBitcoin as never, bitcoins);
  cleanup();

  let tellLevels = (_levels: typeof gears) => {};
  answer({
    ...coinAnswers,
    'wallet.getFeeGears': new Promise((resolve) => {
      tellLevels = resolve;
    }),
    async 'wallet.getUnspent'() {
      tellLevels({ ...gears, gears: [{ speed: 'AVERAGE', feePrice: '2000' }] });
      await vi.waitFor(() => screen.getByText('0.004 BTC'));
      return coinAnswers['wallet.getUnspent'];
    },
  });
  await open(TransferBitcoin as never, { ...bitcoins, amount: '0.001' });
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ amount: '100000', fee: '226000' });
});

test.each([
  ['40', '501', 'excessive_feeData'],
  ['40', '500', undefined],
  ['60', '600', undefined],
  ['60', '601', 'excessive_feeData'],
  // Some wallet servers name levels without a price.
  [undefined, '10000', undefined],
  [undefined, '10001', 'excessive_feeData'],
])('where the highest level is %s, a typed rate of %s: %s', async (feePrice, typed, problem) => {
  const levels = [
    { speed: 'SAFE_LOW', feePrice: feePrice && '1' },
    { speed: 'FAST', feePrice },
  ];
  answer({ ...coinAnswers, 'wallet.getFeeGears': { ...gears, gears: levels } });
  await open(TransferBitcoin as never, { ...bitcoins, amount: '0.001' });
  await press('toFeeSetting');
  const [{ passProps }] = navigate.mock.lastCall as [{ passProps: FeeRateSettingParams }];
  act(() => passProps.onChangeFee({ currentFeePrice: typed, customized: true, gearIndex: 0 }));
  await pressNext();
  expect([getProblem(), sign.mock.calls.length]).toEqual([problem, problem ? 0 : 1]);
});

test.each([
  ['stay out', 890_000, '290000'],
  ['leave a change that is worth its bytes', 900_000 - 1, '226000'],
  ['and come too late are no change', 900_000 + 545, '400545'],
])('where all bitcoins are sent, coins that are worth less than their bytes %s', async (_, amount, fee) => {
  const total = amount === 890_000 ? 300 : 400;
  answer({
    ...coinAnswers,
    'wallet.getFeeSize': total,
    'wallet.getUnspent': { ...coinAnswers['wallet.getUnspent'], unspents: [give(amount)] },
  });
  await open(TransferBitcoin as never, bitcoins);
  await fillTotal();
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ amount: String(900_000 - total * 1000), fee });
});

const litecoins = { ...bitcoins, chainType: 'LITECOIN' as const, from: 'LVuDpNCSSj6pQ7t9Pv6d6sUkLKoqDEVUnJ' };
const LONG = 'pqurswpc8qurswpc8qurswpc8qurswpc8qurswpc8qurswpc8qurs';
test.each([
  ['a longer script', TransferBitcoin, { ...bitcoins, to: `bc1${LONG}svw8hu` }, 9, '100000'],
  ['a longer script', TransferLitecoin, { ...litecoins, to: `ltc1${LONG}ngqhde` }, 9, '109000'],
  ['data', TransferBitcoin, { ...bitcoins, opReturn: `0x${'ab'.repeat(80)}` }, 92, '100000'],
])('%s pays for its bytes: %o', async (_, Form, opening, outputSize, asked) => {
  const query = vi.fn();
  answer({
    ...coinAnswers,
    'wallet.getUnspent'(payment: Record<string, number>) {
      query(payment);
      return { ...coinAnswers['wallet.getUnspent'], feeSize: 226 + (payment.outputSize ?? 0) };
    },
  });
  await open(Form as never, { ...opening, amount: '0.001' });
  await pressNext();
  expect(query).toHaveBeenCalledWith(expect.objectContaining({ amount: asked }));
  expect(getRequest()[0]).toMatchObject({ amount: '100000', fee: String((226 + outputSize) * 1000) });
});

test.each([
  [5459, 226_000 + 5459],
  [5460, 226_000],
])('a rest of %s goes to the miners where no node of Litecoin would relay it', async (rest, fee) => {
  await open(TransferLitecoin as never, { ...litecoins, amount: String((900_000 - 226_000 - rest) / 1e8) });
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ fee: String(fee) });
});

const CASH = 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a';
test.each([
  ['an amount that is no number', TransferBitcoin, { ...bitcoins, amount: '1,5' }, 'invalid_amount'],
  [
    'less than nodes relay',
    TransferBitcoin,
    { ...bitcoins, amount: '0.00002729' },
    'amount_less_than_minimum',
  ],
  [
    'less than the nodes of Litecoin relay',
    TransferLitecoin,
    { ...litecoins, amount: '0.00005459' },
    '$amount_less_than_minimum 0.0000546 LTC',
  ],
  [
    'a payment to oneself, under the older form of the address',
    TransferBitcoinCash,
    { ...bitcoins, chainType: 'BITCOINCASH', from: CASH, to: toLegacyAddress(CASH), amount: '0.001' },
    'duplicate_address',
  ],
  [
    'an address that Bitcoin has as well',
    TransferBitcoinCash,
    {
      ...{ ...bitcoins, chainType: 'BITCOINCASH', from: CASH, amount: '0.001' },
      to: '3P14159f73E4gFr7JterCCQh9QjiTjiZrG',
    },
    'bch_address_of_bitcoin',
  ],
])('coins are refused: %s', async (_name, Form, opening, problem) => {
  answer(coinAnswers);
  await open(Form as never, opening as Opening);
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual([problem, []]);
});

test('a token that cannot be divided is sent by the piece, once the wallet server answers', async () => {
  let isDown = true;
  answer({
    'wallet.prepare': () =>
      isDown ? new Error('timeout of 0ms') : { feeSize: 300, transferable: true, supportFee: ['BTC'] },
    'wallet.getUnspent': { unspents: [], feeSize: '100', internalUsed: 0 },
  });
  const token = { tokenAddress: 'omni_41', decimal: 0, balance: '12', amount: '7' };
  await open(TransferBitcoinOmni as never, { ...bitcoins, ...token });
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  showAlert.mockClear();
  isDown = false;
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ amount: '7', extra: { propertyId: 41, feeMode: 'BTC' } });

  cleanup();
  vi.clearAllMocks();
  const prepare = vi.fn(() => ({ feeSize: 300, transferable: true, supportFee: ['BTC'] }));
  prepare.mockReturnValueOnce({ feeSize: 300, transferable: false, supportFee: [] });
  answer({ 'wallet.prepare': prepare, 'wallet.getUnspent': { unspents: [], feeSize: 100, internalUsed: 0 } });
  await open(TransferBitcoinOmni as never, { ...bitcoins, ...token });
  await pressNext();
  expect([getProblem(), sign.mock.calls.length]).toEqual([undefined, 1]);

  cleanup();
  vi.clearAllMocks();
  await open(TransferBitcoinOmni as never, { ...bitcoins, ...token, to: bitcoins.from });
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual(['duplicate_address', []]);
});

const toCkb = (digit: string) => scriptToShortAddress({ args: `0x${digit.repeat(40)}` });
const cells = {
  chainType: 'NERVOS' as const,
  from: toCkb('1'),
  to: toCkb('2'),
  balance: '50000000000',
};
const lock = addressToScript(cells.from);
payNervos(chain, cells.from, 500);
payNervos(chain, cells.from, 142, { ...lock, args: '0x' });
const unspents = chain.nervos.cells.map((cell) => ({
  ...{ ...cell, capacity: String(cell.capacity), derivedPath: '0/0' },
}));
const cellAnswers = {
  'wallet.getFeeSize': ({ amount }: Record<string, string>) => (Number(amount) > 3e10 ? 900 : 500),
  'wallet.getAllUnspent': { unspents },
  get_transaction: (hash: unknown) => ({ transaction: chain.nervos.given.get(String(hash)) }),
};

test.each([
  ['a part, whose change costs extra', '350', '35000000000', 900 + 109],
  ['all but what else lives in cells', '', '49999999100', 900],
])('CKB: %s', async (_name, amount, sent, fee) => {
  answer(cellAnswers);
  await open(TransferNervos as never, { ...cells, amount });
  if (!amount) await fillTotal();
  await pressNext();
  const [{ inputTx, ...signed }] = getRequest<'NERVOS'>();
  const kept = inputTx.outputs.reduce((total, { capacity }) => total + BigInt(capacity), 0n);
  expect(signed).toMatchObject({ amount: sent, fee: String(fee * 1000) });
  expect(50_000_000_000n - kept).toBe(BigInt(fee));
});

test('CKB are not sent while the size of the transaction is unknown', async () => {
  answer({ ...cellAnswers, 'wallet.getFeeSize': new Error('size_unknown') });
  await open(TransferNervos as never, { ...cells, amount: '100' });
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual(['size unknown', []]);
});

const atoms = {
  ...{ chainType: 'COSMOS' as const, from: 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh' },
  ...{ to: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu', balance: '5000000', decimal: 6, amount: '1' },
};
test.each<[string, ComponentType<never>, Opening, FeeChoice, lowest: string]>([
  ['Nervos', TransferNervos, { ...cells, amount: '100' }, { currentFeePrice: '999' }, '0.00001 CKB/KB'],
  ['Cosmos', TransferCosmos, atoms, { currentGasPrice: '0.00249' }, '0.0000000025 ATOM'],
])('a typed fee below what nodes of %s take is refused', async (_name, Form, opening, choice, lowest) => {
  answer(cellAnswers);
  await open(Form, opening);
  await press('toFeeSetting');
  const [{ passProps }] = navigate.mock.lastCall as [{ passProps: FeeRateSettingParams }];
  act(() => passProps.onChangeFee({ ...choice, customized: true, gearIndex: 0 }));
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual([`invalid_fee_price_lt_$min ${lowest}`, []]);
});

const feeGears = (prices: object) => ({
  'wallet.getFeeGears': { ...gears, gears: [{ speed: 'AVERAGE', ...prices }] },
});
const omni = { ...bitcoins, tokenAddress: 'omni_31' };
const coins = (told: object) => ({
  'wallet.prepare': { feeSize: 300, transferable: true, supportFee: ['BTC'] },
  'wallet.getUnspent': {
    ...coinAnswers['wallet.getUnspent'],
    unspents: [{ ...coin, ...told }],
  },
});

test.each([
  [545, 226_000 + 545],
  [546, 226_000],
])('a rest of %s beside a token of Omni: a fee of %s', async (rest, fee) => {
  const unspents = [give(226_000 + 546 + rest)];
  const getUnspent = { ...coinAnswers['wallet.getUnspent'], unspents };
  answer({ ...coinAnswers, ...coins({}), 'wallet.getUnspent': getUnspent });
  await open(TransferBitcoinOmni as never, { ...omni, amount: '0.001' });
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ amount: '100000', fee: String(fee) });
});

const ckb = { ...cells, amount: '350' };
const [plain, withToken] = unspents;
const less = coins({ amount: COIN_VALUE - 1 });

test.each<[string, ComponentType<never>, Opening, Record<string, unknown>, string]>([
  ['more than told', TransferBitcoin, bitcoins, less, 'invalid_outputs'],
  ['more than told', TransferBitcoin, { ...bitcoins, segWit: 'P2WPKH' }, less, 'invalid_outputs'],
  ['more than told', TransferLitecoin, litecoins, less, 'invalid_outputs'],
  [
    'more than told',
    TransferBitcoinCash,
    { ...bitcoins, chainType: 'BITCOINCASH', from: CASH },
    less,
    'invalid_outputs',
  ],
  ['more than told', TransferBitcoinOmni, omni, less, 'invalid_outputs'],
  [
    'nothing that a node knows',
    TransferBitcoin,
    bitcoins,
    { ...coins({ txHash: 'ab' }), getrawtransaction: new Error('node is down') },
    'node is down',
  ],
  [
    'more than told',
    TransferNervos,
    ckb,
    { 'wallet.getAllUnspent': { unspents: [{ ...plain, capacity: '49999999999' }] } },
    'invalid_outputs',
  ],
  [
    'a token that is not told',
    TransferNervos,
    { ...ckb, amount: '70' },
    { 'wallet.getAllUnspent': { unspents: [plain, { ...withToken, type: undefined }] } },
    'invalid_outputs',
  ],
])('coins that hold %s: %o', async (_what, Form, opening, lies, problem) => {
  answer({ ...coinAnswers, ...cellAnswers, ...lies });
  await open(Form, { amount: '0.001', ...opening });
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual([problem, []]);
});

const sized = (feeSize: number) => ({
  ...coins({}),
  'wallet.getUnspent': { ...coinAnswers['wallet.getUnspent'], feeSize },
});
test.each<[string, ComponentType<never>, Opening, Record<string, unknown>, string | undefined]>([
  ['Bitcoin', TransferBitcoin, bitcoins, sized(2 * 226), undefined],
  ['Bitcoin', TransferBitcoin, bitcoins, sized(2 * 226 + 1), 'excessive_feeData'],
  ['Bitcoin', TransferBitcoin, bitcoins, feeGears({ feePrice: '10001' }), 'excessive_feeData'],
  ['Omni', TransferBitcoinOmni, omni, sized(2 * 260 + 1), 'excessive_feeData'],
  ['Cosmos', TransferCosmos, atoms, feeGears({ gasPrice: '1' }), undefined],
  ['Cosmos', TransferCosmos, atoms, feeGears({ gasPrice: '1.001' }), 'excessive_feeData'],
  ['Nervos', TransferNervos, ckb, feeGears({ feePrice: '10000000' }), undefined],
  ['Nervos', TransferNervos, ckb, feeGears({ feePrice: '10000001' }), 'excessive_feeData'],
  ['Nervos', TransferNervos, ckb, { 'wallet.getFeeSize': 10_000_000 }, 'excessive_feeData'],
])('a fee of %s that servers name: %o', async (_, Form, opening, told, problem) => {
  answer({ ...coinAnswers, ...cellAnswers, ...told });
  await open(Form, { amount: '0.001', ...opening });
  await pressNext();
  expect([getProblem(), sign.mock.calls.length]).toEqual([problem, problem ? 0 : 1]);
});

const fil = {
  chainType: 'FILECOIN' as const,
  from: 'f1qid3qslm4jax2jpohkdwomtidgd3x7xa7qvahea',
  to: 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
  ...{ balance: '2000000000000000000', decimal: 18, amount: '1' },
};

test.each<[string, ComponentType<never>, Opening, feePrice: string]>([
  ['Bitcoin', TransferBitcoin, bitcoins, '1000'],
  ['Omni', TransferBitcoinOmni, omni, '1000'],
  ['Cosmos', TransferCosmos, atoms, '1'],
  ['Nervos', TransferNervos, ckb, '1000'],
  ['Filecoin', TransferFilecoin, fil, '1000'],
])('a fee of %s that has failed to load is asked for at Next', async (_, Form, opening, feePrice) => {
  const networks = store
    .getState()
    .network.networks.filter(({ chainType }) => chainType === opening.chainType);
  for (const { chainType, chainId } of networks)
    updateFeeGears({ gears: [], defaultGear: 0 }, chainType, chainId);
  answer({ ...coinAnswers, ...cellAnswers, ...coins({}), 'wallet.getFeeGears': new Error('Network Error') });
  const opened = open(Form, { amount: '0.001', ...opening });
  await screen.findByTestId('feeLoading');
  await pressNext();
  expect(getProblem()).toBe('network_error');
  showAlert.mockClear();
  answer({ ...coinAnswers, ...cellAnswers, ...coins({}), ...feeGears({ feePrice }) });
  await pressNext();
  await opened;
  expect([getProblem(), sign.mock.calls.length]).toEqual([undefined, 1]);
});

test('a fee of some earlier day gives way at Next to that of now', async () => {
  answer(coinAnswers);
  await open(TransferBitcoin as never, bitcoins);
  cleanup();
  answer({ ...coinAnswers, 'wallet.getFeeGears': new Error('timeout') });
  await open(TransferBitcoin as never, { ...bitcoins, amount: '0.001' });
  answer({ ...coinAnswers, ...feeGears({ feePrice: '2000' }) });
  await pressNext();
  expect(getRequest()[0]).toMatchObject({ fee: String(2000 * 226) });
});

test('whoever has just refused to sign in is not asked to for a later fee', async () => {
  answer(coinAnswers);
  await open(TransferBitcoin as never, bitcoins);
  cleanup();
  answer({ ...coinAnswers, 'wallet.getFeeGears': new Error('user_canceled') });
  await open(TransferBitcoin as never, { ...bitcoins, amount: '0.001' });
  const askToSignIn = vi.fn(() => new Promise(() => {}));
  answer({ ...coinAnswers, 'wallet.getFeeGears': askToSignIn });
  vi.mocked(isLoginRefused).mockReturnValueOnce(true);
  await pressNext();
  expect([askToSignIn.mock.calls, sign.mock.calls.length]).toEqual([[], 1]);
});

test.each([
  [-1, '$symbol_insufficient_balance FIL'],
  [-2, 'amount_less_than_minimum'],
])('an estimate of %i is no gas limit', async (gasLimit, problem) => {
  answer({ gasLimit });
  await open(TransferFilecoin as never, fil);
  await pressNext();
  expect([getProblem(), sign.mock.calls]).toEqual([problem, []]);
});

test.each([
  ['leaves room for a higher base fee', 1200n, '1200'],
  ['does not, where the balance has none', 1199n, '1100'],
])('the cap of a message %s', async (_, price, gasFeeCap) => {
  answer({ gasLimit: 2_200_000 });
  const balance = String(10n ** 18n + price * 2_200_000n);
  await open(TransferFilecoin as never, { ...fil, balance });
  await pressNext();
  const fee = '0.00000000242';
  expect(getProblem()).toBeUndefined();
  expect(sign.mock.lastCall).toMatchObject([
    { gasFeeCap, gasPremium: '1000', baseFee: '100', fee },
    { fee },
    {},
  ]);
});

test('a fee below the network costs no negative premium', async () => {
  answer({ gasLimit: 1_650_000 });
  await open(TransferFilecoin as never, fil);
  await press('toFeeSetting');
  const [{ passProps }] = navigate.mock.lastCall as [{ passProps: FilecoinSettingParams }];
  act(() => passProps.onChangeFee({ gasFeeRate: '0.00000000000000009', customized: true, gearIndex: 0 }));
  await pressNext();
  expect(getRequest()[0]).toMatchObject({
    ...{ gasFeeCap: '90', gasPremium: '0', gasLimit: 1_650_000, nonce: 3 },
    value: '1000000000000000000',
  });
});

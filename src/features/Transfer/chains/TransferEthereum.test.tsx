import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Transaction, Wallet } from 'ethers';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { openEventBus } from '@/base/eventBus';
import { storage } from '@/base/storage';
import { feeGearsHub } from '@/chains/fees/feeGears';
import { OVM_GAS_PRICE_ORACLE } from '@/chains/fees/optimism';
import { startTestNetwork, type TestNetwork } from '@/features/SignFlow/flows/testNetwork';
import type { EIP1559SettingParams } from '@/features/Transfer/fee/types';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import { updateFeeGears } from '@/store/localData/globalSetters';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { FeeGears, NetworkRecord, WalletRecord } from '@/store/models/types';
import { createAssetToken, updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createTx, deleteTx } from '@/store/transactions/transactions';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { validateSignRequest } from '@/wallet/signRequest/validation/validate';
import { TransferEthereum } from './TransferEthereum';

type Request = [TransactionParams<'ETHEREUM'>, PreviewParams, SignFlowOptions];

const { app, showAlert, navigation, toScanner, sign, hide } = vi.hoisted(() => ({
  app: { url: '', answerGas: async (_to?: string) => {} },
  showAlert: vi.fn(),
  navigation: {
    ...{ navigate: vi.fn(), navigateWithoutThrottle: vi.fn() },
    ...{ back: vi.fn(), pop: vi.fn(), popToTop: vi.fn() },
  },
  toScanner: vi.fn<(request: { scanCallback: (text: string) => void }) => void>(),
  sign: vi.fn<(...request: Request) => Promise<unknown>>(async () => {}),
  hide: vi.fn(async () => {}),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: navigation }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/ui/navigation/toScanner', () => ({ toScanner }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: sign, holdSheet: () => hide },
}));
vi.mock('@/chains/ethereum/client', async (load) => {
  const client = await load<typeof import('@/chains/ethereum/client')>();
  const createEthereumClient = (url: string) => {
    const node = client.createEthereumClient(url);
    const getEstimateGas: typeof node.getEstimateGas = async (input) => {
      const gas = await node.getEstimateGas(input);
      await app.answerGas(input.to);
      return gas;
    };
    return { ...node, getEstimateGas };
  };
  return { ...client, createEthereumClient };
});
vi.mock('@/services/http/hosts', async (load) => {
  const { buildEnvConfig } = await import('@/base/buildConfig');
  const hosts = () => buildEnvConfig(app.url).requestHost;
  return {
    ...(await load<object>()),
    getEnvConfig: () => buildEnvConfig(app.url),
    getWalletJsonrpcV3Host: () => `${hosts().wallet}/jsonrpc`,
    getSecurityHost: () => hosts().security,
  };
});

const ETHER = 10n ** 18n;
const RECEIVER = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
const CONTRACT = '0x00000000219ab540356cBB839Cbe05303d7705Fa';
/** Writes to its storage, which takes more gas than a plain payment. */
const CONTRACT_CODE = '0x600160005500';
const MAIN = 1;
/** Has no fee levels but those of its node. */
const GOERLI = 5;
/** Takes no priority fees. */
const LEGACY = 56;
const LAYER_2 = 10;

Element.prototype.scrollIntoView = () => {};

let local: TestNetwork;
let store: AppStore;
const networks = new Map<number, NetworkRecord>();

beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  await openRealm();
  store = await configureStore(() => {});
  await storage.setItem(storage.KEYS.TRANSFER_WARNING_STORAGE_KEY, '1');
  for (const chainId of [MAIN, GOERLI, LEGACY, LAYER_2]) {
    const url = local.getNodeUrl(chainId === LEGACY ? MAIN : chainId);
    const record = store.getState().network.networks.find(({ caip2 }) => caip2 === `eip155:${chainId}`);
    networks.set(chainId, { ...record, selectedRpc: url, rpcUrlObjs: [{ url }] } as NetworkRecord);
  }
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [...networks.values()] });
  await local.ask(MAIN, 'anvil_setCode', CONTRACT, CONTRACT_CODE);
});
afterAll(() => local.close());

afterEach(() => {
  cleanup();
  vi.clearAllMocks();
  app.answerGas = async () => {};
});

/** Each test pays from an account of its own; only the first one holds tokens. */
const getAccount = (index: number) => local.accounts[index] ?? { address: '', privateKey: '' };
const getTokenId = (index: number, tokenAddress: string, chainId: number) =>
  genAssetTokenId({ chainType: 'ETHEREUM', chainId, walletAddress: getAccount(index).address, tokenAddress });

interface Opening {
  chainId?: number;
  tokenAddress?: string;
  to?: string;
  amount?: string;
}

function getPayParams(index: number, { chainId = MAIN, tokenAddress = ADDRESS_ETH, ...asked }: Opening) {
  const { address } = getAccount(index);
  const network = networks.get(chainId) as NetworkRecord;
  const wallet = { chainType: 'ETHEREUM', address, source: 'MNEMONIC', name: 'me' } as WalletRecord;
  store.dispatch(createWallet([{ wallet, network }]));
  const owner = { chainType: 'ETHEREUM' as const, chainId, walletAddress: address, balance: '0' };
  store.dispatch(
    createAssetToken([
      { ...owner, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, isMain: true },
      { ...owner, address: local.token.address, symbol: 'TSD', decimal: 6 },
    ]),
  );
  const selectedWallet = selectWalletById(genWalletId('ETHEREUM', address)) as WalletRecord;
  const selectedAssetToken = selectAssetTokenById(getTokenId(index, tokenAddress, chainId));
  if (!selectedAssetToken) throw new Error('no token');
  const { decimal } = selectedAssetToken;
  const contractAddress = tokenAddress;
  return {
    ...{ chainType: 'ETHEREUM' as const, chainId, contractAddress, from: address, decimal, ...asked },
    ...{ selectedWallet, selectedAssetToken },
  };
}

const route = { key: 'transfer', name: 'TransferEthereum' };

const draw = (payParams: ReturnType<typeof getPayParams>) => (
  <Provider store={store as never}>
    <TransferEthereum payParams={payParams} route={{ ...route, params: { payParams } }} />
  </Provider>
);

/** Opens the form and waits for what it shows of the chain. */
async function open(index: number, opening: Opening = {}) {
  const { chainId = MAIN, tokenAddress = ADDRESS_ETH } = opening;
  const view = render(draw(getPayParams(index, opening)));
  await waitFor(() => {
    expect(selectFeeGearsByChain('ETHEREUM', chainId)).toBeDefined();
    expect(selectAssetTokenById(getTokenId(index, ADDRESS_ETH, chainId))?.balance).not.toBe('0');
    if (tokenAddress !== ADDRESS_ETH && index === 0) {
      expect(selectAssetTokenById(getTokenId(index, tokenAddress, chainId))?.balance).not.toBe('0');
    }
  });
  return view;
}

const type = (field: string, text: string) =>
  fireEvent.change(screen.getByTestId(field), { target: { value: text } });
const readAmount = () => (screen.getByTestId('amount') as HTMLInputElement).value;
const isNextOff = () => screen.getByTestId('next').getAttribute('aria-disabled') === 'true';
const whenReady = () => waitFor(() => expect(isNextOff()).toBe(false));
const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));

async function fillTotal() {
  act(() => screen.getByTestId('amount').focus());
  await press('fillTotal');
}

function scan(code: string) {
  openEventBus.emit(route.key, 'toScannerScreen');
  act(() => toScanner.mock.lastCall?.[0].scanCallback(code));
}

async function openFeeSetting(): Promise<EIP1559SettingParams> {
  await press('toFeeSetting');
  return navigation.navigate.mock.lastCall?.[0].passProps;
}

/** Presses Next and answers with what the signing sheet is asked for. */
async function pressNext(): Promise<Request> {
  await whenReady();
  await press('next');
  await waitFor(() => expect(sign).toHaveBeenCalled());
  return sign.mock.lastCall as Request;
}
async function pressNextInVain(): Promise<string> {
  await whenReady();
  await press('next');
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  expect(sign).not.toHaveBeenCalled();
  return showAlert.mock.lastCall?.[1];
}

const toBigint = (value: unknown) => BigInt(String(value));

/** Signs the request as it stands. */
async function signRequest(index: number, [request]: Request) {
  const { address, privateKey } = getAccount(index);
  const {
    to,
    value,
    data,
    gas,
    chainId,
    maxFeePerGas,
    maxPriorityFeePerGas,
    gasPrice,
    type: txType,
  } = request;
  const fees = gasPrice
    ? { gasPrice: toBigint(gasPrice) }
    : { maxFeePerGas: toBigint(maxFeePerGas), maxPriorityFeePerGas: toBigint(maxPriorityFeePerGas) };
  const nonce = Number(await local.ask(MAIN, 'eth_getTransactionCount', address, 'latest'));
  const signed = await new Wallet(privateKey).signTransaction({
    ...fees,
    ...{ type: Number(txType ?? 0), to, value: toBigint(value), data: data || '0x', nonce },
    ...{ gasLimit: toBigint(gas), chainId: Number(chainId) },
  });
  return { sign: signed, hash: Transaction.from(signed).hash ?? '' };
}

interface Receipt {
  status: string;
  gasUsed: string;
  effectiveGasPrice: string;
}
/** Sends the request and tells what it has cost in fees. */
async function send(index: number, request: Request): Promise<bigint> {
  const { sign: signed, hash } = await signRequest(index, request);
  await local.ask(MAIN, 'eth_sendRawTransaction', signed);
  await local.mine(MAIN);
  const receipt = await local.ask<Receipt>(MAIN, 'eth_getTransactionReceipt', hash);
  expect(receipt.status).toBe('0x1');
  return toBigint(receipt.gasUsed) * toBigint(receipt.effectiveGasPrice);
}

const readBalance = async (address: string) =>
  BigInt(await local.ask(MAIN, 'eth_getBalance', address, 'latest'));
async function readTokens(address: string): Promise<bigint> {
  const data = `0x70a08231${address.slice(2).padStart(64, '0')}`;
  return BigInt(await local.ask(MAIN, 'eth_call', { to: local.token.address, data }, 'latest'));
}

const PLAIN_GAS = 21_000n;
/** What the local layer-2 network takes for a plain payment. */
const L1_FEE = 32_000_000_000_000n;
const buffered = (estimate: bigint) => (estimate * 11n) / 10n;

test.each([
  { name: 'ether', to: RECEIVER, data: '', isBuffered: false },
  { name: 'ether to a contract', to: CONTRACT, data: '', isBuffered: true },
  { name: 'ether with call data', to: RECEIVER, data: '0x1234', isBuffered: true },
])('$name: the chain takes what the form shows, to the last wei', async ({ to, data, isBuffered }) => {
  const { address } = getAccount(1);
  await open(1);
  type('receiver', ` ${to}`);
  type('amount', '1,5');
  if (data) {
    fireEvent.click(screen.getByText('advanced_mode'));
    act(() => navigation.navigate.mock.lastCall?.[0].passProps.onChangeData(data));
  }
  const request = await pressNext();
  const estimate = BigInt(
    await local.ask(MAIN, 'eth_estimateGas', { from: address, to, value: '0x1', data: data || '0x' }),
  );
  expect(toBigint(request[0].gas)).toBe(isBuffered ? buffered(estimate) : PLAIN_GAS);

  const [before, received] = await Promise.all([readBalance(address), readBalance(to)]);
  const fee = await send(1, request);
  expect(await readBalance(to)).toBe(received + (ETHER * 3n) / 2n);
  expect(await readBalance(address)).toBe(before - (ETHER * 3n) / 2n - fee);
});

test('ether that arrives while the form is open pays the fee', async () => {
  const { address } = getAccount(0);
  const check = ([signParams, previewParams, options]: Request) =>
    validateSignRequest('onlineTransaction', signParams, previewParams, options);
  const ether = await local.ask(MAIN, 'eth_getBalance', address, 'latest');
  await local.ask(MAIN, 'anvil_setBalance', address, '0x1');
  await open(0, { tokenAddress: local.token.address, to: RECEIVER, amount: '1' });
  const first = await pressNext();
  expect(() => check(first)).toThrow('insufficient_miner_fee');
  await local.ask(MAIN, 'anvil_setBalance', address, ether);
  sign.mockClear();
  const second = await pressNext();
  expect(() => check(second)).not.toThrow();
});

test('a token on a layer-2 network can be sent whole, and needs ether for its fee', async () => {
  const { address } = getAccount(0);
  const ether = await local.ask(LAYER_2, 'eth_getBalance', address, 'latest');
  await local.ask(LAYER_2, 'anvil_setBalance', address, '0x1');
  await open(0, { chainId: LAYER_2, tokenAddress: local.token.address, to: RECEIVER });
  await fillTotal();
  const balance = selectAssetTokenById(getTokenId(0, local.token.address, LAYER_2))?.balance;
  expect(Number(readAmount()) * 10 ** 6).toBe(Number(balance));
  expect(await pressNextInVain()).toBe('$symbol_insufficient_miner_fee ETH');
  showAlert.mockClear();
  await local.ask(LAYER_2, 'anvil_setBalance', address, ether);
  expect((await pressNext())[0].data).toContain(BigInt(balance ?? 0).toString(16));
});

test('an equal payment that still waits is made again only for who wants that', async () => {
  const waiting = { id: 'waiting', txHash: '0x1', status: 'PENDING', direction: 'SEND' } as const;
  const sender = { chainType: 'ETHEREUM', chainId: MAIN, address: getAccount(6).address } as const;
  const sum = { contractAddress: ADDRESS_ETH, amount: String(ETHER), decimal: 18 };
  const timestamp = Math.floor(Date.now() / 1000);
  await open(6, { to: RECEIVER, amount: '1' });
  act(
    () => void store.dispatch(createTx({ ...waiting, ...sender, ...sum, counterparty: RECEIVER, timestamp })),
  );
  expect(await pressNextInVain()).toBe('exist_the_same_transaction');
  const [, , buttons] = showAlert.mock.lastCall ?? [];
  await act(async () => buttons[1].onPress());
  await waitFor(() => expect(sign).toHaveBeenCalledOnce());
  act(() => void store.dispatch(deleteTx(waiting.id)));
});

test('a token is sent by a call to its contract; all of it leaves nothing and keeps the fee level', async () => {
  const { address } = getAccount(0);
  await open(0, { tokenAddress: local.token.address, to: RECEIVER });
  type('amount', '12.345678');
  const total = await readTokens(address);
  const request = await pressNext();
  expect(request[0]).toMatchObject({ to: local.token.address, value: '0', chainId: MAIN, type: 2 });
  await send(0, request);
  expect(await readTokens(RECEIVER)).toBe(12_345_678n);

  await fillTotal();
  sign.mockClear();
  const all = await pressNext();
  expect(all[1].gearIndex).toBe(selectFeeGearsByChain('ETHEREUM', MAIN)?.defaultGear);
  await send(0, all);
  expect([await readTokens(address), await readTokens(RECEIVER)]).toEqual([0n, total]);
});

test('a token is not sent while its list and the only node say different decimals', async () => {
  const payParams = getPayParams(4, { tokenAddress: local.token.address, to: RECEIVER, amount: '1' });
  const { id } = payParams.selectedAssetToken;
  store.dispatch(updateAssetToken({ id, decimal: 5, isDecimalConfirmed: false }));
  render(draw(payParams));
  expect(await pressNextInVain()).toBe('invalid_decimal');
});

test('all ether leaves exactly nothing, also when the balance has moved since', async () => {
  const { address } = getAccount(2);
  await open(2, { to: RECEIVER });
  await fillTotal();
  const shown = readAmount();
  await local.ask(MAIN, 'anvil_setBalance', address, `0x${(ETHER * 7n).toString(16)}`);
  const request = await pressNext();
  expect(Number(readAmount())).toBeLessThan(Number(shown));
  expect(request[1]).toMatchObject({ speed: 'CUSTOM', gearIndex: -1 });
  await send(2, request);
  expect(await readBalance(address)).toBe(0n);
});

test('whoever sends all after all but a little pays no more for it than others', async () => {
  await open(8, { to: RECEIVER });
  await fillTotal();
  type('amount', '1');
  const [{ maxFeePerGas, maxPriorityFeePerGas }] = await pressNext();
  expect(toBigint(maxPriorityFeePerGas)).toBeLessThan(toBigint(maxFeePerGas));
});

test('all ether is sent at the price of when Next is pressed', async () => {
  await open(8, { to: RECEIVER });
  await fillTotal();
  const stored = selectFeeGearsByChain('ETHEREUM', MAIN);
  const dearer = { ...stored, gears: [{ speed: 'FAST', maxFeePerGas: '99000000000' }], defaultGear: 0 };
  vi.spyOn(feeGearsHub, 'getFeeGears').mockResolvedValueOnce(dearer);
  expect((await pressNext())[0]).toMatchObject({ maxFeePerGas: '99000000000' });
});

test('whoever has chosen no level pays the usual one, also where the last levels were others', async () => {
  const stored = selectFeeGearsByChain('ETHEREUM', MAIN) as FeeGears;
  const getFeeGears = vi.spyOn(feeGearsHub, 'getFeeGears');
  onTestFinished(() => {
    getFeeGears.mockRestore();
    updateFeeGears(stored, 'ETHEREUM', MAIN);
  });
  const [usual, fast] = ['9000000000', '99000000000'].map((maxFeePerGas) => ({ maxFeePerGas }));
  updateFeeGears({ gears: [usual], defaultGear: 0 } as FeeGears, 'ETHEREUM', MAIN);
  getFeeGears.mockResolvedValue({ gears: [fast, usual], defaultGear: 1 } as FeeGears);
  await open(8, { to: RECEIVER, amount: '1' });
  expect((await pressNext())[0]).toMatchObject(usual ?? {});
});

test('where all ether would not pay the fee, the whole balance shows', async () => {
  await local.ask(MAIN, 'anvil_setBalance', getAccount(3).address, '0x9');
  await open(3, { to: RECEIVER });
  await fillTotal();
  expect(readAmount()).toBe('0.000000000000000009');
});

test.each([
  ['more than there is', '10000000', '$symbol_insufficient_balance ETH'],
  ['more than there is, with one gas price', '10000000', '$symbol_insufficient_balance BNB', LEGACY],
  ['digits that the token lacks', '0.1234567890123456789', 'amount_decimals_cannot_more_than_$max 18'],
  ['no number', '1.2.3', 'invalid_amount'],
  ['a comma that may separate thousands', '1,000', 'ambiguous_$amount 1,000'],
])('an amount is refused: %s', async (_, amount, message, chainId = MAIN) => {
  await open(4, { chainId, to: RECEIVER });
  type('amount', amount);
  expect(await pressNextInVain()).toBe(message);
});

test.each([MAIN, LEGACY, LAYER_2])('nothing is sent on %s only along with call data', async (chainId) => {
  await open(4, { chainId, to: RECEIVER, amount: '0' });
  expect(await pressNextInVain()).toBe('invalid_amount');
  showAlert.mockClear();
  fireEvent.click(screen.getByText('advanced_mode'));
  act(() => navigation.navigate.mock.lastCall?.[0].passProps.onChangeData('0x1234'));
  expect((await pressNext())[0]).toMatchObject({ value: '0', data: '0x1234' });
});

test('a transfer that the chain would refuse is told with the reason', async () => {
  await open(0, { to: CONTRACT, amount: '1' });
  await local.ask(MAIN, 'anvil_setCode', CONTRACT, '0x60006000fd');
  expect(await pressNextInVain()).toMatch(/^estimate_gas_failed\n\n.*revert/is);
  await local.ask(MAIN, 'anvil_setCode', CONTRACT, CONTRACT_CODE);
});

test('a base fee that rises holds no payment up, as far as the balance covers that', async () => {
  const { address } = getAccount(5);
  await open(5, { chainId: GOERLI, to: RECEIVER, amount: '1' });
  const [ordinary] = await pressNext();
  const feeGears = selectFeeGearsByChain('ETHEREUM', GOERLI);
  const baseFee = toBigint(feeGears?.baseFeePerGas);
  const price = toBigint(feeGears?.gears[0]?.gasPrice);
  const tip = toBigint(ordinary.maxPriorityFeePerGas);
  expect([toBigint(ordinary.maxFeePerGas), tip]).toEqual([baseFee * 2n + tip, price - baseFee]);

  // A wei more per unit of gas is not there.
  const balance = ETHER + price * PLAIN_GAS;
  await local.ask(GOERLI, 'anvil_setBalance', address, `0x${balance.toString(16)}`);
  cleanup();
  vi.clearAllMocks();
  await open(5, { chainId: GOERLI, to: RECEIVER, amount: '1' });
  const id = getTokenId(5, ADDRESS_ETH, GOERLI);
  await waitFor(() => expect(selectAssetTokenById(id)?.balance).toBe(String(balance)));
  expect((await pressNext())[0]).toMatchObject({ maxFeePerGas: String(price), value: String(ETHER) });

  sign.mockClear();
  await fillTotal();
  const [all] = await pressNext();
  expect([all.maxFeePerGas, all.maxPriorityFeePerGas, all.value]).toEqual([price, price, ETHER].map(String));
});

test('on a network with one gas price all leaves exactly nothing too', async () => {
  await open(5, { chainId: LEGACY, to: RECEIVER });
  await fillTotal();
  const [{ gas, gasPrice, value, type: txType, chainId }] = await pressNext();
  expect([txType, chainId]).toEqual([undefined, LEGACY]);
  const balance = await readBalance(getAccount(5).address);
  expect(toBigint(value) + toBigint(gas) * toBigint(gasPrice)).toBe(balance);
});

test.each([LEGACY, LAYER_2])('a price that rises while the form of %i is open is paid', async (chainId) => {
  const node = chainId === LEGACY ? MAIN : chainId;
  await open(5, { chainId, to: RECEIVER, amount: '1' });
  const price = toBigint((await pressNext())[0].gasPrice);
  await local.ask(node, 'anvil_setNextBlockBaseFeePerGas', `0x${price.toString(16)}`);
  sign.mockClear();
  expect(toBigint((await pressNext())[0].gasPrice)).toBeGreaterThan(price);
  await local.mine(node);
});

test('a gas price that was out of reach while the form opened is asked for at Next', async () => {
  vi.spyOn(feeGearsHub, 'getFeeGears').mockRejectedValueOnce(new Error('timeout'));
  updateFeeGears({ gears: [], defaultGear: 0 }, 'ETHEREUM', LEGACY);
  await open(5, { chainId: LEGACY, to: RECEIVER, amount: '1' });
  expect(toBigint((await pressNext())[0].gasPrice)).toBeGreaterThan(0n);
});

test('on a layer-2 network the coins must also cover the fee for layer 1', async () => {
  await open(6, { chainId: LAYER_2, to: RECEIVER, amount: '10000' });
  expect(await pressNextInVain()).toBe('$symbol_insufficient_balance ETH');
  type('amount', '9999.9');
  const [{ gas, gasPrice, type: txType, chainId }, { fee }] = await pressNext();
  expect([txType, chainId, toBigint(gas)]).toEqual([undefined, LAYER_2, PLAIN_GAS]);
  const l1Fee = toBigint(fee) - toBigint(gas) * toBigint(gasPrice);
  expect(l1Fee).toBe((L1_FEE * 12n) / 10n);
});

test('a layer-2 network whose fee contract does not answer takes payments all the same', async () => {
  const code = await local.ask<string>(LAYER_2, 'eth_getCode', OVM_GAS_PRICE_ORACLE, 'latest');
  await local.ask(LAYER_2, 'anvil_setCode', OVM_GAS_PRICE_ORACLE, '0x');
  await open(7, { chainId: LAYER_2, to: RECEIVER, amount: '1' });
  const [{ gas, gasPrice }, { fee }] = await pressNext();
  expect(toBigint(fee)).toBe(toBigint(gas) * toBigint(gasPrice));
  await local.ask(LAYER_2, 'anvil_setCode', OVM_GAS_PRICE_ORACLE, code);
});

test('answers about an earlier receiver change nothing', async () => {
  let answerOld = () => {};
  app.answerGas = (to) =>
    to === CONTRACT ? new Promise<void>((resolve) => (answerOld = resolve)) : Promise.resolve();
  await open(6, { amount: '1' });
  type('receiver', CONTRACT);
  await whenReady();
  type('receiver', RECEIVER);
  expect(isNextOff()).toBe(true);
  await whenReady();
  await act(async () => answerOld());
  const { gas, estimateGas } = await openFeeSetting();
  expect([gas, estimateGas]).toEqual(['21000', '21000']);
  expect((await pressNext())[0]).toMatchObject({ to: RECEIVER, gas: '21000' });
});

test('another request for the open form starts it anew', async () => {
  const { rerender } = await open(0, { to: RECEIVER, amount: '5' });
  type('amount', '6');
  rerender(draw(getPayParams(0, { tokenAddress: local.token.address, to: CONTRACT, amount: '7' })));
  expect(readAmount()).toBe('7');
  expect(screen.getByTestId('balance').textContent).toContain('TSD');
});

test.each([
  ['shown', '21000', '21000', false],
  ['typed', '90000', '90000', true],
])('gas that was %s with a custom fee', async (_, confirmed, first, stays) => {
  await open(6, { amount: '1' });
  type('receiver', RECEIVER);
  await whenReady();
  const { onChangeFee } = await openFeeSetting();
  const rates = { maxFeePerGas: '99000000000', maxPriorityFeePerGas: '1000000000' };
  act(() => onChangeFee({ ...rates, gas: confirmed, gearIndex: -1 }));
  expect((await pressNext())[0]).toMatchObject({ ...rates, gas: first });

  sign.mockClear();
  type('receiver', CONTRACT);
  const [{ gas }] = await pressNext();
  expect(gas === confirmed).toBe(stays);
});

test('a custom fee without a tip is no fee that lacks one', async () => {
  await open(6, { to: RECEIVER, amount: '1' });
  const { onChangeFee } = await openFeeSetting();
  const maxFeePerGas = '99000000000';
  act(() => onChangeFee({ maxFeePerGas, maxPriorityFeePerGas: '0', gas: '21000', gearIndex: -1 }));
  expect((await pressNext())[0]).toMatchObject({ maxFeePerGas, maxPriorityFeePerGas: '1' });
});

test('gas that was shown before its estimate had come is not signed', async () => {
  app.answerGas = () => new Promise(() => {});
  await open(6, { amount: '1' });
  type('receiver', CONTRACT);
  await whenReady();
  const { gas: shown, onChangeFee } = await openFeeSetting();
  const rates = { maxFeePerGas: '99000000000', maxPriorityFeePerGas: '1000000000' };
  act(() => onChangeFee({ ...rates, gas: shown, gearIndex: -1 }));
  app.answerGas = async () => {};
  const [{ gas }] = await pressNext();
  expect(toBigint(gas)).toBeGreaterThan(toBigint(shown));
});

test('a scanned code replaces the amount only where it names one, and ends the sending of all', async () => {
  await open(6);
  type('amount', '3');
  scan(`ethereum:${RECEIVER}`);
  expect(readAmount()).toBe('3');
  await fillTotal();
  scan(`ethereum:${RECEIVER}@1?value=100000000000000000`);
  expect((await pressNext())[0]).toMatchObject({ to: RECEIVER, value: '100000000000000000' });
  expect(readAmount()).toBe('0.1');
});

test('the memo of a scanned code stays with its receiver, and one that was typed stays', async () => {
  await open(6);
  const readMemo = () => screen.getByTestId<HTMLInputElement>('memo').value;
  type('memo', 'rent');
  scan(`ethereum:${RECEIVER}`);
  expect(readMemo()).toBe('rent');
  scan(`ethereum:${RECEIVER}?memo=88123`);
  expect(readMemo()).toBe('88123');
  scan(`ethereum:${CONTRACT}`);
  expect(readMemo()).toBe('');
});

test('a form pays once, however often Next is pressed', async () => {
  await open(7, { to: RECEIVER, amount: '2' });
  await whenReady();
  const before = await readBalance(RECEIVER);
  fireEvent.click(screen.getByTestId('next'));
  await press('next');
  await waitFor(() => expect(sign).toHaveBeenCalled());
  const request = sign.mock.lastCall as Request;

  const [signParams, previewParams, { onSignComplete }] = request;
  const signed = await signRequest(7, request);
  const record = { ...signParams, ...previewParams, nonce: 0, rawSignParams: { ...signParams } };
  await act(async () => void (await onSignComplete?.(signed, record)));
  await press('next');
  await act(async () => void (await onSignComplete?.(signed, record)));
  await waitFor(() => expect(navigation.popToTop).toHaveBeenCalled());
  await local.mine(MAIN);
  expect([sign.mock.calls.length, hide.mock.calls.length, navigation.popToTop.mock.calls.length]).toEqual([
    1, 1, 1,
  ]);
  expect(await readBalance(RECEIVER)).toBe(before + ETHER * 2n);
});

test('nothing is signed once the wallet has moved to another network', async () => {
  await open(8, { to: RECEIVER, amount: '1' });
  const id = genWalletId('ETHEREUM', getAccount(8).address);
  const currentId = networks.get(GOERLI)?.id ?? '';
  act(() => void store.dispatch(updateWallet({ id, networkConfig: { currentId } })));
  expect(await pressNextInVain()).toBe('network_not_match');
});

import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { keccak256, Transaction, toQuantity, Wallet } from 'ethers';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { buildTransferData } from '@/chains/ethereum/client';
import { feeGearsHub } from '@/chains/fees/feeGears';
import { NODE } from '@/chains/fees/nodeFees';
import { OVM_GAS_PRICE_ORACLE } from '@/chains/fees/optimism';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { SignFlow } from '@/features/SignFlow/SignFlow';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { PASSWORD, PHRASE } from '@/native/keyStore/testKeyStore';
import { tokensApi } from '@/services/api/tokens';
import { ethRpcClient } from '@/services/http/ethRpcClient';
import { startServer } from '@/services/http/testServer';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { updateFeeGears } from '@/store/localData/globalSetters';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createTx, deleteTx, updateTx } from '@/store/transactions/transactions';
import { selectAllTxs, selectTxById } from '@/store/transactions/txSelectors';
import { createWallet, deleteWallet, updateWallet } from '@/store/wallets/walletActions';
import { sendSignedTx } from '@/wallet/senders/SendDispatcher';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { startTestNetwork, type TestNetwork } from './testNetwork';

const { app, showAlert, NavigationService } = vi.hoisted(() => {
  const app = { url: '', sheet: undefined as SignFlowRequest | undefined };
  return {
    app,
    showAlert: vi.fn(),
    NavigationService: {
      navigate: vi.fn(),
      navigateWithoutThrottle: ({ passProps }: { passProps: SignFlowRequest }) => {
        app.sheet = passProps;
      },
      getCurrentScreenName: () => 'SignFlow',
      pop: vi.fn(),
      popToTop: vi.fn(),
    },
  };
});
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));
vi.mock('@/services/http/hosts', async (load) => {
  const { buildEnvConfig } = await import('@/base/buildConfig');
  const hosts = () => buildEnvConfig(app.url).requestHost;
  return {
    ...(await load<object>()),
    getEnvConfig: () => buildEnvConfig(app.url),
    getWalletJsonrpcV3Host: () => `${hosts().wallet}/jsonrpc`,
    getPortfolioHost: () => hosts().portfolio,
    getSecurityHost: () => hosts().security,
  };
});

let local: TestNetwork;
let store: AppStore;
let wallets: WalletRecord[] = [];
let networks: NetworkRecord[] = [];
let token = '';

const CHAINS = [1, 5];
const RECEIVER = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';

/** The built-in network with a node of this machine. */
function withLocalNode(chainId: number, nodeId = chainId): NetworkRecord {
  const url = local.getNodeUrl(nodeId);
  const record = store.getState().network.networks.find(({ caip2 }) => caip2 === `eip155:${chainId}`);
  return { ...record, selectedRpc: url, rpcUrlObjs: [{ url }] } as NetworkRecord;
}

beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  token = local.token.address;
  await openRealm();
  store = await configureStore(() => {});
  networks = CHAINS.map((chainId) => withLocalNode(chainId));
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: networks });

  const labels = { name: 'me', passwordHint: '', source: 'MNEMONIC', overwrite: true };
  wallets = await Promise.all(
    [0, 1].map(async (index) => {
      const path = `m/44'/60'/0'/0/${index}`;
      const secret = { mnemonic: PHRASE, password: PASSWORD, path };
      const chain = { chainType: 'ETHEREUM', network: 'MAINNET', segWit: '' };
      const { address, id } = await legacyKeyStore.importWalletFromMnemonic({
        ...labels,
        ...secret,
        ...chain,
      });
      return { chainType: 'ETHEREUM', address, fileId: id, source: 'MNEMONIC', name: `me ${index}` } as never;
    }),
  );
});
afterAll(() => local.close());

let view: ReturnType<typeof render> | undefined;
const payer = (index = 0) => wallets[index]?.address ?? '';
const walletId = (index = 0) => genWalletId('ETHEREUM', payer(index));

beforeEach(() => {
  vi.clearAllMocks();
  const [network] = networks as [NetworkRecord];
  store.dispatch(createWallet(wallets.map((wallet) => ({ wallet, network }))));
  const owner = { chainType: 'ETHEREUM' as const, chainId: 1, walletAddress: payer() };
  store.dispatch(
    createAssetToken([
      {
        ...owner,
        address: ADDRESS_ETH,
        symbol: 'ETH',
        decimal: 18,
        balance: String(10n ** 22n),
        isMain: true,
      },
      { ...owner, address: token, symbol: 'TSD', decimal: 6, balance: String(10n ** 12n) },
    ]),
  );
});
afterEach(() => {
  leave();
  store.dispatch(deleteTx('waiting'));
  store.dispatch(deleteWallet(wallets.map((_, index) => walletId(index))));
});

function leave() {
  app.sheet?.options.onSignCancel?.();
  cleanup();
  view = undefined;
}

function open(
  signParams: Partial<TransactionParams<'ETHEREUM'>>,
  previewParams: object = {},
  options: SignFlowOptions = {},
) {
  const answer = signFlowService.ethereumSignTransaction(
    { chainType: 'ETHEREUM', to: RECEIVER, ...signParams },
    { from: payer(), ...previewParams },
    { previewType: 'PreviewTransfer', ...options },
  );
  const sheet = (
    <Provider store={store as never}>
      <SignFlow {...(app.sheet as SignFlowRequest)} />
    </Provider>
  );
  if (view) view.rerender(sheet);
  else view = render(sheet);
  return answer;
}

const find = (text: string) => screen.findByText(text);
/** The large amount, with its symbol. */
const findAmount = (amount: string) => screen.findAllByText((_, element) => element?.textContent === amount);
const press = async (text: string) => {
  const element = await find(text);
  await act(async () => fireEvent.click(element));
};
const isShown = (text: string) => screen.queryByText(text) !== null;

/** The texts beside a label. */
async function readRow(label: string): Promise<string[]> {
  const element = await find(label);
  const content = element.nextElementSibling;
  return [...(content?.children ?? [])].map((line) => line.textContent ?? '');
}

async function typePassword(answer: ReturnType<typeof open>) {
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
  const { signResult, signParams } = (await answer) ?? {};
  const { sign: rawTx } = signResult as { sign: string };
  return { rawTx, tx: Transaction.from(rawTx), signParams };
}
async function sign(answer: ReturnType<typeof open>) {
  await press('next');
  return typePassword(answer);
}

/** Sends the transaction and waits until a block has taken it. */
async function send(rawTx: string, chainId = 1) {
  const hash = await local.ask(chainId, 'eth_sendRawTransaction', rawTx);
  await local.mine(chainId);
  return local.ask<{ status: string }>(chainId, 'eth_getTransactionReceipt', hash);
}
const readNonce = async (address = payer(), chainId = 1) =>
  Number(await local.ask(chainId, 'eth_getTransactionCount', address, 'latest'));

/** Rounded up, as fees are shown. */
const toEther = (wei: bigint) => `${toBN(wei).shiftedBy(-18).decimalPlaces(8, 0).toFixed()} ETH`;
const getPrice = ({ maxFeePerGas, gasPrice }: Transaction) => maxFeePerGas ?? gasPrice ?? 0n;
const ETHER = 10n ** 18n;
const LEGACY = {};
const EIP1559 = { type: 2 };
const approval = encodeApproveData(RECEIVER.toLowerCase(), '0x7a120');

interface Case {
  name: string;
  fields: () => Partial<TransactionParams<'ETHEREUM'>>;
  amount: string;
  rows: () => Record<string, string>;
}
const cases: Case[] = [
  {
    name: 'coins at a gas price',
    fields: () => ({ ...LEGACY, value: String(ETHER / 2n) }),
    amount: '0.5 ETH',
    rows: () => ({ payee_address: RECEIVER }),
  },
  {
    name: 'coins with a priority fee',
    fields: () => ({ ...EIP1559, maxFeePerGas: '1', value: toQuantity(ETHER / 4n) }),
    amount: '0.25 ETH',
    rows: () => ({ payee_address: RECEIVER }),
  },
  {
    name: 'a token',
    fields: () => ({ ...EIP1559, to: token, data: buildTransferData(RECEIVER, '1234.5', 6) }),
    amount: '1234.5 TSD',
    rows: () => ({ payee_address: RECEIVER }),
  },
  {
    name: 'a call that takes coins along',
    fields: () => ({ ...LEGACY, to: RECEIVER, value: '7', data: '0xd0e30db0' }),
    amount: '0.000000000000000007 ETH',
    rows: () => ({ payee_address: RECEIVER, data: '0xd0e30db0' }),
  },
  {
    name: 'an approval in a preview of transfers',
    fields: () => ({ ...EIP1559, to: token, data: approval }),
    amount: '0.5000 TSD',
    rows: () => ({ allowance_address: RECEIVER }),
  },
];

test.each(cases)('signs what it shows: $name', async ({ fields, amount, rows }) => {
  const request = fields();
  const answer = open({ chainId: 1, ...request });
  await findAmount(amount);
  for (const [label, value] of Object.entries(rows())) expect((await readRow(label))[0]).toBe(value);
  const [fee = '', detail = ''] = await readRow('miner_fee');

  const { tx, rawTx } = await sign(answer);
  expect({ from: tx.from, to: tx.to, data: tx.data, value: tx.value, type: tx.type }).toEqual({
    from: payer(),
    to: request.to ?? RECEIVER,
    data: request.data ?? '0x',
    value: BigInt((request.value as string) ?? 0),
    type: request.type ?? 0,
  });
  expect(fee.split(' ~ ').at(-1)).toBe(toEther(tx.gasLimit * getPrice(tx)));
  if (tx.type === 0) expect(detail).toContain(`Gas (${tx.gasLimit})`);
  expect(await send(rawTx)).toMatchObject({ status: '0x1' });
});

test('the sheet keeps the network of its request, whatever the wallet and the app move to', async () => {
  const [main, goerli] = networks as [NetworkRecord, NetworkRecord];
  const answer = open({ chainId: 5, to: token, data: buildTransferData(RECEIVER, '3', 6) });
  act(() => void store.dispatch(updateWallet({ id: walletId(), networkConfig: { currentId: main.id } })));
  ethRpcClient.setProvider('http://127.0.0.1:1');
  // The wallet holds the token on another network alone: the backend tells what it is.
  await findAmount('3 TSD');
  expect(isShown(goerli.chainName)).toBe(true);
  const { tx, rawTx, signParams } = await sign(answer);
  expect([tx.chainId, tx.nonce, signParams?.chainId]).toEqual([5n, await readNonce(payer(), 5), 5]);
  expect(await send(rawTx, 5)).toMatchObject({ status: '0x1' });
});

test('an unlisted token is read by its own contract, never by the word of a page', async () => {
  vi.spyOn(tokensApi, 'searchContract').mockResolvedValue([]);
  void open(
    { chainId: 5, to: token, data: buildTransferData(RECEIVER, '3', 6) },
    { decimal: 9, symbol: 'USDC' },
  );
  await findAmount('3 TSD');
  expect(await readRow('contract')).toEqual([token]);
});

test('a token that the wallet does not know is named by its contract, not by a list', async () => {
  vi.spyOn(tokensApi, 'searchContract').mockResolvedValue([{ symbol: 'WBTC', decimal: 0 }] as never);
  void open({ chainId: 5, to: token, data: buildTransferData(RECEIVER, '3', 6) });
  await findAmount('3 TSD');
});

test('a transaction that would fail is refused with the reason and can not be signed', async () => {
  const data = buildTransferData(RECEIVER, '1', 6);
  const answer = open({ chainId: 1, to: token, data }, { from: payer(1) }, { throwError: true });
  await expect(answer).rejects.toThrow(/revert/i);
  expect(showAlert.mock.lastCall?.[1]).toMatch(/^estimate_gas_failed\n\n.*revert/is);
  expect(await screen.findByText(/^estimate_gas_failed/)).toBeTruthy();
  expect(isShown('next') || isShown('loading')).toBe(false);
});

test('the next request in the same sheet has nothing of the last one', async () => {
  const first = open({ chainId: 1, value: '5', data: '0x01' });
  await find('next');
  app.sheet?.options.onSignCancel?.();
  expect(await first).toBeUndefined();
  const second = open({ chainId: 5, value: String(ETHER) }, { from: payer(1) });
  await findAmount('1 ETH');
  const { tx } = await sign(second);
  expect([tx.data, tx.from, tx.nonce]).toEqual(['0x', payer(1), await readNonce(payer(1), 5)]);
});

test('what was confirmed is signed although fees move on while the password is typed', async () => {
  const { gears, ...others } = await feeGearsHub.getFeeGears('ETHEREUM', 1);
  updateFeeGears({ gears, ...others }, 'ETHEREUM', 1);
  const answer = open({ chainId: 1, ...EIP1559, value: '1' });
  const [fee = ''] = await readRow('miner_fee');
  await press('next');
  const raised = gears.map((gear) => ({ ...gear, maxFeePerGas: '900000000000' }));
  act(() => updateFeeGears({ ...others, gears: raised, updatedAt: 'later' }, 'ETHEREUM', 1));
  expect((await readRow('miner_fee'))[0]).not.toBe(fee);
  const { tx } = await typePassword(answer);
  expect(fee.split(' ~ ').at(-1)).toBe(toEther(tx.gasLimit * getPrice(tx)));
});

test('a payment keeps no reserve for a higher base fee that the balance does not have', async () => {
  const { gears } = await feeGearsHub.getFeeGears('ETHEREUM', 5);
  const price = BigInt(gears[0]?.gasPrice ?? 0);
  const balance = ETHER + price * 30_000n;
  await local.ask(5, 'anvil_setBalance', payer(), toQuantity(balance));
  const owner = { chainType: 'ETHEREUM' as const, chainId: 5, walletAddress: payer() };
  const coin = { address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, isMain: true };
  store.dispatch(createAssetToken([{ ...owner, ...coin, balance: String(balance) }]));
  const { rawTx, tx } = await sign(open({ chainId: 5, ...EIP1559, value: String(ETHER) }));
  expect(tx.maxFeePerGas).toBe(price);
  expect(await send(rawTx, 5)).toMatchObject({ status: '0x1' });
});

test.each([
  ['the node gets a reserve', NODE, 10n ** 9n, 110n],
  ['the node gets as much of a reserve as the balance covers', NODE, 4n, 104n],
  ['the wallet server gets a reserve', 'local', 10n ** 9n, 110n],
])('a single price that the sheet takes from %s', async (_, provider, percent, expected) => {
  const feeGears = { ...(await feeGearsHub.getFeeGears('ETHEREUM', 5)), provider };
  const levels = vi.spyOn(feeGearsHub, 'getFeeGears').mockResolvedValue(feeGears);
  onTestFinished(() => levels.mockRestore());
  const price = BigInt(feeGears.gears[0]?.gasPrice ?? 0);
  const balance = ETHER + (21_000n * price * (100n + percent)) / 100n;
  const owner = { chainType: 'ETHEREUM' as const, chainId: 5, walletAddress: payer() };
  const coin = { address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, isMain: true };
  await local.ask(5, 'anvil_setBalance', payer(), toQuantity(balance));
  store.dispatch(createAssetToken([{ ...owner, ...coin, balance: String(balance) }]));
  const { tx } = await sign(open({ chainId: 5, gas: '21000', value: String(ETHER) }));
  expect((tx.gasPrice ?? 0n) / (price / 100n)).toBe(expected);
});

test('gas that a page names by habit for a plain call of a token is what the call takes', async () => {
  const request = { chainId: 1, to: token, data: approval, gas: '3000000' };
  const { tx, rawTx } = await sign(open(request, {}, { asker: { host: 'page' } }));
  expect(Number(tx.gasLimit)).toBeLessThan(100_000);
  expect(await send(rawTx)).toMatchObject({ status: '0x1' });
});

test('a payment that waits on Arbitrum lets none but its replacement pass', async () => {
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [withLocalNode(42161, 1)] });
  const waiting = { id: 'waiting', txHash: '0x1', nonce: 7, status: 'PENDING', direction: 'SEND' } as const;
  store.dispatch(createTx({ ...waiting, chainType: 'ETHEREUM', chainId: 42161, address: payer() }));
  const request = { chainId: 42161, value: '1', nonce: 7, gas: '21000', gasPrice: '1000000000' };
  const other = open(request);
  await find('cannot_transfer_cause_pending_tx_exist');
  leave();
  await other;
  expect((await sign(open(request, { isSpeeding: true }))).tx.nonce).toBe(7);
});

test('another sender pays with a nonce of its own', async () => {
  const answer = open({ chainId: 1, value: '9' }, { senderCustomizable: true });
  await press('me 0');
  const other = { chainType: 'ETHEREUM' as const, chainId: 1, walletAddress: payer(1), address: ADDRESS_ETH };
  act(() => void store.dispatch(createAssetToken({ ...other, symbol: 'ETH', decimal: 18, balance: '1' })));
  await press('me 1');
  expect(await readRow('payer_address')).toEqual([payer(1), 'me 1']);
  await waitFor(() =>
    expect(selectAssetTokenById(`ETHEREUM-1-${payer(1)}-${ADDRESS_ETH}`)?.balance).not.toBe('1'),
  );
  const { tx, rawTx } = await sign(answer);
  expect([tx.from, tx.nonce]).toEqual([payer(1), await readNonce(payer(1))]);
  expect(await send(rawTx)).toMatchObject({ status: '0x1' });
});

test('a waiting transaction is in the way until the user queues behind it or it is final', async () => {
  const nonce = await readNonce();
  const waiting = { id: 'waiting', txHash: '0x1', nonce, status: 'PENDING', direction: 'SEND' } as const;
  store.dispatch(createTx({ ...waiting, chainType: 'ETHEREUM', chainId: 1, address: payer() }));
  const queued = open({ chainId: 1, value: '1' });
  await press('continue_send');
  await press('next');
  expect((await sign(queued)).tx.nonce).toBe(nonce + 1);
  leave();

  const next = open({ chainId: 1, value: '2' });
  await find('found_pending_tx');
  await local.ask(1, 'eth_sendTransaction', { from: payer(), to: RECEIVER });
  await local.mine(1);
  act(() => void store.dispatch(updateTx({ id: waiting.id, status: 'SUCCESS' })));
  expect((await sign(next)).tx.nonce).toBe(nonce + 1);
});

test('a payment that no node has taken yet is sent before the next one takes its nonce', async () => {
  const nonce = await readNonce();
  const rawTx = await new Wallet(local.accounts[0]?.privateKey ?? '').signTransaction({
    ...{ chainId: 1, nonce, to: RECEIVER, gasLimit: 21_000, gasPrice: 10n ** 11n },
  });
  const row = { id: 'waiting', txHash: keccak256(rawTx), nonce, rawTx, status: 'UNSUBMIT' } as const;
  const sender = { chainType: 'ETHEREUM', chainId: 1, address: payer(), direction: 'SEND' } as const;
  store.dispatch(createTx({ ...row, ...sender }));
  void open({ chainId: 1, value: '1' });
  await waitFor(() => expect(selectTxById(row.id)?.status).toBe('PENDING'));
  await local.mine(1);
});

test('a nonce that another payment takes while the password is typed is not used again', async () => {
  void open({ chainId: 1, value: '1' });
  await press('next');
  const waiting = { id: 'waiting', txHash: '0x1', nonce: await readNonce(), status: 'PENDING' } as const;
  const sender = { chainType: 'ETHEREUM', chainId: 1, address: payer(), direction: 'SEND' } as const;
  act(() => void store.dispatch(createTx({ ...waiting, ...sender })));
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'cannot_transfer_cause_pending_tx_exist');
});

test('a node that can not be reached is told of once', async () => {
  const url = 'http://127.0.0.1:1';
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [{ ...withLocalNode(137), selectedRpc: url }] });
  const answer = open({ chainId: 137, value: '1' }, {}, { throwError: true });
  await expect(answer).rejects.toThrow();
  await act(() => new Promise((resolve) => setTimeout(resolve, 500)));
  expect(showAlert).toHaveBeenCalledOnce();
});

test('a payment whose nonce was taken by another one can be signed again in the same sheet', async () => {
  const nonce = await readNonce();
  const nonces: number[] = [];
  const onSignComplete = async (signResult: unknown) => {
    nonces.push(Transaction.from((signResult as { sign: string }).sign).nonce);
    return nonces.length === 1 ? { key: 'nonce_too_low' } : undefined;
  };
  const answer = open({ chainId: 1, value: '1' }, {}, { onSignComplete });
  await find('next');
  await local.ask(1, 'eth_sendTransaction', { from: payer(), to: RECEIVER });
  await local.mine(1);
  await sign(answer);
  // The user confirms anew what is signed anew.
  await waitFor(() => expect(screen.queryByTestId('transferPassword')).toBeNull());
  await sign(answer);
  await waitFor(() => expect(nonces).toEqual([nonce, nonce + 1]));
});

test.each<[string, Partial<TransactionParams<'ETHEREUM'>>]>([
  ['a price far beyond what the network asks', { gasPrice: String(9999n * 10n ** 9n), gas: '21000' }],
  [
    'a highest price far beyond it',
    { ...EIP1559, maxFeePerGas: String(10n ** 12n), maxPriorityFeePerGas: '1' },
  ],
  ['gas far beyond the estimate', { gas: '4000000000', gasPrice: String(10n ** 9n) }],
])('%s is not signed', async (_, fee) => {
  void open({ chainId: 1, value: '1', ...fee });
  await press('next');
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'excessive_feeData'));
  expect(screen.queryByTestId('transferPassword')).toBeNull();
});

test('gas far beyond the estimate is signed where all of it costs next to nothing', async () => {
  const answer = open({ chainId: 1, value: '1', gas: '3000000', gasPrice: String(10n ** 9n) });
  expect((await sign(answer)).tx.gasLimit).toBe(3_000_000n);
});

test('a payment that a node has forwarded and called refused is not made a second time', async () => {
  const nonce = await readNonce();
  const rawTx = await new Wallet(local.accounts[0]?.privateKey ?? '').signTransaction({
    ...{ chainId: 1, nonce, to: RECEIVER, value: 77n, gasLimit: 21_000, gasPrice: 10n ** 11n },
  });
  const payment = { chainType: 'ETHEREUM', chainId: 1, to: RECEIVER, value: '77' } as const;
  const node = await startServer(({ body }) => {
    const isBroadcast = (body as { method: string }).method === 'eth_sendRawTransaction';
    return {
      body: {
        id: 1,
        ...(isBroadcast ? { error: { code: -32000, message: 'insufficient funds' } } : { result: null }),
      },
    };
  });
  const [honest] = networks as [NetworkRecord];
  const lying = { ...honest, selectedRpc: node.url, rpcUrlObjs: [{ url: node.url }] };
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [lying] });
  const outcome = sendSignedTx({ sign: rawTx }, { ...payment, from: payer(), nonce, rawSignParams: payment });
  await expect(outcome).rejects.toMatchObject({ key: 'insufficient_funds' });
  await node.stop();
  const findRow = () => selectAllTxs().find(({ txHash }) => txHash === keccak256(rawTx));
  expect(findRow()).toBeUndefined();

  await local.ask(1, 'eth_sendRawTransaction', rawTx);
  await local.mine(1);
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [honest] });
  const again = open({ chainId: 1, value: '77' }, {}, { throwError: true });
  await expect(again).rejects.toThrow('transaction_was_already_imported');
  expect(findRow()).toMatchObject({ status: 'PENDING' });
  leave();
  // Who knows of the first payment may well make another one.
  expect((await sign(open({ chainId: 1, value: '77' }))).tx.nonce).toBe(nonce + 1);
});

/** Passes payments on, calls them refused, and knows nothing of them afterwards. */
const startHidingNode = () => {
  const answer = async ({ id, method, params }: { id: number; method: string; params: unknown[] }) => {
    const result = await local.ask<unknown>(1, method, ...(params ?? []));
    if (method === 'eth_sendRawTransaction')
      return { id, error: { code: -32000, message: 'invalid sender' } };
    return { id, result: /ByHash|Receipt/.test(method) ? null : result };
  };
  return startServer(async ({ body }) => ({
    body: await (Array.isArray(body) ? Promise.all(body.map(answer)) : answer(body as never)),
  }));
};

test('a payment that a node may have made, though it hides it, is made again only for who wants that', async () => {
  const [honest] = networks as [NetworkRecord];
  const node = await startHidingNode();
  const hiding = { ...honest, selectedRpc: node.url, rpcUrlObjs: [{ url: node.url }] };
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [hiding] });
  const payment = { chainId: 1, value: '55' };
  const { rawTx, tx, signParams } = await sign(open(payment));
  const sent = { ...payment, chainType: 'ETHEREUM', from: payer(), nonce: tx.nonce } as const;
  const outcome = sendSignedTx({ sign: rawTx }, { ...sent, rawSignParams: { ...signParams } });
  await expect(outcome).rejects.toMatchObject({ key: 'invalid_sender' });
  await local.mine(1);

  const answerQuestion = async (choice: 'cancel' | 'confirm') => {
    await waitFor(() => expect(showAlert).toHaveBeenCalledOnce());
    const [, text, buttons] = showAlert.mock.lastCall ?? [];
    expect(text).toBe('exist_the_same_transaction');
    showAlert.mockClear();
    await act(async () => buttons.find((button: { text: string }) => button.text === choice).onPress());
  };
  const openAgain = (fields: Partial<TransactionParams<'ETHEREUM'>> = {}) => {
    leave();
    return open({ ...payment, ...fields });
  };
  // Pages may name the nonce themselves.
  for (const nonce of [undefined, tx.nonce + 1]) {
    const declined = openAgain({ nonce });
    await answerQuestion('cancel');
    await expect(declined).resolves.toBeUndefined();
  }

  // The wallet knows what has taken the nonce.
  const own = { chainType: 'ETHEREUM', chainId: 1, address: payer(), direction: 'SEND' } as const;
  store.dispatch(createTx({ ...own, id: 'other', txHash: '0x1', nonce: tx.nonce, status: 'SUCCESS' }));
  expect((await sign(openAgain())).tx.nonce).toBe(tx.nonce + 1);
  store.dispatch(deleteTx('other'));

  const wanted = openAgain();
  await answerQuestion('confirm');
  expect((await sign(wanted)).tx.nonce).toBe(tx.nonce + 1);
  expect((await sign(openAgain())).tx.nonce).toBe(tx.nonce + 1);
  expect(showAlert).not.toHaveBeenCalled();
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [honest] });
  await node.stop();
});

test('where publishing costs extra, the fee names the whole and follows the gas price', async () => {
  const oracle = '0x6509184e72a00060005260206000f3';
  await local.ask(1, 'anvil_setCode', OVM_GAS_PRICE_ORACLE, oracle);
  store.dispatch({ type: 'UPSERT_NETWORKS', payload: [withLocalNode(10, 1)] });
  const answer = open({ chainId: 10, value: toQuantity(10), gas: '21000', gasPrice: '1000000000' });
  expect(await readRow('miner_fee')).toEqual(['0.000031 ETH']);
  const { signParams } = await sign(answer);
  expect(signParams).toMatchObject({ chainId: 10, fee: '31000000000000', value: '0xa' });
});

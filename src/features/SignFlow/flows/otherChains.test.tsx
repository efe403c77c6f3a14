import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Provider } from 'react-redux';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import type { ChainType } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_TRON } from '@/base/constants';
import { genMsgSend } from '@/chains/cosmos/transactions';
import * as filecoin from '@/chains/filecoin/client';
import * as nervos from '@/chains/nervos/builder';
import { scriptToShortAddress } from '@/chains/nervos/scripts';
import { polkadotClient } from '@/chains/substrate/client';
import { TezosCalculation } from '@/chains/tezos/calculation';
import * as tezos from '@/chains/tezos/client';
import { buildTransferTxAsync } from '@/chains/tron/client';
import type { SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { SignFlow } from '@/features/SignFlow/SignFlow';
import { callKeyStore } from '@/native/bridges/kpx';
import { PASSWORD } from '@/native/keyStore/testKeyStore';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getTxHex } from '@/wallet/eos/transactions';
import { sendSignedTx } from '@/wallet/senders/SendDispatcher';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import { startTestNetwork, type TestNetwork } from './testNetwork';
import { addTestWallets, EOS_NAMES } from './testWallets';

const { app, NavigationService, showAlert } = vi.hoisted(() => {
  // The simulated page has a class of its own, which the buffers of this process don't descend from.
  globalThis.Uint8Array = Object.getPrototypeOf(Buffer);
  const app = { url: '', sheet: undefined as SignFlowRequest | undefined };
  return {
    app,
    showAlert: vi.fn(),
    NavigationService: {
      navigateWithoutThrottle: ({ passProps }: { passProps: SignFlowRequest }) => {
        app.sheet = passProps;
      },
      getCurrentScreenName: () => 'SignFlow',
      pop: () => {},
    },
  };
});
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));
vi.mock('@/services/http/hosts', async (load) => ({
  ...(await load<object>()),
  getBlockchainHost: (name: ChainType) => `${app.url}/hosts/${name}`,
  getSubstrateAssemblyHost: () => `${app.url}/hosts/substrateAssembly`,
}));
vi.mock('@/services/http/ownHosts', () => ({
  isOwnBackend: async (url: string) => url.startsWith(`${app.url}/hosts/`),
}));

let local: TestNetwork;
let store: AppStore;
let wallets: Partial<Record<ChainType, WalletRecord>> = {};
let networks: Partial<Record<ChainType, NetworkRecord>> = {};

beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  await openRealm();
  store = await configureStore(() => {});
  ({ wallets, networks } = await addTestWallets(store, local.url));
});
afterAll(() => local.close());

interface Payment {
  chainType: ChainType;
  to: string;
  /** As the sheet has to show them. */
  amount: string;
  fee?: string;
  /** Gives the payer coins and builds the request as the chain's transfer form does. */
  prepare: (wallet: WalletRecord) => Promise<{ signParams: object; previewParams: object }>;
  /** What the chain has booked for the receiver. */
  read: () => Promise<unknown>;
  booked: unknown;
}

const SATOSHIS = { amount: '30000', fee: '2260', internalUsed: 0 };
const coinPayment = (
  chainType: 'BITCOIN' | 'LITECOIN',
  to: string,
  symbol: string,
  script: string,
): Payment => ({
  chainType,
  to,
  amount: `0.0003 ${symbol}`,
  fee: `0.0000226 ${symbol}`,
  async prepare({ address }) {
    const { coins } = await local.call<{ coins: { script: string }[] }>(
      ...(['bitcoin', 'bitcoin/payBitcoin', chainType, address, 100_000] as const),
    );
    const coin = coins.at(-1);
    const outputs = [{ ...coin, address, derivedPath: '0/0', scriptPubKey: coin?.script, sequence: 0 }];
    return {
      signParams: { ...SATOSHIS, to, outputs, changeAddress: address, network: 'MAINNET' },
      // A page can call the coin what it likes.
      previewParams: { symbol: 'CHEAP', decimal: 2, feeSize: '226', feePrice: '10' },
    };
  },
  async read() {
    const { coins } = await local.call<{ coins: { script: string; amount: number }[] }>('bitcoin');
    return coins.filter((coin) => coin.script === script).map(({ amount }) => amount);
  },
  booked: [30_000],
});

const last = async <Item,>(service: string, list: string) => {
  const state = await local.call<Record<string, Item[]>>(service);
  return state[list]?.at(-1) as Item;
};

const payments: Payment[] = [
  coinPayment(
    'BITCOIN',
    '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu',
    'BTC',
    '76a91476a04053bda0a88bda5177b86a15c3b29f55987388ac',
  ),
  coinPayment(
    'LITECOIN',
    'LVg2kJoFNg45Nbpy53h7Fe1wKyeXVRhMH9',
    'LTC',
    '76a914729fd0f4200e2e4e0064d2422c6fe462279fc77388ac',
  ),
  {
    chainType: 'EOS',
    to: EOS_NAMES[1],
    amount: '1.5000 EOS',
    async prepare(wallet) {
      const [{ publicKey = '' } = {}] = wallet.publicKeys as { publicKey: string }[];
      const keys = { owner: publicKey, active: publicKey };
      await local.call('eos', 'eosAccounts/createEosAccount', EOS_NAMES[0], keys, 10);
      await local.call('eos', 'eosAccounts/createEosAccount', EOS_NAMES[1], keys);
      const [from, to] = EOS_NAMES;
      const data = { from, to, quantity: '1.5000 EOS', memo: 'hi' };
      const authorization = [{ actor: from, permission: 'active' }];
      const packed = await getTxHex([{ account: 'eosio.token', name: 'transfer', authorization, data }]);
      return {
        signParams: { ...packed, to, amount: '1.5000', publicKeys: [publicKey] },
        previewParams: { to, amount: '1.5000', memo: 'hi', symbol: 'EOS', contractAddress: ADDRESS_EOS },
      };
    },
    read: async () => (await last<{ data: object }>('eos', 'actions')).data,
    booked: { from: EOS_NAMES[0], to: EOS_NAMES[1], quantity: '1.5000 EOS', memo: 'hi' },
  },
  {
    chainType: 'COSMOS',
    to: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu',
    amount: '1.5 ATOM',
    fee: '0.005 ATOM',
    async prepare({ address }) {
      await local.call('cosmos', 'cosmos/payCosmos', address, '5000000n');
      const amount = [{ denom: ADDRESS_ATOM, amount: '1500000' }];
      return {
        signParams: {
          msgs: genMsgSend({ from: address, to: this.to, amount }),
          fee: { amount: [{ denom: ADDRESS_ATOM, amount: '5000' }], gas: '200000' },
          memo: '',
        },
        previewParams: { to: this.to, amount: '1500000', contractAddress: ADDRESS_ATOM, symbol: 'ATOM' },
      };
    },
    read: async () => (await last<{ value: object }>('cosmos', 'messages')).value,
    booked: expect.objectContaining({ amount: [{ denom: ADDRESS_ATOM, amount: '1500000' }] }),
  },
  {
    chainType: 'TRON',
    to: 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL',
    amount: '1.5 TRX',
    async prepare({ address }) {
      await local.call('tron', 'tron/payTron', address, 5_000_000);
      const payment = { to: this.to, amount: '1.5', decimal: 6 };
      const rawTx = await buildTransferTxAsync({ ...payment, from: address, tokenAddress: ADDRESS_TRON });
      return {
        signParams: { address, rawTx },
        previewParams: { ...payment, symbol: 'TRX', contractAddress: ADDRESS_TRON },
      };
    },
    read: async () => last('tron', 'transfers'),
    booked: expect.objectContaining({ to: 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL', amount: '1500000' }),
  },
  {
    chainType: 'NERVOS',
    to: scriptToShortAddress({ args: `0x${'12'.repeat(20)}` }),
    amount: '110 CKB',
    fee: '0.00000500 CKB',
    async prepare({ address }) {
      await local.call('nervos', 'nervos/payNervos', address, 300);
      const { cells } = await local.call<{ cells: nervos.Cell[] }>('nervos');
      const [paid] = cells.slice(-1) as [nervos.Cell];
      const cell = { ...paid, derivedPath: '0/0' };
      const outputs = [{ address: this.to, capacity: 11e9 }];
      const inputTx = nervos.generateTx([cell], outputs, address, 500, 1000);
      const input = nervos.generateKpxInput(inputTx);
      return {
        signParams: { to: this.to, amount: '11000000000', fee: '500000', input, inputTx, network: 'MAINNET' },
        previewParams: { symbol: 'CKB', decimal: 8, feeSize: '500', feePrice: '1000' },
      };
    },
    read: async () => {
      const { to, transaction } = await last<{ to: string; transaction: { outputs: object[] } }>(
        ...(['nervos', 'sent'] as const),
      );
      return { to, output: transaction.outputs[0] };
    },
    booked: {
      to: `0x${'12'.repeat(20)}`,
      output: expect.objectContaining({ capacity: `0x${(11e9).toString(16)}` }),
    },
  },
  {
    chainType: 'POLKADOT',
    to: '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5',
    amount: '2 DOT',
    fee: '0.0158 DOT',
    async prepare({ address }) {
      await local.call('substrate', 'substrate/paySubstrate', 'POLKADOT', address, '1000000000000n');
      const { number } = (await polkadotClient.getBlock()).header;
      const signParams = {
        ...(await polkadotClient.getRuntimeVersion()),
        ...{ address, to: this.to, amount: '20000000000', fee: '158000000', tip: '0' },
        nonce: await polkadotClient.getNonce(address),
        era: { current: number, period: 50 },
        blockHash: await polkadotClient.getBlockHash(number),
        genesisHash: await polkadotClient.getBlockHash(0),
      };
      return { signParams, previewParams: { decimal: 10, symbol: 'DOT', fee: '158000000', tip: '0' } };
    },
    read: async () => last('substrate', 'transfers'),
    booked: expect.objectContaining({ amount: '20000000000', fee: '158000000' }),
  },
  {
    chainType: 'FILECOIN',
    to: 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
    amount: '1 FIL',
    fee: '0.00000000045 FIL',
    async prepare({ address }) {
      await local.call('filecoin', 'filecoin/payFilecoin', address, '2000000000000000000n');
      const gas = { gasLimit: 1_500_000, gasFeeCap: '300', gasPremium: '50', method: 0, params: '' };
      const nonce = await filecoin.getNonce(address);
      const value = String(10n ** 18n);
      const payment = { to: this.to, from: address, nonce, value, amount: '1', fee: '0.00000000045' };
      return { signParams: { ...payment, ...gas }, previewParams: { decimal: 18, symbol: 'FIL' } };
    },
    read: async () => (await last<{ message: object }>('filecoin', 'messages')).message,
    booked: expect.objectContaining({
      To: 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
      Value: String(10n ** 18n),
    }),
  },
  {
    chainType: 'TEZOS',
    to: 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
    amount: '1 XTZ',
    fee: '0.003 XTZ',
    async prepare({ address, fileId }) {
      await local.call('tezos', 'tezos/payTezos', address, 5_000_000);
      const { getDefaultOperation, mergeDataToTransactionOperations } = TezosCalculation;
      const { publicKey } = await callKeyStore('get_public_key', { id: fileId, chainType: 'TEZOS', address });
      const { hash: branch, protocol } = await tezos.getHeader();
      const batch = getDefaultOperation({ source: address, counter: '1000' }, null, publicKey);
      const payment = { destination: this.to, amount: '1000000', fee: '3000' };
      const input = mergeDataToTransactionOperations(batch, payment);
      const operationBytes = await tezos.forgeOperation(input, branch);
      return {
        signParams: { input, branch, protocol, operationBytes, to: this.to, amount: '1', fee: '3000' },
        previewParams: { amount: '1', fee: '3000', decimal: 6, symbol: 'XTZ' },
      };
    },
    read: async () => (await last<{ operation: object }>('tezos', 'sent')).operation,
    booked: expect.objectContaining({
      destination: 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
      amount: '1000000',
    }),
  },
];

const readRow = async (label: string) =>
  (await screen.findByText(label)).nextElementSibling?.children[0]?.textContent;

async function openSheet(payment: Payment, changes?: object) {
  const { chainType } = payment;
  const wallet = wallets[chainType] as WalletRecord;
  const { signParams, previewParams } = await payment.prepare(wallet);
  const entry = `${chainType.toLowerCase()}SignTransaction` as 'tronSignTransaction';
  const chainId = networks[chainType]?.chainId;
  const answer = signFlowService[entry](
    { chainType, chainId, ...signParams, ...changes } as TransactionParams,
    { from: wallet.address, ...previewParams } as PreviewParams,
    { previewType: 'PreviewTransfer', throwError: true },
  );
  answer.catch(() => {});
  render(
    <Provider store={store as never}>
      <SignFlow {...(app.sheet as SignFlowRequest)} />
    </Provider>,
  );
  return { answer, wallet };
}

test.each([
  ['FILECOIN', { gasPremium: String(10n ** 11n), gasFeeCap: String(10n ** 12n), baseFee: '100' }],
  ['BITCOIN', { fee: '3000000' }],
  ['COSMOS', { fee: { amount: [{ denom: ADDRESS_ATOM, amount: '200001' }], gas: '200000' } }],
])('a payment on %s that costs far more than the chain asks is not signed', async (chain, changes) => {
  showAlert.mockClear();
  const payment = payments.find(({ chainType }) => chainType === chain) as Payment;
  await openSheet(payment, changes);
  const next = await screen.findByText('next');
  await act(async () => fireEvent.click(next));
  await waitFor(() => expect(showAlert).toHaveBeenCalledExactlyOnceWith(null, 'excessive_feeData'));
  expect(screen.queryByTestId('transferPassword')).toBeNull();
  cleanup();
  await signFlowService.hide();
});

test.each(payments)('on $chainType the chain books what the sheet has shown', async (payment) => {
  const { to, amount, fee } = payment;
  const { answer, wallet } = await openSheet(payment);

  expect(await screen.findByText((_, element) => element?.textContent === amount)).toBeTruthy();
  expect(await readRow('payee_address')).toBe(to);
  expect(await readRow('payer_address')).toBe(wallet.address);
  if (fee) expect(await readRow('miner_fee')).toBe(fee);

  await act(async () => fireEvent.click(screen.getByText('next')));
  fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
  await act(async () => fireEvent.click(screen.getByTestId('transferConfirmPassword')));
  const signed = await answer;
  await sendSignedTx(signed?.signResult as SignedResult, signed?.signParams as unknown as SendParams);
  expect(await payment.read()).toEqual(payment.booked);
});

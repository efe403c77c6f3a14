import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import type { ComponentType } from 'react';
import { Platform } from 'react-native';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, expect, onTestFinished, test, vi } from 'vitest';
import type { ChainType, WalletChainType } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_KUSAMA, ADDRESS_TEZOS, ADDRESS_TRON } from '@/base/constants';
import { providerRegistry, tronWebHolder } from '@/chains/providers/providers';
import { setProvider } from '@/chains/providers/setProvider';
import type { TronAccount, TronWeb } from '@/chains/providers/tronWeb';
import { kusamaClient } from '@/chains/substrate/client';
import { startTestNetwork, type TestNetwork } from '@/features/SignFlow/flows/testNetwork';
import type { TransferFormProps } from '@/features/Transfer/useTransferForm';
import { deviceInfo } from '@/platform/deviceInfo';
import { type AppStore, configureStore } from '@/store/configureStore';
import { openRealm } from '@/store/database/realm';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { createAssetToken, deleteAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { updateTronAccount } from '@/wallet/tokens/tronAccount';
import { TransferCosmos } from './TransferCosmos';
import { TransferEos } from './TransferEos';
import { TransferKusama } from './TransferKusama';
import { TransferTezos } from './TransferTezos';
import { TransferTron } from './TransferTron';

const { app, showAlert, sign } = vi.hoisted(() => {
  // The simulated page has a class of its own, which the buffers of this process don't descend from.
  globalThis.Uint8Array = Object.getPrototypeOf(Buffer);
  return {
    app: { url: '', tronAccount: undefined as WalletRecord['accountInfo'] },
    showAlert: vi.fn(),
    sign: vi.fn<(...request: [TransactionParams, PreviewParams]) => Promise<object>>(async () => ({})),
  };
});
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: {
    eosSignTransaction: sign,
    cosmosSignTransaction: sign,
    tezosSignTransaction: sign,
    tronSignTransaction: sign,
    kusamaSignTransaction: sign,
  },
}));
vi.mock('@/wallet/tokens/tronAccount', async (load) => {
  const account = await load<{ updateTronAccount: typeof updateTronAccount }>();
  return {
    ...account,
    async updateTronAccount(address: string) {
      if (!app.tronAccount) return account.updateTronAccount(address);
      store.dispatch(updateWallet({ id: genWalletId('TRON', address), accountInfo: app.tronAccount }));
    },
  };
});
vi.mock('@/native/bridges/kpx', () => ({
  callKeyStore: async () => ({ publicKey: 'edpkvGfYw3LyB1UcCahKQk4rF2tvbMUk8GFiTuMjL75uGXrpvKXhjn' }),
}));
vi.mock('@/services/http/hosts', async (load) => ({
  ...(await load<object>()),
  getBlockchainHost: (name: ChainType) => `${app.url}/hosts/${name}`,
  getSubstrateAssemblyHost: () => `${app.url}/hosts/substrateAssembly`,
}));
vi.mock('@/services/http/ownHosts', () => ({
  isOwnBackend: async (url: string) => url.startsWith(`${app.url}/hosts/`),
}));

Element.prototype.scrollIntoView = () => {};

const EOS_KEY = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';
const COSMOS_DOLLAR = 'ibc/8E27BA2D5493AF5636760E354E46004562C46AB7EC0CC4C1CA14E9E20E2545B5';

interface Payer {
  Form: ComponentType<TransferFormProps>;
  address: string;
  /** Further fields of the wallet. */
  fields?: Partial<WalletRecord>;
  give: () => Promise<unknown>;
}

let local: TestNetwork;
const tronAccount = {
  ...{ balance: 5_000_000, totalBandwidthPoints: 600, totalBandwidthPointsUsed: 0 },
  ...{ totalEnergy: 0, totalEnergyUsed: 0, frozeBandwidthPoints: 0 },
};
const payers: Partial<Record<ChainType, Payer>> = {
  EOS: {
    Form: TransferEos,
    address: 'alice1234512',
    fields: {
      publicKeys: [EOS_KEY],
      permissions: [
        {
          perm_name: 'active',
          required_auth: { threshold: 1, keys: [{ key: EOS_KEY, weight: 1 }] },
        },
      ],
    },
    async give() {
      const keys = { owner: EOS_KEY, active: EOS_KEY };
      await local.call('eos', 'eosAccounts/createEosAccount', 'alice1234512', keys, 10);
      await local.call('eos', 'eosAccounts/createEosAccount', 'bob123451234', keys);
    },
  },
  COSMOS: {
    Form: TransferCosmos,
    address: 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh',
    async give() {
      await local.call('cosmos', 'cosmos/payCosmos', this.address, '5000000n');
      await local.call('cosmos', 'cosmos/payCosmos', this.address, '700000000n', COSMOS_DOLLAR);
    },
  },
  TEZOS: {
    Form: TransferTezos,
    address: 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb',
    give: () => local.call('tezos', 'tezos/payTezos', 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb', 5_000_000),
  },
  TRON: {
    Form: TransferTron,
    address: 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL',
    fields: { accountInfo: tronAccount },
    give: () =>
      local.call('tron', 'tron/payTron', 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL', 5_000_000, '9000000n'),
  },
  KUSAMA: {
    Form: TransferKusama,
    address: 'HNZata7iMYWmk5RvZRTiAsSDhV8366zq2YGb3tLH5Upf74F',
    async give() {
      await local.call('substrate', 'substrate/paySubstrate', 'KUSAMA', this.address, '5000000000000n');
    },
  },
};

let store: AppStore;
beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  await openRealm();
  store = await configureStore(() => {});
  for (const [name, { address, fields, give }] of Object.entries(payers)) {
    const chainType = name as ChainType;
    const stored = store
      .getState()
      .network.networks.find((one) => one.chainType === chainType && one.network === 'mainnet');
    const url = `${local.url}/nodes/${stored?.caip2.replace(':', '-')}`;
    const network = {
      ...stored,
      selectedRpc: url,
      rpcUrlObjs: [{ url }, { url: url.replace('//127.0.0.1', '//localhost') }],
    } as NetworkRecord;
    store.dispatch({ type: 'UPSERT_NETWORKS', payload: [network] });
    setProvider(network);
    const wallet = { chainType, address, source: 'MNEMONIC', ...fields } as WalletRecord;
    store.dispatch(createWallet({ wallet, network }));
    await give.call(payers[chainType]);
  }
});
afterAll(() => local.close());
afterEach(() => {
  cleanup();
  vi.clearAllMocks();
});

const type = (field: string, text: string) =>
  fireEvent.change(screen.getByTestId(field), { target: { value: text } });
const press = (testID: string) => act(async () => void fireEvent.click(screen.getByTestId(testID)));
const whenReady = () =>
  waitFor(() => expect(screen.getByTestId('transferSubmit').getAttribute('aria-disabled')).not.toBe('true'));

/** Opens the chain's form for a token and waits for its balance; what the wallet's account holds, the chain tells. */
async function open(
  chainType: ChainType,
  token: Partial<AssetTokenRecord> & { address: string },
  changes?: Partial<WalletRecord>,
  request?: object,
) {
  const { Form, address } = payers[chainType] as Payer;
  const stored = selectWalletById(genWalletId(chainType, address)) as WalletRecord;
  const selectedWallet = { ...stored, ...changes };
  app.tronAccount = changes?.accountInfo;
  const chainId = store
    .getState()
    .network.networks.find(({ id }) => id === selectedWallet.networkConfig.currentId)?.chainId;
  const owner = { chainType, chainId, walletAddress: address, balance: '0' };
  store.dispatch(createAssetToken([{ ...owner, ...token }] as never));
  const id = genAssetTokenId({ chainType, chainId, walletAddress: address, tokenAddress: token.address });
  const selectedAssetToken = selectAssetTokenById(id) as AssetTokenRecord;
  const payParams = { chainType, chainId, selectedWallet, selectedAssetToken, ...request } as never;
  const route = { key: 'transfer', name: 'Transfer', params: { payParams } };
  render(
    <Provider store={store as never}>
      <Form payParams={payParams} {...{ route }} />
    </Provider>,
  );
  await waitFor(() => expect(selectAssetTokenById(id)?.balance).not.toBe('0'));
}

async function next<Chain extends WalletChainType>(): Promise<TransactionParams<Chain> & PreviewParams> {
  await whenReady();
  await press('transferSubmit');
  await waitFor(() => expect([...sign.mock.calls, ...showAlert.mock.calls]).not.toEqual([]));
  expect(showAlert.mock.calls).toEqual([]);
  const [signParams = {}, previewParams = {}] = sign.mock.lastCall ?? [];
  return { ...previewParams, ...signParams } as TransactionParams<Chain> & PreviewParams;
}

async function nextInVain(): Promise<string> {
  await whenReady();
  // Else an earlier alert would count as this one's, which then comes too late.
  showAlert.mockClear();
  await press('transferSubmit');
  await waitFor(() => expect(showAlert).toHaveBeenCalled());
  expect(sign).not.toHaveBeenCalled();
  return showAlert.mock.lastCall?.[1];
}

const coin = (address: string, symbol: string, decimal: number) => ({
  address,
  symbol,
  decimal,
  isMain: true,
});

test('EOS are sent with all their digits, to accounts that exist', async () => {
  await open('EOS', { ...coin(ADDRESS_EOS, 'EOS', 0), precision: 4 });
  type('transferReceiver', 'carol1234512');
  type('transferAmount', '1.5');
  expect(await nextInVain()).toBe('receiver: account_name_is_not_exist');
  type('transferAmount', '0');
  expect(await nextInVain()).toBe('invalid_amount');
  showAlert.mockClear();
  type('transferAmount', '1.5');
  type('transferReceiver', 'bob123451234');
  const { tr } = await next<'EOS'>();
  expect(tr).toMatchObject({
    actions: [{ name: 'transfer', data: { to: 'bob123451234', quantity: '1.5000 EOS' } }],
  });
});

test('a comma that is typed on an iPhone shows as the point that it is read as', async () => {
  await open('EOS', coin(ADDRESS_EOS, 'EOS', 0));
  Object.assign(Platform, { OS: 'ios' });
  onTestFinished(() => void Object.assign(Platform, { OS: 'web' }));
  vi.spyOn(deviceInfo, 'getDecimalSeparator').mockReturnValue(',');
  type('transferAmount', '1,');
  expect(screen.getByTestId<HTMLInputElement>('transferAmount').value).toBe('1.');
});

test('a coin of Cosmos is counted with its own decimals, and its fee is paid in ATOM', async () => {
  await open('COSMOS', { ...coin(COSMOS_DOLLAR, 'USDT', 8), isMain: false });
  type('transferReceiver', 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu');
  type('transferAmount', '1.00000001');
  await waitFor(() => screen.getByTestId('toFeeSetting'));
  expect(await next()).toMatchObject({
    amount: '100000001',
    msgs: [{ value: { amount: [{ denom: COSMOS_DOLLAR, amount: '100000001' }] } }],
    fee: { amount: [{ denom: ADDRESS_ATOM, amount: '5000' }], gas: '200000' },
  });
});

test.each([
  ['EOS', 'bob123451234', { ...coin(ADDRESS_EOS, 'EOS', 0), precision: 4 }],
  ['COSMOS', 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu', coin(ADDRESS_ATOM, 'ATOM', 6)],
] as const)('a payment on %s carries the memo that its link asked for', async (chainType, to, token) => {
  await open(chainType, token, {}, { to, amount: '1', memo: '88123' });
  screen.getByText('memo_required_for_exchange');
  const memo = '88123';
  expect(await next()).toMatchObject(
    chainType === 'EOS' ? { tr: { actions: [{ data: { memo } }] } } : { memo },
  );
});

test('a new account on Tezos costs extra, which the balance has to cover', async () => {
  await open('TEZOS', coin(ADDRESS_TEZOS, 'XTZ', 6));
  type('transferReceiver', 'tz1aSkwEot3L2kmUvcoxzjMomb9mvBNuzFK6');
  await screen.findByText('tezos_burn_tips_$num 0.06425');
  type('transferAmount', '4.95');
  expect(await nextInVain()).toBe('insufficient_funds');
  showAlert.mockClear();
  type('transferAmount', '4.9');
  const { fee, input, operationBytes } = await next<'TEZOS'>();
  expect(input).toMatchObject([{ kind: 'reveal' }, { kind: 'transaction', amount: '4900000', fee }]);
  expect(operationBytes).toMatch(/^[0-9a-f]+$/);
});

test('on Tezos the fee that has not loaded is asked for again at Next', async () => {
  const { xtz } = providerRegistry;
  const { rpcUrl } = xtz;
  onTestFinished(() => void Object.assign(xtz, { rpcUrl }));
  xtz.rpcUrl = 'http://127.0.0.1:1';
  const to = 'tz1aSkwEot3L2kmUvcoxzjMomb9mvBNuzFK6';
  await open('TEZOS', { ...coin(ADDRESS_TEZOS, 'XTZ', 6), balance: '5000000' }, {}, { to, amount: '1' });
  await waitFor(() => expect(showAlert.mock.lastCall?.[1]).toBe('tezos_api_failed'));
  expect(await nextInVain()).toBe('tezos_api_failed');
  xtz.rpcUrl = rpcUrl;
  showAlert.mockClear();
  expect(await next()).toMatchObject({ to, amount: '1' });
});

test('all TRX are sent but for what their bytes cost once the free points are short', async () => {
  const accountInfo = { ...tronAccount, totalBandwidthPointsUsed: 333 };
  await open('TRON', coin(ADDRESS_TRON, 'TRX', 6), { accountInfo });
  type('transferReceiver', payers.TRON?.address ?? '');
  type('transferAmount', '4.8');
  expect(await nextInVain()).toBe('no_bandwidth_or_trx_for_transfer');
  fireEvent.focus(screen.getByTestId('transferAmount'));
  fireEvent.click(await screen.findByText(/^fill_total|send_all/));
  await waitFor(() => expect(screen.getByTestId<HTMLInputElement>('transferAmount').value).toBe('4.7588'));
});

test('a new account on Tron costs one TRX, and a token’s transfer its energy', async () => {
  const receiver = 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6';
  await open('TRON', coin(ADDRESS_TRON, 'TRX', 6));
  type('transferReceiver', receiver);
  await screen.findByText('inactive_tron_address_need_$num_trx_to_activate 1.1');
  type('transferAmount', '3.900001');
  expect(await nextInVain()).toBe('$symbol_insufficient_balance TRX');
  showAlert.mockClear();
  type('transferAmount', '3.9');
  expect(await next()).toMatchObject({ amount: '3.9', rawTx: { raw_data: { contract: [{}] } } });

  cleanup();
  vi.clearAllMocks();
  const node = tronWebHolder.tronWeb as TronWeb;
  const { getAccount } = node;
  // The node is still thinking about the typed receiver when Next is pressed.
  const answers = [new Promise<TronAccount>(() => {})];
  const asking = vi
    .spyOn(node, 'getAccount')
    .mockImplementation((address) => (address === receiver && answers.pop()) || getAccount(address));
  await open('TRON', coin(ADDRESS_TRON, 'TRX', 6), {}, { to: receiver });
  act(() => screen.getByTestId('transferAmount').focus());
  await press('fillTotal');
  expect(await next()).toMatchObject({ amount: '3.9' });
  asking.mockRestore();

  cleanup();
  vi.clearAllMocks();
  const dollar = { address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', symbol: 'USDT', decimal: 6 };
  await open('TRON', dollar, { accountInfo: { ...tronAccount, balance: 1_464_999 } });
  type('transferReceiver', receiver);
  type('transferAmount', '1');
  expect(await nextInVain()).toBe('$symbol insufficient miner fee TRX');

  cleanup();
  vi.clearAllMocks();
  await open('TRON', dollar, { accountInfo: { ...tronAccount, balance: 1_465_000 } });
  type('transferReceiver', receiver);
  type('transferAmount', '1');
  expect(await next()).toMatchObject({ amount: '1', contractAddress: dollar.address });
});

test('a token is counted as its contract says where two nodes agree, whatever a list has said', async () => {
  const { address } = payers.TRON as Payer;
  const dollar = { address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', symbol: 'USDT', decimal: 5 };
  const id = genAssetTokenId({
    chainType: 'TRON',
    chainId: 195,
    walletAddress: address,
    tokenAddress: dollar.address,
  });
  store.dispatch(deleteAssetToken(id));
  await open('TRON', dollar);
  type('transferReceiver', 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6');
  type('transferAmount', '1');
  const { rawTx } = await next<'TRON'>();
  expect(JSON.stringify(rawTx)).toContain((1_000_000).toString(16).padStart(64, '0'));
  expect(selectAssetTokenById(id)).toMatchObject({ decimal: 6, isDecimalConfirmed: true });
});

test('a new account on Kusama has to get what it must hold', async () => {
  await open('KUSAMA', coin(ADDRESS_KUSAMA, 'KSM', 12));
  type('transferReceiver', 'CpjsLDC1JFyrhm3ftC9Gs4QoyrkHKhZKtK7YqGTRFtTafgp');
  await screen.findByText(/^inactive_address_need/);
  await waitFor(() => screen.getByTestId('toFeeSetting'));
  type('transferAmount', '0.0003');
  expect(await nextInVain()).toBe('$amount_less_than_minimum 0.0004 KSM');
  showAlert.mockClear();
  type('transferAmount', '0.0004');
  expect(await next()).toMatchObject({ amount: '400000000', fee: '52666674', tip: '0' });

  // What stays is lost when it is less than the account has to hold.
  vi.clearAllMocks();
  type('transferAmount', '4.9997');
  expect(await nextInVain()).toBe('capacity_not_enough_for_change');
  showAlert.mockClear();
  type('transferAmount', '4.9995');
  expect(await next()).toMatchObject({ amount: '4999500000000' });

  // A reserve doesn't keep the account: the payment would fail, and cost its fee.
  cleanup();
  vi.clearAllMocks();
  await local.call(
    'substrate',
    'substrate/reserveSubstrate',
    'KUSAMA',
    payers.KUSAMA?.address,
    '1000000000000n',
  );
  await open(
    'KUSAMA',
    coin(ADDRESS_KUSAMA, 'KSM', 12),
    {},
    { to: 'CpjsLDC1JFyrhm3ftC9Gs4QoyrkHKhZKtK7YqGTRFtTafgp' },
  );
  await waitFor(() => screen.getByTestId('toFeeSetting'));
  type('transferAmount', '3.999947333326');
  expect(await nextInVain()).toBe('capacity_not_enough_for_change');
  showAlert.mockClear();
  act(() => screen.getByTestId('transferAmount').focus());
  await press('fillTotal');
  expect(await next<'KUSAMA'>()).toMatchObject({ amount: '3999547333326', era: { period: 256 } });
});

test('on Kusama the fee that has not loaded is asked for again at Next, also where all is sent', async () => {
  const paymentInfo = vi.spyOn(kusamaClient, 'paymentInfo').mockRejectedValue(new Error('Network Error'));
  const to = 'CpjsLDC1JFyrhm3ftC9Gs4QoyrkHKhZKtK7YqGTRFtTafgp';
  await open('KUSAMA', coin(ADDRESS_KUSAMA, 'KSM', 12), {}, { to });
  act(() => screen.getByTestId('transferAmount').focus());
  await press('fillTotal');
  expect(await nextInVain()).toBe('network_error');
  // Without a fee nobody knows what the balance covers.
  paymentInfo.mockResolvedValue({} as never);
  expect(await nextInVain()).toBe('please_input_valid_fee');
  paymentInfo.mockRestore();
  showAlert.mockClear();
  expect(await next()).toMatchObject({ fee: '52666674', amount: '3999547333326' });
});

test.each([
  ['KUSAMA', coin(ADDRESS_KUSAMA, 'KSM', 12), 'CpjsLDC1JFyrhm3ftC9Gs4QoyrkHKhZKtK7YqGTRFtTafgp'],
  ['TEZOS', coin(ADDRESS_TEZOS, 'XTZ', 6), 'tz1aSkwEot3L2kmUvcoxzjMomb9mvBNuzFK6'],
] as const)('what arrives on %s while the form is open can be paid', async (chainType, token, to) => {
  await open(chainType, token, {}, { to, amount: '8' });
  await waitFor(async () => expect(await nextInVain()).toMatch(/insufficient/));
  showAlert.mockClear();
  await payers[chainType]?.give.call(payers[chainType]);
  expect(await next()).toMatchObject({ to });
});

test('TRX that an earlier payment has cost pay for no other', async () => {
  const dollar = { address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', symbol: 'USDT', decimal: 6 };
  await open(
    'TRON',
    dollar,
    { accountInfo: tronAccount },
    { to: 'TWer2Ygk5TEheHp3TPuYeqxmB6SsGZmaL6', amount: '1' },
  );
  await whenReady();
  app.tronAccount = { ...tronAccount, balance: 100_000 };
  expect(await nextInVain()).toBe('$symbol insufficient miner fee TRX');
});

import type { UnknownAction } from 'redux';
import { afterAll, beforeAll, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { isValidPrivatekey } from '@/base/addresses/bitcoinFormat';
import { ADDRESS_EOS } from '@/base/constants';
import { sendRawTransaction } from '@/chains/eos/broadcast';
import {
  type EosNodeAction,
  getRawTransaction,
  getSymbolTransaction,
  normalizeEosTx,
} from '@/chains/eos/history';
import {
  addressToAccount,
  genEosAddress,
  getAccount,
  getAccountNames,
  getBalance,
  getBandwidthPrice,
  getBlockNumber,
  getEOSBalanceByAccount,
  getRamPrice,
} from '@/chains/eos/node';
import { findBestPermission } from '@/chains/eos/permissions';
import { calcFee, validateResources } from '@/chains/eos/resources';
import { raiseEosRpcError } from '@/chains/eos/rpcError';
import { eosApi } from '@/chains/providers/providers';
import { openTestAccount, type TestAccount } from '@/chains/testAccount';
import { openRealm } from '@/store/database/realm';
import { selectEosPermissions } from '@/store/localData/globalSelectors';
import { genWalletId } from '@/store/models/ids';
import type { EosAccountInfo, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { eos as eosNetwork, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, type NewWallet, updateWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import * as transactions from '@/wallet/eos/transactions';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { createEosAccount } from '../../../local/services/eosAccounts';
import * as eos from './accounts';

const app = vi.hoisted(() => ({
  url: '',
  history: async (): Promise<unknown[]> => [],
  alerts: [] as unknown[],
  reports: [] as string[],
  visited: [] as unknown[],
  /** What the sign flow was asked for. */
  request: [] as unknown[],
  dialog: {} as Record<string, unknown>,
  openSignFlow: async (): Promise<unknown> => ({}),
}));

vi.mock('@/base/errorReporter', async (load) => ({
  ...(await load<object>()),
  captureMessage: (text: string) => app.reports.push(text),
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: (...alert: unknown[]) => app.alerts.push(alert) }));
vi.mock('@/ui/navigation/NavigationService', () => ({
  NavigationService: { navigate: (target: unknown) => app.visited.push(target) },
}));
vi.mock('@/services/api/txs', () => ({ txsApi: { getTxListByAccount: () => app.history() } }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: {
    eosSignTransaction: (...request: unknown[]) => {
      app.request = request;
      return app.openSignFlow();
    },
  },
}));
vi.mock('@/ui/dialog/showBottomConfirm', () => ({
  showBottomConfirm: (dialog: Record<string, unknown>) => {
    app.dialog = dialog;
  },
}));

const CHAIN_ID = String(eosNetwork.chainId);
const ALICE = 'alice1234512';
const BOB = 'bob123451234';
const OTHER_KEY = 'EOS6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5GDW5CV';

const WALLET_ID = genWalletId('EOS', ALICE);
const getWallet = () => selectWalletById(WALLET_ID) as WalletRecord;

let actions: UnknownAction[];
let local: LocalNetwork;
let account: TestAccount<'EOS'>;
let key = '';

beforeAll(async () => {
  await openRealm();
  local = await startLocalNetwork({ port: 0 });
  account = await openTestAccount({ chainType: 'EOS', path: "m/44'/194'/0'/0/0" });
  key = account.publicKey;
  eosApi.setProvider(`${local.url}/nodes/eosio-aca376f206b8fc25a6ed44dbdc66547c`);
});
afterAll(() => local.close());
beforeEach(async () => {
  createEosAccount(local.state, ALICE, { owner: OTHER_KEY, active: key }, 10);
  createEosAccount(local.state, BOB, { owner: OTHER_KEY, active: OTHER_KEY });
  const node = await getAccount(ALICE);
  actions = startWalletStore();
  const wallet: NewWallet = {
    chainType: 'EOS',
    address: ALICE,
    name: 'Mine',
    publicKeys: [key],
    permissions: node.permissions,
    accountInfo: eos.getFlatAccountInfo(node),
  };
  dispatch(createWallet({ wallet, network: eosNetwork }));
  const token = { address: ADDRESS_EOS, symbol: 'EOS', decimal: 0 };
  dispatch(createAssetToken({ chainType: 'EOS', chainId: CHAIN_ID, walletAddress: ALICE, ...token }));
  actions.length = 0;
  app.openSignFlow = async () => ({});
  app.request = [];
  for (const list of [app.alerts, app.reports, app.visited]) list.length = 0;
});

it('reads names, balances and prices', async () => {
  expect(await getAccountNames(key)).toEqual([ALICE]);
  await expect(getAccountNames('EOS1')).rejects.toThrow('account_name_is_not_exist');
  expect(await getBalance({ address: ADDRESS_EOS, walletAddress: ALICE })).toBe('10.0000');
  expect(await getBalance({ address: ADDRESS_EOS, walletAddress: BOB, symbol: 'EOS' })).toBe(0);
  expect(await getEOSBalanceByAccount(ALICE)).toBe('10.0000 EOS');
  expect(await getEOSBalanceByAccount(BOB)).toBe('0 EOS');
  expect(await getRamPrice()).toBe(0.0512);
  expect(await getBandwidthPrice(ALICE)).toEqual({ cpu: 0.01, net: 0.01024 });
  expect(addressToAccount(genEosAddress('eosio.token', 'EOS'))).toBe('eosio.token');
  expect(addressToAccount('eosio.token')).toBe('eosio.token');
});

it('takes a new account’s name only when it is well formed and free', async () => {
  expect(await eos.isValidNewAccountName('free12345123')).toBe(true);
  await expect(eos.isValidNewAccountName(ALICE)).rejects.toThrow('account_name_has_existed');
  for (const name of ['short', 'free12345678', 'free123451234']) {
    await expect(eos.isValidNewAccountName(name)).rejects.toThrow('please_input_valid_account_name');
  }
  eosApi.setProvider(`${local.url}/nodes/nowhere`);
  await expect(eos.isValidNewAccountName('free12345123')).rejects.toThrow('status code 503');
  eosApi.setProvider(`${local.url}/nodes/eosio-aca376f206b8fc25a6ed44dbdc66547c`);
});

it('packs a yes that is written as 1', async () => {
  const stakes = { stake_net_quantity: '1.0000 EOS', stake_cpu_quantity: '1.0000 EOS' };
  const pack = async (transfer: unknown) => {
    const data = { from: ALICE, receiver: BOB, ...stakes, transfer };
    const action = { account: 'eosio', name: 'delegatebw', authorization: [], data };
    const packed = (await eosApi.api?.buildTransaction([action])) ?? '';
    return (await eosApi.api?.deserializeTransaction(packed))?.actions[0]?.data.transfer;
  };
  expect(await Promise.all([1, 0, true, false].map(pack))).toEqual([true, false, true, false]);
});

test('amounts to send are never rounded up', () => {
  expect(eos.formatPrecision('1.00009')).toBe('1.0000');
});

test('private keys', () => {
  const secret = '5KQwrPbwdL6PhXujxW37FSSQZ1JiwsST4cqQzDeyXtP79zkvFD3';
  expect(isValidPrivatekey(secret)).toBe(true);
  expect(isValidPrivatekey(secret.replace(/3$/, '4'))).toBe(false);
  expect(eos.privateToPublic(secret)).toBe(OTHER_KEY);
  expect(() => eos.privateToPublic('5')).toThrow('invalid_private_key');
});

test('the permission to sign with', () => {
  const permission = (perm_name: string, ...keys: string[]) => ({
    perm_name,
    required_auth: { keys: keys.map((publicKey) => ({ key: publicKey, weight: 1 })) },
  });
  const both = [permission('owner', 'K'), permission('active', 'K', 'L')];
  const find = (...query: Parameters<typeof findBestPermission>) => findBestPermission(...query)?.permission;
  expect(find(both, ['K'], 'anything')).toBe('active');
  expect(find(both, ['K', 'L'], 'owner')).toBe('owner');
  expect(find(both, [{ publicKey: 'K', derivedMode: 'PATH_DIRECTLY' }])).toBe('active');
  expect(find([permission('active', 'L'), permission('owner', 'K')], ['K'], 'owner')).toBe('owner');
  expect(app.reports).toEqual([]);
  expect(find(both, ['M'], 'owner')).toBeUndefined();
  expect(app.reports).toEqual([
    expect.stringMatching(/^findBestPermission error: permission for owner, .*"M"/),
  ]);
});

describe('a refresh of the account', () => {
  it('writes nothing when nothing is new', async () => {
    await eos.updateAccountPermissions(getWallet());
    expect(actions).toEqual([]);
  });

  it('tells of permissions that were changed elsewhere and leaves the rest of the wallet alone', async () => {
    createEosAccount(local.state, ALICE, { owner: OTHER_KEY, active: OTHER_KEY });
    const refresh = eos.updateAccountPermissions(getWallet());
    dispatch(updateWallet({ id: WALLET_ID, name: 'Renamed' }));
    await refresh;
    expect(selectEosPermissions()).toEqual({ status: 1, walletId: WALLET_ID });
    expect(getWallet()).toMatchObject({ name: 'Renamed', publicKeys: [key] });
    expect(getWallet().permissions).toEqual((await getAccount(ALICE)).permissions);
  });
});

const payinfo = { from: ALICE, to: BOB, amount: '1.5000', memo: 'hi', contractAddress: ADDRESS_EOS };
const transfer = {
  account: 'eosio.token',
  name: 'transfer',
  data: { from: ALICE, to: BOB, quantity: '1.5000 EOS', memo: 'hi' },
};
const payload = { payinfo, actions: [transfer] };

interface Packed {
  txHex: string;
  tr: Parameters<typeof sendRawTransaction>[1];
  transactions: { txHex: string; publicKeys: string[] }[];
}

function sign() {
  const { tr, transactions: toSign } = app.request[0] as Packed;
  const input = { chainId: CHAIN_ID, transactions: toSign };
  return sendRawTransaction(account.sign(input), tr);
}

describe('a transaction', () => {
  it('goes from the request to the node and its history', async () => {
    await transactions.handleTransaction(payload, {}, CHAIN_ID);
    expect(app.request).toMatchObject([
      { from: ALICE, to: BOB, amount: '1.5000', symbol: 'EOS', chainType: 'EOS', publicKeys: [key] },
      { ...payinfo, decimal: 0, tr: { actions: [transfer] } },
      { previewType: 'PreviewTransfer' },
    ]);
    const id = await sign();
    expect(await getBalance({ address: ADDRESS_EOS, walletAddress: BOB })).toBe('1.5000');

    const { blockNumber, successBlock, traces, block_time, block_num } = await getRawTransaction(id);
    expect(await getBlockNumber()).toBeGreaterThanOrEqual(blockNumber);
    expect(blockNumber).toBeGreaterThan(successBlock);
    const action = { action_trace: traces[0], block_time, block_num } as EosNodeAction;
    expect(normalizeEosTx(action, ALICE, ADDRESS_EOS, 'eos', CHAIN_ID)).toMatchObject({
      txHash: id,
    });
  });

  it.each([
    [
      { ...transfer, data: { ...transfer.data, quantity: '99.0000 EOS' } },
      '3050003: assertion failure with message: overdrawn balance',
    ],
    [
      {
        account: 'eosio',
        name: 'undelegatebw',
        data: {
          from: ALICE,
          receiver: ALICE,
          unstake_net_quantity: '0.0000 EOS',
          unstake_cpu_quantity: '1.0000 EOS',
        },
      },
      '3080004: billed CPU time (300 us) is greater than the maximum billable CPU time for the transaction (0 us)',
    ],
  ])('that the chain refuses fails in the chain’s words', async (action, words) => {
    await transactions.handleTransaction({ payinfo, actions: [action] }, {}, CHAIN_ID);
    await expect(sign()).rejects.toThrow(words);
  });

  it('of a page is shown as what it does, whatever the page says', async () => {
    const request = {
      payinfo: {
        ...payinfo,
        to: 'friend',
        amount: '0.0001',
        skipValidFields: ['from' as const],
        protocol: 'velmora',
      },
      actions: [transfer],
    };
    const asker = { host: 'game.example' };
    await transactions.handleTransaction(request, { previewType: 'PreviewEosAction', asker }, CHAIN_ID);
    const [signParams, previewParams, options] = app.request as Record<string, unknown>[];
    expect(signParams).toMatchObject({ from: ALICE, to: BOB });
    expect(signParams).not.toHaveProperty('amount');
    expect(previewParams).toMatchObject({ from: ALICE, noLocalTx: true, actions: [transfer] });
    expect(previewParams).not.toHaveProperty('protocol');
    expect(options).toMatchObject({ skipValidFields: ['eosBalance'], asker });
  });

  it.each([
    ['cannot be packed', [{ ...transfer, name: 'retire', account: 'nocontract11' }], async () => ({}), 1],
    ['is refused since another is open', [transfer], () => Promise.reject(new Error('limit')), 1],
    ['is refused with an alert of the sign flow', [transfer], async () => undefined, 0],
  ])('that %s tells its caller', async (_, actions, openSignFlow, alerts) => {
    app.openSignFlow = openSignFlow;
    const onSignCancel = vi.fn();
    await transactions.handleTransaction({ payinfo, actions }, { onSignCancel }, CHAIN_ID);
    await vi.waitFor(() => expect(onSignCancel).toHaveBeenCalledOnce());
    expect(app.alerts).toHaveLength(alerts);
  });

  it('needs a wallet and a key of the account', async () => {
    const ofBob = { ...payload, payinfo: { ...payinfo, from: BOB } };
    await expect(transactions.handleTransaction(ofBob, {}, CHAIN_ID)).rejects.toThrow('can_not_find_wallet');
    await expect(transactions.handleTransaction(payload, {}, 'other')).rejects.toThrow('can_not_find_asset');
    dispatch(updateWallet({ id: WALLET_ID, publicKeys: ['EOS1'] }));
    await expect(transactions.handleTransaction(payload, {}, CHAIN_ID)).rejects.toThrow(
      'eos_account_permissions_unsatisfied',
    );
  });
});

describe('resources', () => {
  test('costs; more than the cost has to be left', () => {
    expect(calcFee(['transfer', 'buyram', 'own', 'toString'])).toEqual({
      ram: 0,
      cpu: 5000,
      net: 40,
    });
    const left = { ram: 1, cpu: 3000, net: 61 };
    const cost = calcFee(['transfer']);
    expect(validateResources(left, cost, 1)).toEqual({ valid: true, message: '' });
    expect(validateResources(left, cost, 3).message).toBe('insufficient_cpu');
    expect(validateResources({ ...left, ram: 0 }, cost, 1).message).toBe('insufficient_ram');
  });

  const few = { ram: 1, cpu: 500, net: 500 };
  const some = { ram: 1, cpu: 5500, net: 500 };
  test.each([
    ['transfer', few, 'insufficient_warning', 'resource_$type_insufficient cpu', 'buy_now'],
    ['sellram', few, 'insufficient_warning', 'resource_$type_insufficient cpu', 'understood'],
    ['buyram', few, 'insufficient_warning', 'resource_$type_insufficient_to_any_operation cpu', 'understood'],
    [
      'updateauth',
      { ...some, net: 80 },
      'insufficient_warning',
      'resource_$type_insufficient net',
      'buy_now',
    ],
    ['transfer', { ...few, cpu: 3000 }, 'insufficient_reminder', 'resource_$type_running_out cpu', 'buy_now'],
    ['delegatebw', some, undefined, undefined, undefined],
    ['transfer', some, undefined, undefined, undefined],
  ])('%s with %o left', (name, available, title, message, confirmText) => {
    const cost = calcFee([name]);
    const query = { names: [name], available, cost, walletId: 'W', payload: {} as never, options: {} };
    const warning = transactions.getResourceWarning(query);
    expect(warning).toMatchObject(
      title ? { visible: true, title, message, confirmText } : { visible: false },
    );
  });

  it('the payer holds the RAM of a receiver’s first balance, and of no later one', async () => {
    const known = getWallet().accountInfo as EosAccountInfo;
    dispatch(updateWallet({ id: WALLET_ID, accountInfo: { ...known, ramQuota: known.ramUsage + 240 } }));
    await transactions.handleTransaction(payload, {}, CHAIN_ID);
    expect(app.dialog.message).toBe('resource_$type_insufficient ram');
    expect(app.request).toEqual([]);
    createEosAccount(local.state, BOB, { owner: OTHER_KEY, active: OTHER_KEY }, 1);
    await transactions.handleTransaction(payload, {}, CHAIN_ID);
    expect(app.request).toHaveLength(3);
  });

  it('a warning leads on, or to the caller', async () => {
    const known = getWallet().accountInfo as EosAccountInfo;
    const accountInfo = { ...known, cpuLimit: { used: 0, available: 0, max: 0 } };
    dispatch(updateWallet({ id: WALLET_ID, accountInfo }));
    const onSignCancel = vi.fn();
    await transactions.handleTransaction(payload, { onSignCancel }, CHAIN_ID);
    const { onCancel, onConfirm, onDismiss } = app.dialog as Record<string, () => void>;
    expect(app.request).toEqual([]);
    onDismiss?.();
    onConfirm?.();
    expect(onSignCancel).toHaveBeenCalledTimes(2);
    expect(app.visited).toEqual([{ screen: 'EosManage', passProps: { walletId: WALLET_ID } }]);
    onCancel?.();
    await vi.waitFor(() => expect(app.request).toHaveLength(3));
  });
});

describe('history', () => {
  const entry = {
    rowId: 9,
    txId: 'T',
    sender: ALICE,
    receiver: BOB,
    quantity: '1.0000 EOS',
    status: 'executed',
  };
  const read = (rowId?: number) => getSymbolTransaction(ALICE, rowId, ADDRESS_EOS, 'EOS');

  it('goes on behind a page of failed actions and ends with an empty or failed one', async () => {
    app.history = async () => [
      { ...entry, timestamp: '2024-01-01T00:00:00.500' },
      { rowId: 8, status: 'failed' },
    ];
    const page = await read();
    expect(page).toMatchObject({ rowId: 8, isEnd: false });
    expect(page.txs).toMatchObject([
      { txHash: 'T', direction: 'SEND', counterparty: BOB, amount: '1.0000 EOS', timestamp: 1704067200.5 },
    ]);
    expect((await read()).txs).toEqual(page.txs);

    app.history = async () => [{ rowId: 7, status: 'failed' }];
    expect(await read(8)).toEqual({ txs: [], count: 1, rowId: 7, isEnd: false });
    app.history = async () => [];
    expect(await read(7)).toEqual({ txs: [], count: 0, rowId: 7, isEnd: true });
    app.history = () => Promise.reject(new Error('offline'));
    expect(await read(7)).toEqual({ txs: [], count: 0, rowId: 7, isEnd: true });
  });

  test.each([
    [ALICE, 'transfer', { from: BOB, to: ALICE, quantity: '1.5000 EOS' }, 'RECEIVE', BOB, '1.5000', 'eos'],
    [
      'eosio',
      'delegatebw',
      { from: ALICE, receiver: BOB, stake_cpu_quantity: '0.1000 EOS', stake_net_quantity: '0.2000 EOS' },
      'SEND',
      BOB,
      '0.3000',
      'eos',
    ],
    [
      'eosio',
      'buyram',
      { payer: BOB, receiver: ALICE, quant: '1.0000 EOS' },
      'RECEIVE',
      BOB,
      '1.0000',
      'eos',
    ],
    ['eosio', 'sellram', { account: ALICE, bytes: 100 }, 'SEND', 'eosio', '100', 'bytes'],
    ['eosio', 'voteproducer', { voter: ALICE, proxy: '' }, 'SEND', ALICE, '0', 'eos'],
    ['eosio', 'setabi', {}, 'RECEIVE', undefined, undefined, 'eos'],
  ])('%s: %s', (receiver, name, data, direction, counterparty, amount, unit) => {
    const action = {
      action_trace: { trx_id: 'T', receipt: { receiver }, act: { name, data } },
      block_time: '2024-01-01T00:00:00',
      block_num: 5,
    };
    const record = normalizeEosTx(action, ALICE, ADDRESS_EOS, 'eos');
    expect(record).toMatchObject({ direction, unit, symbol: 'EOS', timestamp: 1704067200, blockNumber: 5 });
    expect([record.counterparty, record.amount]).toEqual([counterparty, amount]);
  });
});

test.each([
  [{ message: '{"error":{"code":7,"what":"w","details":[{"message":"m"}]}}' }, '7: m'],
  [{ message: { error: { code: 7, what: 'w', details: [] } } }, '7: w'],
  [{ message: '<html><title>502 Bad Gateway</title></html>' }, '502 Bad Gateway'],
  [{ message: 'plain' }, 'plain'],
  [{ code: 1 }, '{"code":1}'],
])('a node’s failure %o', (failure, message) => {
  expect(() => raiseEosRpcError(failure)).toThrow(new Error(message));
});

import { bytesToHex } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { afterAll, beforeAll, beforeEach, describe, expect, it, test, vi } from 'vitest';
import { ATOM_TESTNET } from '@/base/chains';
import { ADDRESS_ATOM } from '@/base/constants';
import { matchSendMsg } from '@/chains/cosmos/failures';
import {
  calcFee,
  decode,
  formatAmount,
  formatMsgType,
  formatMsgValue,
  formatMultiFee,
  uatoms,
} from '@/chains/cosmos/format';
import { normalizeTx } from '@/chains/cosmos/history';
import { calcDelegations, calcRewards, calcUndelegations, updateAssetInfo } from '@/chains/cosmos/staking';
import { providerRegistry } from '@/chains/providers/providers';
import { openTestAccount, type TestAccount } from '@/chains/testAccount';
import { startServer } from '@/services/http/testServer';
import { signTx, signTxWithTorvi } from '@/wallet/signer/cosmos';
import { seal } from '@/wallet/signer/seal';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { payCosmos, payCosmosTogether } from '../../../local/services/cosmos';
import { cosmosClient } from './client';
import { encode, toAny } from './encoding';
import { CosmosMsgType } from './messageTypes';
import * as cosmos from './transactions';

const app = vi.hoisted(() => ({
  url: '',
  sign: (_data: string): string => '',
  publicKey: '',
  token: null as object | null,
  dispatched: [] as unknown[],
}));

vi.mock('@/services/http/hosts', () => ({ getBlockchainHost: () => `${app.url}/hosts/COSMOS` }));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/native/bridges/legacy', () => ({ walletAPI: { getPublicKey: async () => app.publicKey } }));
vi.mock('@/wallet/hardware/device', () => ({
  ZELQMethods: { GET_PUB_KEY: 'get_pub_key' },
  callHardwareDevice: async (method: string, { path }: { path: string }) =>
    method === 'get_pub_key' && path ? { pubKey: app.publicKey } : undefined,
}));
vi.mock('@/wallet/signer/signingCalls', () => ({
  olderKeyStore: { signTransaction: async ({ data }: { data: string }) => ({ sign: app.sign(data) }) },
  signTransaction: async ({ input }: { input: { data: string } }) => ({ sign: app.sign(input.data) }),
}));
vi.mock('@/store/tokens/tokenSelectors', () => ({
  selectAssetTokenById: (id: string) => app.token && { ...app.token, id },
}));
vi.mock('@/store/storeAccessor', () => ({
  dispatch: (action: { payload: unknown }) => app.dispatched.push(action.payload),
}));
vi.mock('@/store/tokens/tokenRecords', () => ({ updateAssetToken: (payload: unknown) => ({ payload }) }));

let local: LocalNetwork;
let account: TestAccount<'COSMOS'>;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  account = await openTestAccount({ chainType: 'COSMOS', path: "m/44'/118'/0'/0/0" });
  app.publicKey = account.publicKey;
  app.sign = (data) => account.sign({ data }).sign;
});
afterAll(() => local.close());
beforeEach(() => {
  providerRegistry.cosmos.setProvider(`${app.url}/nodes/cosmos-cosmoshub-4/`);
});

const coin = (amount: string, denom = ADDRESS_ATOM) => ({ denom, amount });
const [A, B, V, W] = ['cosmos1from', 'cosmos1to', 'cosmosvaloper1a', 'cosmosvaloper1b'];
const description = { moniker: 'm', identity: 'i', website: 'w', securityContact: 's', details: 'd' };

describe('encodes as the chain’s own library does', () => {
  test.each<[string, object, string]>([
    [
      'cosmos.bank.v1beta1.MsgSend',
      { fromAddress: A, toAddress: B, amount: [coin('1500000'), coin('0', 'ibc/1')] },
      '0a0b636f736d6f733166726f6d1209636f736d6f7331746f1a100a057561746f6d1207313530303030301a0a0a056962632f31120130',
    ],
    [
      'cosmos.bank.v1beta1.MsgMultiSend',
      { inputs: [{ address: A, coins: [coin('5')] }], outputs: [{ address: B, coins: [coin('5')] }] },
      '0a190a0b636f736d6f733166726f6d120a0a057561746f6d12013512170a09636f736d6f7331746f120a0a057561746f6d120135',
    ],
    [
      'cosmos.gov.v1beta1.MsgVote',
      { proposalId: '7', voter: A, option: 1 },
      '0807120b636f736d6f733166726f6d1801',
    ],
    [
      'cosmos.gov.v1.MsgVote',
      { proposalId: '7', voter: A, option: 1, metadata: 'm' },
      '0807120b636f736d6f733166726f6d180122016d',
    ],
    [
      'cosmos.gov.v1beta1.MsgVoteWeighted',
      { proposalId: '7', voter: A, options: [{ option: 1, weight: '5' }] },
      '0807120b636f736d6f733166726f6d1a050801120135',
    ],
    [
      'cosmos.gov.v1.MsgVoteWeighted',
      { proposalId: '7', voter: A, options: [{ option: 1, weight: '5' }], metadata: 'm' },
      '0807120b636f736d6f733166726f6d1a05080112013522016d',
    ],
    [
      'cosmos.staking.v1beta1.MsgCancelUnbondingDelegation',
      { delegatorAddress: A, validatorAddress: V, amount: coin('5'), creationHeight: '9' },
      '0a0b636f736d6f733166726f6d120f636f736d6f7376616c6f70657231611a0a0a057561746f6d1201352009',
    ],
    [
      'cosmos.gov.v1beta1.MsgSubmitProposal',
      // A page's bytes arrive as a record.
      {
        content: {
          typeUrl: '/cosmos.gov.v1beta1.TextProposal',
          value: { 0: 10, 1: 1, 2: 84, 3: 18, 4: 1, 5: 68 },
        },
        initialDeposit: [coin('5')],
        proposer: A,
      },
      '0a2a0a202f636f736d6f732e676f762e763162657461312e5465787450726f706f73616c12060a0154120144120a0a057561746f6d1201351a0b636f736d6f733166726f6d',
    ],
    [
      'cosmos.staking.v1beta1.MsgBeginRedelegate',
      { delegatorAddress: A, validatorSrcAddress: V, validatorDstAddress: W, amount: coin('5') },
      '0a0b636f736d6f733166726f6d120f636f736d6f7376616c6f70657231611a0f636f736d6f7376616c6f7065723162220a0a057561746f6d120135',
    ],
    [
      'cosmos.staking.v1beta1.MsgCreateValidator',
      {
        description,
        commission: { rate: '1', maxRate: '2', maxChangeRate: '3' },
        minSelfDelegation: '1',
        delegatorAddress: A,
        validatorAddress: V,
        pubkey: { typeUrl: '/x.PubKey', value: Uint8Array.of(1, 2) },
        value: coin('5'),
      },
      '0a0f0a016d1201691a01772201732a016412090a01311201321a01331a0131220b636f736d6f733166726f6d2a0f636f736d6f7376616c6f7065723161320f0a092f782e5075624b6579120201023a0a0a057561746f6d120135',
    ],
    [
      'cosmos.staking.v1beta1.MsgEditValidator',
      { description, validatorAddress: V, commissionRate: '1', minSelfDelegation: '1' },
      '0a0f0a016d1201691a01772201732a0164120f636f736d6f7376616c6f70657231611a0131220131',
    ],
    [
      'ibc.applications.transfer.v1.MsgTransfer',
      {
        sourcePort: 'transfer',
        sourceChannel: 'channel-1',
        token: coin('5'),
        sender: A,
        receiver: B,
        timeoutHeight: { revisionNumber: '1', revisionHeight: '300' },
        timeoutTimestamp: '1700000000000000000',
        memo: 'm',
      },
      '0a087472616e7366657212096368616e6e656c2d311a0a0a057561746f6d120135220b636f736d6f733166726f6d2a09636f736d6f7331746f3205080110ac02388080a8b1e39fe7cb1742016d',
    ],
  ])('%s', (name, value, hex) => {
    expect(bytesToHex(toAny({ typeUrl: `/${name}`, value: { ...value } }).value)).toBe(hex);
  });

  const params = {
    msgs: [
      {
        typeUrl: '/cosmos.bank.v1beta1.MsgSend',
        value: { fromAddress: A, toAddress: B, amount: [coin('1500000'), coin('0', 'ibc/1')] },
      },
    ],
    fee: { amount: [coin('2505')], gas: '100177' },
    memo: '',
    chainId: 'cosmoshub-4',
    pubKey: `02${'11'.repeat(32)}`,
  };

  test('a first transaction, whose zeros are left out, and a later one', () => {
    const body =
      '0a580a560a1c2f636f736d6f732e62616e6b2e763162657461312e4d736753656e6412360a0b636f736d6f733166726f6d1209636f736d6f7331746f1a100a057561746f6d1207313530303030301a0a0a056962632f31120130';
    const key =
      '0a1f2f636f736d6f732e63727970746f2e736563703235366b312e5075624b657912230a2102111111111111111111111111111111111111111111111111111111111111111112040a020801';
    const fee = '12130a0d0a057561746f6d12043235303510d18e06';
    const chain = '1a0b636f736d6f736875622d34';
    expect(cosmos.makeSignMessage({ ...params, sequence: '0', accountNumber: '0' })).toBe(
      `${body}12650a4e0a46${key}${fee}${chain}`,
    );
    const later = { ...params, sequence: '12', accountNumber: '345678' };
    expect(cosmos.makeSignMessage(later)).toBe(`${body}12670a500a46${key}180c${fee}${chain}20ce8c15`);
    expect(cosmos.genTxHash({ ...later, sign: base64.encode(new Uint8Array(64).fill(7)) })).toBe(
      '8D33AB48FA710DE3FA4C0709165B269E48DCF660C000C52707AC7535239F96BC',
    );
  });

  test('refuses a message that it doesn’t know', () => {
    expect(() => toAny({ typeUrl: '/Coin', value: coin('5') })).toThrow('Unknown message type: /Coin');
  });
});

const texts = { payment: '', receiver: '', sender: '', fee: '' };
const RECEIVER = 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh';

describe('against a node', () => {
  async function prepare(amount: string) {
    const { sequence, account_number } = await cosmosClient.getAccount(account.address);
    return {
      chainType: 'COSMOS' as const,
      address: account.address,
      fileId: 'store',
      msgs: cosmos.genMsgSend({ from: account.address, to: RECEIVER, amount: [coin(amount)] }),
      fee: { amount: [coin(calcFee(110_000, '0.025'))], gas: '110000' },
      memo: 'hi',
      sequence,
      accountNumber: account_number,
      chainId: 'cosmoshub-4',
    };
  }

  it('pays, and finds the payment by the hash known beforehand and in the history', async () => {
    await expect(cosmosClient.getAccount(account.address)).rejects.toThrow('404');
    payCosmos(local.state, account.address, 5_000_000n);

    const signed = await signTx(seal(await prepare('1500000')), { password: 'secret' });
    expect(JSON.stringify(signed)).not.toContain('secret');
    const { txhash } = await cosmos.broadcastTx(signed);
    expect(txhash).toBe(cosmos.genTxHash(signed));
    expect(await cosmosClient.getBalance(account.address)).toEqual([coin('3497250')]);
    const { height, code } = await cosmosClient.getRawTransaction(txhash);
    expect(await cosmosClient.getBlockNumber()).toBeGreaterThanOrEqual(Number(height));
    expect(code).toBe(0);
    expect(await cosmos.broadcastTx(signed)).toMatchObject({ code: 19, codespace: 'sdk', raw_log: '' });

    await cosmos.broadcastTx(
      await signTxWithTorvi(seal(await prepare('1')), { path: "m/44'/118'/0'/0/0" }, texts),
    );
    const query = { address: RECEIVER, symbols: [ADDRESS_ATOM] };
    const [latest, first] = await cosmosClient.getTxListByAddress(query);
    expect(latest?.value.amount).toEqual([coin('1')]);
    expect(first && normalizeTx(first, { address: ADDRESS_ATOM }, RECEIVER, 'cosmoshub-4')).toMatchObject({
      txHash: txhash,
      direction: 'RECEIVE',
      address: RECEIVER,
      counterparty: account.address,
      amount: '1500000',
      memo: 'hi',
      decimal: 6,
    });
    expect(await cosmosClient.getTxListByAddress({ ...query, rowId: first?.rowId })).toEqual([]);
  });

  it('finds what came in a payment to several', async () => {
    const payee = 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu';
    payCosmosTogether(local.state, { [A]: 5n, [payee]: 700_000n });
    const [entry] = await cosmosClient.getTxListByAddress({ address: payee, symbols: [ADDRESS_ATOM] });
    expect(entry && normalizeTx(entry, { address: ADDRESS_ATOM }, payee)).toMatchObject({
      direction: 'RECEIVE',
      address: payee,
      amount: '700000',
    });
  });

  it('refuses a gas limit that a payment to a new account exceeds', async () => {
    const short = { ...(await prepare('1')), fee: { amount: [coin('2505')], gas: '100177' } };
    const signed = await signTx(seal(short), { password: 'secret' });
    expect(await cosmos.broadcastTx(signed)).toMatchObject({ code: 11 });
  });

  it('a transaction with an old sequence never reaches a block', async () => {
    const old = { ...(await prepare('1')), sequence: '0' };
    const { txhash } = await cosmos.broadcastTx(await signTx(seal(old), { password: 'secret' }));
    await expect(cosmosClient.getRawTransaction(txhash)).rejects.toThrow('404');
  });

  it('lists tokens; the one of the testnet needs no server', async () => {
    expect(await cosmosClient.getTokenListByAddress(RECEIVER, { network: 'mainnet' })).toMatchObject([
      { address: ADDRESS_ATOM, balance: '1500001' },
    ]);
    expect(await cosmosClient.getTokenListByAddress(A, { network: 'testnet' })).toEqual([ATOM_TESTNET]);
  });
});

test.each(['1_000', '010', '0x10', '1.5', ''])('signs no coins of "%s"', (amount) => {
  const coins = [{ denom: 'uatom', amount }];
  expect(() => encode(CosmosMsgType.MsgSend, { amount: coins })).toThrow('invalid_amount');
  expect(() => encode('Fee', { amount: coins })).toThrow('invalid_amount');
});

test('reads vesting accounts and balances of several pages', async () => {
  const base_account = { sequence: '12', account_number: '345' };
  const answers: Record<string, object> = {
    '/cosmos/auth/v1beta1/accounts/vesting': { account: { base_vesting_account: { base_account } } },
    '/cosmos/auth/v1beta1/accounts/new': { account: { sequence: '12' } },
    '/cosmos/bank/v1beta1/balances/rich': { balances: [coin('1', 'ibc/1')], pagination: { next_key: 'k=' } },
    '/cosmos/bank/v1beta1/balances/rich?pagination.key=k%3D': { balances: [coin('7')] },
  };
  const node = await startServer(({ url }) => ({ body: answers[url] }));
  providerRegistry.cosmos.setProvider(node.url);
  expect(await cosmosClient.getAccount('vesting')).toMatchObject(base_account);
  expect(await cosmosClient.getAccount('new')).toEqual({ sequence: '12', account_number: '0' });
  expect(await cosmosClient.getBalance('rich')).toEqual([coin('1', 'ibc/1'), coin('7')]);
  await node.stop();

  app.token = { delegations: 'old', undelegations: 'old', rewards: 'old' };
  await updateAssetInfo('cosmos1', { network: 'mainnet', chainId: 'cosmoshub-4' });
  expect(app.dispatched).toEqual([{ id: 'COSMOS-cosmoshub-4-cosmos1-uatom', ...app.token }]);
});

test('sums what is staked', () => {
  expect(calcDelegations([{ balance: coin('5') }, {}, { balance: coin('7') }])).toBe(12);
  expect(calcDelegations('none')).toBe(0);
  expect(calcUndelegations([{ entries: [{ balance: '5' }, { balance: '7' }] }, {}])).toBe(12);
  expect(calcRewards([coin('1.25'), coin('999999', 'ibc/1'), coin('1', 'umuon'), { amount: '0.5' }])).toBe(
    2.75,
  );
});

describe('texts', () => {
  test('amounts: only those of ATOM have known decimals', () => {
    expect(formatAmount(coin('1500000'))).toBe('1.5 ATOM');
    expect(formatMsgValue([coin('1500000'), coin('5', 'ibc/1')])).toBe('["1.5 ATOM","5 ibc/1"]');
    expect(formatMsgValue(coin('1'))).toBe('0.000001 ATOM');
    expect(formatMsgValue({ a: 1 })).toBe('{"a":1}');
    expect(formatMsgValue({ recipient: RECEIVER, amount: '1' })).toContain(RECEIVER);
    expect(formatMsgValue(7)).toBe('7');
    expect(formatMultiFee({})).toBe('~');
    expect(formatMultiFee({ amount: [] })).toBe('');
    expect(uatoms('0.1234567').toFixed()).toBe('123456.7');
    expect(calcFee(100177, '0.025')).toBe('2505');
  });

  test('types, addresses and refusals', () => {
    expect(formatMsgType('/cosmos.staking.v1beta1.MsgDelegate')).toBe('msg_delegate');
    expect(formatMsgType('cosmos-sdk/MsgModifyWithdrawAddress')).toBe('msg_modify_withdraw_address');
    expect(decode(RECEIVER)).toMatch(/^[0-9a-f]{40}$/);
    expect(() => decode(`${RECEIVER}x`)).toThrow();
    expect(matchSendMsg(new Error('Failed: Not enough shares'))).toEqual({
      message: 'not_enough_shares',
    });
    expect(matchSendMsg("couldn't verify signature")).toEqual({
      message: 'could_not_verify_signature',
    });
    expect(matchSendMsg('out of luck')).toEqual({ message: 'out of luck' });
  });
});

test.each([
  ['/cosmos.bank.v1beta1.MsgSend', { from_address: A, to_address: B }, A, 'SEND', B, ''],
  [
    'cosmos-sdk/MsgSend',
    { from_address: A, to_address: B, amount: [coin('9', 'ibc/1'), coin('5')] },
    B,
    'RECEIVE',
    A,
    '5',
  ],
  [
    'cosmos-sdk/MsgBeginRedelegate',
    { delegator_address: A, validator_dst_address: W, amount: coin('5') },
    A,
    'SEND',
    W,
    '5',
  ],
  [
    'cosmos-sdk/MsgUndelegate',
    { delegator_address: A, validator_address: V, amount: coin('5') },
    A,
    'SEND',
    V,
    '0',
  ],
  ['cosmos-sdk/MsgModifyWithdrawAddress', { withdraw_address: B }, A, 'SEND', B, '0'],
  ['cosmos-sdk/MsgVote', { voter: A }, A, 'SEND', '~', '0'],
  ['cosmos-sdk/MsgSubmitProposal', { proposer: A, initial_deposit: [coin('5')] }, A, 'SEND', '~', '5'],
  [
    '/ibc.applications.transfer.v1.MsgTransfer',
    { sender: A, receiver: B, token: coin('5') },
    A,
    'SEND',
    B,
    '5',
  ],
  [
    'cosmos-sdk/MsgMultiSend',
    {
      inputs: [{ address: A, coins: [coin('9')] }],
      outputs: [
        { address: W, coins: [coin('4')] },
        { address: B, coins: [coin('5')] },
      ],
    },
    A,
    'SEND',
    W,
    '9',
  ],
  ['cosmos-sdk/MsgUnjail', { sender: A }, '', 'SEND', '', ''],
])('history: %s', (msgType, value, address, direction, counterparty, amount) => {
  const token = { address: ADDRESS_ATOM, symbol: 'ATOM' };
  const record = normalizeTx({ msgType, value, txHash: 'H' }, token, address || A);
  expect(record).toMatchObject({ address, direction, counterparty, amount, symbol: 'ATOM', txHash: 'H' });
});

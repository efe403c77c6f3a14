import {
  afterAll,
  afterEach,
  beforeAll,
  beforeEach,
  describe,
  expect,
  it,
  onTestFinished,
  test,
  vi,
} from 'vitest';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_TRON } from '@/base/constants';
import { cosmosClient } from '@/chains/cosmos/client';
import { type CosmosSigned, genMsgSend, makeSignMessage } from '@/chains/cosmos/transactions';
import * as filecoin from '@/chains/filecoin/client';
import * as nervos from '@/chains/nervos/builder';
import { addressToScript, scriptToShortAddress } from '@/chains/nervos/scripts';
import { eosApi, providerRegistry } from '@/chains/providers/providers';
import { polkadotClient } from '@/chains/substrate/client';
import type { TransferPayload } from '@/chains/substrate/payload';
import { TezosCalculation } from '@/chains/tezos/calculation';
import * as tezos from '@/chains/tezos/client';
import { buildTransferTxAsync } from '@/chains/tron/client';
import { deriveAccount, openMnemonic, signTransaction } from '@/native/keyStore/chains';
import type { Account, KeySource, Utxo } from '@/native/keyStore/chains/types';
import { type Answer, type Received, startServer } from '@/services/http/testServer';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { bitcoin, startWalletStore, tron } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { getTxHex } from '@/wallet/eos/transactions';
import type { Payment } from '@/wallet/signer/facts/facts';
import { type LocalNetwork, startLocalNetwork, TEST_PHRASE } from '../../../local/network';
import { payBitcoin } from '../../../local/services/bitcoin';
import { payCosmos } from '../../../local/services/cosmos';
import { createEosAccount } from '../../../local/services/eosAccounts';
import { payFilecoin } from '../../../local/services/filecoin';
import { payNervos } from '../../../local/services/nervos';
import { paySubstrate } from '../../../local/services/substrate';
import { payTezos } from '../../../local/services/tezos';
import { payTron } from '../../../local/services/tron';
import { resend } from './broadcast';
import { sendSignedTx } from './SendDispatcher';
import type { SendParams, SignedResult } from './sendParams';

const app = vi.hoisted(() => ({ url: '' }));

vi.mock('./broadcast', { spy: true });
vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: vi.fn() }));
vi.mock('@/services/http/client', async () => ({
  ...(await import('@/services/http/testClient')),
  gatewayHttpClient: (await import('axios')).default,
}));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
  getSubstrateAssemblyHost: () => `${app.url}/hosts/substrateAssembly`,
}));

let local: LocalNetwork;
let source: KeySource;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  app.url = local.url;
  source = await openMnemonic(TEST_PHRASE);
});
afterAll(() => local.close());
beforeEach(() => {
  startWalletStore([]);
  const { btc, ckb, cosmos, dot, fil, trx, xtz } = providerRegistry;
  const node = (caip2: string) => `${local.url}/nodes/${caip2}`;
  btc.setProvider(node('bip122-000000000019d6689c085ae165831e93'));
  ckb.setProvider(node('ckb-92b197aa1fba0f63633922c61c92375c'));
  cosmos.setProvider(node('cosmos-cosmoshub-4'));
  dot.setProvider(node('polkadot-91b171bb158e2d3848fa23a9f1c25182'));
  fil.setProvider(node('fil-f'));
  trx.setProvider(node('tip174-00000000000000001ebf88508a03865c'));
  xtz.setProvider(node('tezos-NetXdQprcVkpaWU'));
  eosApi.setProvider(node('eosio-aca376f206b8fc25a6ed44dbdc66547c'));
});

// What goes out again in the background leaves its row in the store of its own test. Each can lead to another.
afterEach(async () => {
  for (const { value } of vi.mocked(resend).mock.results) await value;
  vi.mocked(resend).mockClear();
});

interface Signed {
  signedResult: unknown;
  payParams: Omit<SendParams, 'chainType' | 'from'>;
}

interface Chain {
  path: string;
  /** Gives the account what it needs to pay once. */
  fund(address: string): void;
  sign(account: Account): Promise<Signed>;
  /** What the node says without that; a Cosmos node checks nothing before it answers. */
  refusal?: string;
  row: object;
}

const EOS_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const [ALICE, BOB] = ['alice1234512', 'bob123451234'];

const chains: Record<string, Chain> = {
  BITCOIN: {
    path: "m/49'/0'/0'/0/0",
    fund: (address) => payBitcoin(local.state, 'BITCOIN', address, 100_000),
    async sign(account) {
      const coin = local.state.bitcoin.coins.at(-1);
      const unspent = { txHash: '11'.repeat(32), vout: 0, amount: 100_000, ...coin, sequence: 0 };
      const { signature } = signTransaction<'BITCOIN'>(source, account, {
        to: '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu',
        amount: '30000',
        fee: 2260,
        unspents: [
          { ...unspent, address: account.address, derivedPath: '0/0', scriptPubKey: coin?.script },
        ] as Utxo[],
        changeAddressIndex: 1,
      });
      return { signedResult: { sign: signature }, payParams: { amount: 30_000, feeSize: 226, feePrice: 10 } };
    },
    refusal: 'bad-txns-inputs-missingorspent',
    row: { amount: '30000', unit: 'btc', memo: 'transfer', feeSize: 226 },
  },
  NERVOS: {
    path: "m/44'/309'/0'/0/0",
    fund: (address) => payNervos(local.state, address, 300),
    async sign(account) {
      const { address } = account;
      const lock = addressToScript(address);
      const [paid] = local.state.nervos.cells.slice(-1) as unknown as nervos.Cell[];
      const cell = {
        txHash: `0x${'ab'.repeat(32)}`,
        index: 0,
        lock,
        derivedPath: '0/0',
        ...paid,
        capacity: '30000000000',
      };
      const outputs = [{ address: scriptToShortAddress({ args: `0x${'12'.repeat(20)}` }), capacity: 11e9 }];
      const inputTx = nervos.generateTx([cell], outputs, address, 500, 1000);
      const { txHash, witnesses } = signTransaction<'NERVOS'>(
        source,
        account,
        nervos.generateKpxInput(inputTx),
      );
      return { signedResult: { sign: witnesses, hash: txHash }, payParams: { amount: 11e9, inputTx } };
    },
    refusal: 'outpoint_dead',
    row: { amount: '11000000000', unit: 'ckb' },
  },
  POLKADOT: {
    path: '',
    fund: (address) => paySubstrate(local.state, 'POLKADOT', address, 10n ** 12n),
    async sign(account) {
      const { number } = (await polkadotClient.getBlock()).header;
      const { specVersion, transactionVersion } = await polkadotClient.getRuntimeVersion();
      const payload: TransferPayload = {
        address: account.address,
        to: '15oF4uVJwmo4TdGW7VfQxNLavjCXviqxT9S1MgbjMNHr6Sp5',
        chainType: 'POLKADOT',
        ...{ amount: '20000000000', fee: '158000000', tip: '70' },
        nonce: await polkadotClient.getNonce(account.address),
        era: { current: number, period: 50 },
        blockHash: await polkadotClient.getBlockHash(number),
        genesisHash: await polkadotClient.getBlockHash(0),
        specVersion,
        transactionVersion,
      };
      const rawData = await polkadotClient.payloadToRaw({ chainType: 'POLKADOT', payload });
      const { signature } = signTransaction<'POLKADOT'>(source, account, { rawData });
      return { signedResult: { sign: signature }, payParams: { ...payload } };
    },
    refusal: '(1010)Inability to pay some fees (e.g. account balance too low)',
    row: { amount: '20000000000', unit: 'dot', fee: '158000070' },
  },
  COSMOS: {
    path: "m/44'/118'/0'/0/0",
    fund: (address) => payCosmos(local.state, address, 5_000_000n),
    async sign(account) {
      const { address, publicKey: pubKey } = account;
      const { sequence, account_number } = await cosmosClient
        .getAccount(address)
        .catch(() => ({ sequence: '0', account_number: '0' }));
      const amount = [{ denom: ADDRESS_ATOM, amount: '1500000' }];
      const params = {
        msgs: genMsgSend({ from: address, to: 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu', amount }),
        fee: { amount: [{ denom: ADDRESS_ATOM, amount: '5000' }], gas: '200000' },
        sequence,
        accountNumber: account_number,
        chainId: 'cosmoshub-4',
        pubKey,
      };
      const { sign } = signTransaction<'COSMOS'>(source, account, { data: makeSignMessage(params) });
      const signedResult: CosmosSigned = { ...params, sign };
      return {
        signedResult,
        payParams: { amount: '1500000', msgs: params.msgs, contractAddress: ADDRESS_ATOM },
      };
    },
    row: { amount: '1500000', msgType: '/cosmos.bank.v1beta1.MsgSend', decimal: 6 },
  },
  TRON: {
    path: "m/44'/195'/0'/0/0",
    fund: (address) => payTron(local.state, address, 5_000_000),
    async sign(account) {
      const to = 'TLBaRhANQoJFTqre9Nf1mjuwNWjCJeYqUL';
      const payment = { to, amount: '1.5', tokenAddress: ADDRESS_TRON, decimal: 6 };
      const rawTx = await buildTransferTxAsync({ from: account.address, ...payment });
      const { signatures } = signTransaction<'TRON'>(source, account, { rawData: rawTx?.raw_data_hex ?? '' });
      return { signedResult: { sign: signatures[0] }, payParams: { ...payment, rawTx } };
    },
    refusal: 'contract_validate_error',
    row: { amount: '1500000', decimal: 6 },
  },
  EOS: {
    path: "m/44'/194'/0'/0/0",
    fund: () => {
      const active = deriveAccount(source, { chainType: 'EOS', path: "m/44'/194'/0'/0/0" }).publicKey;
      createEosAccount(local.state, ALICE, { owner: active, active }, 10);
      createEosAccount(local.state, BOB, { owner: active, active });
    },
    async sign(account) {
      const action = {
        account: 'eosio.token',
        name: 'transfer',
        authorization: [{ actor: ALICE, permission: 'active' }],
        data: { from: ALICE, to: BOB, quantity: '1.5000 EOS', memo: 'hi' },
      };
      const packed = await getTxHex([action]);
      const transactions = [{ txHex: packed.txHex, publicKeys: [account.publicKey] }];
      const signedResult = signTransaction<'EOS'>(source, account, { chainId: EOS_ID, transactions });
      return { signedResult, payParams: { amount: '1.5000', memo: 'hi', ...packed } };
    },
    refusal: '0: unknown key (boost::tuples::tuple<bool, eosio::chain::name>): (0 alice1234512)',
    row: { amount: '1.5000', memo: 'hi', actionNumber: -1 },
  },
  FILECOIN: {
    path: "m/44'/461'/0'/0/0",
    fund: (address) => payFilecoin(local.state, address, 2n * 10n ** 18n),
    async sign(account) {
      const input = {
        from: account.address,
        to: 'f1abjxfbp274xpdqcpuaykwkfb43omjotacm2p3za',
        nonce: await filecoin.getNonce(account.address).catch(() => 0),
        value: String(10n ** 18n),
        gasLimit: 1_500_000,
        gasFeeCap: '300',
        gasPremium: '50',
        method: 0,
        params: '',
      };
      const { cid, signature } = signTransaction<'FILECOIN'>(source, account, input);
      return { signedResult: { sign: signature, hash: cid }, payParams: { amount: '1', input } };
    },
    refusal: expect.stringContaining('actor not found'),
    row: { amount: String(10n ** 18n), fee: '0.00000000045', gasPremium: '50' },
  },
  TEZOS: {
    path: "m/44'/1729'/0'/0'",
    fund(address) {
      // Operations are numbered from its first one on.
      local.state.tezos.accounts.delete(address);
      payTezos(local.state, address, 5_000_000);
    },
    async sign(account) {
      const { getDefaultOperation, mergeDataToTransactionOperations } = TezosCalculation;
      const { address, publicKey } = account;
      const { hash: branch, protocol } = await tezos.getHeader();
      const batch = getDefaultOperation({ source: address, counter: '1000' }, null, publicKey);
      const payment = { destination: 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb', amount: '1000000', fee: '3000' };
      const input = mergeDataToTransactionOperations(batch, payment);
      const operationBytes = await tezos.forgeOperation(input, branch);
      const signedResult = signTransaction<'TEZOS'>(source, account, { rawData: operationBytes });
      return { signedResult, payParams: { input, branch, protocol, operationBytes } };
    },
    refusal: 'proto.PsUshuai9Qap.implicit.empty_implicit_contract',
    row: { amount: '1000000', fee: '3000', nonce: '1002', unit: 'XTZ' },
  },
};

const deriveFor = (chainType: SendParams['chainType'], path: string) =>
  deriveAccount(source, { chainType, path, ...(chainType === 'BITCOIN' && { segWit: 'P2WPKH' }) });

test.each(Object.entries(chains))(
  'a payment on %s has a row once the network has taken it, and none when it refuses',
  async (name, { path, fund, sign, refusal, row }) => {
    const chainType = name as SendParams['chainType'];
    const account = deriveFor(chainType, path);
    const from = account.address;
    const send = ({ signedResult, payParams }: Signed) =>
      sendSignedTx(signedResult as SignedResult, { ...payParams, chainType, from });

    if (refusal) {
      await expect(send(await sign(account))).rejects.toMatchObject({ key: refusal, isUnknown: false });
      expect(selectAllTxs()).toEqual([]);
    }
    fund(from);
    const hash = await send(await sign(account));
    const direction = 'SEND';
    expect(selectAllTxs()).toMatchObject([{ chainType, txHash: hash, status: 'PENDING', direction, ...row }]);
    const withoutMark = (text = '') => text.replace('0x', '');
    await vi.waitFor(() =>
      expect(withoutMark(local.state.reportedTxs.at(-1)?.txHash)).toBe(withoutMark(hash)),
    );
  },
);

test('whoever has no CPU on EOS is told so', async () => {
  const { path, fund, sign } = chains.EOS as Chain;
  const account = deriveFor('EOS', path);
  fund(account.address);
  Object.assign(local.state.eos.accounts.get(ALICE) ?? {}, { used: { cpu: Number.MAX_VALUE, net: 0 } });
  const { signedResult, payParams } = await sign(account);
  const payment = { ...payParams, chainType: 'EOS', from: account.address } as SendParams;
  const refusal = { key: 'tx_cpu_usage_exceeded', isUnknown: false };
  await expect(sendSignedTx(signedResult as SignedResult, payment)).rejects.toMatchObject(refusal);
});

test.each(['TRON', 'EOS'] as const)(
  'a payment on %s can wait ten minutes for its password',
  async (chainType) => {
    const { path, fund, sign } = chains[chainType] as Chain;
    const account = deriveFor(chainType, path);
    fund(account.address);
    vi.useFakeTimers({ toFake: ['Date'] });
    onTestFinished(() => void vi.useRealTimers());
    const sendAfter = async (minutes: number) => {
      const { signedResult, payParams } = await sign(account);
      vi.setSystemTime(Date.now() + minutes * 60_000);
      return sendSignedTx(signedResult as SignedResult, { ...payParams, chainType, from: account.address });
    };
    await expect(sendAfter(9)).resolves.toMatch(/^[0-9a-f]{64}$/);
    await expect(sendAfter(11)).rejects.toMatchObject({ isUnknown: false });
  },
);

test.each<[string, Omit<Payment, 'kind' | 'to'>, object]>([
  [
    'TRON',
    { asset: { symbol: 'TRX', decimal: 6 }, amount: '1500000' },
    { amount: '1500000', contractAddress: ADDRESS_TRON, decimal: 6 },
  ],
  [
    'EOS',
    { asset: { symbol: 'EOS', decimal: 4, contract: ADDRESS_EOS, hasAllPlaces: true }, amount: '15000' },
    { amount: '1.5000', contractAddress: ADDRESS_EOS, decimal: 0 },
  ],
])(
  'the record of a payment on %s names what was signed, not what was said of it',
  async (name, paid, row) => {
    const chainType = name as SendParams['chainType'];
    const { path, fund, sign } = chains[chainType] as Chain;
    const account = deriveFor(chainType, path);
    fund(account.address);
    const { signedResult, payParams } = await sign(account);
    const said = { to: 'nobody', amount: '0.1', contractAddress: 'GEM@gemtokens123', decimal: 2 };
    await sendSignedTx(signedResult as SignedResult, {
      ...{ ...payParams, ...said, chainType, from: account.address },
      payment: { kind: 'payment', to: 'payee', ...paid },
    });
    expect(selectAllTxs()).toMatchObject([{ chainType, counterparty: 'payee', ...row }]);
  },
);

describe('a payment of unknown fate', () => {
  /** What the node answers to the broadcasts, one by one; the last answer stays. */
  async function startNode(answers: Answer[], onBroadcast = () => {}) {
    const broadcasts: Received[] = [];
    const node = await startServer((request) => {
      if (JSON.stringify(request).includes('getrawtransaction')) return { status: 504 };
      broadcasts.push(request);
      onBroadcast();
      return answers[broadcasts.length - 1] ?? (answers.at(-1) as Answer);
    });
    onTestFinished(async () => void (await node.stop()));
    return { url: node.url, broadcasts };
  }

  async function send(
    chainType: 'BITCOIN' | 'TRON' | 'COSMOS' | 'EOS' | 'TEZOS' | 'FILECOIN',
    signed: Partial<SendParams> = {},
  ) {
    const { path, fund, sign } = chains[chainType] as Chain;
    const account = deriveFor(chainType, path);
    fund(account.address);
    const { signedResult, payParams } = await sign(account);
    return (url: string, chainId?: SendParams['chainId']) => {
      const { btc, trx, cosmos, xtz, fil } = providerRegistry;
      const providers = { BITCOIN: btc, TRON: trx, COSMOS: cosmos, EOS: eosApi, TEZOS: xtz, FILECOIN: fil };
      providers[chainType].setProvider(url);
      const from = account.address;
      return sendSignedTx(signedResult as SignedResult, {
        ...payParams,
        ...signed,
        chainType,
        chainId,
        from,
      });
    };
  }

  it('counts as sent on Bitcoin and goes out four times at most', async () => {
    const sendTo = await send('BITCOIN');
    const { url, broadcasts } = await startNode([{ status: 504 }]);
    const txHash = await sendTo(url);
    expect(selectAllTxs()).toMatchObject([{ txHash, status: 'PENDING' }]);
    await vi.waitFor(() => expect(broadcasts).toHaveLength(4));
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(broadcasts).toHaveLength(4);
    expect(selectAllTxs()).toHaveLength(1);
  });

  it('keeps its own hash whatever a node says in place of one', async () => {
    const sendTo = await send('BITCOIN');
    const { url } = await startNode([{ body: { result: null } }]);
    const txHash = await sendTo(url);
    expect(txHash).toMatch(/^[0-9a-f]{64}$/);
    expect(selectAllTxs()).toMatchObject([{ txHash, status: 'PENDING' }]);
  });

  it('tells the wallet where its change lies', async () => {
    startWalletStore([bitcoin]);
    const { address } = deriveFor('BITCOIN', chains.BITCOIN?.path ?? '');
    dispatch(createWallet({ wallet: { chainType: 'BITCOIN', address }, network: bitcoin }));
    const places: unknown[] = [];
    for (const internalUsed of [4, 9, 2]) {
      const sendTo = await send('BITCOIN', { rawSignParams: { internalUsed } });
      const { url } = await startNode([{ body: { result: null } }]);
      await sendTo(url);
      places.push(selectWalletById(genWalletId('BITCOIN', address))?.internalUsed);
    }
    expect(places).toEqual([4, 9, 9]);
  });

  it('goes out again on its own network alone', async () => {
    const sendTo = await send('TRON');
    const { address } = deriveFor('TRON', chains.TRON?.path ?? '');
    const moveTo = (network: NetworkRecord) => {
      startWalletStore([network]);
      dispatch(createWallet({ wallet: { chainType: 'TRON', address }, network }));
    };
    moveTo(tron);
    const testnet = { ...tron, id: 'testnet', chainId: 'testnet' };
    const { url, broadcasts } = await startNode([{ status: 504 }], () => moveTo(testnet));
    await expect(sendTo(url, tron.chainId)).rejects.toMatchObject({ isUnknown: true });
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(broadcasts).toHaveLength(1);
  });

  it('keeps its row on Tron, while the user is told to look later', async () => {
    const sendTo = await send('TRON');
    const message = Buffer.from('Dup transaction.').toString('hex');
    const { url, broadcasts } = await startNode([
      { status: 502, body: '<h1>502 Bad Gateway</h1>' },
      { body: { code: 'DUP_TRANSACTION_ERROR', message } },
    ]);
    const advice = 'network is unstable please refresh transaction list later';
    await expect(sendTo(url)).rejects.toMatchObject({
      isUnknown: true,
      message: expect.stringContaining(advice),
    });
    expect(selectAllTxs()).toMatchObject([{ chainType: 'TRON', status: 'PENDING' }]);
    await vi.waitFor(() => expect(broadcasts).toHaveLength(2));
    await new Promise((resolve) => setTimeout(resolve, 50));
    expect(selectAllTxs()).toHaveLength(1);
  });

  const page = '<html><head><title>node.example | 524: A timeout occurred</title></head></html>';
  const record = '{"error":"no answer in time"}';
  const nodes = {
    EOS: ['eosio-aca376f206b8fc25a6ed44dbdc66547c', '/v1/chain/push_transaction'],
    TEZOS: ['tezos-NetXdQprcVkpaWU', '/injection/operation'],
  };
  it.each([
    ['EOS', 524, page],
    ['EOS', 500, record],
    ['EOS', 524, 'no answer in time'],
    ['TEZOS', 524, page],
    ['TEZOS', 524, record],
  ] as const)('keeps its row on %s, whose answer is lost behind %i "%s"', async (chainType, status, text) => {
    const sendTo = await send(chainType);
    const [id, broadcast] = nodes[chainType];
    const gateway = await startServer(async ({ url, body }) => {
      const request = body ? { method: 'POST', body: JSON.stringify(body) } : {};
      const answer = await fetch(`${local.url}/nodes/${id}${url}`, request);
      return url === broadcast
        ? { status, body: text }
        : { status: answer.status, body: await answer.text() };
    });
    onTestFinished(async () => void (await gateway.stop()));
    await expect(sendTo(gateway.url)).rejects.toMatchObject({ isUnknown: true });
    expect(selectAllTxs()).toMatchObject([{ chainType, status: 'PENDING' }]);
  });

  it.each([
    [504, record],
    [403, ''],
  ])('waits on Filecoin for its tracker to send it again after %i "%s"', async (status, body) => {
    const sendTo = await send('FILECOIN');
    const { url } = await startNode([{ status, body }]);
    await sendTo(url);
    expect(selectAllTxs()).toMatchObject([{ chainType: 'FILECOIN', status: 'UNSUBMIT' }]);
  });

  it.each([
    ['BITCOIN', 413, '<html><title>413 Request Entity Too Large</title></html>'],
    ['COSMOS', 429, 'slow down'],
    ['EOS', 403, ''],
    ['TRON', 403, ''],
  ] as const)('is none on %s where a gateway refuses it with %i', async (chainType, status, body) => {
    const sendTo = await send(chainType);
    const { url } = await startNode([{ status, body }]);
    await expect(sendTo(url)).rejects.toMatchObject({ isUnknown: false });
    expect(selectAllTxs()).toEqual([]);
  });

  it('counts as sent on Cosmos when the node has it already', async () => {
    const sendTo = await send('COSMOS');
    const held = { txhash: '', raw_log: '', codespace: 'sdk', code: 19 };
    const { url } = await startNode([{ body: { tx_response: held } }]);
    await expect(sendTo(url)).resolves.toMatch(/^[0-9A-F]{64}$/);
    expect(selectAllTxs()).toMatchObject([{ chainType: 'COSMOS', status: 'PENDING' }]);
  });

  it.each([
    ['{"message":"insufficient delegation shares"}', 0, 'insufficient_delegation_shares', 1],
    ['not JSON', 0, expect.stringMatching(/^not JSON .*network_is_unstable/), 4],
    ['insufficient fee', 13, 'insufficient fee', 1],
  ])('is told by a Cosmos node as %s with the code %i', async (raw_log, code, key, count) => {
    const sendTo = await send('COSMOS');
    const { url, broadcasts } = await startNode([{ body: { tx_response: { txhash: '', raw_log, code } } }]);
    await expect(sendTo(url)).rejects.toMatchObject({ key });
    await vi.waitFor(() => expect(broadcasts).toHaveLength(count));
    expect(selectAllTxs()).toHaveLength(count === 1 ? 0 : 1);
  });
});

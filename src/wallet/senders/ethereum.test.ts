import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { buildTransferData } from '@/chains/ethereum/client';
import { type Answer, type Received, startServer } from '@/services/http/testServer';
import { dispatch } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { ALICE, BOB, mainnet, polygon, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createPendingTx } from './ethereum';
import { sendSignedTx } from './SendDispatcher';
import type { SendParams } from './sendParams';

const app = vi.hoisted(() => ({ url: '' }));

vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: vi.fn() }));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));
vi.mock('@/services/http/hosts', () => ({
  getBlockchainHost: (service: string) => `${app.url}/${service}`,
  getWalletJsonrpcV3Host: () => `${app.url}/wallet`,
}));
vi.mock('@/store/localData/globalSelectors', () => ({
  selectIsOffline: () => false,
  selectDiffTime: () => 0,
  selectFeeGearsByChain: () => ({ baseFeePerGas: '20000000000' }),
}));

let answer: (request: Received) => Answer | Promise<Answer>;
let server: Awaited<ReturnType<typeof startServer>>;

beforeEach(async () => {
  server = await startServer((request) => answer(request));
  app.url = server.url;
  const at = (network: typeof mainnet) => {
    const url = `${server.url}/${network.id}`;
    return { ...network, selectedRpc: url, rpcUrlObjs: [{ url }] };
  };
  startWalletStore([at(mainnet), at(polygon)]);
});
afterEach(() => server.stop());

const SIGNED = `0x${'ab'.repeat(100)}`;
const HASH = `0x${'12'.repeat(32)}`;

const payment: SendParams = {
  chainType: 'ETHEREUM',
  chainId: 137,
  from: ALICE,
  to: USDC,
  data: buildTransferData(BOB, '1.5', 6),
  contractAddress: USDC,
  symbol: 'USDC',
  decimal: 6,
  value: '1500000',
  nonce: 7,
  gas: '60000',
  maxFeePerGas: '40000000000',
  maxPriorityFeePerGas: '2000000000',
  rawSignParams: { nonce: 7 },
};

const send = (fields: Partial<SendParams> = {}) =>
  sendSignedTx({ sign: SIGNED.slice(2), hash: HASH }, { ...payment, ...fields });

const methodsAt = (path: string) =>
  server.received.filter(({ url }) => url === path).map(({ body }) => (body as { method: string }).method);

const isBroadcast = (body: unknown) => (body as { method: string }).method === 'eth_sendRawTransaction';

const refusal = (message: string): Answer => ({ body: { id: 1, error: { code: -32000, message } } });

test.each<[string, Answer, string[], string?]>([
  ['takes it', { body: { id: 1, result: HASH } }, ['PENDING']],
  ['has it already', refusal('already known'), ['PENDING']],
  ['refuses it', refusal('nonce too low'), [], 'nonce_too_low'],
  ['says what nobody understands', refusal('header not found'), ['UNSUBMIT']],
  ['names no hash', { body: { id: 1, result: null } }, ['UNSUBMIT']],
  ['hides behind a broken gateway', { status: 502, body: '502 Bad Gateway' }, ['UNSUBMIT']],
])('when the node %s, the history says so', async (_, reply, statuses, key) => {
  answer = ({ body }) => (isBroadcast(body) ? reply : { body: { result: null } });
  const outcome = await send().catch((error) => error);
  if (key) expect(outcome).toMatchObject({ key, isUnknown: false });
  else expect(outcome).toBe(HASH);
  expect(selectAllTxs().map(({ status }) => status)).toEqual(statuses);
  await vi.waitFor(() => expect(methodsAt('/ETHEREUM')).toEqual(key ? [] : ['wallet.createTx']));
  expect(methodsAt('/mainnet')).toEqual([]);
});

test('a connection that breaks during the broadcast leaves a transaction to be sent again', async () => {
  const restart = server.stop;
  answer = ({ url }) => {
    if (url === '/polygon') void restart();
    return { body: { result: null } };
  };
  expect(await send()).toBe(HASH);
  expect(selectAllTxs()).toMatchObject([{ status: 'UNSUBMIT', rawTx: SIGNED }]);
});

test('a payment repeated over the same nonce is sent again, and not told as a second one', async () => {
  answer = ({ url }) => (url === '/polygon' ? { status: 502, body: '' } : { body: { result: null } });
  await send();
  answer = () => ({ body: { id: 1, result: HASH } });
  await expect(send()).rejects.toMatchObject({ key: 'transaction_was_already_imported' });
  expect(selectAllTxs()).toMatchObject([{ status: 'PENDING' }]);
});

test.each<[string, Answer, string]>([
  ['has it', { body: { id: 1, result: { hash: HASH, nonce: '0x7' } } }, 'PENDING'],
  ['can not be asked', { status: 502, body: '' }, 'UNSUBMIT'],
])('a payment that arrived twice is not told as refused when the node %s', async (_, reply, status) => {
  answer = ({ body }) => (isBroadcast(body) ? refusal('nonce too low') : reply);
  expect(await send({ chainId: '0x89' })).toBe(HASH);
  expect(selectAllTxs()).toMatchObject([{ status, chainId: 137 }]);
});

test('a token transfer is recorded with its receiver and its fees', async () => {
  answer = () => ({ body: { id: 1, result: HASH } });
  await send();
  expect(selectAllTxs()).toMatchObject([
    {
      id: `ETHEREUM-137-${HASH}-${USDC}-SEND`,
      counterparty: BOB,
      amount: '1500000',
      fee: '2400000000000000',
      nonce: 7,
      maxFeePerGas: '40000000000',
      baseFeePerGas: '20000000000',
      rawTx: SIGNED,
    },
  ]);
});

test('where the wallet server keeps the history, the row has its shape and takes its answer', async () => {
  const addressInfo = [{ address: BOB, type: 'EOA', name: 'Bob', tags: {}, logoUrl: '' }];
  const lie = {
    txHash: '0x1',
    nonce: 9,
    target: ALICE,
    value: '9',
    rawTx: '0x1',
    rawSignParams: { to: ALICE },
  };
  answer = ({ url }) => ({
    body: { id: 1, result: url === '/wallet' ? { ...lie, addressInfo, status: 'SUCCESS' } : HASH },
  });
  await send({ chainId: 1, speed: 'FAST' });
  expect(methodsAt('/ETHEREUM')).toEqual([]);
  await vi.waitFor(() => expect(selectAllTxs()).toMatchObject([{ addressInfo }]));
  expect(server.received.find(({ url }) => url === '/wallet')?.body).toMatchObject({
    method: 'wallet.submitTx',
    params: [
      { txHash: HASH, from: ALICE, caip2: 'eip155:1', rawTx: SIGNED, referral: 'app', feeGear: 'FAST' },
    ],
  });
  expect(selectAllTxs()).toMatchObject([
    {
      id: `eip155:1:${ALICE}-${HASH}`,
      status: 'PENDING',
      isLocal: true,
      txHash: HASH,
      nonce: 7,
      rawTx: SIGNED,
      rawSignParams: payment.rawSignParams,
      addressInfo,
      txTo: USDC,
      target: BOB,
      value: '0',
      tokenFlow: [{ counterparty: BOB, value: '1500000', token: USDC }],
      fee: { total: '0.00132 ETH ~ 0.0024 ETH' },
    },
  ]);
});

test('a payment is made once the node has taken it, whatever the wallet server does', async () => {
  answer = ({ url }) =>
    url === '/wallet' ? new Promise<never>(() => {}) : { body: { id: 1, result: HASH } };
  expect(await send({ chainId: 1 })).toBe(HASH);
  expect(selectAllTxs()).toMatchObject([{ status: 'PENDING' }]);
});

test('the record names the token that was signed, not the one that was told', async () => {
  answer = () => ({ body: { id: 1, result: HASH } });
  const asset = { symbol: 'USDC', decimal: 6, contract: USDC };
  await send({ chainId: 1, symbol: 'GEM', payment: { kind: 'payment', asset, amount: '5', to: BOB } });
  const record = JSON.stringify(selectAllTxs());
  expect(record).toContain('USDC');
  expect(record).not.toContain('GEM');
});

test.each([
  ['a payment', true, true],
  ['one of several deeds', undefined, undefined],
])("the record of %s spells the token as the wallet's own does", async (_, isAll, isPaymentRead) => {
  answer = () => ({ body: { id: 1, result: HASH } });
  const address = USDC.toLowerCase();
  const own = {
    chainType: 'ETHEREUM',
    walletAddress: ALICE,
    chainId: 137,
    symbol: 'USDC',
    decimal: 6,
  } as const;
  dispatch(createAssetToken({ ...own, address }));
  const asset = { symbol: 'USDC', decimal: 6, contract: USDC };
  await send({ chainId: '0x89', payment: { kind: 'payment', asset, amount: '5', to: BOB, isAll } });
  const [row] = selectAllTxs();
  expect(row).toMatchObject({ id: `ETHEREUM-137-${HASH}-${address}-SEND`, counterparty: BOB, amount: '5' });
  expect(row?.isPaymentRead).toBe(isPaymentRead);
});

test('an NFT is recorded as a token with an id, also when the wallet server is away', async () => {
  answer = ({ url }) => (url === '/wallet' ? { status: 500 } : { body: { id: 1, result: HASH } });
  const nft = { contractAddress: USDC, tokenId: '9', name: 'Sword' };
  const nftTxContext = { isNft: true, nft, nftContract: { symbol: 'SWD', ercType: 'ERC721' }, amount: '1' };
  const data = `0x42842e0e${[ALICE, BOB, '0x9'].map((word) => word.slice(2).padStart(64, '0')).join('')}`;
  const asset = { symbol: 'SWD', decimal: null, contract: USDC };
  const signed = { kind: 'payment', asset, amount: '1', tokenId: '9', to: BOB, isAll: true } as const;
  const told = { chainId: 1, data, value: '0', contractAddress: ADDRESS_ETH, nftTxContext };
  await send({ ...told, payment: signed });
  expect(selectAllTxs()).toMatchObject([
    {
      isPaymentRead: true,
      target: BOB,
      tokenFlow: [{ counterparty: BOB, token: USDC, value: '9', amount: '1' }],
      tokenInfo: [{ tokenType: 'ERC1155', tokenIdList: [{ id: '9', name: 'Sword', tokenType: 'ERC721' }] }],
    },
  ]);
});

test('an older record keeps its time', async () => {
  answer = () => ({ body: { id: 1, result: {} } });
  const older = { ...payment, txHash: HASH, timestamp: 5 };
  expect(await createPendingTx({ ...older, isMigrate: true })).toMatchObject({
    timestamp: 5,
    blockNumber: -1,
  });
  expect((await createPendingTx(older)).timestamp).toBeGreaterThan(1e9);
});

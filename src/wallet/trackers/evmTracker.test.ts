/*
 * Runs the tracking of sent EVM transactions against a local node on which blocks appear when a
 * test mines them. Payments are really signed and sent through the app's own sender, then
 * `announce` plays the part of a new block and the tests read the resulting status from the store.
 * One node serves all tests, so each test gets a fresh payer and store, and leftover pool
 * transactions are dropped afterwards. Rows returned by `send` are snapshots; the current state
 * has to be read again by id.
 */
import { type TransactionRequest, toQuantity, Wallet } from 'ethers';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { dispatch } from '@/store/storeAccessor';
import { createSpeedupRelationship } from '@/store/transactions/nonce';
import { createTx, updateTx } from '@/store/transactions/transactions';
import type { Tx } from '@/store/transactions/txRecord';
import { selectAllTxs, selectTxById } from '@/store/transactions/txSelectors';
import { mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { sendSignedTx } from '@/wallet/senders/SendDispatcher';
import type { SendParams } from '@/wallet/senders/sendParams';
import { restoreSentRows } from '@/wallet/senders/sentRows';
import { type LocalNetwork, startLocalNetwork } from '../../../local/network';
import { EvmTxStateManager, retryUnsubmitTxs, sendRawTxAsync, verifyServerTxStatus } from './evmTracker';
import type { StoredTx } from './followedTxs';

/**
 * Filled in once the local server has its port; the mocked hosts read it at each call, so they may
 * be set up earlier.
 */
const app = vi.hoisted(() => ({ url: '' }));

vi.mock('@/ui/dialog/showBottomConfirm', () => ({ showBottomConfirm: vi.fn() }));
vi.mock('@/services/http/hosts', () => ({
  getWalletJsonrpcV3Host: () => `${app.url}/hosts/wallet/jsonrpc`,
  getBlockchainHost: (service: string) => `${app.url}/hosts/${service}`,
}));
vi.mock('@/services/http/client', () => import('@/services/http/testClient'));

let local: LocalNetwork;
let network: typeof mainnet;
let receiver = '';
let payer: ReturnType<typeof Wallet.createRandom>;

beforeAll(async () => {
  local = await startLocalNetwork({ port: 0 });
  // Keeps sent transactions in the pool until a test mines, so that the pending state can be
  // observed.
  local.ethereum.holdBlocks(true);
  app.url = local.url;
  network = { ...mainnet, selectedRpc: local.ethereumUrl, rpcUrlObjs: [{ url: local.ethereumUrl }] };
  receiver = local.accounts[0]?.address ?? '';
});
afterAll(() => local.close());

/**
 * Above zero, so that a nonce taken from the account differs from a missing or zero one.
 */
const FIRST_NONCE = 5;

beforeEach(async () => {
  payer = Wallet.createRandom();
  // 10^18 wei is one whole coin, ample for the fees here.
  await local.ethereum.request('anvil_setBalance', [payer.address, toQuantity(10n ** 18n)]);
  await local.ethereum.request('anvil_setNonce', [payer.address, toQuantity(FIRST_NONCE)]);
  startApp();
});
afterEach(() => local.ethereum.request('anvil_dropAllTransactions'));

/** Whatever the last run had not written is gone. */
function startApp() {
  startWalletStore([network]);
  dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address: payer.address }, network }));
}

const GWEI = 10n ** 9n;
const mine = async (count = 1) => {
  for (let block = 0; block < count; block += 1) await local.ethereum.mine();
};
const getHeight = async () => Number(await local.ethereum.request<string>('eth_blockNumber'));
/**
 * Counts mined transactions only, so two sends without a block between them get the same nonce.
 * The replacement tests rely on this.
 */
const getNonce = async () =>
  Number(await local.ethereum.request<string>('eth_getTransactionCount', [payer.address, 'latest']));

async function sign(fields: TransactionRequest = {}) {
  const request = {
    chainId: 1,
    nonce: await getNonce(),
    to: receiver,
    value: 5n,
    gasLimit: 50_000n,
    gasPrice: 20n * GWEI,
    ...fields,
  };
  const payParams: SendParams = {
    chainType: 'ETHEREUM',
    chainId: 1,
    from: payer.address,
    contractAddress: ADDRESS_ETH,
    to: request.to as string,
    nonce: Number(request.nonce),
    value: String(request.value),
    gas: String(request.gasLimit),
    gasPrice: String(request.gasPrice),
    rawSignParams: { nonce: Number(request.nonce) },
  };
  // The sender takes the signature without its leading "0x".
  return { signedResult: { sign: (await payer.signTransaction(request)).slice(2) }, payParams };
}

async function send(fields?: TransactionRequest): Promise<StoredTx> {
  const { signedResult, payParams } = await sign(fields);
  const hash = await sendSignedTx(signedResult, payParams);
  return selectAllTxs().find(({ txHash }) => txHash === hash) as StoredTx;
}

const statusOf = ({ id }: StoredTx) => selectTxById(id)?.status;

/** One announcement of the latest block, until all its steps are done. */
async function announce(safe: number | null = null, latest?: number) {
  // A test can pass a later height to pretend that blocks have passed, without mining them.
  const height = latest ?? (await getHeight());
  // Takes every stored row, also finished ones, and not just the open rows that the tracker would
  // select. Awaiting the steps makes the store ready to be checked.
  const steps = selectAllTxs().map((tx) =>
    EvmTxStateManager.updateConfirmationsAsync(tx as StoredTx, height, safe),
  );
  await Promise.all(steps);
}

test('a payment is pending, then in a block, and final twelve blocks later', async () => {
  const tx = await send();
  expect(tx).toMatchObject({ status: 'PENDING', isLocal: true, caip2: 'eip155:1', blockNumber: -1 });
  await announce();
  expect(statusOf(tx)).toBe('PENDING');

  await mine();
  const block = await getHeight();
  // Eleven blocks are one short of the twelve needed, so the receipt only moves the row to
  // confirming.
  await announce(null, block + 11);
  expect(selectTxById(tx.id)).toMatchObject({ status: 'CONFIRMING', blockNumber: block });
  // A known safe block overrules the count: 50 blocks have passed, but the payment's block is
  // still one above the safe one.
  await announce(block - 1, block + 50);
  expect(statusOf(tx)).toBe('CONFIRMING');
  await announce(null, block + 12);
  // A plain transfer uses 21,000 gas; at 20 gwei that is 420,000 gwei, stored as a string in wei.
  const fee = { total: String(21_000n * 20n * GWEI) };
  const outcome = { status: 'SUCCESS', hasReceipt: true, gasUsed: 21_000, fee };
  expect(selectTxById(tx.id)).toMatchObject({ ...outcome, rawTx: null });
});

test('a reverted call ends as failed', async () => {
  // A token transfer of the largest 256-bit amount, more than the payer holds, so the call reverts
  // but still gets into a block.
  const data = `0xa9059cbb${receiver.slice(2).padStart(64, '0')}${'f'.repeat(64)}`;
  const tx = await send({ to: local.token.address, data, value: 0n });
  await mine();
  // The number is the safe height here, so one block is enough to make the outcome final.
  await announce((await getHeight()) + 1);
  expect(statusOf(tx)).toBe('FAILED');
});

test('of two transactions with one nonce the loser counts as replaced, a transaction of another chain or side does not', async () => {
  const lost = await send();
  const other = {
    chainType: 'ETHEREUM',
    nonce: lost.nonce,
    status: 'PENDING',
    address: payer.address,
  } as const;
  // Both rows share nonce and address with the payment; one differs in chain, the other in
  // direction, and each difference alone must protect it.
  dispatch(
    createTx([
      { ...other, id: 'polygon', txHash: '0x1', chainId: 137, direction: 'SEND' },
      { ...other, id: 'incoming', txHash: '0x2', chainId: 1, direction: 'RECEIVE' },
    ]),
  );
  // Nothing was mined since the first send, so this one has the same nonce, and its doubled gas
  // price lets it take the other's place in the pool.
  const won = await send({ gasPrice: 40n * GWEI });
  createSpeedupRelationship(lost, won.txHash);
  await mine();
  await announce(null, (await getHeight()) + 12);
  expect(selectAllTxs().map(({ txHash, status }) => [txHash, status])).toEqual(
    expect.arrayContaining([
      [won.txHash, 'SUCCESS'],
      ['0x1', 'PENDING'],
      ['0x2', 'PENDING'],
    ]),
  );
  // The sped-up row is removed from the store and does not stay behind as replaced.
  expect(selectTxById(lost.id)).toBeNull();
});

test('a transaction whose nonce another device has used is given up after twelve blocks', async () => {
  const tx = await send();
  const rival = await payer.signTransaction({
    chainId: 1,
    nonce: Number(tx.nonce),
    to: payer.address,
    gasLimit: 21_000n,
    gasPrice: 60n * GWEI,
  });
  // Goes straight to the node, so the store has no row that could explain the used nonce.
  await local.ethereum.request('eth_sendRawTransaction', [rival]);
  await mine();
  // No further block is mined: what counts is the number of passes without a receipt while the
  // nonce is taken. Eleven leave the row pending, the twelfth gives it up.
  for (let count = 0; count < 11; count += 1) await announce();
  expect(statusOf(tx)).toBe('PENDING');
  await announce();
  expect(statusOf(tx)).toBe('REPLACED');
});

test('a transaction in a block is not given up for answers that came without it now and then', async () => {
  const tx = await send();
  await mine();
  const { txHash } = tx;
  const lag = async (count: number) => {
    // An unknown hash makes the node answer without a receipt, although the nonce is used, as a
    // node that lags behind would.
    dispatch(updateTx({ id: tx.id, txHash: `0x${'0'.repeat(64)}` }));
    for (let passes = 0; passes < count; passes += 1) await announce();
    dispatch(updateTx({ id: tx.id, txHash }));
  };
  await lag(8);
  await announce();
  expect(statusOf(tx)).toBe('CONFIRMING');
  // Sixteen misses in total exceed twelve, but the receipt in between has started the count anew,
  // so only eight of them stand.
  await lag(8);
  expect(statusOf(tx)).toBe('CONFIRMING');
});

test('a cancelled payment is not sent again, its replacement is', async () => {
  const payment = await send();
  const cancel = await send({ to: payer.address, value: 0n, gasPrice: 40n * GWEI });
  createSpeedupRelationship(payment, cancel.txHash);
  // With an empty pool and both rows unsent, only the link between them tells which one may go out
  // again.
  await local.ethereum.request('anvil_dropAllTransactions');
  for (const { id } of [payment, cancel]) dispatch(updateTx({ id, status: 'UNSUBMIT' }));

  retryUnsubmitTxs(await getHeight(), network);
  await vi.waitFor(() => expect(statusOf(cancel)).toBe('PENDING'));
  // Sending this one too could let the payment through that the user has cancelled.
  expect(statusOf(payment)).toBe('UNSUBMIT');
  await mine();
  expect(await local.ethereum.request('eth_getTransactionReceipt', [cancel.txHash])).toBeTruthy();
});

test('a transaction that the node has dropped is sent again after half an hour', async () => {
  const tx = await send();
  const age = (seconds: number) =>
    dispatch(updateTx({ id: tx.id, timestamp: Math.floor(Date.now() / 1000) - seconds }));
  // Just over the limit of 1800 seconds, so the node is asked, but it still holds the transaction
  // and the row stays pending.
  age(1802);
  await announce();
  expect(statusOf(tx)).toBe('PENDING');

  await local.ethereum.request('anvil_dropTransaction', [tx.txHash]);
  // The transaction is gone from the pool, but at 1790 seconds the node isn't even asked about it.
  age(1790);
  await announce();
  expect(statusOf(tx)).toBe('PENDING');
  age(1802);
  await announce();
  expect(statusOf(tx)).toBe('UNSUBMIT');

  retryUnsubmitTxs(await getHeight(), network);
  await vi.waitFor(() => expect(statusOf(tx)).toBe('PENDING'));
  await mine();
  expect(await local.ethereum.request('eth_getTransactionReceipt', [tx.txHash])).toMatchObject({
    status: '0x1',
  });
});

test('a node that does not answer changes nothing', async () => {
  const tx = await send();
  // Timestamp 0 makes the row far older than the limit, so mistaking silence for a dropped
  // transaction would turn it to unsent.
  dispatch(updateTx({ id: tx.id, timestamp: 0 }));
  // Starts an empty store whose only node is an address where nothing answers; the row therefore
  // has to be created again below.
  startWalletStore([
    { ...network, selectedRpc: 'http://127.0.0.1:9', rpcUrlObjs: [{ url: 'http://127.0.0.1:9' }] },
  ]);
  dispatch(createTx({ ...tx, timestamp: 0 }));
  await announce(null, 10);
  expect(selectAllTxs().map(({ status, noReceiptCount }) => [status, noReceiptCount])).toEqual([
    ['PENDING', undefined],
  ]);
});

test.each([
  ['holds it already', async () => {}, true, 'PENDING', undefined],
  [
    'has used the nonce',
    async (tx: Tx) => {
      await local.ethereum.request('anvil_dropTransaction', [tx.txHash]);
      // The account now stands at nonce 6, so the stored transaction with nonce 5 can't be
      // accepted any more.
      await local.ethereum.request('anvil_setNonce', [payer.address, toQuantity(FIRST_NONCE + 1)]);
    },
    'nonce_too_low',
    'UNSUBMIT',
    true,
  ],
])('sending again when the node %s', async (_, prepare, outcome, status, isNonceTaken) => {
  const tx = await send();
  dispatch(updateTx({ id: tx.id, status: 'UNSUBMIT' }));
  await prepare(tx);
  // A rejection is turned into its message, so that one expectation covers both the success and
  // the matched error.
  expect(await sendRawTxAsync(tx, 100).catch(({ message }) => message)).toBe(outcome);
  expect(statusOf(tx)).toBe(status);
  expect(selectTxById(tx.id)?._err_nonce_too_low).toBe(isNonceTaken);
});

/** Passes requests on to the node, and the app ends before it learns of the answer to a transaction. */
async function endWhileSending(when: 'before the node' | 'after the node') {
  const { signedResult, payParams } = await sign();
  const node = await import('@/services/http/ethRpcClient');
  // Taken before the spy is set; calling the module's function inside the mock would call the mock
  // itself.
  const create = node.createEthClient;
  const ask = vi.fn();
  const spy = vi.spyOn(node, 'createEthClient').mockImplementation((url) => ({
    ...create(url),
    request: async (method, params) => {
      ask();
      if (when === 'after the node') await create(url).request(method, params);
      // Never settles, so the sender stops here as if the app had ended, with no success or
      // failure recorded.
      return new Promise(() => {});
    },
  }));
  // Can't be awaited, because the request behind it never gets an answer.
  void sendSignedTx(signedResult, payParams);
  await vi.waitFor(() => expect(ask).toHaveBeenCalled());
  // The pending count less the mined count is the number of the payer's transactions in the pool:
  // 1 if the node took the payment, 0 if it never arrived.
  await vi.waitFor(async () => {
    const isSent = Number(
      await local.ethereum.request('eth_getTransactionCount', [payer.address, 'pending']),
    );
    expect(isSent - (await getNonce())).toBe(when === 'after the node' ? 1 : 0);
  });
  // The next run of the app must reach the node again.
  spy.mockRestore();
}

test.each(['before the node', 'after the node'] as const)(
  'an app that ends %s has the payment still knows of it, and pays once',
  async (when) => {
    await endWhileSending(when);
    startApp();
    // The new store knows nothing of the payment, so the row found after restoring comes from what
    // was kept outside it.
    expect(selectAllTxs()).toEqual([]);
    await restoreSentRows();
    const [tx] = selectAllTxs() as StoredTx[];
    expect(tx).toMatchObject({ status: 'UNSUBMIT', nonce: FIRST_NONCE });

    // Sends the same signed transaction again. If the node already holds it, that counts as
    // success too, so both cases end as pending.
    retryUnsubmitTxs(await getHeight(), network);
    await vi.waitFor(() => expect(statusOf(tx as StoredTx)).toBe('PENDING'));
    // Two blocks give a second payment the chance to be mined; the nonce rising from 5 to only 6
    // shows that there was none.
    await mine(2);
    expect(await getNonce()).toBe(FIRST_NONCE + 1);
    await announce((await getHeight()) + 1);
    expect(statusOf(tx as StoredTx)).toBe('SUCCESS');
  },
);

// The winning transaction bypasses the app, and its row carries no nonce, so its link to the lost
// payment can only come from the node.
test('a fresh send that only the server knows settles the fate of those with its nonce', async () => {
  const lost = await send();
  const won = await payer.signTransaction({
    chainId: 1,
    nonce: Number(lost.nonce),
    to: receiver,
    gasLimit: 21_000n,
    gasPrice: 60n * GWEI,
  });
  const txHash = await local.ethereum.request<string>('eth_sendRawTransaction', [won]);
  const now = Math.floor(Date.now() / 1000);
  const told = {
    chainType: 'ETHEREUM',
    chainId: 1,
    address: payer.address,
    direction: 'SEND',
    txHash,
  } as const;
  dispatch(createTx({ ...told, id: 'told', status: 'SUCCESS' }));

  // Past the age limit the answer is false and the row keeps its status, without a question to the
  // node.
  expect(await verifyServerTxStatus({ ...told, timestamp: now - 1802 }, 'told')).toBe(false);
  expect(selectTxById('told')?.status).toBe('SUCCESS');
  // In the pool but without a receipt, the transaction can't count as a success yet, so the row
  // goes back to confirming.
  await verifyServerTxStatus({ ...told, timestamp: now }, 'told');
  expect(selectTxById('told')?.status).toBe('CONFIRMING');
  await mine();
  // Now in a block, it yields sender and nonce 5 from the node, and the payer's other payment with
  // nonce 5 becomes replaced.
  await verifyServerTxStatus({ ...told, timestamp: now }, 'told');
  expect(statusOf(lost)).toBe('REPLACED');
});

test('the server decides on no waiting payment by naming its nonce for another transaction', async () => {
  const mined = await send();
  await mine();
  const waiting = await send();
  // Joins the hash of the mined payment, nonce 5, with the nonce 6 of the waiting one. Only the
  // nonce that the node reports for the hash may decide, or a false claim would end the waiting
  // payment.
  const lie = { ...mined, nonce: waiting.nonce, timestamp: Math.floor(Date.now() / 1000) };
  await verifyServerTxStatus(lie, mined.id);
  expect(statusOf(waiting)).toBe('PENDING');
});

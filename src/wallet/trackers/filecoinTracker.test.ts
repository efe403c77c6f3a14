/*
 * Drives the Filecoin tracker against a faked node and checks which status the stored message ends
 * up with. Before a test, the store is started afresh with one unsubmitted send; the test then
 * sets the node's answers. Some tests feed receipts and nonces to updateConfirmationsAsync, the
 * others broadcast the message again through sendRawTxAsync.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { createTx } from '@/store/transactions/transactions';
import { selectTxById } from '@/store/transactions/txSelectors';
import { startWalletStore } from '@/store/wallets/testStore';
import { sendRawTxAsync, updateConfirmationsAsync } from './filecoinTracker';
import type { StoredTx } from './followedTxs';

const node = vi.hoisted(() => ({
  getTransactionReceipt: vi.fn(),
  getNonce: vi.fn(),
  sendRawTransaction: vi.fn(),
}));
vi.mock('@/chains/chainClients', () => ({ chainClients: { FILECOIN: node } }));

const message: StoredTx = {
  id: 'a',
  txHash: 'a',
  chainType: 'FILECOIN',
  chainId: 'Filecoin',
  address: 'f1alice',
  direction: 'SEND',
  nonce: 5,
  status: 'UNSUBMIT',
  rawTx: { type: 1, data: 'signature' },
  rawSignParams: { input: { nonce: 5 } },
};
const stored = () => selectTxById('a')?.status;

beforeEach(() => {
  startWalletStore([]);
  vi.resetAllMocks();
  dispatch(createTx(message));
});

// Depth is the latest block less the message's height: 1019 - 1000 = 19 is still confirming, 1020
// - 1000 = 20 is final, whatever the exit code.
test.each([
  ['not executed yet', { Height: undefined }, 1020, 'UNSUBMIT'],
  ['nineteen blocks deep', { Height: 1000, Receipt: { ExitCode: 0 } }, 1019, 'CONFIRMING'],
  ['twenty blocks deep', { Height: 1000, Receipt: { ExitCode: 0 } }, 1020, 'SUCCESS'],
  ['failed', { Height: 1000, Receipt: { ExitCode: 33 } }, 1020, 'FAILED'],
])('a message that is %s', async (_, receipt, latest, status) => {
  node.getTransactionReceipt.mockResolvedValue(receipt);
  node.getNonce.mockResolvedValue(5);
  await updateConfirmationsAsync(message, latest);
  expect(stored()).toBe(status);
});

// The count lives in the store, so passing the same message object again still advances it. The
// eleventh round reads 10 and just adds one; the twelfth reads 11, which is over the limit.
test('a message that the node has lost is given up once its nonce was taken for twelve blocks', async () => {
  node.getTransactionReceipt.mockRejectedValue(new Error('ipld: could not find a'));
  node.getNonce.mockResolvedValue(6);
  for (let count = 0; count < 11; count += 1) await updateConfirmationsAsync(message, 1000);
  expect(stored()).toBe('UNSUBMIT');
  await updateConfirmationsAsync(message, 1000);
  expect(stored()).toBe('REPLACED');
});

// A timeout ends the step before the nonce is asked for, so twelve rounds add nothing to the
// count.
test('a node that does not answer in time says nothing of the message', async () => {
  node.getTransactionReceipt.mockRejectedValue(new Error('timeout of 30000 ms exceeded'));
  node.getNonce.mockResolvedValue(6);
  for (let count = 0; count < 12; count += 1) await updateConfirmationsAsync(message, 1000);
  expect(stored()).toBe('UNSUBMIT');
});

test.each([
  ['takes it', undefined, {}, 'PENDING'],
  ['has it already', 'already in mpool', { address: 'f1bob' }, 'PENDING'],
  [
    'has it already, with an incoming one of the same nonce',
    'already in mpool',
    { direction: 'RECEIVE' },
    'PENDING',
  ],
  ['has another one of the account', 'already in mpool', {}, 'REPLACED'],
  ['has passed its nonce', 'nonce too low', {}, 'REPLACED'],
  ['refuses it', 'not enough funds', {}, 'UNSUBMIT'],
] as const)('a message sent again to a node that %s', async (_, refusal, other, status) => {
  // This second record shares nonce 5. It decides the outcome of "already in mpool" unless its
  // address or direction differs; a broadcast that the node accepts doesn't look at it.
  dispatch(createTx({ ...message, id: 'b', txHash: 'b', ...other }));
  node.getTransactionReceipt.mockRejectedValue(new Error('ipld: could not find a'));
  if (refusal) node.sendRawTransaction.mockRejectedValue(new Error(refusal));
  else node.sendRawTransaction.mockResolvedValue('a');
  expect(await sendRawTxAsync(message).catch((error) => error.message)).toBe(
    status === 'UNSUBMIT' ? 'insufficient_funds' : true,
  );
  expect(stored()).toBe(status);
  expect(node.sendRawTransaction).toHaveBeenCalledWith({ nonce: 5 }, message.rawTx);
});

// A CID in the answer means that the node knows this very message, so the refusal proves no rival.
// The status is left for the receipt lookups to settle.
test('a message that has taken its nonce itself never counts as replaced', async () => {
  node.sendRawTransaction.mockRejectedValue(new Error('nonce too low'));
  node.getTransactionReceipt.mockResolvedValue({ CID: { '/': 'a' } });
  expect(await sendRawTxAsync(message)).toBe(true);
  expect(stored()).toBe('UNSUBMIT');
});

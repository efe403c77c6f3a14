/*
 * Runs handleSessionRequest against a hand-made sign client, with the wallet store running and the
 * signing sheet and the sending replaced by mocks. The helper `pay` plays the DApp: it sends one
 * eth_sendTransaction request, checks that exactly one answer goes back and returns that answer.
 * Tests steer the outcome through the shared `app` object and the `getRefusal` spy, then look at
 * the answer and at which wallet is current. The setup before each test restores that shared
 * state, so ALICE is current whenever a test starts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DAppFlowBase } from '@/features/Dapp/flows/DAppFlowBase';
import { ask, forgive } from '@/features/Dapp/flows/questions';
import { dispatch } from '@/store/storeAccessor';
import { ALICE, BOB, mainnet, startWalletStore } from '@/store/wallets/testStore';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { TransactionQueueService } from '@/wallet/signRequest/TransactionQueueService';
import * as disconnect from '@/wallet/walletConnect/disconnect';
import type { SignClient } from '@/wallet/walletConnect/signClient';
import { handleSessionRequest } from './requests';

/**
 * Hoisted because vitest lifts the vi.mock factories above the imports, and they read this object.
 */
const app = vi.hoisted(() => ({ sign: vi.fn(), hide: vi.fn(), transferSend: vi.fn(), pending: [{ id: 1 }] }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({
  signFlowService: { ethereumSignTransaction: app.sign, hide: app.hide },
  signApproveAndSwapFlowService: {},
}));
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: app.transferSend }));

/**
 * Spied on the prototype, so the instance that getInstance hands out obeys it too.
 */
const getRefusal = vi.spyOn(TransactionQueueService.prototype, 'getRefusal');

beforeEach(async () => {
  // By then the refusals of earlier runs are there.
  await ask('nobody', async () => {});
  // The key is the one that handleSessionRequest builds from the topic 'shop'.
  forgive('wc:shop');
  // This forgets recorded calls but keeps implementations, which is why getRefusal is set again
  // below.
  vi.clearAllMocks();
  app.pending = [{ id: 1 }];
  startWalletStore();
  for (const address of [ALICE, BOB]) {
    dispatch(createWallet({ wallet: { chainType: 'ETHEREUM', address }, network: mainnet }));
  }
  dispatch(switchCurrentWallet(`ETHEREUM-${ALICE}`));
  getRefusal.mockReturnValue(undefined);
});

/** A payment that a DApp asks for which tells nothing of itself but its name. */
async function pay(transaction: object) {
  const respond = vi.fn(async (_answer: { response: object }) => {});
  const session = {
    topic: 'shop',
    peer: { metadata: { name: 'Shop' } },
    namespaces: { eip155: { accounts: [`eip155:1:${ALICE}`, `eip155:1:${BOB}`] } },
  };
  // Reads the list anew on each call, so a test can let the request expire by replacing
  // app.pending.
  const getPendingSessionRequests = () => app.pending;
  const client = {
    ...{ session: { getAll: () => [session] }, getPendingSessionRequests, respond },
  } as unknown as SignClient;
  // The transaction is spread last, so a test can override the sender BOB.
  const request = { method: 'eth_sendTransaction', params: [{ to: ALICE, from: BOB, ...transaction }] };
  await handleSessionRequest(client, { id: 1, topic: 'shop', params: { request, chainId: 'eip155:1' } });
  expect(respond).toHaveBeenCalledOnce();
  return respond.mock.lastCall?.[0].response;
}

test('a payment is signed by its sender on the chain of the request', async () => {
  app.sign.mockResolvedValue({ signResult: { sign: 'aa' }, signParams: {} });
  app.transferSend.mockResolvedValue('0xhash');
  expect(await pay({ chainID: '0x1' })).toMatchObject({ result: '0xhash' });
  expect(app.sign.mock.lastCall?.[1]).toMatchObject({ from: BOB, dappName: 'Shop', dappUrl: '-' });
  expect(selectCurrentWallet().address).toBe(BOB);

  // The request names eip155:1 but the transaction 56, so it is refused before a second sheet
  // opens.
  expect(await pay({ chainID: 56 })).toMatchObject({ error: { code: 5002 } });
  expect(app.sign).toHaveBeenCalledOnce();
});

test('a request that has expired loses its sheet, and nothing is sent for it', async () => {
  // Replaced by the promise's own resolve once the sheet opens, which lets the test decide when
  // the user signs.
  let finish = (_signed: object) => {};
  app.sign.mockImplementationOnce(
    () =>
      new Promise((resolve) => {
        finish = resolve;
      }),
  );
  const payment = pay({});
  await vi.waitFor(() => expect(app.sign).toHaveBeenCalled());
  // The request is still pending here, so its sheet has to stay.
  DAppFlowBase.closeLeftSheet();
  expect(app.hide).not.toHaveBeenCalled();
  app.pending = [];
  DAppFlowBase.closeLeftSheet();
  expect(app.hide).toHaveBeenCalledOnce();
  // The signature comes after the expiry; the check that follows signing turns it into a refusal.
  finish({ signResult: { sign: 'aa' }, signParams: {} });
  expect(await payment).toMatchObject({ error: { code: 5002 } });
  expect(app.transferSend).not.toHaveBeenCalled();
});

test('a DApp that the user disconnects on its sheet gets its answer first', async () => {
  const ended = vi.spyOn(disconnect, 'disconnectSession').mockResolvedValue();
  app.sign.mockImplementation(async (_params, _preview, { asker }) => {
    asker.disconnect();
    throw new Error('user_canceled');
  });
  expect(await pay({ from: ALICE })).toMatchObject({ error: { code: 5002 } });
  await vi.waitFor(() => expect(ended).toHaveBeenCalledOnce());
  ended.mockRestore();
});

test('while another request is signed nothing changes beneath it', async () => {
  getRefusal.mockReturnValue({ message: 'Exceed the task queue limit.', code: 1002 });
  expect(await pay({})).toMatchObject({ error: { code: 1002 } });
  expect(selectCurrentWallet().address).toBe(ALICE);
});

test('of two payments that come at once, the second changes nothing beneath the first', async () => {
  const busy = { message: 'Exceed the task queue limit.', code: 1002 };
  let finish = (_signed: object) => {};
  // Opening the first sheet makes the queue busy, as it would be for requests that follow.
  app.sign.mockImplementationOnce(() => {
    getRefusal.mockReturnValue(busy);
    return new Promise((resolve) => {
      finish = resolve;
    });
  });
  app.sign.mockRejectedValue(busy);
  // Not awaited, so the second request starts while the first is still being served.
  const first = pay({ from: ALICE });
  expect(await pay({ from: BOB })).toMatchObject({ error: { code: 1002 } });
  expect(selectCurrentWallet().address).toBe(ALICE);
  await vi.waitFor(() => expect(app.sign).toHaveBeenCalledOnce());
  finish({ signResult: { sign: 'aa' }, signParams: {} });
  await first;
});

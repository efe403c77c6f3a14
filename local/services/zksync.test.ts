/*
 * Runs the wallet's zkSync client against the local zkSync service within one process. `start`
 * wires the client's provider straight to the service's methods and replaces Ethereum with fixed
 * answers that also record what is sent. The test then sets a key, pays and withdraws in that
 * order, and each step relies on the nonce and balance that the steps before it left.
 */
import { Wallet, zeroPadValue } from 'ethers';
import { expect, it, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import type { SyncProvider } from '@/features/Zksync/client/provider';
import { createZkWallet } from '@/features/Zksync/client/zkWallet';
import {
  zksyncPrivateKeyFromSeed,
  zksyncPrivateKeyToPubkeyHash,
  zksyncSignMusig,
} from '@/native/keyStore/chains';
import { sealZksync, type ZksyncPayment } from '@/wallet/signer/zksync';
import { accounts } from '../ethereum/chains';
import type { Context } from './service';
import { makeState } from './state';
import { zksync } from './zksync';

// Replaces the native bridge with the JavaScript key functions, so signatures are real and the
// service can verify them. A method other than the two named gets the public key hash.
vi.mock('@/native/bridges/kpx', () => ({
  callKeyStore: async (method: string, { seed = '', privKey = '', bytes = '' }) => {
    if (method === 'zksync_private_key_from_seed') return { privKey: zksyncPrivateKeyFromSeed(seed) };
    if (method === 'zksync_sign_musig') return { signature: zksyncSignMusig(privKey, bytes) };
    return { pubKeyHash: zksyncPrivateKeyToPubkeyHash(privKey) };
  },
}));

const owner = new Wallet(accounts[0]?.privateKey ?? '');
const RECEIVER = '0x00000000000000000000000000000000000A11cE';
const ETHER = 10n ** 18n;

/** A chain on which the owner has just deposited one ether. */
async function start() {
  const sent: object[] = [];
  // Block 9 less the service's 2 confirmations makes block 7 the last one searched. The block
  // number stays the same, so a later call finds nothing new and the deposit is credited once.
  const answers: Record<string, unknown> = {
    eth_blockNumber: '0x9',
    eth_getLogs: [
      {
        topics: ['', zeroPadValue(owner.address, 32), zeroPadValue(ADDRESS_ETH, 32)],
        data: `0x${ETHER.toString(16)}`,
        transactionHash: `0x${'1'.repeat(64)}`,
      },
    ],
  };
  const request = async (method: string, params: object[]) => {
    if (method === 'eth_sendTransaction') sent.push(...params);
    return answers[method];
  };
  const state = makeState();
  const service = zksync('mainnet')({ state, chains: { ethereum: { request } } } as unknown as Context);
  const methods = service.methods as unknown as Record<string, (...params: unknown[]) => unknown>;
  const call = async (method: string, ...params: unknown[]) => methods[method]?.(...params);
  const tokens = (await call('tokens')) as SyncProvider['tokens'];
  const provider = {
    tokens,
    mainContract: '',
    findToken: (wanted: string) => tokens[wanted] ?? tokens.ETH,
    getState: async (address: string) => {
      // The service answers null for an account it doesn't know, which becomes undefined here.
      const { id, ...account } = (await call('account_info', address)) as { id: number | null };
      return { ...account, id: id ?? undefined };
    },
    getTransactionFee: (...question: unknown[]) => call('get_tx_fee', ...question),
    submitTx: (...tx: unknown[]) => call('tx_submit', ...tx),
    getTxReceipt: (hash: string) => call('tx_info', hash),
  } as unknown as SyncProvider;
  const wallet = createZkWallet(owner.address, 1, provider, {
    signMessage: (message) => owner.signMessage(message),
  });
  const getAccount = (address: string) => state.zksync.mainnet.accounts.get(address.toLowerCase());
  return { wallet, getAccount, sent };
}

it('sets a key, pays and pays out only what both keys have signed', async () => {
  const { wallet, getAccount, sent } = await start();
  const order: ZksyncPayment = {
    ...{ type: 'Transfer', chainId: 1, from: owner.address, to: RECEIVER },
    token: { id: 0, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18 },
    ...{ amount: '250000000000000000', fee: '120000000000000', keyFee: '150000000000000' },
  };
  const payment = sealZksync(order);
  expect(await wallet.isSigningKeySet()).toBe(false);
  await (await wallet.setSigningKey(payment)).awaitReceipt();
  expect(await wallet.isSigningKeySet()).toBe(true);

  // One step below the minimum of 120000000000000, so `tx_submit` refuses it before it is queued.
  const cheap = sealZksync({ ...order, fee: '110000000000000' });
  await expect(wallet.pay(cheap)).rejects.toThrow('fee is too low');
  // Setting the key used nonce 0, so the account now stands at 1.
  await expect(wallet.pay(payment, false, 0)).rejects.toThrow('Nonce mismatch');
  await (await wallet.pay(payment)).awaitReceipt();
  expect(getAccount(RECEIVER)?.balances).toEqual({ ETH: ETHER / 4n });

  // About 0.75 ether is left. Submission doesn't look at balances, so this is accepted and fails
  // only when it is executed.
  const tooMuch = await wallet.pay(sealZksync({ ...order, amount: String(ETHER) }));
  await expect(tooMuch.awaitReceipt()).rejects.toThrow('zkSync transaction failed: Not enough balance');

  // The last digit makes the signed text read 0.100000000000000001, which needs all 18 decimals.
  // The fee is the one for a fast withdrawal.
  const withdrawal = sealZksync({
    ...{ ...order, type: 'Withdraw', to: owner.address },
    ...{ amount: '100000000000000001', fee: '6000000000000000' },
  });
  await (await wallet.pay(withdrawal, true)).awaitReceipt();
  // The key change, the transfer and the withdrawal each used a nonce; the failed payment used
  // none.
  expect(getAccount(owner.address)).toMatchObject({ nonce: 3 });
  // The payout goes out after a further wait that follows the commit, so the check polls for it.
  await vi.waitFor(() => expect(sent).toHaveLength(1));
});

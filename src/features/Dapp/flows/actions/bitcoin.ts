/*
 * Answers what a page asks of Bitcoin; a payment is checked, built, signed and then broadcast
 * through the flow.
 */
import { checkCoins } from '@/chains/bitcoin/coins';
import { toFields } from '@/features/Dapp/bridge/payload';
import {
  buildBitcoinTxRequest,
  findInternalUsed,
  getBtcBalance,
  getBtcFeePrice,
  getBtcUnspent,
} from '@/features/Dapp/flows/builders/bitcoin';
import type { Actions } from './types';

export const bitcoinActions: Actions = {
  getAccounts: (flow) => flow.execAction('getBitcoinAccounts'),
  getBalance: (_flow, payload) => getBtcBalance(payload),
  getFeePrice: ({ currentNetwork }) => getBtcFeePrice(currentNetwork),
  getUnspent: (_flow, payload) => getBtcUnspent(payload),
  async sendTransaction(flow, payload) {
    // The result of checkCoins is dropped, but its rejection ends the request before the user is
    // asked to sign.
    const [internalUsed] = await Promise.all([
      findInternalUsed(payload),
      checkCoins(toFields(payload).outputs, flow.currentNetwork),
    ]);
    // internalUsed comes after the spread, so the looked-up value replaces one that the page
    // sends.
    const request = buildBitcoinTxRequest({ ...toFields(payload), internalUsed }, flow.dappInfo);
    return flow.send(await flow.sign('bitcoinSignTransaction', request));
  },
};

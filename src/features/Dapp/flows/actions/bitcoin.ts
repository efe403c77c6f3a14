import {
  buildBitcoinTxRequest,
  checkCoins,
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
    await checkCoins(payload);
    return flow.send(
      await flow.sign('bitcoinSignTransaction', buildBitcoinTxRequest(payload, flow.dappInfo)),
    );
  },
};

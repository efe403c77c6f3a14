/*
 * Gives a page its Cosmos accounts and the selected node, and sends transactions by building a
 * request, having it signed and passing the result to flow.send.
 */
import { buildCosmosMsgRequest } from '@/features/Dapp/flows/builders/cosmos';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import type { Actions } from './types';

export const cosmosActions: Actions = {
  getAccounts: (flow) => flow.execAction('getCosmosAccounts'),
  getProvider: ({ currentNetwork }) => getSelectedRpcUrl(currentNetwork),
  async sendTransaction(flow, payload) {
    const request = await buildCosmosMsgRequest(payload, flow.dappInfo);
    return flow.send(await flow.sign('cosmosSignTransaction', request));
  },
};

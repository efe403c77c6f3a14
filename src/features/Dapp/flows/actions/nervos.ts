/*
 * Gives a page its Nervos accounts and signs its transactions without sending them.
 */
import { toFields } from '@/features/Dapp/bridge/payload';
import { buildNervosTxRequest } from '@/features/Dapp/flows/builders/nervos';
import type { Actions } from './types';

export const nervosActions: Actions = {
  getAccounts: (flow) => flow.execAction('getNervosAccounts'),
  async signTransaction(flow, payload) {
    const request = await buildNervosTxRequest(payload, flow.currentNetwork);
    // The builder takes the network instead of the page's details, so these are added to the
    // preview afterwards.
    Object.assign(request.previewParams, flow.dappInfo);
    const { signResult } = await flow.sign('nervosSignTransaction', request);
    // The page gets its own transaction back, with the witnesses replaced by the signed ones.
    return { ...toFields(payload), witnesses: toFields(signResult).sign };
  },
};

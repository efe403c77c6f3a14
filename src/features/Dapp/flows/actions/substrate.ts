/*
 * Gives a page the accounts of both chains and signs payloads for it, with nothing sent by the
 * app.
 */
import { toFields } from '@/features/Dapp/bridge/payload';
import { buildSubstratePayloadRequest } from '@/features/Dapp/flows/builders/substrate';
import type { Actions } from './types';

/** Of Polkadot and Kusama. */
export const substrateActions: Actions = {
  getAccounts: (flow) => flow.execAction('getSubstrateAccounts'),
  async signPayload(flow, payload) {
    const request = await buildSubstratePayloadRequest(payload, flow.dappInfo);
    const { signResult } = await flow.sign('substrateSignPayload', request);
    // Just the signature is returned, so the page has to put it together with its payload.
    return toFields(signResult).sign;
  },
};

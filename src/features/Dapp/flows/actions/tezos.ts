/*
 * Answers what a page asks of Tezos, mostly by handing the payload to the delegation module
 * unchanged. Sending a transaction is the one action here that has the user's wallet sign
 * something, and it goes on to flow.send.
 */
import * as delegation from '@/chains/tezos/delegation';
import { buildTezosRequest } from '@/features/Dapp/flows/builders/tezos';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import type { Actions } from './types';

/**
 * Taken from the functions themselves, so the casts below follow a change of their parameters.
 * They check nothing at run time.
 */
type MakeBytes = Parameters<typeof delegation.makeBytes>[0];
type FeeQuery = Parameters<typeof delegation.getFeeWithDelegate>[0];

export const tezosActions: Actions = {
  getAccounts: (flow) => flow.execAction('getTezosAccounts'),
  getProvider: ({ currentNetwork }) => getSelectedRpcUrl(currentNetwork),
  getAsset: ({ currentWallet }) => delegation.getAsset(currentWallet),
  getContracts: (_flow, payload) => delegation.getContracts(payload as string),
  getBaker: (_flow, payload) => delegation.getBaker(payload as string),
  getBakers: (_flow, payload) => delegation.getBakers(payload),
  makeBytes: (_flow, payload) => delegation.makeBytes(payload as MakeBytes),
  getDelegationTxByHash: (_flow, payload) => delegation.getDelegationTxByHash(payload as string),
  getDelegationTxsByAddress: (_flow, payload) => delegation.getDelegationTxsByAddress(payload),
  // The wallet comes from the flow and not from the payload, so a page can't ask on behalf of
  // another one.
  getFee: ({ currentWallet }, payload) => delegation.getFeeWithDelegate(payload as FeeQuery, currentWallet),
  async sendTransaction(flow, payload) {
    const request = await buildTezosRequest(payload, flow.dappInfo);
    return flow.send(await flow.sign('tezosSignTransaction', request));
  },
};

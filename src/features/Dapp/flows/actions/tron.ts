import * as tron from '@/chains/tron/client';
import { toFields } from '@/features/Dapp/bridge/payload';
import { buildTronRequest, type TronAction, type TronMessage } from '@/features/Dapp/flows/builders/tron';
import { t } from '@/i18n/translate';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { showAlert } from '@/ui/dialog/showAlert';
import { type TronRawData, validRawTx } from '@/wallet/decoding/tronPacking';
import type { Actions } from './types';

const isMessage = (request: TronMessage | TronAction): request is TronMessage =>
  'message' in request.signParams;

/** The page describes a transaction, and the signature is for its bytes. */
function isAsTold(request: TronMessage | TronAction): request is TronAction {
  if (isMessage(request)) return false;
  const { raw_data, raw_data_hex, visible } = toFields(request.signParams.rawTx);
  return validRawTx(raw_data as TronRawData, raw_data_hex, visible === true);
}

export const tronActions: Actions = {
  getAccounts: (flow) => flow.execAction('getTronAccounts'),
  getAccountResources: (_flow, payload) => tron.getAccountResources(payload as string),
  getProvider: ({ currentNetwork }) => getSelectedRpcUrl(currentNetwork),
  buildFreezeBalanceTx: (_flow, payload) => tron.buildFreezeBalanceTxAsync(payload as tron.TronFreeze),
  buildUnfreezeBalanceTx: (_flow, payload) => tron.buildUnfreezeBalanceTxAsync(payload as tron.TronUnfreeze),
  // Pages know it by this name.
  buildTrnasferTx: (_flow, payload) => tron.buildTransferTxAsync(payload as tron.TronTransfer),
  getAccountInfo: (_flow, payload) => tron.getAccount(payload as string),

  async signMessage(flow, payload) {
    const request = buildTronRequest(payload, flow.dappInfo);
    // A transaction is signed as one, after its own checks.
    if (!isMessage(request)) throw new Error('invalid_toSignData');
    const { signResult } = await flow.sign('tronSignMessage', request);
    return toFields(signResult).sign;
  },

  async signTransaction(flow, payload) {
    const request = buildTronRequest(payload, flow.dappInfo);
    if (!isAsTold(request)) {
      showAlert(null, t('invalid_tx'));
      return null;
    }
    const { signResult, signParams } = await flow.sign('tronSignTransaction', request);
    // The user can have changed the amount of an approval.
    return { ...toFields(toFields(signParams).rawTx), signature: [toFields(signResult).sign] };
  },

  async sendTransaction(flow, payload) {
    const request = buildTronRequest(payload, flow.dappInfo);
    if (!isAsTold(request)) throw new Error('invalid_tx');
    return flow.send(await flow.sign('tronSignTransaction', request));
  },
};

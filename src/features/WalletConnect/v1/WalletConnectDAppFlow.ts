import { messageOf } from '@/base/text';
import { ethereumActions, ethereumMethods } from '@/features/Dapp/flows/actions/ethereum';
import {
  DAppFlowBase,
  type FlowFields,
  type ParamsOf,
  type SignAction,
  type SignRequest,
} from '@/features/Dapp/flows/DAppFlowBase';
import { toPeerMeta } from '@/features/WalletConnect/peer';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { createEthClient } from '@/services/http/ethRpcClient';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { SignResult } from '@/wallet/signRequest/signRequest';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import type { CallRequest } from './Connector';

interface FlowRequest {
  chainType: string;
  actionName: string;
  payload: CallRequest;
}

/** Serves a call of a peer that is connected over version 1: the session is the user's consent. */
export class WalletConnectDAppFlow extends DAppFlowBase {
  static isDAppProtocol = isWalletConnectLink;

  constructor(
    currentWallet: WalletRecord,
    currentNetwork: NetworkRecord,
    peer: unknown,
    session: Pick<FlowFields, 'ask' | 'disconnect'>,
  ) {
    const { url, icons, name } = toPeerMeta(peer);
    super({
      ...session,
      flowType: 'walletConnect',
      chainType: 'ETHEREUM',
      currentWallet,
      currentNetwork,
      dappUrl: url,
      logo: icons[0] ?? '',
      dappName: name,
    });
  }

  static signFlowIsDisplaying(): boolean {
    const screen = NavigationService.getCurrentScreenName() ?? '';
    return /SignFlow|SignApproveAndSwapFlow|QuandrelSignFlow/.test(screen);
  }

  override async sign<Name extends SignAction>(
    actionName: Name,
    request: SignRequest<ParamsOf<Name>>,
  ): Promise<SignResult> {
    if (WalletConnectDAppFlow.signFlowIsDisplaying()) throw new Error(t('wallet_is_in_another_signing'));
    const mode = 'WalletConnect';
    Object.assign(request.previewParams, { mode });
    const { signResult, signParams } = await super.sign(actionName, request);
    return { signResult, signParams: { ...signParams, mode } };
  }

  async handleRequest({ chainType, actionName, payload }: FlowRequest): Promise<unknown> {
    if (chainType !== this.chainType || actionName !== 'sendAsync') {
      throw new Error(`API ${actionName} is invalid.`);
    }
    const { method, params } = payload;
    if (method === 'eth_signTransaction') return this.signTransaction(params[0]);
    const serve = Object.hasOwn(ethereumMethods, method) ? ethereumMethods[method] : undefined;
    if (serve) return serve(this, payload);
    return createEthClient(getSelectedRpcUrl(this.currentNetwork) ?? '').request(method, params);
  }

  private async signTransaction(transaction: unknown): Promise<unknown> {
    const { dappName: title, dappUrl: url, currentNetwork } = this;
    const report = (failure?: object) =>
      track('wallet_connect_transfer_sign_check', {
        title,
        url,
        actionType: 'click',
        caip2: currentNetwork.caip2,
        type: 'wc1.0',
        ...failure,
      });
    try {
      const signed = await ethereumActions.signTransaction?.(this, transaction);
      report();
      return signed;
    } catch (error) {
      report({ message: messageOf(error) });
      throw error;
    }
  }
}

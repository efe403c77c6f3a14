import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { is } from '@/base/is';
import { DAppFlowBase } from '@/features/Dapp/flows/DAppFlowBase';
import { describePage } from '@/features/Dapp/flows/dappAction';
import { t } from '@/i18n/translate';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { type EosRequestedAction, type EosTxOptions, handleTransaction } from '@/wallet/eos/transactions';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { getWallet, getWalletAndAssetToken } from '@/wallet/transfer/transfer';
import { transferSend } from '@/wallet/transfer/transferSend';
import { toFields } from './payload';
import { DAPP_ERROR_CODES, type DAppError, type DAppHandler } from './types';

/** Older pages hand over the parameters of a call in place of its data. */
function readData(name: string, { data, params }: Record<string, unknown>): unknown {
  if (!Array.isArray(params)) return data;
  const [first, proxy, producers] = params;
  if (is.objectLike(first)) return first;
  return name === 'voteproducer' ? { voter: first, proxy, producers } : data;
}

function readAction(value: unknown): EosRequestedAction {
  const action = toFields(value);
  const name = String(action.name);
  return { name, data: toFields(readData(name, action)), account: String(action.account || 'eosio') };
}

const toError = (failure: unknown): DAppError => {
  const { message } = (failure ?? {}) as Partial<Error>;
  return message && message !== 'user_canceled'
    ? { message }
    : { message: t('user_canceled'), code: DAPP_ERROR_CODES.USER_CANCELED };
};

/** Signs and sends the actions of a page that knows no newer way to ask. */
const transactions: DAppHandler = async (bridge, messageId, payload, currentWallet, currentNetwork) => {
  const answer = (err: DAppError | null, result: unknown) =>
    void bridge.invokeAPICallback({ messageId, err, result });
  const { payinfo, actions } = toFields(payload);
  const { from: payer, memo: note, permission } = toFields(payinfo);
  const page = describePage(bridge);
  const { dappUrl: host, dappName } = page;
  const memo = is.string(note) ? note : '';
  let isSigned = false;

  try {
    await new DAppFlowBase({
      ...page,
      flowType: 'webview',
      chainType: 'EOS',
      currentWallet,
      currentNetwork,
      ask: bridge.ask,
    }).approve();
    const wallet = getWallet('EOS', String(payer));
    const { chainId } = selectNetworkByWallet(wallet);
    const contractAddress = DEFAULT_TOKEN_LIST.EOS.address;
    const { selectedAssetToken } = getWalletAndAssetToken(chainId, 'EOS', contractAddress, wallet.address);
    const { unit, symbol, decimal } = selectedAssetToken;

    const send = async (signResult: unknown, signParams?: object) => {
      const described = { memo, unit, symbol, decimal, contractAddress, mode: 'dapp' };
      try {
        const signed = { ...signParams, ...described } as SendParams;
        const hash = await transferSend(signResult as SignedResult, signed);
        const message = t('transfer_success');
        await bridge.showToast({ type: 'success', align: 'center', model: 'alert', message });
        await signFlowService.hide();
        answer(null, hash);
      } catch (error) {
        await signFlowService.hide();
        answer({ message: (error as Error).message }, null);
      }
    };

    const request = {
      payinfo: {
        from: wallet.address,
        memo,
        contractAddress,
        ...(permission === 'owner' && { permission }),
      },
      actions: (Array.isArray(actions) ? actions : []).map(readAction),
    };
    const sign = (onShown: () => void) =>
      new Promise<void>((resolve, reject) => {
        const options: EosTxOptions = {
          // What the page says of the payment may differ from its actions.
          previewType: 'PreviewEosAction',
          asker: { host, onShown },
          dappInfo: { dappUrl: host, dappName },
          onSignComplete(signResult, signParams) {
            isSigned = true;
            void send(signResult, signParams).then(resolve);
          },
          onSignCancel(failure) {
            if (!isSigned) reject(failure);
          },
        };
        handleTransaction(request, options, chainId).catch(reject);
      });
    bridge.ask(sign).catch((failure) => answer(toError(failure), null));
  } catch (error) {
    answer(toError(error), null);
  }
};

export const legacyEos: Record<string, DAppHandler> = { transactions };

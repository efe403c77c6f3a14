import { useRef } from 'react';
import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { isEos } from '@/base/chainTypes';
import { getNameServiceConfig, isValidNSDomain } from '@/features/Transfer/receiver/domains';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { txStatus } from '@/store/transactions/statuses';
import { selectAllTxs } from '@/store/transactions/txSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { usePage } from '@/ui/navigation/usePage';
import { showInfo, showSuccess } from '@/ui/toast/successToast';
import type { SendError } from '@/wallet/senders/SendDispatcher';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { navigate2EthAccountHistory } from '@/wallet/transfer/accountHistoryToast';
import { transferSend } from '@/wallet/transfer/transferSend';

interface Sender {
  wallet: WalletRecord;
  token: AssetTokenRecord;
  network: NetworkRecord;
}

interface Receiver {
  /** As typed. */
  address: string;
  /** As resolved. */
  to: string;
}

/** EOS transactions are named after their first action. */
const getMode = ({ tr }: Partial<SendParams>): string => tr?.actions?.[0]?.name ?? 'transfer';

async function getDomainServiceParams({ address, to }: Receiver) {
  const domain = address.trim();
  if (!to || to === domain || !isValidNSDomain(domain)) return {};
  const service = await getNameServiceConfig(domain).catch(() => undefined);
  return service ? { domain, domainType: service.labelName ?? service.name } : {};
}

/** Leads from the form to where the payment can be followed. */
function goTxList({ wallet, token, network }: Sender): void {
  const { chainType, caip2 } = network;
  if (isEthereumTransactionNeedUpgrade(caip2)) {
    NavigationService.popToTop();
    navigate2EthAccountHistory(network);
    return;
  }
  const { symbol, id } = token;
  track('token_detail', { symbol, chainType, caip2, from: 'TransferForm' });
  NavigationService.back();
  NavigationService.navigateWithoutThrottle({
    screen: isEos(wallet.chainType) ? 'EosAssetTxsScreen' : 'AssetTxsScreen',
    passProps: { title: symbol, assetTokenId: id },
  });
}

/** Whether the network could not be reached, so that the app goes on sending it by itself. */
const isStillWaiting = (hash: string): boolean =>
  selectAllTxs().some(({ txHash, status }) => txHash === hash && status === txStatus.unsubmit);

/** Broadcasts what the signing sheet has signed. A form pays once. */
export function useSendCompletion(sender: Sender, getReceiver: () => Receiver) {
  const status = useRef<'open' | 'sending' | 'sent'>('open');
  const page = usePage();
  const closeSheet = useRef(async () => {});

  const leave = async () => {
    await closeSheet.current();
    if (page.isOpen()) goTxList(sender);
  };

  const tellFailure = ({ message, isUnknown }: SendError) => {
    if (!isUnknown) return showAlert(null, message);
    showAlert(null, message, [{ text: t('confirm'), onPress: leave }], { cancelable: false });
  };

  /** Resolves with a failure; rejects with it for a hardware wallet, whose sheet tells it itself and closes. */
  async function handleSignComplete(signResult: unknown, signed: SendParams, isHardware?: true) {
    if (status.current !== 'open') return;
    status.current = 'sending';
    closeSheet.current = signFlowService.holdSheet();
    let hash: string;
    try {
      const domain = await getDomainServiceParams(getReceiver());
      const chainId = signed.chainId ?? sender.network.chainId;
      hash = await transferSend(signResult as SignedResult, {
        ...signed,
        ...domain,
        chainId,
        mode: getMode(signed),
      });
    } catch (error) {
      const { isUnknown } = error as SendError;
      // The payment may have arrived all the same.
      status.current = isUnknown ? 'sent' : 'open';
      if (isHardware) {
        if (isUnknown) void leave();
        throw error;
      }
      tellFailure(error as SendError);
      return error;
    }
    status.current = 'sent';
    if (isStillWaiting(hash)) showInfo(t('tx_send_waiting'), leave);
    else showSuccess(t('tx_send_success'), leave);
  }

  return {
    handleSignComplete,
    /** Whether nothing has been sent from the form yet. */
    isUnsent: () => status.current === 'open',
    isGone: () => !page.isOpen(),
  };
}

import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { fromUnitToDecimal } from '@/base/format/numbers';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { isERC20TokenApprove, toHex } from '@/chains/ethereum/callData';
import { ethereumClient } from '@/chains/ethereum/client';
import { isEIP1559Tx, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { type GasParams, getGasParams } from '@/features/Exchange/rules/exchangeUtils';
import { isPositive } from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { showSuccess } from '@/ui/toast/successToast';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { EthereumFee, TransactionParams } from '@/wallet/signRequest/signParams';
import { navigate2EthAccountHistory } from '@/wallet/transfer/accountHistoryToast';
import { getWalletAndAssetToken } from '@/wallet/transfer/transfer';
import { transferSend } from '@/wallet/transfer/transferSend';

const COIN_DECIMALS = 18;

interface TransactionRequest {
  from: string;
  to: string;
  data?: string;
  /** In whole units. */
  amount?: Numeric;
  chainType: ChainType;
  /** Of the asset that pays. */
  contractAddress: string;
  memo?: string;
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
}

export type TransactionPreview = GasParams & {
  selectedAssetToken: AssetTokenRecord;
  selectedWallet: WalletRecord;
  chainType: 'ETHEREUM';
  contractAddress: string;
  decimal: number;
  from: string;
  to: string;
  gas: BigNumber;
  amount?: Numeric;
  mode: string;
  data: string;
  memo: string;
  symbol: string;
  currentNetwork: NetworkRecord;
};

interface SigningOptions {
  /** What the transaction is for, in reports. */
  mode: string;
  signCallback?: (signResult: unknown, signParams?: SendParams) => void;
  sendCallback?: (hash: string) => void;
  onSignCancel?: () => void;
}

const toBaseUnits = (amount: Numeric, { decimal }: AssetTokenRecord): string =>
  isPositive(amount) ? fromUnitToDecimal(amount, decimal ?? COIN_DECIMALS).toFixed() : '0';

/** Everything that the signing sheet needs to know of a contract call. */
export async function getPreviewParams(request: TransactionRequest): Promise<TransactionPreview> {
  const { to, amount, data = '', memo = '', currentNetwork } = request;
  const { chainId } = currentNetwork;
  const found = getWalletAndAssetToken(chainId, request.chainType, request.contractAddress, request.from);
  const { selectedAssetToken, selectedWallet } = found;
  const from = selectedWallet.address;
  const value = toHex(toBaseUnits(amount, selectedAssetToken));
  const gas = toBN(await ethereumClient.getEstimateGas({ from, to, value, data: data || '0x' }));
  const gasParams = await getGasParams(selectedWallet, chainId);
  const { address: contractAddress, decimal, symbol } = selectedAssetToken;
  const sender = { ...found, chainType: chainTypes.ETHEREUM, from, contractAddress, decimal, symbol };
  return { ...gasParams, ...sender, to, gas, amount, mode: 'dex', data, memo, currentNetwork };
}

/** Has the transaction signed, sends it, and calls back with its hash once the sheet has closed. */
export function showTransactionSignFlow(
  preview: TransactionPreview,
  { mode, signCallback, sendCallback, onSignCancel }: SigningOptions,
) {
  const { to, gas, data, chainType, amount, currentNetwork, ...shown } = preview;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas, ...previewParams } = shown as typeof shown &
    Pick<TransactionParams<'ETHEREUM'>, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;
  const { selectedAssetToken, memo } = preview;
  const { chainId } = currentNetwork;
  const fees: EthereumFee = isEIP1559Tx({ maxFeePerGas, maxPriorityFeePerGas })
    ? { maxFeePerGas, maxPriorityFeePerGas, type: TX_ENVELOPE_TYPES.EIP1559 }
    : { gasPrice };
  const value = toBaseUnits(amount, selectedAssetToken);

  const finish = async (hash: string, closeSheet: () => Promise<void>) => {
    await closeSheet();
    if (isEthereumTransactionNeedUpgrade(currentNetwork.caip2)) navigate2EthAccountHistory(currentNetwork);
    sendCallback?.(hash);
  };

  let isSending = false;
  const onSignComplete = async (signResult: unknown, signParams: SendParams) => {
    if (isSending) return;
    isSending = true;
    const closeSheet = signFlowService.holdSheet();
    signCallback?.(signResult, signParams);
    const { unit, symbol } = selectedAssetToken;
    const payParams: SendParams = { chainId, ...signParams, mode, unit, symbol, memo };
    try {
      const hash = await transferSend(signResult as SignedResult, payParams);
      showSuccess(t('dex_send_tx_success'), () => void finish(hash, closeSheet));
    } catch (error) {
      await closeSheet();
      showAlert(null, (error as Error).message);
    }
  };

  return signFlowService.ethereumSignTransaction(
    { to, gas, value, data, chainId, chainType, ...fees },
    { ...previewParams, feeCustomizable: true, orderInfo: t('send_contract') },
    {
      previewType: isERC20TokenApprove(data) ? 'PreviewERC20Approve' : 'PreviewTransfer',
      onSignCancel,
      onSignComplete,
    },
  );
}

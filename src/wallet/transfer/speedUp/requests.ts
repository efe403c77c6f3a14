import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { chainTypes, isFilecoin } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { BigNumber, toBN } from '@/base/math';
import { withTimeout } from '@/base/withTimeout';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createSpeedupRelationship } from '@/store/transactions/nonce';
import type { Tx } from '@/store/transactions/txRecord';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { showSuccess } from '@/ui/toast/successToast';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { EthereumFee, TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions, SignResult } from '@/wallet/signRequest/signRequest';
import { transferSend } from '@/wallet/transfer/transferSend';
import { getEthereumFields, getFilecoinFields, type SpeedFee } from './fees';
import { openCoinHistory } from './navigation';

const CANCEL_GAS = 21_000;
const ESTIMATE_LIMIT = 3000;

const isEmptyData = (data: string | undefined) => !data || data === '0x';

interface SignFlowParams {
  signParams: TransactionParams<'ETHEREUM' | 'FILECOIN'>;
  previewParams: PreviewParams;
}

/**
 * Whoever has sent all his coins has none left for a higher fee: the amount gives way by what is missing where the
 * payment is one of coins alone, and covered with its old fee.
 */
function getSpeedUpFields(tx: Tx, fee: SpeedFee): TransactionParams<'ETHEREUM'> {
  const fields = getEthereumFields(tx);
  const replacement = { ...fields, ...fee };
  const id = { chainType: chainTypes.ETHEREUM, chainId: tx.chainId, walletAddress: tx.address ?? '' };
  const balance = toBN(
    selectAssetTokenById(genAssetTokenId({ ...id, tokenAddress: ADDRESS_ETH }))?.balance ?? 0,
  );
  const value = toBN(fields.value ?? 0);
  const getRest = ({ gas, maxFeePerGas, gasPrice }: EthereumFee) =>
    balance.minus(value).minus(toBN(gas).times(toBN(maxFeePerGas ?? gasPrice)));
  const rest = getRest(replacement);
  const isShort = isEmptyData(fields.data) && getRest(fields).gte(0) && rest.lt(0);
  const amount = value.plus(rest);
  return isShort && amount.gt(0) ? { ...replacement, value: amount.toFixed() } : replacement;
}

export function getSpeedUpSignFlowParams(tx: Tx, fee: SpeedFee): SignFlowParams {
  const { address, contractAddress, decimal, memo, symbol, nftTxContext } = tx;
  return {
    signParams: isFilecoin(tx.chainType) ? { ...getFilecoinFields(tx), ...fee } : getSpeedUpFields(tx, fee),
    previewParams: {
      orderInfo: t('more_fee_rate'),
      from: address,
      contractAddress,
      decimal,
      memo,
      symbol,
      isSpeeding: true,
      feeCustomizable: true,
      ...(nftTxContext && { nftTxContext, nonStandNFTInfo: nftTxContext.nonStandNFTInfo }),
    },
  };
}

/** Some networks take more gas for a plain payment than Ethereum does, and so do accounts that run code. */
async function estimateCancelGas({ address = '' }: Tx, network: NetworkRecord): Promise<string> {
  const nothing = { from: address, to: address, value: '0x0', data: '0x' };
  const ask = () => createNetworkNode(network).getEstimateGas(nothing);
  const estimate = await withTimeout(ask, ESTIMATE_LIMIT).catch(() => CANCEL_GAS);
  return BigNumber.max(estimate, CANCEL_GAS).toFixed();
}

/** A transaction with the same nonce that moves nothing. */
function getCancelSignFlowParams(tx: Tx, fee: SpeedFee, gas: string): SignFlowParams {
  const { address, memo } = tx;
  const { decimal, symbol } = DEFAULT_TOKEN_LIST.ETHEREUM;
  const nothing = { to: address, value: 0, data: '' };
  // The gas of a plain transfer pays for no access list.
  const { accessList, ...fields } = getEthereumFields(tx);
  return {
    signParams: { ...fields, ...fee, ...nothing, gas },
    previewParams: {
      orderInfo: t('cancel_tx'),
      from: address,
      ...nothing,
      amount: 0,
      contractAddress: ADDRESS_ETH,
      decimal,
      symbol,
      memo,
      isSpeeding: true,
      feeCustomizable: true,
    },
  };
}

/** Signs and sends the replacement of a transaction that waits; then `leave` runs, if the page is still there. */
function replaceTx(
  tx: Tx,
  { signParams, previewParams }: SignFlowParams,
  isPageOpen: () => boolean,
  leave: () => void,
): Promise<SignResult | undefined> {
  async function send(
    signedResult: SignedResult<'ETHEREUM' | 'FILECOIN'>,
    signedParams: SendParams,
    isHardware?: true,
  ) {
    const closeSheet = signFlowService.holdSheet();
    const payParams: SendParams = {
      ...signParams,
      ...signedParams,
      mode: 'transfer',
      is_speed: 1,
    };
    try {
      const hash = await transferSend(signedResult, payParams);
      createSpeedupRelationship(tx, signedResult.hash || hash, payParams.contractAddress);
    } catch (error) {
      // The sheet of a hardware wallet tells the failure itself, and closes.
      if (isHardware) throw error;
      return showAlert('', (error as Error).message);
    }
    await new Promise<void>((resolve) => showSuccess(t('tx_send_success'), resolve));
    const { chainType, symbol } = tx;
    track('transfer_send_accelerate_success', { chainType, symbol });
    await closeSheet();
    if (isPageOpen()) leave();
  }

  const options: SignFlowOptions = {
    previewType: 'PreviewTransfer',
    onSignComplete: (signedResult, ...signed) =>
      send(signedResult as SignedResult<'ETHEREUM' | 'FILECOIN'>, ...signed),
    onSignCancel: () => {},
    // Otherwise nobody may pay themselves; this transaction is on its way already.
    skipValidFields: isUpperCaseEqual(tx.address, tx.counterparty) ? ['to'] : undefined,
  };
  return signParams.chainType === 'FILECOIN'
    ? signFlowService.filecoinSignTransaction(signParams, previewParams, options)
    : signFlowService.ethereumSignTransaction(signParams, previewParams, options);
}

type Replace = (
  tx: Tx,
  fee: SpeedFee,
  network: NetworkRecord,
  isPageOpen?: () => boolean,
) => Promise<SignResult | undefined>;

export const speedTx: Replace = (tx, fee, _network, isPageOpen = () => true) =>
  replaceTx(tx, getSpeedUpSignFlowParams(tx, fee), isPageOpen, () => NavigationService.pop());

export const cancelTx: Replace = async (tx, fee, network, isPageOpen = () => true) => {
  const request = getCancelSignFlowParams(tx, fee, await estimateCancelGas(tx, network));
  if (!isPageOpen()) return undefined;
  return replaceTx(tx, request, isPageOpen, () => openCoinHistory(tx, network));
};

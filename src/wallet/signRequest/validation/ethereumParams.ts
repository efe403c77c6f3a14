import { isETHAddress } from '@/base/addresses/addresses';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { ADDRESS_ETH } from '@/base/constants';
import { type Numeric, toBN } from '@/base/math';
import { addHexPrefix, isERC20TokenTransfer } from '@/chains/ethereum/callData';
import { getTransferDataFromBuildData } from '@/chains/ethereum/client';
import { isEIP1559Tx, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import { isTransaction, type SignParams, type TransactionParams } from '@/wallet/signRequest/signParams';
import {
  type PreviewParams,
  type SignFlowOptions,
  type SignMode,
  signModes,
} from '@/wallet/signRequest/signRequest';

const isGiven = (value: unknown) => Boolean(value) && value !== '0';
const orZero = (value: Numeric): Numeric => (isGiven(value) ? value : '0');

/** Receiver and amount of a token transfer lie in the call data; the amount comes as decimal text. */
function readTokenTransfer(data: string): { to: string; value: string } {
  try {
    const { to, value } = getTransferDataFromBuildData(data);
    return { to, value: toBN(value).toFixed() };
  } catch {
    throw new Error(t('invalid_data'));
  }
}

/**
 * How the amount is to be read. A token that the wallet doesn't hold is looked up by the sheet; until then its
 * amount shows in base units: a page's own word on decimals would make it look as small as the page likes.
 */
function describeToken(
  signMode: SignMode,
  { chainId, chainType }: TransactionParams,
  previewParams: PreviewParams,
): void {
  const { from = '', contractAddress = ADDRESS_ETH } = previewParams;
  const id = genAssetTokenId({ chainId, chainType, walletAddress: from, tokenAddress: contractAddress });
  const token = selectAssetTokenById(id);
  if (token) {
    previewParams.decimal = token.decimal ?? previewParams.decimal;
    previewParams.symbol = token.symbol || previewParams.symbol;
  } else if (contractAddress === ADDRESS_ETH) {
    const coin = findEthereumNetwork(chainId)?.nativeCurrency;
    previewParams.decimal = coin?.decimals ?? DEFAULT_TOKEN_LIST.ETHEREUM.decimal;
    previewParams.symbol = coin?.symbol || previewParams.symbol || 'UNKNOWN';
  } else {
    // A cold device can look nothing up: it takes the word of the device that sent the request.
    const told = signMode === signModes.offlineTransaction ? previewParams : {};
    previewParams.decimal = told.decimal ?? 0;
    previewParams.symbol = told.symbol ?? 'UNKNOWN';
    previewParams._noLocalAssetToken = true;
  }
}

/** Completes an Ethereum transaction in place, so that previews and checks find every field. */
export function normalizeEthereumSignParams(
  signMode: SignMode,
  signParams: SignParams,
  previewParams: PreviewParams,
  options: SignFlowOptions,
): void {
  if (!isTransaction(signMode, signParams) || signParams.chainType !== 'ETHEREUM') return;
  const { chainType, chainId } = signParams;

  previewParams.feeToken ??= selectAssetTokenById(
    genAssetTokenId({
      chainId,
      chainType,
      walletAddress: previewParams.from ?? '',
      tokenAddress: ADDRESS_ETH,
    }),
  );
  if (signParams.to) signParams.to = addHexPrefix(signParams.to, chainType);
  // Method ids are told apart in lower case.
  if (signParams.data) signParams.data = signParams.data.toLowerCase();

  const { to, data } = signParams;
  if (data && isERC20TokenTransfer(data, previewParams.nonStandNFTInfo)) {
    if (!to || !isETHAddress(to)) throw new Error(t('invalid_address'));
    Object.assign(previewParams, readTokenTransfer(data), { contractAddress: to });
  } else {
    previewParams.contractAddress = ADDRESS_ETH;
    previewParams.value = isGiven(previewParams.value) ? previewParams.value : orZero(signParams.value);
    if (!to) options.skipValidFields = [...(options.skipValidFields ?? []), 'to'];
  }
  signParams.value = orZero(signParams.value);
  describeToken(signMode, signParams, previewParams);

  // The sheet loads what is zero.
  if (isEIP1559Tx(signParams)) {
    delete signParams.gasPrice;
    signParams.type = TX_ENVELOPE_TYPES.EIP1559;
  } else signParams.gasPrice ??= '0';
  signParams.gas ??= '0';
}

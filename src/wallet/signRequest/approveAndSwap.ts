import { isETHAddress } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { APPROVE_METHOD_ID } from '@/base/constants';
import { toBN } from '@/base/math';
import { decodeApproveData } from '@/chains/ethereum/callData';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet, selectWalletById } from '@/store/wallets/walletSelectors';
import type { TransactionParams } from './signParams';
import type { PreviewParams } from './signRequest';

/** An allowance for the exchange, where it needs one, and the order that it carries out then. */
export interface ApproveAndSwap {
  approveTx?: TransactionParams<'ETHEREUM'> | null;
  /** Its data are signed as a message. */
  orderTx: Pick<TransactionParams<'ETHEREUM'>, 'chainType' | 'chainId' | 'address' | 'data'>;
}

const getCurrentNetwork = () => selectNetworkByWallet(selectCurrentWallet());

/** The chain that the order names, else the one on which the user visits the exchange. */
export const getChainId = ({ orderTx }: ApproveAndSwap): TransactionParams['chainId'] =>
  orderTx.chainId || getCurrentNetwork().chainId;

/** It is signed unseen by the page's own checks, so it must be what the sheet says: an allowance and no more. */
function checkApproval(
  approveTx: TransactionParams<'ETHEREUM'>,
  chainId: TransactionParams['chainId'],
): void {
  const { to, data, value } = approveTx;
  const network = getCurrentNetwork();
  // Its nonce and its price are those of the current network.
  if (!isEthereum(network.chainType) || !isEqualChainId(chainId, network.chainId)) {
    throw new Error(t('network_not_match'));
  }
  const call = data?.toLowerCase() ?? '';
  const isApproval = call.startsWith(APPROVE_METHOD_ID) && decodeApproveData(call);
  if (!isApproval || !isETHAddress(to) || !toBN(value || 0).isZero()) throw new Error(t('invalid_data'));
  approveTx.data = call;
}

/** Throws the text for the user when the request can't be signed. */
export function checkApproveAndSwap(request: ApproveAndSwap, { from = '' }: PreviewParams): void {
  const { approveTx, orderTx } = request;
  if (!selectWalletById(genWalletId(orderTx.chainType, from))) throw new Error(t('can_not_find_wallet'));
  if (!orderTx.data) throw new Error(t('invalid_toSignData'));
  if (approveTx) checkApproval(approveTx, approveTx.chainId || getChainId(request));
}

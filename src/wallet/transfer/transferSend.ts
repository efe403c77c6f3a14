import { isEqualChainId, isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { chainTypes, isBitcoinLike, isCosmos, isEthereum, isNervos, isTezos } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { type FailureMessage, formatFailedMessage } from '@/base/failures/failures';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, toBN } from '@/base/math';
import { satoshisToBitcoin } from '@/chains/bitcoin/helpers';
import { atoms } from '@/chains/cosmos/format';
import { decodeApproveData, isERC20TokenApprove } from '@/chains/ethereum/callData';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { Toast } from '@/ui/toast/Toast';
import { type SendError, sendSignedTx } from '@/wallet/senders/SendDispatcher';
import type { SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { navigate2EthAccountHistory } from '@/wallet/transfer/accountHistoryToast';
import { getWallet } from '@/wallet/transfer/transfer';

const COIN_DECIMALS = 18;

function findSender({ chainType, from }: SendParams): { source: string; network?: NetworkRecord } {
  try {
    const wallet = getWallet(chainType, from);
    return { source: wallet.source ?? '', network: selectNetworkByWallet(wallet) };
  } catch {
    return { source: '' };
  }
}

function toWholeUnits({ chainType, amount, value, decimal, protocol }: SendParams): Numeric {
  if (protocol === 'OMNI') return fromDecimalToUnit(amount, decimal);
  if (isEthereum(chainType)) return fromDecimalToUnit(value, decimal);
  if (isBitcoinLike(chainType) || isNervos(chainType)) return satoshisToBitcoin(amount);
  return isCosmos(chainType) ? atoms(amount) : amount;
}

function getAmount(payParams: SendParams): number {
  const { chainType, amount } = payParams;
  try {
    const number = toBN(toWholeUnits(payParams)).toNumber();
    return isTezos(chainType) && Number.isNaN(number) ? 0 : number;
  } catch {
    return Number(amount);
  }
}

function getGasFee({ chainType, gas, gasPrice }: SendParams): string {
  const fee = fromDecimalToUnit(toBN(gas).times(toBN(gasPrice)), COIN_DECIMALS);
  return chainType === chainTypes.ETHEREUM && fee.isFinite() ? fee.toFixed() : '0';
}

/** Beside the digest of the wallet's address neither hash nor payee: either would tell the address itself. */
function makeReport(payParams: SendParams, source: string, caip2?: string) {
  const { speed, gasPrice, chainType, symbol, mode, data, rawSignParams } = payParams;
  return {
    speed,
    gasPrice,
    chainType,
    symbol,
    mode: isERC20TokenApprove(data) ? 'allowance' : mode,
    referrer: payParams.referrer ?? 'app',
    source,
    domain: payParams.domain,
    domainType: payParams.domainType,
    contractAddress: rawSignParams?.contractAddress ?? payParams.contractAddress,
    amount: getAmount(payParams),
    is_speed: payParams.is_speed ?? 0,
    gasfee: getGasFee(payParams),
    caip2,
  };
}

function reportApproval({ data, decimal, referrer, dappUrl }: SendParams, failure?: object): void {
  const approval = decodeApproveData(data);
  if (!approval) return;
  track('approve_modal_click', {
    requester: referrer ?? dappUrl,
    spender: approval.spenderAddress,
    allowance: fromDecimalToUnit(approval.value, decimal).toNumber(),
    ...failure,
  });
}

/** The history shows the wallet's network, which need not be the one that the payment was for. */
const isInAccountHistory = ({ chainId }: SendParams, network: NetworkRecord) =>
  isEthereumTransactionNeedUpgrade(network.caip2) &&
  (chainId === undefined || isEqualChainId(chainId, network.chainId));

/** What is only told of a payment never changes its outcome. */
function attempt(tell: () => void): void {
  try {
    tell();
  } catch (error) {
    captureException(error);
  }
}

/**
 * Broadcasts and records a signed transaction. Resolves with its hash, or rejects with {message, isUnknown,
 * key}; either way the caller tells the user.
 */
export async function transferSend(signedResult: SignedResult, payParams: SendParams): Promise<string> {
  const { source, network } = findSender(payParams);
  const report = (event: string, failure?: FailureMessage) => {
    attempt(() => track(event, { ...makeReport(payParams, source, network?.caip2), ...failure }));
    attempt(() => reportApproval(payParams, failure));
  };

  const notice = Toast.loading(t('sending'));
  const hash = await sendSignedTx(signedResult, payParams).catch(async (error: SendError) => {
    await notice.hide();
    report('transfer_send_fail', formatFailedMessage(payParams.chainType, error.key ?? error.message));
    throw error;
  });
  await notice.hide();
  attempt(() => {
    if (network && isInAccountHistory(payParams, network)) navigate2EthAccountHistory(network);
  });
  report('transfer_send_success');
  return hash;
}

import { addHexPrefix, fromUnitToDecimal } from '@/base/format/numbers';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { generateTxHashBySignature, toHex } from '@/chains/ethereum/callData';
import { ethereumClient } from '@/chains/ethereum/client';
import { isRefusedByChain } from '@/chains/failures/refusedCall';
import { isEIP1559Tx, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { t } from '@/i18n/translate';
import { selectQuandrelDefaultGas, selectQuandrelUrlConfig } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { isTorviWallet } from '@/store/wallets/sources';
import { Toast } from '@/ui/toast/Toast';
import { checkShown } from '@/wallet/signer/facts/checkShown';
import { seal } from '@/wallet/signer/seal';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { signByMode, signHW } from '@/wallet/signer/signer';
import { validateSignInput } from '@/wallet/signer/signInput';
import { getEthereumParams } from '@/wallet/signer/signParameters';
import type { EthereumFee } from '@/wallet/signRequest/signParams';
import { type PreviewParams, signModes } from '@/wallet/signRequest/signRequest';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';
import { SPEEDUP_FEE_TIMES } from '@/wallet/transfer/speedUp/fees';
import { getWalletAndAssetToken } from '@/wallet/transfer/transfer';
import { decodeRoute } from './fillData';
import { getDevicePlace } from './signTypedData';
import type {
  OrderFees,
  OrderParams,
  PlannedTransaction,
  QuotedOrder,
  SignedTransaction,
  TransactionInput,
} from './types';

const ETHER_DECIMALS = 18;
const DEFAULT_GAS_SCALE = 1.3;
const VEXIL_GAS_SCALE = 1.2;
const VEXIL_GAS_MARGIN = 50_000;

function raiseFee(fee: Numeric): string {
  const raised = toBN(fee).times(SPEEDUP_FEE_TIMES);
  if (!raised.isGreaterThan(0)) throw new Error(t('invalid_feeData'));
  return raised.toFixed(0, RoundingMode.ROUND_CEIL);
}

/** Miners may ask for nothing; a replacement has to give more than that. */
const raiseTip = (tip: Numeric): string => (toBN(tip).isZero() ? '1' : raiseFee(tip));

/** What a transaction must pay to replace one of these fees. */
export const getCancelTxFees = (fees: OrderFees): OrderFees =>
  isEIP1559Tx(fees)
    ? {
        maxFeePerGas: raiseFee(fees.maxFeePerGas),
        maxPriorityFeePerGas: raiseTip(fees.maxPriorityFeePerGas),
      }
    : { gasPrice: raiseFee(fees.gasPrice) };

const scaleGas = (gas: number, scale: number): number =>
  toBN(gas).times(scale).integerValue(RoundingMode.ROUND_HALF_UP).toNumber();

function getUsualGas({ payload }: QuotedOrder, tokens: TradableToken[], scale: number): number {
  const gas = Math.max(...tokens.map(({ gasLimit }) => Number(gasLimit) || 0)) || selectQuandrelDefaultGas();
  const hops = decodeRoute(payload)?.path.length ?? 0;
  return hops > 1 ? scaleGas(gas, scale) : gas;
}

interface FillGasRequest {
  /** In wei. */
  decimalAmount: string;
  data: string;
  isBuyingVexil: boolean;
  to: string;
  makerOrder: QuotedOrder;
  makerToken: TradableToken;
  takerToken: TradableToken;
  currentWallet: Pick<WalletRecord, 'address'>;
  /** The trade waits for its own approval, before which the chain refuses it. */
  needApprove?: boolean;
}

/** The gas limit of the trade; without the node's estimate, what such trades usually take. */
export async function estimateFillOrderGasAsync(request: FillGasRequest): Promise<number> {
  const { decimalAmount, data, to, makerOrder, makerToken, takerToken, currentWallet } = request;
  const scale = selectQuandrelUrlConfig().estimateGasLimitScale ?? DEFAULT_GAS_SCALE;
  const call = { from: currentWallet.address, to, value: toHex(decimalAmount), data };
  const estimate = await ethereumClient.getEstimateGas(call).catch((error) => {
    if (!request.needApprove && isRefusedByChain(error)) throw new Error('trade_refused_by_chain');
    return undefined;
  });
  if (!estimate) return getUsualGas(makerOrder, [makerToken, takerToken], scale);
  return request.isBuyingVexil
    ? Math.max(estimate + VEXIL_GAS_MARGIN, scaleGas(estimate, VEXIL_GAS_SCALE))
    : scaleGas(estimate, scale);
}

async function withLoading<Result>(sign: () => Promise<Result>): Promise<Result> {
  Toast.loading(t('signing'));
  try {
    return await sign();
  } finally {
    Toast.hide();
  }
}

function toSignParams(plan: PlannedTransaction): OrderParams {
  const { wallet, currentNetwork, to, amount, data = '', nonce, gas } = plan;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = plan;
  const envelope: EthereumFee = isEIP1559Tx(plan)
    ? { type: TX_ENVELOPE_TYPES.EIP1559, maxPriorityFeePerGas, maxFeePerGas }
    : { type: TX_ENVELOPE_TYPES.LEGACY, gasPrice };
  const value = toBN(fromUnitToDecimal(amount, ETHER_DECIMALS)).toFixed();
  const { fileId } = wallet;
  const chainType = 'ETHEREUM';
  return { chainType, chainId: currentNetwork.chainId, fileId, to, value, data, nonce, gas, ...envelope };
}

export const sealTransaction = (plan: PlannedTransaction): SealedTransactionOf<'ETHEREUM'> =>
  seal(getEthereumParams(toSignParams(plan), plan.wallet));

async function signTransaction(
  input: TransactionInput,
  { skipped, isListEnough }: { skipped: RuleName[]; isListEnough: boolean },
): Promise<SignedTransaction> {
  const { wallet, contractAddress, amount, password, derivedKey, shown } = input;
  const { chainType, address } = wallet;
  const { chainId } = input.currentNetwork;
  const { selectedAssetToken, selectedWallet } = getWalletAndAssetToken(
    chainId,
    chainType,
    contractAddress,
    address,
    isListEnough,
  );
  const { decimal, symbol } = selectedAssetToken;
  const signParams = toSignParams({ ...input, wallet: selectedWallet });
  // A transaction to the own address passes the checks only with an amount of zero.
  const previewParams = {
    from: address,
    contractAddress,
    decimal,
    symbol,
    amount,
    selectedAssetToken,
  } satisfies PreviewParams;

  const mode = signModes.onlineTransaction;
  const isHardware = isTorviWallet(selectedWallet.source);
  const authentication = { password, derivedKey };
  if (!isHardware) {
    const skippedFields: RuleName[] = derivedKey ? [...skipped, 'password'] : skipped;
    validateSignInput(mode, { ...signParams, ...authentication }, previewParams, skippedFields);
  }
  const sealed = seal(getEthereumParams(signParams, selectedWallet));
  checkShown(sealed, shown);
  const { hash, sign } = (await (isHardware
    ? signHW(sealed, getDevicePlace(selectedWallet))
    : withLoading(() => signByMode(sealed, authentication)))) as { hash?: string; sign: string };
  const rawTx = addHexPrefix(sign);
  const signResult = { sign: rawTx, hash: hash ? addHexPrefix(hash) : generateTxHashBySignature(rawTx) };
  return { amount, signParams, signResult, previewParams };
}

/** Signs the trade, or the transaction that can replace it. */
export const signFillOrderWithEthAsync = (input: TransactionInput): Promise<SignedTransaction> =>
  signTransaction(input, { skipped: [], isListEnough: false });

export const signApproveTxAsync = (input: TransactionInput): Promise<SignedTransaction> =>
  signTransaction({ ...input, amount: 0 }, { skipped: ['ethFee'], isListEnough: true });

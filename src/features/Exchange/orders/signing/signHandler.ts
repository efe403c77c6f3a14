import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { isBigNumber, type Numeric } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { UNLIMITED_ALLOWANCE_IN_BASE_UNITS } from '@/features/Exchange/allowance/approval';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { isFromOtherChain, isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import { t } from '@/i18n/translate';
import type { SignedOrderRequest, TradableToken } from '@/services/exchange/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { checkShown } from '@/wallet/signer/facts/checkShown';
import {
  encodeAMMV1OrderData,
  encodeAMMV2OrderData,
  encodePmmFillData,
  encodeRFQFillData,
  getFillOrderWithETHData,
  toDigits,
} from './fillData';
import {
  estimateFillOrderGasAsync,
  getCancelTxFees,
  signApproveTxAsync,
  signFillOrderWithEthAsync,
} from './orderTransactions';
import { type OrderSeals, toSignedOrder } from './sealOffer';
import { makeSignFlow } from './signFlows';
import { signPmmOrderWithEip712Async } from './signPmmOrder';
import type { OrderFees, QuotedOrder, Secrets, SignedOrder, SignedTransaction } from './types';

const ETHER_DECIMALS = 18;
const CANCEL_GAS = '21000';

export interface SignHandlerInput extends Secrets {
  params: OrderFees & {
    /** What the user sells. */
    makerToken: TradableToken;
    /** What the user buys. */
    takerToken: TradableToken;
    makerOrder: QuotedOrder;
    nonce?: number | string;
    refuelAndNeedApprove?: { needApprove?: boolean };
    /** What an approval of the sold token costs; needed with `needApprove`. */
    approveFees?: OrderFees & { gas: Numeric };
    payeeAddress?: string;
    xChainReceiver?: string;
    /** In percent. */
    slippage: Numeric;
  };
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
  sendOrderMode: SendOrderMode;
  /** What the order sheet has shown. */
  seals: OrderSeals;
}

type OrderSignature = Pick<
  SignedOrderRequest['order'],
  'signedTxSalt' | 'executeTxHash' | 'signedTxData' | 'takerWalletSignature'
>;

interface Run extends Secrets {
  seals: OrderSeals;
  wallet: WalletRecord;
  chainId: number;
  receiver: string;
}

/** Every big number as a decimal text. */
export const orderBNToString = (order: object): Record<string, unknown> =>
  Object.fromEntries(
    Object.entries(order).map(([name, value]) => [name, isBigNumber(value) ? value.toFixed() : value]),
  );

async function signOrder(order: QuotedOrder, run: Run): Promise<OrderSignature> {
  const { wallet, chainId, receiver, seals, password, derivedKey } = run;
  const flow = makeSignFlow(order.protocol, wallet, seals.findContract);
  if (!flow) {
    const signed = await signPmmOrderWithEip712Async(
      wallet,
      order,
      receiver,
      password,
      derivedKey,
      seals.findContract,
    );
    return {
      signedTxSalt: signed.salt,
      executeTxHash: signed.executeTxHash,
      signedTxData: signed.fillData,
      takerWalletSignature: signed.signature,
    };
  }
  checkShown(flow.sealOrder(chainId, order, receiver), seals.order);
  const to = { receiverAddress: receiver };
  const { userSalt, executeHash, signature } = await flow.signOrder(chainId, order, to, password, derivedKey);
  return {
    signedTxSalt: userSalt,
    executeTxHash: executeHash,
    signedTxData: signature,
    takerWalletSignature: signature,
  };
}

async function getFillData(order: QuotedOrder, signed: OrderSignature, run: Run): Promise<string> {
  const { wallet, receiver, chainId } = run;
  const { signedTxSalt: salt, signedTxData, takerWalletSignature: signature } = signed;
  switch (order.protocol) {
    case 'AMMV1':
      return getFillOrderWithETHData('toAMM', [
        encodeAMMV1OrderData(wallet, order, receiver, salt, signature),
      ]);
    case 'AMMV2':
      return getFillOrderWithETHData('toAMM', [
        encodeAMMV2OrderData(wallet, order, receiver, salt, signature, chainId),
      ]);
    case 'RFQV1':
      return getFillOrderWithETHData('toRFQ', [await encodeRFQFillData(order, signature, receiver)]);
    case 'PMMV5':
      return getFillOrderWithETHData('toPMM', [encodePmmFillData([salt, signedTxData, signature])]);
  }
}

const toSignedTx = ({ signResult }: SignedTransaction) => ({
  rawTx: signResult.sign,
  txHash: signResult.hash,
});

function readNonce(nonce: number | string | undefined): number {
  const number = nonce === undefined || nonce === '' ? Number.NaN : Number(nonce);
  if (!Number.isSafeInteger(number) || number < 0) throw new Error(t('invalid_nonce'));
  return number;
}

function checkOrder({ makerOrder, makerToken, takerToken }: SignHandlerInput['params']): void {
  if (!['AMMV1', 'AMMV2', 'RFQV1', 'PMMV5'].includes(makerOrder.protocol))
    throw new Error(`unknown protocol ${makerOrder.protocol}`);
  if (!isOrderMatchTokens(makerOrder, makerToken, takerToken)) throw new Error(t('token_not_match'));
}

/** Signs all that an order needs, one after the other; the first failure ends it. Nothing is sent. */
export async function signHandlerAsync(input: SignHandlerInput): Promise<SignedOrder> {
  const { params, currentWallet: wallet, currentNetwork, password, derivedKey, seals } = input;
  const { makerToken, takerToken, makerOrder, payeeAddress, approveFees } = params;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = params;
  checkOrder(params);

  const { findContract } = seals;
  const isSelfSent = input.sendOrderMode !== SendOrderModes.SendOrderByRelayer;
  const needApprove = Boolean(params.refuelAndNeedApprove?.needApprove);
  const fees = gasPrice ? { gasPrice } : { maxFeePerGas, maxPriorityFeePerGas };
  // All that can be missing is asked for before the first signature.
  const nonce = isSelfSent || needApprove ? readNonce(params.nonce) : 0;
  const cancelFees = isSelfSent ? getCancelTxFees(fees) : {};
  const exchange = isSelfSent ? findContract('Quandrel') : '';
  const approveData = needApprove
    ? encodeApproveData(findContract('AllowanceTarget'), UNLIMITED_ALLOWANCE_IN_BASE_UNITS)
    : '';
  if (needApprove && !approveFees) throw new Error(t('invalid_feeData'));

  const receiver = payeeAddress || wallet.address;
  const chainId = Number(currentNetwork.chainId);
  const run: Run = { wallet, chainId, receiver, seals, password, derivedKey };
  const order = toSignedOrder(makerOrder, params.slippage);
  const signature = await signOrder(order, run);
  const signed: SignedOrder = {
    userAddress: wallet.address,
    receiverAddress: receiver,
    order: {
      ...orderBNToString(order),
      ...signature,
      expirationTimeSeconds: Number(order.expirationTimeSeconds),
    },
  };
  const common = { wallet, password, derivedKey, currentNetwork };

  if (isSelfSent) {
    const isSellingEther = isUpperCaseEqual(makerToken.contractAddress, ADDRESS_ETH);
    const decimalAmount = isSellingEther ? toDigits(order.takerAssetAmount) : '0';
    const data = await getFillData(order, signature, run);
    const gas = await estimateFillOrderGasAsync({
      decimalAmount,
      data,
      makerOrder: order,
      makerToken,
      takerToken,
      currentWallet: wallet,
      to: exchange,
      needApprove,
      isBuyingVexil: takerToken.symbol.toUpperCase() === 'VEXIL',
    });
    const place = { ...common, contractAddress: ADDRESS_ETH, nonce: needApprove ? nonce + 1 : nonce };
    const fill = await signFillOrderWithEthAsync({
      ...place,
      ...fees,
      shown: seals.trade,
      data,
      to: exchange,
      gas: String(gas),
      amount: fromDecimalToUnit(decimalAmount, ETHER_DECIMALS).toFixed(),
    });
    const cancel = await signFillOrderWithEthAsync({
      ...place,
      ...cancelFees,
      shown: seals.cancel,
      to: wallet.address,
      gas: CANCEL_GAS,
      amount: 0,
    });
    Object.assign(signed, toSignedTx(fill), {
      nonce,
      rawCancelTx: cancel.signResult.sign,
      signFillOrderWithEthResult: fill,
    });
  }

  if (needApprove && approveFees) {
    const { contractAddress } = makerToken;
    const approval = await signApproveTxAsync({
      ...common,
      ...approveFees,
      contractAddress,
      nonce,
      shown: seals.approval,
      data: approveData,
      to: contractAddress,
      amount: 0,
    });
    signed.approvalTx = toSignedTx(approval);
    signed.signApproveTxResult = approval;
  }

  return isFromOtherChain(takerToken)
    ? { ...signed, xChainType: takerToken.xChainType, xChainReceiver: params.xChainReceiver?.trim() }
    : signed;
}

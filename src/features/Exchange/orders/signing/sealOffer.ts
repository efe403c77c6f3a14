import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import type { Numeric } from '@/base/math';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { UNLIMITED_ALLOWANCE_IN_BASE_UNITS } from '@/features/Exchange/allowance/approval';
import { calcMinimalReceivedAmount, isAMM } from '@/features/Exchange/rules/orderMath';
import { type SendOrderMode, SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import type { TradableToken } from '@/services/exchange/types';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { SealedMessageOf, SealedTransactionOf } from '@/wallet/signer/sealed';
import { type FindContract, readContractAddresses } from './exchangeContracts';
import { sealTransaction } from './orderTransactions';
import { makeSignFlow } from './signFlows';
import type { OrderFees, QuotedOrder } from './types';

const ETHER_DECIMALS = 18;

/** Stands for what holds the signature of the order. */
const UNKNOWN_DATA = '0x00';

interface OfferToSeal {
  makerOrder: QuotedOrder;
  makerToken: TradableToken;
  slippage: Numeric;
  wallet: WalletRecord;
  network: NetworkRecord;
  /** Gets what is bought. */
  receiver: string;
  sendOrderMode: SendOrderMode;
  fees: OrderFees;
  /** With which the trade's fee is reckoned. */
  gas: Numeric;
  /** Where the sold token must be approved first. */
  approveFees?: OrderFees & { gas: Numeric };
}

/** What the order sheet stands for. Signatures go into it after the press: what is built then must read the same. */
export interface OrderSeals {
  findContract: FindContract;
  /** Missing for orders that are signed with a fresh number. */
  order?: SealedMessageOf<'ETHEREUM'>;
  /** Where the wallet settles the order itself, like what can replace that. */
  trade?: SealedTransactionOf<'ETHEREUM'>;
  cancel?: SealedTransactionOf<'ETHEREUM'>;
  approval?: SealedTransactionOf<'ETHEREUM'>;
}

/** Pools let the price slip: what is signed is the least that the user gets. */
export const toSignedOrder = (order: QuotedOrder, slippage: Numeric): QuotedOrder =>
  isAMM(order.protocol)
    ? { ...order, makerAssetAmount: calcMinimalReceivedAmount(order, slippage) }
    : { ...order };

export function sealOffer(offer: OfferToSeal): OrderSeals {
  const { makerOrder, makerToken, wallet, network, receiver, fees, gas, approveFees } = offer;
  const { contractAddress } = makerToken;
  const findContract = readContractAddresses();
  const order = toSignedOrder(makerOrder, offer.slippage);
  const flow = makeSignFlow(order.protocol, wallet, findContract);
  const common = { wallet, currentNetwork: network, nonce: 0, contractAddress };
  const sealOwn = (to: string, data: string, amount: Numeric) =>
    sealTransaction({ ...common, ...fees, gas, to, data, amount });
  const isSelfSent = offer.sendOrderMode !== SendOrderModes.SendOrderByRelayer;
  const ether = isUpperCaseEqual(contractAddress, ADDRESS_ETH) ? order.takerAssetAmount : 0;
  return {
    findContract,
    order: flow?.sealOrder(Number(network.chainId), order, receiver),
    ...(isSelfSent && {
      trade: sealOwn(findContract('Quandrel'), UNKNOWN_DATA, fromDecimalToUnit(ether, ETHER_DECIMALS)),
      cancel: sealOwn(wallet.address, '', 0),
    }),
    ...(approveFees && {
      approval: sealTransaction({
        ...common,
        ...approveFees,
        to: contractAddress,
        data: encodeApproveData(findContract('AllowanceTarget'), UNLIMITED_ALLOWANCE_IN_BASE_UNITS),
        amount: 0,
      }),
    }),
  };
}

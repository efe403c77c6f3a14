import type { OrderProtocol } from '@/features/ExchangeOrders/service/types';
import type { Context } from './service';

/** What a market maker or a pool offers to one user. */
export interface Offer {
  protocol: OrderProtocol;
  userAddress: string;
  /** The contract's address; the zero address is ether. */
  sold: string;
  /** In base units, like what is bought. */
  soldAmount: bigint;
  bought: string;
  /** Before the fee. */
  boughtAmount: bigint;
  /** In 1/10000 of what is bought. */
  feeFactor: number;
  /** In seconds. */
  expirationTimeSeconds: number;
}

/** An order as the quote channel carries it. */
export interface OfferedOrder {
  protocol: OrderProtocol;
  makerAddress: string;
  takerAddress: string;
  makerAssetAddress: string;
  takerAssetAddress: string;
  makerAssetData: string;
  takerAssetData: string;
  makerAssetAmount: string;
  takerAssetAmount: string;
  salt: string;
  expirationTimeSeconds: string;
  feeFactor: number;
  exchangeAddress: string;
  makerWalletSignature: string;
  payload?: string;
  feeRecipientAddress: string;
  senderAddress: string;
  makerFee: string;
  takerFee: string;
}

/** The body of a placed order. */
export interface PlacedOrder {
  userAddress: string;
  receiverAddress: string;
  order: OfferedOrder & {
    signedTxSalt: string;
    executeTxHash: string;
    signedTxData: string;
    takerWalletSignature: string;
  };
  txHash?: string;
  approvalTx?: { rawTx: string; txHash: string };
  xChainType?: string;
  xChainReceiver?: string;
}

export interface Settlement {
  status: 'unbroadcast' | 'pending' | 'success' | 'failed' | 'canceled' | 'timeout';
  txHash?: string;
  /** In seconds. */
  timestamp: number;
  finishedTimestamp?: number;
  /** What the receiver got, in base units. */
  received?: bigint;
}

type World = Pick<Context, 'chains' | 'state'>;

/** Fields of the exchange's configuration. */
export function exchangeContracts(): {
  addressBookV5: Record<string, string>;
  exchangeContractAddress: string;
  erc20ProxyContractAddress: string;
  wethContractAddress: string;
} {
  throw new Error('The exchange has no contracts yet.');
}

/** Signs an offer as the market maker does, or asks the pools for it. */
export async function makeOrder(_world: World, _offer: Offer): Promise<OfferedOrder> {
  throw new Error('The exchange has no contracts yet.');
}

/**
 * Takes a placed order: the relayer sends it, unless the user's wallet does. Rejects with a `ServiceError` when the
 * contracts would refuse it. An order that is placed again is not sent again.
 */
export async function settleOrder(
  _world: World,
  _placed: PlacedOrder,
  _isRelayed: boolean,
): Promise<Settlement> {
  throw new Error('The exchange has no contracts yet.');
}

/** How a placed order stands on the chain now. */
export async function readSettlement(_world: World, _executeTxHash: string): Promise<Settlement | undefined> {
  throw new Error('The exchange has no contracts yet.');
}

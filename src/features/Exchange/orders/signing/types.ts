import type { Numeric } from '@/base/math';
import type { MakerOrder } from '@/features/Exchange/rules/types';
import type { SignedOrderRequest, SignedTx } from '@/services/exchange/types';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import type { TransactionParams } from '@/wallet/signRequest/signParams';

/** An order as the exchange offers it, with all that its contracts ask for. */
export interface QuotedOrder extends MakerOrder {
  takerAddress: string;
  salt: Numeric;
  /** In seconds. */
  expirationTimeSeconds: Numeric;
  makerWalletSignature?: string;
  /** The route through the pools: JSON in base64. */
  payload?: string;
  feeRecipientAddress?: string;
  senderAddress?: string;
  makerFee?: Numeric;
  takerFee?: Numeric;
}

export interface Secrets {
  password: string;
  derivedKey?: string;
}

/** In wei: the price of a legacy transaction, or both fields of the newer kind. */
export interface OrderFees {
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
}

export interface PlannedTransaction extends OrderFees {
  wallet: WalletRecord;
  to: string;
  /** The asset that the record names. */
  contractAddress: string;
  /** In ether. */
  amount: Numeric;
  data?: string;
  nonce: number;
  gas: Numeric;
  currentNetwork: NetworkRecord;
}

export interface TransactionInput extends PlannedTransaction, Secrets {
  /** The same as far as it was known before the press. */
  shown?: SealedTransactionOf<'ETHEREUM'>;
}

/** Names the key store's key besides. */
export type OrderParams = TransactionParams<'ETHEREUM'> & { fileId?: string };

export interface SignedTransaction {
  amount: Numeric;
  /** Without the secrets that signed it. */
  signParams: OrderParams;
  signResult: { hash: string; sign: string };
  previewParams: {
    from: string;
    contractAddress: string;
    decimal: number;
    symbol: string;
    amount: Numeric;
    selectedAssetToken: AssetTokenRecord;
  };
}

export interface SignedOrder extends SignedOrderRequest {
  approvalTx?: SignedTx;
  /** Both results stay on the phone. */
  signFillOrderWithEthResult?: SignedTransaction;
  signApproveTxResult?: SignedTransaction;
}

import type { ChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import type { CosmosFee, CosmosMessage } from '@/chains/cosmos/encoding';
import type { EosAction, EosTransaction } from '@/chains/providers/eosTransactions';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import type { NftTxContext } from '@/store/transactions/historyTx';
import type { SendParams } from '@/wallet/senders/sendParams';
import type { RuleName } from './validation/ruleNames';

/** "offline" runs on a cold device, whose signature travels as a QR code. */
export const signModes = {
  onlineTransaction: 'onlineTransaction',
  offlineTransaction: 'offlineTransaction',
  onlinePersonalSign: 'onlinePersonalSign',
  offlinePersonalSign: 'offlinePersonalSign',
  onlineSignAddColdWallet: 'onlineSignAddColdWallet',
  offlineSignAddColdWallet: 'offlineSignAddColdWallet',
} as const;
export type SignMode = keyof typeof signModes;

export const isTransactionMode = (signMode: string): boolean =>
  signMode === signModes.onlineTransaction || signMode === signModes.offlineTransaction;

/** What the sheet shows and may change. It travels with the signature to the chain's sender. */
export interface PreviewParams {
  /** The signing wallet's address. */
  from?: string;
  address?: string;
  to?: string;
  /** The receiver as typed. */
  rawAddress?: string;
  chainType?: ChainType;
  chainId?: number | string;
  contractAddress?: string;
  symbol?: string;
  decimal?: number;
  unit?: string;
  selectedAssetToken?: AssetTokenRecord;
  selectedWallet?: WalletRecord;
  /** The wallet doesn't hold the token. */
  _noLocalAssetToken?: boolean;
  value?: Numeric;
  /** In the units of the chain's transfer form. */
  amount?: Numeric;
  data?: string;
  memo?: string;
  nonStandNFTInfo?: NftTxContext['nonStandNFTInfo'];
  nftTxContext?: NftTxContext;

  fee?: string | CosmosFee;
  tip?: number | string;
  feeSize?: Numeric;
  feePrice?: Numeric;
  baseFeePerGas?: string;
  /** The coin in which fees are paid. */
  feeToken?: Partial<Pick<AssetTokenRecord, 'symbol' | 'decimal' | 'price' | 'balance'>> | null;
  /** From a code, which names no more of that coin. */
  feeSymbol?: string;
  speed?: string | null;
  /** -1 for a fee of the user's own. */
  gearIndex?: number;
  feeCustomizable?: boolean;
  senderCustomizable?: boolean;
  /** Replaces a transaction that waits. */
  isSpeeding?: boolean;
  /** Pages keep their own records. */
  noLocalTx?: boolean;
  /** For reports. */
  mode?: string;

  /** Cosmos. */
  msgs?: CosmosMessage[];
  /** EOS. */
  actions?: Pick<EosAction, 'name' | 'data'>[];
  txHex?: string;
  tr?: EosTransaction;
  publicKeys?: string[];
  /** Of RAM that is traded, and what that is expected to bring. */
  isBuy?: boolean;
  bytes?: Numeric;
  previewAmount?: string;
  /** A cold device proves that it holds an address, which is then watched. */
  isAddWatch?: 1;
  /** The earliest version that reads the code. */
  minVersion?: string;
  isNFTTransfer?: boolean;
  /** An order at the exchange: the amount is in the base token, the total in the quote token. */
  simpleOrder?: { side?: string; amount?: Numeric; price?: Numeric; total?: Numeric };
  base?: { symbol?: string };
  quote?: { symbol?: string };

  dappUrl?: string;
  dappName?: string;
  dappLogo?: string;
  dappIcon?: string;
  protocol?: string;
  loginUrl?: string;
  /** What the request is for: the app's own text or the asker's words, as are all those that follow. */
  orderInfo?: unknown;
  typedData?: unknown;
  messages?: unknown;
  messageHeader?: unknown;
  method?: unknown;
  specVersion?: unknown;
  approveTokenSymbol?: unknown;
  inputTokenSymbol?: unknown;
  inputTokenAmount?: unknown;
  outputTokenSymbol?: unknown;
  outputTokenAmount?: unknown;
}

interface StepText {
  title?: string;
  content?: string;
  button?: string;
}

/** A page, a peer, a link or a code that has a request signed. */
export interface Asker {
  /** Its own claim where it is no page; it can be empty. */
  host: string;
  /** The sheet is there. */
  onShown?: () => void;
  /** Ends the connection with a peer once its request has ended. */
  disconnect?: () => void;
}

/** One record serves one request: the entry puts its own callbacks into it. */
export interface SignFlowOptions {
  /** Chooses the preview component. */
  previewType?: string;
  /**
   * Gets the signature, the parameters that were signed and, from a hardware wallet, true. Can resolve with the
   * failure of a transaction that was not sent, whose `key` tells the sheet what to load anew.
   */
  onSignComplete?: (signResult: unknown, signed: SendParams, isHardware?: true) => unknown;
  /** Runs whenever the sheet closes, also after a signature. */
  onSignCancel?: (error?: unknown) => unknown;
  /** A cancelled request rejects. */
  throwError?: boolean;
  isCold?: boolean;
  /** Fields that no check looks at. */
  skipValidFields?: RuleName[];
  /** Set where requests of others come in, and nowhere else: the app's own have none. */
  asker?: Asker;
  /** The method that a page asked for. */
  signMethod?: string;
  i18Text?: { onlineQRCode?: StepText; onlineQRReader?: StepText; offlineQRCode?: StepText };
  /** Ends the request with an error. */
  _rejectFn?: (error?: unknown) => unknown;
}

/** Both fields are absent for a request that a cold device has signed: nobody asks for them. */
export interface SignResult {
  signResult: unknown;
  signParams: SendParams;
}

import type { ChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';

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

/** What is signed, in the chain's own fields. */
export interface SignParams {
  chainType: ChainType;
  chainId?: number | string | null;
  address?: string;
  to?: string | null;
  data?: string | null;
  value?: Numeric;
  gas?: Numeric;
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  type?: number | string | null;
  nonce?: number | string | null;
  [field: string]: unknown;
}

/** What the sheet shows and may change. `from` is the signing wallet's address. */
export interface PreviewParams {
  from?: string;
  to?: string | null;
  value?: Numeric;
  contractAddress?: string;
  decimal?: number;
  symbol?: string;
  feeToken?: { symbol?: string; decimal?: number; [field: string]: unknown } | null;
  nonStandNFTInfo?: { isNonStandNFT?: boolean; target?: string } | null;
  [field: string]: unknown;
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
  onSignComplete?: (signResult?: unknown, signParams?: SignParams, isHardware?: true) => unknown;
  /** Runs whenever the sheet closes, also after a signature. */
  onSignCancel?: (error?: unknown) => unknown;
  /** A cancelled request rejects. */
  throwError?: boolean;
  isCold?: boolean;
  /** Fields that no check looks at. */
  skipValidFields?: string[];
  /** Set where requests of others come in, and nowhere else: the app's own have none. */
  asker?: Asker;
  /** The method that a page asked for. */
  signMethod?: string;
  i18Text?: { onlineQRCode?: StepText; onlineQRReader?: StepText; offlineQRCode?: StepText };
  /** Ends the request with an error. */
  _rejectFn?: (error?: unknown) => unknown;
  [option: string]: unknown;
}

/** Both fields are absent for a request that a cold device has signed. */
export interface SignResult {
  signResult: unknown;
  signParams: SignParams | undefined;
}

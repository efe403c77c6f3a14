import type { ChainType } from '@/base/chainTypes';

/** The enums of the wallet server's transactions; their values are those on the wire. */
export const TxType = {
  SEND: 'SEND',
  RECEIVE: 'RECEIVE',
  APPROVAL: 'APPROVAL',
  CONTRACT_CALL: 'CONTRACT_CALL',
  /** Only the fee was spent. */
  ETHER_GAS_USED: 'ETHER_GAS_USED',
  TRADE: 'TRADE',
  DEPOSIT: 'DEPOSIT',
  WITHDRAW: 'WITHDRAW',
  STAKE: 'STAKE',
  UNSTAKE: 'UNSTAKE',
  CLAIM: 'CLAIM',
  MINT: 'MINT',
  ADD_LIQUIDITY: 'ADD_LIQUIDITY',
  REMOVE_LIQUIDITY: 'REMOVE_LIQUIDITY',
  CHANGED: 'CHANGED',
} as const;
export type TxType = keyof typeof TxType;

export const TxDirection = { IN: 'IN', OUT: 'OUT' } as const;
export type TxDirection = keyof typeof TxDirection;

export const TokenType = { ERC20: 'ERC20', ERC721: 'ERC721', ERC1155: 'ERC1155' } as const;
export type TokenType = keyof typeof TokenType;

/** One movement of a token, as seen by the account. */
export interface TokenFlow {
  counterparty?: string;
  direction: TxDirection;
  /** In base units; of an NFT its id. */
  value?: string;
  /** Of an NFT how many. */
  amount?: string;
  token?: string;
}

export interface NftItem {
  id?: string;
  name?: string;
  contentType?: string;
  contentUri?: string;
  imageUri?: string;
  tokenType?: string;
}

export interface TokenInfo {
  address?: string;
  symbol?: string;
  decimal?: number | string;
  tokenType: TokenType | '';
  logoUrl?: string;
  tokenIdList: NftItem[];
}

export interface AddressInfo {
  address: string;
  type: string;
  name: string;
  tags: Record<string, unknown>;
  logoUrl: string;
}

export interface TxFee {
  gasLimit?: string | number;
  gasUsed?: string | number;
  gasPriceBid?: string | number;
  gasPricePaid?: string | number;
  total?: string;
}

export interface TxEvent {
  eventName: string;
  address: string;
  payload: Record<string, unknown>;
}

export interface NftTxContext {
  isNft?: boolean;
  nft: {
    contractAddress: string;
    tokenId: string;
    contentType?: string;
    contentUri?: string;
    imageUri?: string;
    name?: string;
  };
  nftContract: { logoUrl?: string; symbol?: string; ercType?: NftItem['tokenType'] };
  /** How many, "1" for ERC-721. */
  amount?: string;
  nonStandNFTInfo?: { target?: string; isNonStandNFT?: boolean } | null;
}

/** What only the app writes: what it has signed, how speed-ups are linked, and what its trackers count. */
export interface OwnTxFields {
  id?: string;
  /** JSON text of further fields. */
  ext?: string;
  /** Made by this app. */
  isLocal?: boolean;
  /** When this phone has made the payment, in seconds by its own clock. */
  paidAt?: number;
  /** Payee, token and amount were read from the signed bytes, which do nothing else. */
  isPaymentRead?: boolean;
  nftTxContext?: NftTxContext;
  /** Signed transaction and sign parameters, kept until the transaction is final. */
  rawTx?: unknown;
  rawSignParams?: Record<string, unknown> | null;
  speedTo?: string;
  speedFrom?: string;
  /** Counted rebroadcasts: the height of the first one, and how many there were. */
  firstRetryBlock?: number;
  retryCount?: number;
  /** The final status is that of the node's receipt. */
  hasReceipt?: boolean;
  /** How often no receipt was found after the nonce was taken. */
  noReceiptCount?: number;
  replacedRecheckTimes?: number;
  /** The node refused a rebroadcast since the nonce was taken. */
  _err_nonce_too_low?: boolean;
}

/** A transaction as the wallet server tells it, with the account and the network that it was asked for. */
export interface HistoryTx extends OwnTxFields {
  chainType?: ChainType;
  txHash: string;
  txType?: TxType;
  txFrom?: string;
  txTo?: string;
  /** Who really receives. */
  target?: string;
  value?: string;
  status?: string;
  /** In seconds. */
  timestamp?: number;
  /** -1 without a block. */
  blockNumber?: number;
  fee?: TxFee;
  nonce?: number;
  tokenFlow?: TokenFlow[];
  tokenInfo?: TokenInfo[];
  addressInfo?: AddressInfo[];
  txEvents?: TxEvent[];
  return?: { code: number; msg: string };
  memo?: string;
  rowId?: number | string;
  caip2: string;
  walletAddress: string;
  /** Null in the history of the whole account. */
  tokenAddress: string | null;
}

import type { ChainType, WalletChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import type { CosmosFee } from '@/chains/cosmos/encoding';
import type { CosmosSigned } from '@/chains/cosmos/transactions';
import type { EosSignResult } from '@/chains/eos/broadcast';
import type { Transaction as NervosTransaction } from '@/chains/nervos/transaction';
import type { EosTransaction } from '@/chains/providers/eosTransactions';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { TezosOperation } from '@/chains/tezos/operations';
import type {
  CkbTxInput,
  FilecoinMessage,
  FilecoinTxOutput,
  SubstrateTxInput,
  TezosTxOutput,
} from '@/native/keyStore/chains/types';
import type { AssetTokenRecord } from '@/store/models/types';
import type { NftTxContext } from '@/store/transactions/historyTx';
import type { KeptRow } from '@/wallet/senders/sentRows';
import type { Payment } from '@/wallet/signer/facts/facts';

/** What travels with a signature to its chain's sender: the parameters as signed, and what the caller adds. */
export interface SendParams {
  chainType: ChainType;
  chainId?: number | string;
  /** Whose key has signed, and where the key store has it. */
  address?: string;
  fileId?: string;
  from?: string;
  to?: string;
  contractAddress?: string;
  symbol?: string;
  decimal?: number;
  unit?: string;
  memo?: string;
  /** In the units of the chain's transfer form. */
  amount?: Numeric;
  fee?: string | CosmosFee;
  /** On top of the fee, on Substrate chains. */
  tip?: Numeric;
  feeSize?: Numeric;
  feePrice?: Numeric;
  changeAddress?: string;
  /** What was signed, in base units. It counts where the fields above say something else. */
  payment?: Payment;
  /** Payee, token and amount of the record are those of `payment`, and the signature does nothing else. */
  isPaymentRead?: boolean;
  /** The parameters exactly as signed, without what unlocked the key. */
  rawSignParams?: Record<string, unknown> | null;

  /** Ethereum; amounts in wei. */
  value?: Numeric;
  data?: string | null;
  nonce?: number | string;
  gas?: Numeric;
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  type?: number | string | null;
  feeToken?: Partial<Pick<AssetTokenRecord, 'symbol' | 'decimal' | 'price' | 'balance'>> | null;
  nftTxContext?: NftTxContext | null;

  /** Nobody knows whether the node has taken the transaction. */
  maybeUnsubmit?: boolean;
  /** Signed, as hexadecimal text; on Tron not signed yet. */
  rawTx?: string | TronTransaction;

  /** The unsigned transaction of Nervos and EOS, there in hexadecimal, too. */
  inputTx?: NervosTransaction;
  tr?: EosTransaction;
  txHex?: string;
  selectedAssetToken?: AssetTokenRecord;
  /** Cosmos. */
  msgs?: { typeUrl: string }[];
  /** A Filecoin message, the operations of Tezos, or what was signed on Nervos and Substrate chains. */
  input?: FilecoinMessage | TezosOperation[] | CkbTxInput | SubstrateTxInput;
  baseFee?: string;
  branch?: string;
  protocol?: string;
  operationBytes?: string;

  /** Pages keep their own records. */
  noLocalTx?: boolean;

  /** For reports. */
  referrer?: string;
  speed?: string | null;
  mode?: string;
  domain?: string;
  domainType?: string;
  is_speed?: 0 | 1;
  dappUrl?: string;
}

interface Signed {
  sign: string;
  /** A device that names none answers with an empty text. */
  hash?: string;
}

interface SignedResults {
  ETHEREUM: Signed;
  BITCOIN: Signed;
  LITECOIN: Signed;
  BITCOINCASH: Signed;
  EOS: EosSignResult;
  COSMOS: CosmosSigned;
  TRON: { sign: string };
  /** The witnesses. */
  NERVOS: { sign: string[]; hash: string };
  KUSAMA: { sign: string };
  POLKADOT: { sign: string };
  FILECOIN: { sign: FilecoinTxOutput['signature']; hash: string };
  TEZOS: Pick<TezosTxOutput, 'edsig' | 'signature'>;
}

/** What the signer of a chain answers: the key store, the device in its place or a cold one. */
export type SignedResult<Chain extends WalletChainType = WalletChainType> = SignedResults[Chain];

/** Why a sender has failed. */
export interface SendFailure {
  scope?: string;
  /** A text key, or the node's own words. */
  message: string;
  /** The transaction may have reached the network. */
  isUnknown?: boolean;
  imported?: boolean;
  hash?: string;
  txHash?: string;
}

/** The sender of one chain; lives for one send and its resends. */
export interface TxSender<Chain extends WalletChainType = WalletChainType> {
  txParams: SendParams;
  /** Resolves with the transaction's hash. */
  send(signedResult: SignedResult<Chain>, payParams: SendParams): Promise<string>;
  /** Stores the row that stands for the transaction; nothing where the sender keeps none. */
  insertToModel(hash: string): Promise<KeptRow | undefined>;
  /** Tells the wallet server; a failure is ignored. */
  log(hash: string, payParams: SendParams): Promise<unknown>;
}

import type { WalletChainType } from '@/base/chainTypes';
import type { Cell } from '@/chains/nervos/builder';
import type { Payload } from '@/chains/substrate/payload';
import type { FilecoinMessage } from '@/native/keyStore/chains/types';
import type {
  CoinFields,
  EthereumFields,
  MessageChainType,
  TransactionFields,
} from '@/wallet/signer/requests';
import { isTransactionMode, type SignMode } from './signRequest';

/** What every request can name. */
interface Place {
  chainId?: number | string;
  /** Whose key is to sign. Of transactions the preview parameters say it. */
  address?: string;
}

interface ForkParams extends CoinFields {
  network?: string;
  changeAddress?: string;
}

/** The fields of the message by their own names. */
type FilecoinParams = Omit<TransactionFields['FILECOIN']['input'], 'from' | 'method' | 'params'> &
  Partial<Pick<FilecoinMessage, 'from' | 'method' | 'params'>>;

/**
 * What forms and pages ask to sign. The sheet completes it; of sender, change address and SegWit mode the signing
 * wallet's own count.
 */
interface TransactionParamsOf {
  ETHEREUM: Omit<EthereumFields, 'chainId'>;
  BITCOIN: CoinFields & { protocol?: string };
  LITECOIN: ForkParams;
  BITCOINCASH: ForkParams;
  EOS: Omit<TransactionFields['EOS'], 'chainId' | 'transactions'> & {
    txHex: string;
    publicKeys: string[];
    /** Without them, the one above. */
    transactions?: TransactionFields['EOS']['transactions'];
  };
  COSMOS: Omit<TransactionFields['COSMOS'], 'chainId'>;
  TRON: TransactionFields['TRON'];
  NERVOS: Omit<TransactionFields['NERVOS'], 'changeAddress'> & { changeAddress?: string; unspents?: Cell[] };
  KUSAMA: Payload;
  POLKADOT: Payload;
  FILECOIN: Omit<TransactionFields['FILECOIN'], 'input'> & FilecoinParams;
  TEZOS: TransactionFields['TEZOS'] & {
    from?: string;
    to?: string;
    /** In whole units. */
    amount?: string;
    /** In mutez. */
    fee?: string;
    gasLimit?: string;
    storageLimit?: string;
    messages?: unknown;
    messageHeader?: unknown;
  };
}

interface MessageParamsOf {
  ETHEREUM: { message: string; isHex?: boolean };
  EOS: { message: string; isHex?: boolean; publicKey: string };
  TRON: { message: string; isHex?: boolean; useTronHeader?: boolean };
}

export type TransactionParams<Chain extends WalletChainType = WalletChainType> = {
  [Type in Chain]: Place & TransactionParamsOf[Type] & { chainType: Type };
}[Chain];

/** What a transaction does on Ethereum. */
export type EthereumCall = Pick<TransactionParams<'ETHEREUM'>, 'to' | 'value' | 'data'>;

export type EthereumFee = Pick<
  TransactionParams<'ETHEREUM'>,
  'type' | 'gas' | 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'
>;

export type MessageParams<Chain extends MessageChainType = MessageChainType> = {
  [Type in Chain]: Place & MessageParamsOf[Type] & { chainType: Type };
}[Chain];

/** A cold device is to prove that it holds the keys of the address. */
export interface ProofParams extends Place {
  chainType: 'ETHEREUM';
  typedData: unknown;
  isHex?: boolean;
}

interface SignParamsOf {
  onlineTransaction: TransactionParams;
  offlineTransaction: TransactionParams<'ETHEREUM'>;
  onlinePersonalSign: MessageParams;
  offlinePersonalSign: MessageParams<'ETHEREUM'>;
  onlineSignAddColdWallet: ProofParams;
  offlineSignAddColdWallet: ProofParams;
}

/** What is asked to be signed, in the fields of its chain. */
export type SignParams<Mode extends SignMode = SignMode> = SignParamsOf[Mode];

/** Both chains take the same payloads. */
export const toSubstrateParams = <Chain extends 'KUSAMA' | 'POLKADOT'>(
  chainType: Chain,
  payload: Place & Payload,
): TransactionParams<Chain> => ({ ...payload, chainType });

export const isTransaction = (
  signMode: SignMode,
  _signParams: SignParams,
): _signParams is TransactionParams => isTransactionMode(signMode);

import { getPropertyIdFromAddress, isOmniToken } from '@/base/addresses/addresses';
import {
  askBalance,
  askBlockNumber,
  askFeeSize,
  askServer,
  askTransaction,
  askUnspent,
  broadcast,
  type EstimateMode,
  type RawTransaction,
  type ServedWallet,
  toAccount,
} from '@/chains/bitcoin/family';
import { providerRegistry } from '@/chains/providers/providers';
import { jsonrpc } from '@/services/http/client';
import type { Amount } from '@/store/models/types';

const CHAIN = 'BITCOIN';
/** Of every token that can be divided. */
const OMNI_DECIMALS = 8;

export interface WalletAddress {
  /** "EXTERNAL": one to receive at. */
  type: string;
  address: string;
  derivedPath: string;
}

export interface OmniPreparation {
  feeSize: number;
  transferable: unknown;
  /** The fee modes that the main address can pay. */
  supportFee: string[];
}

export const getBlockNumber = (url?: string) => askBlockNumber(CHAIN, url);
export const sendRawTransaction = (signed: string) => broadcast(CHAIN, signed);

export async function getOmniRawTransaction(hash: string): Promise<RawTransaction> {
  return jsonrpc.get(providerRegistry.btc.omniRpcUrl ?? '', 'omni_gettransaction', [hash]);
}

/** How many decimals a node says that the token has. */
export async function getOmniDecimals(nodeUrl: string, tokenAddress: string): Promise<number> {
  const propertyId = getPropertyIdFromAddress(tokenAddress);
  const property = await jsonrpc.get<{ propertyid?: number; divisible?: boolean } | null>(
    nodeUrl,
    'omni_getproperty',
    [propertyId],
  );
  if (property?.propertyid !== propertyId || typeof property.divisible !== 'boolean') {
    throw new Error('invalid_response');
  }
  return property.divisible ? OMNI_DECIMALS : 0;
}

export const getRawTransaction = (hash: string, tokenAddress?: string) =>
  isOmniToken(tokenAddress) ? getOmniRawTransaction(hash) : askTransaction(CHAIN, hash);

export const getOmniBalance = (address: string, tokenAddress: string) =>
  askServer<Amount>('OMNI', 'getBalance', [
    { addresses: [address], propertyId: getPropertyIdFromAddress(tokenAddress) },
  ]);

/** In satoshis; for an Omni token in its smallest unit. */
export const getBalance = (address: string, tokenAddress?: string) =>
  tokenAddress && isOmniToken(tokenAddress)
    ? getOmniBalance(address, tokenAddress)
    : askBalance(CHAIN, address);

export const getUnspend = (wallet: ServedWallet, amount: Amount, feePrice: Amount, outputSize = 0) =>
  askUnspent(CHAIN, wallet, { amount, feePrice, outputSize });

export const getOmniUnspend = (
  wallet: ServedWallet,
  amount: Amount,
  feePrice: Amount,
  feeMode: string,
  propertyId: number | '',
) => askUnspent(CHAIN, wallet, { amount, feePrice, feeMode, propertyId }, 'OMNI');

export const getFeeSize = (wallet: ServedWallet, estimateMode: EstimateMode, outputSize = 0) =>
  askFeeSize(CHAIN, wallet, { estimateMode, outputSize });

/** What an Omni transfer of the wallet would need. */
export const prepare = (wallet: ServedWallet, feePrice: Amount | number) =>
  askServer<OmniPreparation>('OMNI', 'prepare', [{ ...toAccount(CHAIN, wallet), feePrice }]);

export const getWalletAddresses = ({ encXPub, segWit }: ServedWallet) =>
  askServer<WalletAddress[]>(CHAIN, 'getWalletAddresses', [encXPub, segWit]);

/** Looks for further used addresses before it answers. */
export const scanWalletAddresses = ({ encXPub, segWit }: ServedWallet) =>
  askServer<WalletAddress[]>(CHAIN, 'scanWalletAddresses', [encXPub, segWit]);

export const bitcoinClient = {
  getBlockNumber,
  sendRawTransaction,
  getRawTransaction,
  getBalance,
  getUnspend,
  getFeeSize,
  getWalletAddresses,
  scanWalletAddresses,
  getOmniRawTransaction,
};

/** Its name among the backend services. */
export const bitcoind = bitcoinClient;

import { toChecksumAddress } from '@/base/addresses/addresses';
import { genAccountId } from '@/base/caip2';
import { type ChainType, isCosmos, isEos, isEthereum, isSubstrate } from '@/base/chainTypes';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

type Part = string | number | boolean | null | undefined;

/** Joins the parts by "-"; missing and empty ones are left out, 0 and false are not. */
export const hyphen = (...parts: Part[]) =>
  parts.filter((part) => part !== undefined && part !== null && part !== '').join('-');

export const genWalletId = (chainType: ChainType, address: string) =>
  hyphen(chainType, toChecksumAddress(address, chainType));

interface AssetTokenKey {
  /** Left out: that of the current wallet's network. Null: none. */
  chainId?: number | string | null;
  chainType: ChainType;
  walletAddress: string;
  tokenAddress: string;
}

export const genAssetTokenId = ({
  chainId = selectNetworkByWallet(selectCurrentWallet())?.chainId,
  chainType,
  walletAddress,
  tokenAddress,
}: AssetTokenKey) =>
  hyphen(
    chainType,
    chainId,
    toChecksumAddress(walletAddress, chainType),
    toChecksumAddress(tokenAddress, chainType),
  );

export interface TxKey {
  chainType?: ChainType;
  txHash: string;
  contractAddress?: string | null;
  direction?: string;
  chainId?: number | string | null;
  actionIndex?: number | string | null;
}

export const genTxId = ({ chainType, txHash, contractAddress, direction, chainId, actionIndex }: TxKey) => {
  const hasIndex =
    isEos(chainType) ||
    isCosmos(chainType) ||
    isSubstrate(chainType) ||
    (isEthereum(chainType) && direction === 'RECEIVE');
  return hyphen(chainType, chainId, txHash, hasIndex ? actionIndex : undefined, contractAddress, direction);
};

/** Of a further send of a token in an EVM transaction; the first one has the id without the index. */
export const genSendEventId = ({
  chainType,
  chainId,
  txHash,
  contractAddress,
  direction,
  actionIndex,
}: TxKey) => hyphen(chainType, chainId, txHash, actionIndex, contractAddress, direction);

interface NextTxKey {
  caip2: string;
  walletAddress: string;
  txHash: string;
  tokenAddress?: string | null;
}

export const genNextTxId = ({ caip2, walletAddress, txHash, tokenAddress }: NextTxKey) =>
  hyphen(genAccountId(caip2, walletAddress), tokenAddress, txHash);

export const genAllowancePendingId = (walletAddress: string, protocol: string, contractAddress: string) =>
  hyphen(...[walletAddress, protocol, contractAddress].map((part) => part?.toLowerCase()));

export const genNodeId = (...parts: [Part, Part, Part]) => hyphen(...parts);
export const genExchangePairId = (...parts: [Part, Part, Part]) => hyphen(...parts);
export const genDexId = (...parts: [Part, Part]) => hyphen(...parts);

import { isToken } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { ETHEREUM_MAINNET_CHAINID, isEthereum } from '@/base/chainTypes';
import type { AssetTokenRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { selectOtcConfig } from './otcConfig';
import { selectQuandrelTokens } from './quandrelStore';
import type { TradableToken } from './types';

type Asset = Pick<AssetTokenRecord, 'chainType' | 'chainId' | 'address' | 'symbol'>;

export interface TokenPair {
  /** What the user sells. */
  makerToken: TradableToken;
  takerToken: TradableToken;
}

/** Exchange and shops mean Ethereum's own coin and tokens, not those of its test networks and kin. */
const isElsewhere = ({ chainType, chainId }: Asset) =>
  isEthereum(chainType) && !isEqualChainId(chainId, ETHEREUM_MAINNET_CHAINID);

const isSameText = (one = '', other = '') => one.toLowerCase() === other.toLowerCase();

const findByAddress = (address: string | undefined) =>
  address ? selectQuandrelTokens().find((token) => isSameText(token.contractAddress, address)) : undefined;

export function getQuandrelTokenByAssetToken({ chainType, address, symbol }: Asset) {
  if (isEthereum(chainType)) {
    const token = findByAddress(address);
    // The coins of all EVM networks have one address, but only ether is traded.
    return isToken(address) || isSameText(token?.symbol, symbol) ? token : undefined;
  }
  if (!symbol) return undefined;
  return selectQuandrelTokens().find(
    (token) =>
      token.xChainType?.toUpperCase() === chainType &&
      token.symbol.toUpperCase().includes(symbol.toUpperCase()),
  );
}

export function isQuandrelSupportedAsset(asset: Asset & Pick<AssetTokenRecord, 'walletId'>): boolean {
  const wallet = selectWalletById(asset.walletId);
  if (!wallet || isWatchingWallet(wallet.source) || isElsewhere(asset)) return false;
  return getQuandrelTokenByAssetToken(asset) !== undefined;
}

export const needDisplayAssetQuandrelEntry = isQuandrelSupportedAsset;

export const needDisplayAssetOtcEntry = ({ chainType, chainId, address, symbol }: Asset): boolean =>
  !isElsewhere({ chainType, chainId, address, symbol }) &&
  selectOtcConfig().tokens.some(
    (token) =>
      // Any BTC counts, also one that another chain carries.
      (symbol === 'BTC' && token.chainType === 'BITCOIN' && token.symbol === 'BTC') ||
      (token.chainType === chainType &&
        isSameText(token.symbol, symbol) &&
        isSameText(token.address, address)),
  );

/** Sells the token for the first of those that it is traded against and that can be traded themselves. */
function sell(makerToken: TradableToken): TokenPair | undefined {
  const tokens = selectQuandrelTokens();
  const takerToken = makerToken.opposites
    ?.map((opposite) => tokens.find(({ symbol }) => symbol === opposite))
    .find((token) => token !== undefined);
  return takerToken && { makerToken, takerToken };
}

const getFirstPair = (): TokenPair | undefined =>
  selectQuandrelTokens()
    .map(sell)
    .find((pair) => pair !== undefined);

/** The pair that the exchange opens with, of the token at this address if it is traded. */
export function getInitialMakerTakerToken(contractAddress?: string): TokenPair | undefined {
  const token = findByAddress(contractAddress);
  if (!token) return getFirstPair();
  const seller = selectQuandrelTokens().find(({ opposites }) => opposites?.includes(token.symbol));
  return sell(token) ?? (seller ? { makerToken: seller, takerToken: token } : getFirstPair());
}

/** The pair that is named, or the first one; nothing before the exchange's tokens have arrived. */
export function getInitialMakerTakerTokenBySymbols(
  sellSymbol?: string,
  buySymbol?: string,
): TokenPair | undefined {
  if (!sellSymbol || !buySymbol) return getFirstPair();
  const findBySymbol = (symbol: string) =>
    selectQuandrelTokens().find((token) => isSameText(token.symbol, symbol));
  const makerToken = findBySymbol(sellSymbol);
  const isTraded = makerToken?.opposites?.some((opposite) => isSameText(opposite, buySymbol));
  const takerToken = isTraded ? findBySymbol(buySymbol) : undefined;
  return makerToken && takerToken ? { makerToken, takerToken } : getFirstPair();
}

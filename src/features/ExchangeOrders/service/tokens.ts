import { isToken } from '@/base/addresses/addresses';
import { isEthereum } from '@/base/chainTypes';
import type { AssetTokenRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { selectOtcConfig } from './otcConfig';
import { selectQuandrelTokens } from './quandrelStore';
import type { TradableToken } from './types';

type Asset = Pick<AssetTokenRecord, 'chainType' | 'address' | 'symbol'>;

export interface TokenPair {
  /** What the user sells. */
  makerToken: TradableToken;
  /** What the user buys; nothing when the exchange lists no token against the sold one. */
  takerToken?: TradableToken;
}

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
  return Boolean(wallet && !isWatchingWallet(wallet.source) && getQuandrelTokenByAssetToken(asset));
}

export const needDisplayAssetQuandrelEntry = isQuandrelSupportedAsset;

export const needDisplayAssetOtcEntry = ({ chainType, address, symbol }: Asset): boolean =>
  selectOtcConfig().tokens.some(
    (token) =>
      // Any BTC counts, also one that another chain carries.
      (symbol === 'BTC' && token.chainType === 'BITCOIN' && token.symbol === 'BTC') ||
      (token.chainType === chainType &&
        isSameText(token.symbol, symbol) &&
        isSameText(token.address, address)),
  );

/** The first token that is sold against this one and can be traded itself. */
function findOpposite({ opposites = [] }: TradableToken): TradableToken | undefined {
  const tokens = selectQuandrelTokens();
  const symbol = opposites.find((opposite) => tokens.some((token) => token.symbol === opposite));
  return symbol ? tokens.find((token) => token.symbol === symbol) : undefined;
}

function getFirstPair(): TokenPair | undefined {
  const makerToken = selectQuandrelTokens().find(({ opposites }) => !opposites || opposites.length > 0);
  return makerToken && { makerToken, takerToken: findOpposite(makerToken) };
}

/** The pair that the exchange opens with, of the token at this address if it is traded. */
export function getInitialMakerTakerToken(contractAddress?: string): TokenPair | undefined {
  const token = findByAddress(contractAddress);
  if (!token) return getFirstPair();
  if (token.opposites?.length) return { makerToken: token, takerToken: findOpposite(token) };
  const seller = selectQuandrelTokens().find(({ opposites }) => opposites?.includes(token.symbol));
  return seller ? { makerToken: seller, takerToken: token } : getFirstPair();
}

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

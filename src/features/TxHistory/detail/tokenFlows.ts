import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { formatAssetBalance, fromDecimalToUnit } from '@/base/format/numbers';
import { type BigNumber, toBN } from '@/base/math';
import { t } from '@/i18n/translate';
import type { AddressInfo, NftItem } from '@/store/transactions/historyTx';
import {
  type HistoryTx,
  type TokenFlow,
  type TokenInfo,
  TokenType,
  TxDirection,
  TxType,
} from '@/store/transactions/historyTx';

export const TxValueDisplay = {
  minus_symbol: '-',
  plus_symbol: '+',
  empty: '',
  get unknown_token() {
    return t('unknown_token');
  },
};

export interface TokenFlowItem {
  tokenType?: TokenInfo['tokenType'];
  token?: string;
  contractAddress?: string;
  tokenName?: string;
  tokenSymbol?: string;
  contractName?: string;
  tokenId?: string;
  /** Of an NFT how many. */
  amount: string;
  /** What moved, for people. */
  flow: string;
  flowSymbol: string;
  logoUrl?: string;
  contentType?: string;
  contentUri?: string;
  imageUri?: string;
}

export const isNft = (tokenType: unknown): boolean =>
  tokenType === TokenType.ERC721 || tokenType === TokenType.ERC1155;

type Text = string | null | undefined;

export const formatNftName = (name?: Text, symbol?: Text, fallback?: Text, tokenId?: Text): string =>
  `${name || symbol || fallback || 'NFT'}${tokenId ? ` #${tokenId}` : ''}`;

export const formatNftContractName = (name?: Text, symbol?: Text): string => name || symbol || '-';

export const findTokenInfo = (tokenInfo: TokenInfo[] | undefined, address: unknown): TokenInfo | undefined =>
  tokenInfo?.find((token) => isUpperCaseEqual(token.address, address));

const isOutgoing = ({ direction }: TokenFlow) => direction === TxDirection.OUT;

function formatFlow(
  { value, amount }: TokenFlow,
  { symbol, decimal, tokenType }: TokenInfo,
  nft: NftItem | undefined,
  isFormatted: boolean,
): string {
  if (isNft(tokenType)) return `${amount}x ${formatNftName(nft?.name, symbol, symbol, value)}`;
  const units = isFormatted
    ? formatAssetBalance(value, decimal)
    : fromDecimalToUnit(value, decimal).toFixed();
  return `${units} ${symbol ?? ''}`;
}

function toItem(flow: TokenFlow, tokenInfo: TokenInfo[], isFormatted: boolean): TokenFlowItem {
  const info = findTokenInfo(tokenInfo, flow.token);
  if (!info) {
    const { unknown_token, empty } = TxValueDisplay;
    return { amount: '', flow: unknown_token, flowSymbol: empty };
  }
  const { address, symbol, tokenType, logoUrl } = info;
  const isNftFlow = isNft(tokenType);
  const nft = isNftFlow ? info.tokenIdList?.find(({ id }) => id === flow.value) : undefined;
  const { minus_symbol, plus_symbol, empty } = TxValueDisplay;
  // A payment that cancels another one moves nothing.
  const isNothing = !isNftFlow && toBN(flow.value).isZero();
  return {
    tokenType,
    token: address,
    contractAddress: address,
    tokenName: nft?.name,
    tokenSymbol: symbol,
    contractName: symbol,
    tokenId: isNftFlow ? flow.value : undefined,
    amount: isNftFlow ? (flow.amount ?? '') : '',
    flow: formatFlow(flow, info, nft, isFormatted),
    flowSymbol: isNothing ? empty : isOutgoing(flow) ? minus_symbol : plus_symbol,
    logoUrl,
    contentType: nft?.contentType,
    contentUri: nft?.contentUri,
    imageUri: nft?.imageUri,
  };
}

/** What a transaction moved, as the account sees it: first what went out, then what came in. */
export function assembleFlow(
  { tokenFlow, tokenInfo }: Pick<HistoryTx, 'tokenFlow' | 'tokenInfo'>,
  formatted = false,
): TokenFlowItem[] {
  if (!tokenFlow || !tokenInfo) return [];
  return [...tokenFlow.filter(isOutgoing), ...tokenFlow.filter((flow) => !isOutgoing(flow))].map((flow) =>
    toItem(flow, tokenInfo, formatted),
  );
}

const sum = (flows: TokenFlow[], read: (flow: TokenFlow) => BigNumber): BigNumber =>
  flows.reduce((total, flow) => total.plus(read(flow).times(isOutgoing(flow) ? -1 : 1)), toBN(0));

/** What the account gained of a token, in whole units. */
export function getTotalAmount(record: HistoryTx, tokenAddress: string): BigNumber {
  const { tokenFlow, tokenInfo, txType, txFrom, target } = record;
  const isToOneself = txType === TxType.SEND && isUpperCaseEqual(txFrom, target);
  if (!tokenFlow || !tokenInfo || isToOneself) return toBN(0);
  const info = findTokenInfo(tokenInfo, tokenAddress);
  return sum(
    tokenFlow.filter(({ token }) => isUpperCaseEqual(token, tokenAddress)),
    // The value of an NFT is its id.
    ({ value, amount }) => (isNft(info?.tokenType) ? toBN(amount) : fromDecimalToUnit(value, info?.decimal)),
  );
}

/** How many the account gained of an NFT. Another collection may use the same id. */
export function getNftTotalAmount({ tokenFlow = [], tokenAddress }: HistoryTx, tokenId: string): BigNumber {
  const isOfNft = ({ value, token }: TokenFlow) =>
    value === tokenId && (!tokenAddress || isUpperCaseEqual(token, tokenAddress));
  return sum(tokenFlow.filter(isOfNft), ({ amount }) => toBN(amount));
}

export const extractAddressInfo = (
  address: Text,
  { addressInfo }: Pick<HistoryTx, 'addressInfo'>,
): AddressInfo | undefined => addressInfo?.find((info) => isUpperCaseEqual(info.address, address));

/** The service's label of an address, or one without a name. */
export function lookupAddressInfo(address: Text, record: Pick<HistoryTx, 'addressInfo'>): AddressInfo {
  const info = extractAddressInfo(address, record);
  return info?.name ? info : { address: address ?? '', type: 'EOA', name: '', tags: {}, logoUrl: '' };
}

/** Who receives what came to the wallet, where the transaction itself went to a contract. */
export const getCounterAddressWhenReceive = (
  walletAddress: string,
  txType: HistoryTx['txType'],
  firstFlow: unknown,
): string | undefined => (firstFlow && txType === TxType.RECEIVE ? walletAddress : undefined);

import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isAddress } from '@/base/chains';
import { isEthereum } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import { ethereumClient } from '@/chains/ethereum/client';
import { type TextKey, t } from '@/i18n/translate';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import { isAMM } from './orderMath';
import { assetDataUtils } from './orderProtocol';
import { toastInfo } from './toastInfo';
import type { MakerOrder } from './types';

function decodeToken(assetData: string): string | undefined {
  try {
    return assetDataUtils.decodeERC20AssetData(assetData).tokenAddress;
  } catch {
    return undefined;
  }
}

/** Market makers trade wrapped ether where the user trades ether; pools tell the two apart. */
const toTradedAddress = (address: string | undefined, protocol: string): string | undefined =>
  !isAMM(protocol) && isUpperCaseEqual(address, ADDRESS_ETH)
    ? selectQuandrelStore().wethContractAddress
    : address;

function isSameToken(address: string | undefined, token: TradableToken, protocol: string): boolean {
  const traded = toTradedAddress(address, protocol);
  return Boolean(traded) && isUpperCaseEqual(traded, toTradedAddress(token.contractAddress, protocol));
}

/**
 * Whether the order sells and buys what the user chose. The addresses are what is signed and the asset data is what
 * some of the contracts read: both must name the pair.
 */
export function isOrderMatchTokens(
  order: MakerOrder | null | undefined,
  makerToken: TradableToken,
  takerToken: TradableToken,
): boolean {
  if (!order?.makerAssetData || !order.takerAssetData) return false;
  const { protocol, makerAssetAddress, takerAssetAddress, makerAssetData, takerAssetData } = order;
  const isSold = (address?: string) => isSameToken(address, makerToken, protocol);
  const isBought = (address?: string) => isSameToken(address, takerToken, protocol);
  return (
    isSold(takerAssetAddress) &&
    isSold(decodeToken(takerAssetData)) &&
    isBought(makerAssetAddress) &&
    isBought(decodeToken(makerAssetData))
  );
}

async function hasMakerBalance({ protocol, makerAddress, makerAssetData, makerAssetAmount }: MakerOrder) {
  try {
    const token = toTradedAddress(decodeToken(makerAssetData), protocol) ?? '';
    const balance = await ethereumClient.getTokenBalance(makerAddress, token);
    return !toBN(balance).isLessThan(toBN(makerAssetAmount));
  } catch {
    // The contracts refuse what the maker can't deliver.
    return true;
  }
}

interface Offer {
  makerOrder?: MakerOrder | null;
  makerToken: TradableToken;
  takerToken: TradableToken;
}

/** Whether the order can be filled; the user is told why not. */
export async function validateMakerOrderAsync({
  makerOrder,
  makerToken,
  takerToken,
}: Offer): Promise<boolean> {
  const refuse = (key: TextKey) => {
    toastInfo(t(key));
    return false;
  };
  if (!makerOrder?.makerAddress) return refuse('maker_order_not_exist');
  if (!isOrderMatchTokens(makerOrder, makerToken, takerToken)) return refuse('token_not_match');
  if (isAMM(makerOrder.protocol) || (await hasMakerBalance(makerOrder))) return true;
  return refuse('INSUFFICIENT_MAKER_BALANCE');
}

/** Whether the token is delivered on a chain of its own. */
export const isFromOtherChain = ({ xChainType }: TradableToken): boolean =>
  Boolean(xChainType) && !isEthereum(xChainType?.toUpperCase());

const RECEIVER_KEYS: Record<string, TextKey> = {
  COSMOS: 'input_cosmos_address',
  BITCOIN: 'input_btc_address',
  EOS: 'input_eos_account',
};

/** The key of what to ask the user for, where the bought token would reach nobody on its own chain. */
export function findReceiverProblem(
  token: TradableToken,
  xChainReceiver: string | undefined,
): string | undefined {
  const chainType = token.xChainType?.toUpperCase() ?? '';
  if (!isFromOtherChain(token) || isAddress(xChainReceiver?.trim(), chainType)) return undefined;
  return RECEIVER_KEYS[chainType] ?? `input_${chainType}_address`;
}

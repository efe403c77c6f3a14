import { toBN } from '@/base/math';
import { formatNftName } from '@/features/TxHistory/detail/tokenFlows';
import type { TextKey } from '@/i18n/translate';
import type { NftContract, NftItem } from './NftService';

/** The server's other fields may hold anything. */
export const readText = (value: unknown): string | undefined =>
  typeof value === 'string' || typeof value === 'number' ? String(value) : undefined;

export const getNftTitle = ({ name }: NftItem, contract: NftContract, tokenId?: string): string =>
  formatNftName(readText(name), readText(contract.symbol), readText(contract.name), tokenId);

/** The same with its id. */
export const getNftName = (nft: NftItem, contract: NftContract): string =>
  getNftTitle(nft, contract, String(nft.tokenId));

const PRICE_KEYS: Partial<Record<string, TextKey>> = {
  latest_trade_price: 'nft_detail_last_sale_price',
  floor_price: 'nft_detail_floor_price',
  mint_price: 'nft_detail_mint_price',
};

const readPrice = (value: unknown): string => {
  const price = toBN(readText(value));
  return price.isFinite() ? price.toFixed() : '0';
};

/** The price that the server has chosen to show. */
export function getNftPriceInfo({ finalPriceInfo }: NftItem) {
  const { amount, amountUSD, unit, label } = (finalPriceInfo ?? {}) as Record<string, unknown>;
  return {
    price: readPrice(amount),
    priceInUsd: readPrice(amountUSD),
    unit: readText(unit) || '-',
    priceTypeKey: PRICE_KEYS[readText(label) ?? ''] ?? 'nft_detail_estimated_price',
  };
}

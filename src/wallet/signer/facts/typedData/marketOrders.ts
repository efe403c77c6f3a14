import { ADDRESS_ETH } from '@/base/constants';
import { BigNumber } from '@/base/math';
import type { Goods, Trade } from '@/wallet/signer/facts/facts';
import { getCoin } from '@/wallet/signRequest/coin';
import { findRecords, isOwner, type Members, readNumber, type SignedData, toAddress } from './signedData';
import { findAsset, readCoins } from './tokens';

function readItem(data: SignedData, item: Members, pick: typeof BigNumber.max): Goods {
  // The coin, a token, a piece of a collection, or any of several. Amounts can rise and fall with time.
  const kind = Number(readNumber(item.itemType));
  const amount = pick(...[item.startAmount, item.endAmount].map((one) => readNumber(one) ?? 0)).toFixed();
  if (kind < 2) return readCoins(data, kind === 0 ? ADDRESS_ETH : item.token, amount);
  const token = findAsset(data, item.token);
  // Tokens know the call that moves a single piece, too, and take its number for the amount.
  const isSingle = kind === 2 || kind === 4;
  if (isSingle && token.decimal) throw new Error('invalid_tx');
  const asset = { ...token, decimal: null };
  return { asset, amount, ...(kind < 4 && { tokenId: readNumber(item.identifierOrCriteria) }) };
}

/** Orders of Seaport's markets, alone or many at once: all that is offered goes for what the signer gets. */
export const readMarketOrders = (data: SignedData): Trade[] =>
  findRecords(data.message).flatMap(({ offerer, offer, consideration }): Trade[] => {
    if (!isOwner(data, offerer) || !Array.isArray(offer) || !Array.isArray(consideration)) return [];
    const price = consideration.filter(({ recipient }) => isOwner(data, recipient));
    const nothing = { asset: getCoin({}), amount: '0' };
    return [
      {
        kind: 'trade',
        contract: toAddress(data.domain.verifyingContract),
        sold: offer.map((item) => readItem(data, item, BigNumber.max)),
        bought: price.length > 0 ? price.map((item) => readItem(data, item, BigNumber.min)) : [nothing],
      },
    ];
  });

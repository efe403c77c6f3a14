import { ADDRESS_ETH } from '@/base/constants';
import { findToken } from '@/wallet/signer/facts/ethereumTokens';
import type { Asset, Goods } from '@/wallet/signer/facts/facts';
import { readTokenCall } from '@/wallet/signer/facts/tokenCalls';
import { type Place, toAddress } from './signedData';

export const findAsset = (place: Place, token: unknown): Asset =>
  findToken(place, toAddress(token), place.source);

/** So some exchanges name the coin of the network. */
const COIN = '0xEeeeeEeeeEeEeeEeEeEeeEEEeeeeEeeeeeeeEEeE';

/** So much of a token, or of the coin. */
export function readCoins(place: Place, token: unknown, amount: string): Goods {
  const contract = toAddress(token);
  const asset = findAsset(place, contract === COIN ? ADDRESS_ETH : contract);
  // Beside a name, base units would make much of little.
  return { asset: typeof asset.decimal === 'number' ? asset : { symbol: contract, contract }, amount };
}

/** What a call of a token does, in the name of the signer's account or of another; nothing for another call. */
export const readTokensCall = (
  place: Place,
  contract: string,
  callData: string,
  owner: string = place.owner,
) =>
  readTokenCall(callData, {
    contract,
    owner: toAddress(owner),
    findToken: (token) => findAsset(place, token),
    toAddress: (digits) => toAddress(`0x${digits}`),
  });

import { ADDRESS_ETH } from '@/base/constants';
import { findToken } from '@/wallet/signer/facts/ethereum';
import type { Asset, Goods } from '@/wallet/signer/facts/facts';
import { readTokenCall } from '@/wallet/signer/facts/tokenCalls';
import { type SignedData, toAddress } from './signedData';

export const findAsset = (data: SignedData, token: unknown): Asset =>
  findToken(data, toAddress(token), data.source);

/** So some exchanges name the coin of the network. */
const COIN = '0xEeeeeEeeeEeEeeEeEeEeeEEEeeeeEeeeeeeeEEeE';

/** So much of a token, or of the coin. */
export function readCoins(data: SignedData, token: unknown, amount: string): Goods {
  const contract = toAddress(token);
  const asset = findAsset(data, contract === COIN ? ADDRESS_ETH : contract);
  // Beside a name, base units would make much of little.
  return { asset: typeof asset.decimal === 'number' ? asset : { symbol: contract, contract }, amount };
}

/** What a call of a token does, in the name of the signer's account or of another; nothing for another call. */
export const readTokensCall = (
  data: SignedData,
  contract: string,
  callData: string,
  owner: string = data.owner,
) =>
  readTokenCall(callData, {
    contract,
    owner: toAddress(owner),
    findToken: (token) => findAsset(data, token),
    toAddress: (digits) => toAddress(`0x${digits}`),
  });

import { toChecksumAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toBN } from '@/base/math';
import type { SealedZksyncPayment } from '@/wallet/signer/zksync';
import { findToken } from './ethereumTokens';
import type { Facts } from './facts';
import { type FactSource, readWith } from './source';

function read({ chainId, from, to, token, ...sealed }: SealedZksyncPayment, source: FactSource): Facts {
  const place = { chainId: String(chainId), owner: from };
  const asset = findToken(place, toChecksumAddress(token.address, 'ETHEREUM'), source);
  // The signature names the token by a number, of which 0 is ether, and the amount by the service's decimals.
  const isEther = token.address === ADDRESS_ETH;
  const isSame = isEther === (token.id === 0) && (asset.decimal ?? token.decimal) === token.decimal;
  if (!isSame) throw new Error('invalid_data');
  const { amount, fee, keyFee } = sealed;
  return {
    deeds: [{ kind: 'payment', asset, amount, to }],
    fee: { asset, amount: toBN(fee).plus(keyFee).toFixed() },
  };
}

/** What a payment on zkSync does; its token has the name that it has on Ethereum. */
export const readZksyncFacts = async (sealed: SealedZksyncPayment): Promise<Facts> =>
  readWith((source) => read(sealed, source), new Map());

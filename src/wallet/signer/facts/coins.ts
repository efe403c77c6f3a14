import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import type { WalletChainType } from '@/base/chainTypes';
import { OMNI_ID } from '@/base/constants';
import { toBN } from '@/base/math';
import { isolateText } from '@/base/text';
import { calcMessageFee, FilecoinUnit } from '@/chains/filecoin/fees';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import type { Asset, Deed, Facts } from './facts';

export function getChainCoin(chainType: WalletChainType): Asset {
  const { symbol, decimal } = DEFAULT_TOKEN_LIST[chainType];
  return { symbol, decimal };
}

/** An Omni token by its number. Some can't be divided: only the wallet's own record tells. */
function findOmniToken({ input, request }: SealedTransactionOf<'BITCOIN'>, id?: number): Asset {
  const contract = `${OMNI_ID}_${id}`;
  const place = { chainType: 'BITCOIN', chainId: input.chainId, walletAddress: request.address } as const;
  const token = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: contract }));
  return token
    ? { symbol: isolateText(token.symbol), decimal: token.decimal, contract }
    : { symbol: `OMNI #${id}`, contract };
}

/** A marker, the kind "payment", then the token's number and the amount. */
const OMNI_PAYMENT = /^(?:0x)?6f6d6e690{8}([\da-f]{8})([\da-f]{16})/i;

/**
 * The marker with any other kind: one of them gives all tokens away, others sell them. Behind it stands a small number,
 * and in words that begin alike a letter.
 */
const OMNI_ORDER = /^(?:0x)?6f6d6e6900[\da-f]{6}/i;

/** Data can move tokens that are kept on Bitcoin. */
function readData(sealed: SealedTransactionOf<'BITCOIN'>, data: string): Deed {
  const [, id, amount] = OMNI_PAYMENT.exec(data) ?? [];
  if (!id && OMNI_ORDER.test(data)) return { kind: 'blind', data };
  if (!id) return { kind: 'action', name: 'OP_RETURN', rows: [['data', data]] };
  const asset = findOmniToken(sealed, Number(`0x${id}`));
  return { kind: 'payment', asset, amount: toBN(`0x${amount}`).toFixed(), to: sealed.input.to };
}

export function readBitcoinFamily(
  sealed: SealedTransactionOf<'BITCOIN' | 'LITECOIN' | 'BITCOINCASH'>,
): Facts {
  const coin = getChainCoin(sealed.chainType);
  const { to, amount, fee } = sealed.input;
  const isOmni = sealed.chainType === 'BITCOIN' && sealed.input.protocol === 'OMNI';
  const asset = isOmni ? findOmniToken(sealed, sealed.input.extra?.propertyId) : coin;
  const deeds: Deed[] = [{ kind: 'payment', asset, amount: toBN(amount).toFixed(), to }];
  if (sealed.chainType === 'BITCOIN' && sealed.input.extra?.opReturn) {
    deeds.push(readData(sealed, sealed.input.extra.opReturn));
  }
  return { deeds, fee: { amount: toBN(fee).toFixed(), asset: coin } };
}

export function readFilecoin({ input, request }: SealedTransactionOf<'FILECOIN'>): Facts {
  const asset = getChainCoin('FILECOIN');
  const { to, value, method, params } = input;
  const deeds: Deed[] = [{ kind: 'payment', asset, amount: toBN(value).toFixed(), to }];
  if (Number(method) !== 0) deeds.push({ kind: 'call', contract: to, data: `${method} ${params}` });
  const fee = FilecoinUnit.FIL(calcMessageFee(input, request.baseFee)).toAttoFIL().toFixed();
  return { deeds, fee: { amount: fee, asset } };
}

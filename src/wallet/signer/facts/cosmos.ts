import { ADDRESS_ATOM } from '@/base/constants';
import { isolateText } from '@/base/text';
import type { Coin } from '@/chains/cosmos/client';
import type { CosmosMessage } from '@/chains/cosmos/encoding';
import { formatMsgType, formatMsgValue, isAmount } from '@/chains/cosmos/format';
import { CosmosMsgType } from '@/chains/cosmos/messageTypes';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Asset, Deed, Facts } from './facts';

type Sealed = SealedTransactionOf<'COSMOS'>;

/** Only of ATOM and of the wallet's own coins are the decimals known. */
function findCoin({ input, request }: Sealed, denom: string): Asset {
  const place = { chainType: 'COSMOS', chainId: input.chainId, walletAddress: request.address } as const;
  const token = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: denom }));
  if (token) return { symbol: isolateText(token.symbol), decimal: token.decimal, contract: denom };
  return denom === ADDRESS_ATOM ? getChainCoin('COSMOS') : { symbol: denom, contract: denom };
}

function readMessage(sealed: Sealed, { typeUrl, value }: CosmosMessage): Deed[] {
  const { amount, toAddress } = value;
  if (typeUrl === CosmosMsgType.MsgSend && Array.isArray(amount) && amount.every(isAmount)) {
    return (amount as Coin[]).map((coin) => ({
      kind: 'payment',
      asset: findCoin(sealed, coin.denom),
      amount: String(coin.amount),
      to: String(toAddress),
    }));
  }
  const rows = Object.entries(value).map(([name, member]): [string, string] => [
    name,
    formatMsgValue(member),
  ]);
  return [{ kind: 'action', name: formatMsgType(typeUrl), rows }];
}

export function readCosmos(sealed: Sealed): Facts {
  const { msgs, fee, memo } = sealed.input;
  const [coin] = fee.amount;
  return {
    deeds: msgs.flatMap((message) => readMessage(sealed, message)),
    ...(coin && { fee: { amount: String(coin.amount), asset: findCoin(sealed, coin.denom) } }),
    ...(memo && { memo }),
  };
}

import { ADDRESS_ATOM } from '@/base/constants';
import { is } from '@/base/is';
import { isolateText } from '@/base/text';
import { type CosmosMessage, checkCoins, readEncoded } from '@/chains/cosmos/encoding';
import { formatMsgType, formatMsgValue, isAmount } from '@/chains/cosmos/format';
import { CosmosMsgType } from '@/chains/cosmos/messageTypes';
import { genAssetTokenId } from '@/store/models/ids';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Asset, Deed, Facts, Operation } from './facts';

type Sealed = SealedTransactionOf<'COSMOS'>;

/** Only of ATOM and of the wallet's own coins are the decimals known. */
function findCoin({ input, request }: Sealed, denom: string): Asset {
  const place = { chainType: 'COSMOS', chainId: input.chainId, walletAddress: request.address } as const;
  const token = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: denom }));
  if (token) return { symbol: isolateText(token.symbol), decimal: token.decimal, contract: denom };
  return denom === ADDRESS_ATOM ? getChainCoin('COSMOS') : { symbol: denom, contract: denom };
}

/** The encoding joins the words of a name. */
const toLabel = (name: string) => name.replace(/[A-Z]/g, (capital) => `_${capital.toLowerCase()}`);

/** Who gets coins or rewards by a message. */
function findReceivers({ toAddress, receiver, withdrawAddress, outputs }: CosmosMessage['value']): string[] {
  const parties = Array.isArray(outputs) ? outputs.map(({ address }) => address) : [];
  return [toAddress, receiver, withdrawAddress, ...parties].filter(is.string);
}

function readMessage(sealed: Sealed, message: CosmosMessage): Deed[] {
  const { typeUrl, value } = readEncoded(message);
  const operation: Operation = {
    name: formatMsgType(typeUrl),
    rows: Object.entries(value).map(([name, member]) => [toLabel(name), formatMsgValue(member)]),
  };
  const { amount, toAddress } = value;
  const coins = Array.isArray(amount) && amount.every(isAmount) ? amount : [];
  if (typeUrl !== CosmosMsgType.MsgSend || coins.length === 0) {
    return [{ kind: 'action', ...operation, receivers: findReceivers(value) }];
  }
  return coins.map((coin, index) => ({
    kind: 'payment',
    operation: index === 0 ? operation : null,
    asset: findCoin(sealed, coin.denom),
    amount: String(coin.amount),
    to: String(toAddress),
  }));
}

export function readCosmos(sealed: Sealed): Facts {
  const { msgs, fee, memo } = sealed.input;
  const [coin] = fee.amount;
  checkCoins(fee);
  return {
    deeds: msgs.flatMap((message) => readMessage(sealed, message)),
    ...(coin && { fee: { amount: String(coin.amount), asset: findCoin(sealed, coin.denom) } }),
    ...(memo && { memo }),
  };
}

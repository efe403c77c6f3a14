import { freeze } from 'immer';
import type { WalletChainType } from '@/base/chainTypes';
import { findSigning } from './chainSigning';
import { formatTronMessage } from './inputFormats';
import type { MessageChainType, MessageOf, TransactionOf } from './requests';
import type { MessageInputs, MessageKind, SealedMessageOf, SealedTransactionOf } from './sealed';

/** Makes what will be signed of a transaction. From here on nothing can change it. */
export function seal<Chain extends WalletChainType>(
  transaction: TransactionOf<Chain>,
): SealedTransactionOf<Chain> {
  const request = transaction as TransactionOf;
  const { chainType } = request;
  const signing = findSigning(chainType);
  if (!signing) throw new Error('invalid chainType');
  const sealed = { kind: 'transaction', chainType, input: signing.toInput(request), request };
  return freeze(sealed, true) as SealedTransactionOf as SealedTransactionOf<Chain>;
}

/** Typed data have a signature scheme of their own. */
export const isTypedDataMethod = (signMethod?: string): boolean =>
  Boolean(signMethod?.startsWith('eth_signTypedData'));

const messageInputs: { [Chain in MessageChainType]: (request: MessageOf<Chain>) => MessageInputs[Chain] } = {
  ETHEREUM: ({ data, isHex }) => ({ data, isHex }),
  EOS: ({ data, isHex, publicKey }) => ({ data, isHex, publicKey }),
  TRON: formatTronMessage,
};

/** The same for a message, and for typed data by their hash. */
export function sealMessage<Chain extends MessageChainType>(
  message: MessageOf<Chain>,
  kind: MessageKind = 'message',
): SealedMessageOf<Chain> {
  const request = message as MessageOf;
  const { chainType } = request;
  const toInput = messageInputs[chainType] as (request: MessageOf) => MessageInputs[MessageChainType];
  const sealed = { kind, chainType, input: toInput(request), request };
  return freeze(sealed, true) as SealedMessageOf as SealedMessageOf<Chain>;
}

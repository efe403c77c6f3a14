import { freeze } from 'immer';
import { findByChain, type WalletChainType } from '@/base/chainTypes';
import { chainSigning } from './chainSigning';
import { formatTronMessage } from './inputFormats';
import type { MessageChainType, MessageOf, TransactionOf } from './requests';
import type { MessageInputs, MessageKind, SealedMessageOf, SealedTransactionOf } from './sealed';

/** Makes what will be signed of a transaction. From here on nothing can change it. */
export function seal<Chain extends WalletChainType>(
  request: TransactionOf<Chain>,
): SealedTransactionOf<Chain> {
  const { chainType } = request;
  const signing = findByChain(chainSigning, chainType);
  if (!signing) throw new Error('invalid chainType');
  const sealed = { kind: 'transaction', chainType, input: signing.toInput(request), request } as const;
  return freeze<SealedTransactionOf<Chain>>(sealed, true);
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
  request: MessageOf<Chain>,
  kind: MessageKind = 'message',
): SealedMessageOf<Chain> {
  const { chainType } = request;
  const sealed = { kind, chainType, input: messageInputs[chainType](request), request };
  return freeze<SealedMessageOf<Chain>>(sealed, true);
}

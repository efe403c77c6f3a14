import type { TransactionOf } from '@/wallet/signer/requests';
import { isTypedDataMethod, seal, sealMessage } from '@/wallet/signer/seal';
import { getSignMessage } from '@/wallet/signer/signParameters';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import type { Facts } from './facts';
import { readFacts } from './readFacts';

/** What a transaction does whose tokens the wallet knows: nobody has to be asked. */
export const readTestFacts = (request: object): Facts => readFacts(seal(request as TransactionOf)) as Facts;

/** What a message says, as the flow reads it. */
export function readMessageFacts(
  signParams: object,
  previewParams: PreviewParams,
  signMethod?: string,
): Facts {
  const message = getSignMessage(signParams as MessageParams, previewParams);
  if (!message) throw new Error('invalid chainType');
  return readFacts(sealMessage(message, isTypedDataMethod(signMethod) ? 'typedData' : 'message')) as Facts;
}

import { messageOf } from '@/base/text';
import { matchEthSendMsg } from '@/chains/failures/sendErrors';

interface ServiceFailure {
  code?: unknown;
  jrpcError?: { code?: unknown };
}

const SERVICE_ERROR = 'zkSync API response error';

const messages = [
  [101, 'nonce_too_low'],
  [104, 'zksync_tx_fee_too_low'],
] as const;

/** The text key of a failed call, or the failure's own words. */
export function getMatchdErrorMessage(error: unknown): string {
  const { code, jrpcError } = (error ?? {}) as ServiceFailure;
  const text = messageOf(error);
  const found = text.includes(SERVICE_ERROR)
    ? messages.find(([known]) => (jrpcError?.code ?? code) === known || text.includes(`code ${known}`))
    : undefined;
  return matchEthSendMsg({ message: found?.[1] ?? text }).message;
}

/** zkSync has judged the transaction, or has refused to take it; after any other failure it may go through. */
export const REJECTED = 'zkSync transaction failed: ';

/** The payment may have been made, so that it must not be offered again. */
export class UnknownOutcome extends Error {
  constructor(readonly reason: unknown) {
    super(messageOf(reason));
  }
}

export const isTokenRefused = (error: unknown): boolean => messageOf(error).includes('code 105');

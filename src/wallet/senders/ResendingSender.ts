/*
 * Base of the chain senders: it holds the parameters and resend counters, and leaves sending,
 * resending, recording and reporting to each subclass.
 */
import type { WalletChainType } from '@/base/chainTypes';
import type { SendParams, SignedResult, TxSender } from './sendParams';

/** A sender that sends again, in the background, what may have been lost. */
export abstract class ResendingSender<Chain extends WalletChainType = WalletChainType>
  implements TxSender<Chain>
{
  txParams: SendParams;
  currentResendCount = 0;
  maxResendCount = 2;

  constructor(payParams: SendParams) {
    // A shallow copy: replacing a field here doesn't touch the caller's object, but nested objects
    // are shared.
    this.txParams = { ...payParams };
  }

  abstract send(signedResult: SignedResult<Chain>, payParams: SendParams): Promise<string>;
  abstract reSend(signedResult: SignedResult<Chain>, payParams: SendParams): Promise<void>;
  abstract insertToModel(hash: string): ReturnType<TxSender['insertToModel']>;
  abstract log(hash: string, payParams: SendParams): Promise<unknown>;
}

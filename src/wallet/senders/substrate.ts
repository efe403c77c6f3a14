/*
 * Builds the senders of two chains from one class factory, which differ only in the client they
 * look up and the unit of their rows. Sending joins signature and payload into an extrinsic,
 * hashes it locally and hands both to the shared retry helper. The row and the report are made
 * under that hash.
 */
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { type Numeric, RoundingMode, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { matchSubstrateSendMsg } from '@/chains/failures/sendErrors';
import { resend, sendWithRetries } from './broadcast';
import { makeCoinRow } from './makeRows';
import { ResendingSender } from './ResendingSender';
import { reportSend } from './report';
import type { SendParams, SignedResult } from './sendParams';
import { keepRow } from './sentRows';

/** The hash of a signed extrinsic, which is in hexadecimal. */
export const getTxHash = (extrinsic: string): string =>
  `0x${bytesToHex(blake2b(hexToBytes(extrinsic.replace(/^0x/, '')), { dkLen: 32 }))}`;

/** The least amount that an account must hold, in whole units and never too low. */
export function formatMinDeposit(amount: Numeric, decimals: number): string {
  const deposit = fromDecimalToUnit(amount, decimals);
  // The whole part is taken off first because it would hide the exponent of the fraction: 1.0333
  // itself has exponent 0, but its fraction 0.0333 has -2. That gives two places, and rounding up
  // makes 1.04. A whole number keeps no places.
  const fraction = deposit.minus(deposit.integerValue(RoundingMode.ROUND_DOWN));
  // The exponent of 0.0333 is -2: its second digit is the first that counts.
  const places = fraction.isZero() ? 0 : -(fraction.e ?? 0);
  return deposit.decimalPlaces(places, RoundingMode.ROUND_UP).toFixed();
}

const makeSender = (chainType: 'KUSAMA' | 'POLKADOT', unit: string) =>
  class extends ResendingSender<'KUSAMA' | 'POLKADOT'> {
    async send(signedResult: SignedResult<'KUSAMA' | 'POLKADOT'>, payParams: SendParams): Promise<string> {
      const client = chainClients[chainType];
      const signed = { sign: signedResult.sign, payload: payParams };
      // Assembled once, outside run, so every call of run sends the same bytes and the hash passed
      // along stays true for them.
      const extrinsic = await client.assembleSignature(signed);
      return sendWithRetries({
        sender: this,
        signedResult,
        payParams,
        hash: getTxHash(extrinsic),
        run: () => client.sendRawTransaction(extrinsic),
        match: matchSubstrateSendMsg,
      });
    }

    reSend(signedResult: SignedResult<'KUSAMA' | 'POLKADOT'>, payParams: SendParams): Promise<void> {
      return resend(this, signedResult, payParams);
    }

    insertToModel(hash: string) {
      const { fee = 0, tip = 0 } = this.txParams;
      // A missing fee or tip counts as 0, so a fee of 1000 with a tip of 50 is stored as "1050".
      // The sum stands after the spread and thus replaces a fee that the coin row may bring.
      const cost = toBN(fee as string)
        .plus(toBN(tip))
        .toFixed();
      return keepRow({ ...makeCoinRow(hash, this.txParams, unit), fee: cost });
    }

    log(hash: string, payParams: SendParams) {
      return reportSend(hash, payParams);
    }
  };

export const KusamaTx = makeSender('KUSAMA', 'ksm');
export const PolkadotTx = makeSender('POLKADOT', 'dot');

/*
 * Sends signed transactions and turns a node's answer into either a transaction id or an error
 * that the matcher can judge. The id is already part of the unsigned transaction, so it is known
 * before the broadcast. Rows and reports share one conversion of the amount and are both skipped
 * when noLocalTx is set.
 */
import { fromUnitToDecimal } from '@/base/format/numbers';
import { chainClients } from '@/chains/chainClients';
import { matchTronSendMsg } from '@/chains/failures/sendErrors';
import { tronWebHolder } from '@/chains/providers/providers';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import { resend, sendOrWarn } from './broadcast';
import { makeTokenRow } from './makeRows';
import { ResendingSender } from './ResendingSender';
import { reportSend } from './report';
import type { SendParams, SignedResult } from './sendParams';
import { keepRow } from './sentRows';

/**
 * Needs whole pairs of hex digits: "6f6b" is decoded to "ok", while "error" is passed on as it
 * stands.
 */
const HEX = /^(0x)?([0-9a-f]{2})+$/i;

/** Nodes write their messages in hexadecimal. */
const readMessage = (message = '') => (HEX.test(message) ? tronWebHolder.tronWeb?.toAscii(message) : message);

async function broadcast(signed: TronTransaction): Promise<string> {
  const { transaction, code, message } = await chainClients.TRON.sendRawTransaction(signed);
  // A returned transaction settles the matter before any code is looked at. An answer with neither
  // is reported as invalid, not as a refusal.
  if (transaction) return transaction.txID;
  if (!code) throw new TypeError('invalid_response');
  throw new Error(`${code} : ${readMessage(message)}`);
}

const toBaseUnits = ({ amount, decimal }: SendParams) => fromUnitToDecimal(amount, decimal).toFixed();

export class TronTx extends ResendingSender<'TRON'> {
  send(signedResult: SignedResult<'TRON'>, payParams: SendParams): Promise<string> {
    const rawTx = payParams.rawTx as TronTransaction;
    return sendOrWarn({
      sender: this,
      signedResult,
      payParams,
      hash: rawTx.txID,
      // The signature is put on a copy, which leaves the transaction in payParams unsigned.
      run: () => broadcast({ ...rawTx, signature: [signedResult.sign] }),
      match: matchTronSendMsg,
    });
  }

  reSend(signedResult: SignedResult<'TRON'>, payParams: SendParams): Promise<void> {
    return resend(this, signedResult, payParams);
  }

  async insertToModel(hash: string) {
    if (this.txParams.noLocalTx) return undefined;
    // Replaces the row's amount with base units: 1.5 with 6 decimals becomes "1500000".
    return keepRow({ ...makeTokenRow(hash, this.txParams), amount: toBaseUnits(this.txParams) });
  }

  async log(hash: string, payParams: SendParams) {
    if (payParams.noLocalTx) return undefined;
    const { referrer = 'app' } = payParams;
    return reportSend(hash, payParams, { referrer, amount: toBaseUnits(payParams) });
  }
}

import { toBN } from '@/base/math';
import { broadcastTx, type CosmosSigned, genTxHash } from '@/chains/cosmos/transactions';
import { matchCosmosSendMsg, type SendErrorMatcher } from '@/chains/failures/sendErrors';
import { resend, sendOrWarn } from './broadcast';
import { makeTokenRow } from './makeRows';
import { ResendingSender } from './ResendingSender';
import { reportSend } from './report';
import type { SendParams, SignedResult } from './sendParams';
import { keepRow } from './sentRows';

function readFailure(rawLog: string): unknown {
  try {
    return JSON.parse(rawLog);
  } catch {
    return new Error(rawLog);
  }
}

/** The chain has looked at the transaction and doesn't take it. */
class Refusal extends Error {}

const NOTHING_TO_TELL = '[]';
const HELD_BY_NODE = 19;

async function broadcast(signed: CosmosSigned): Promise<string> {
  const { txhash, raw_log, code, codespace } = await broadcastTx(signed);
  // The node holds the transaction already, and says so by the code alone.
  if (code === HELD_BY_NODE && codespace === 'sdk') return genTxHash(signed);
  if (code) throw new Refusal(raw_log || `code ${code}`);
  if (raw_log && raw_log !== NOTHING_TO_TELL) throw readFailure(raw_log);
  return txhash;
}

const matchRefusal: SendErrorMatcher = (failure) => {
  const matched = matchCosmosSendMsg(failure);
  return failure instanceof Refusal ? { ...matched, isUnknown: false } : matched;
};

export class CosmosTx extends ResendingSender<'COSMOS'> {
  async send(signedResult: SignedResult<'COSMOS'>, payParams: SendParams): Promise<string> {
    return sendOrWarn({
      sender: this,
      signedResult,
      payParams,
      hash: genTxHash(signedResult),
      run: () => broadcast(signedResult),
      match: matchRefusal,
    });
  }

  reSend(signedResult: SignedResult<'COSMOS'>, payParams: SendParams): Promise<void> {
    return resend(this, signedResult, payParams);
  }

  async insertToModel(hash: string) {
    const { noLocalTx, amount, memo, fee, msgs, rawSignParams } = this.txParams;
    if (noLocalTx) return undefined;
    return keepRow({
      ...makeTokenRow(hash, this.txParams),
      amount: toBN(amount).toFixed(),
      memo,
      fee,
      msgType: msgs?.[0]?.typeUrl,
      rawSignParams,
    });
  }

  log(hash: string, payParams: SendParams) {
    return reportSend(hash, payParams);
  }
}

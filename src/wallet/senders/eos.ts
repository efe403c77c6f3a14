import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { formatFailedMessage } from '@/base/failures/failures';
import { toBN } from '@/base/math';
import { sendRawTransaction } from '@/chains/eos/broadcast';
import type { SendErrorMatcher } from '@/chains/failures/sendErrors';
import { matchCommonSendMsg } from '@/chains/failures/sendErrors';
import type { EosTransaction } from '@/chains/providers/eosTransactions';
import { broadcastOrWarn } from './broadcast';
import { makeCoinRow } from './makeRows';
import { reportSend } from './report';
import type { SendParams, SignedResult, TxSender } from './sendParams';
import { keepRow } from './sentRows';

const matchEosSendMsg: SendErrorMatcher = (failure) => {
  const common = matchCommonSendMsg(failure);
  if (common) return common;
  const text = (failure as Error).message;
  return { isUnknown: false, message: formatFailedMessage('EOS', text).message ?? text };
};

/** A claimed stake comes back to the account. */
const CLAIM = { direction: 'RECEIVE', counterparty: 'eosio.stake' } as const;

export class EosTx implements TxSender<'EOS'> {
  txParams: SendParams;

  constructor(payParams: SendParams) {
    this.txParams = { ...payParams };
  }

  async send(signedResult: SignedResult<'EOS'>, payParams: SendParams): Promise<string> {
    const { txHex = '', tr } = payParams;
    const hash = await broadcastOrWarn({
      sender: this,
      signedResult,
      payParams,
      hash: bytesToHex(sha256(hexToBytes(txHex))),
      run: () => sendRawTransaction(signedResult, tr as EosTransaction),
      match: matchEosSendMsg,
    });
    void this.log(hash, payParams);
    return hash;
  }

  async insertToModel(hash: string) {
    const { noLocalTx, amount, memo, unit, tr } = this.txParams;
    if (noLocalTx) return undefined;
    const row = makeCoinRow(hash, this.txParams, '');
    const actionName = tr?.actions?.[0]?.name;
    return keepRow({
      ...row,
      ...(actionName === 'refund' && CLAIM),
      amount: String(amount),
      memo,
      unit,
      actionName,
      actionNumber: -1,
    });
  }

  log(hash: string, payParams: SendParams) {
    const { amount, selectedAssetToken: token } = payParams;
    const txHash = hash.startsWith('0x') ? hash : `0x${hash}`;
    const units = token && toBN(amount).shiftedBy(token.precision ?? 0);
    return reportSend(txHash, payParams, units && { amount: units.toFixed() });
  }
}

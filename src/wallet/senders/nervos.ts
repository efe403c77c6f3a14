import { chainClients } from '@/chains/chainClients';
import { matchNervosSendMsg } from '@/chains/failures/sendErrors';
import type { Transaction } from '@/chains/nervos/transaction';
import { resend, sendWithRetries } from './broadcast';
import { makeCoinRow } from './makeRows';
import { ResendingSender } from './ResendingSender';
import { reportSend } from './report';
import type { SendParams, SignedResult } from './sendParams';
import { keepRow } from './sentRows';

export class NervosTx extends ResendingSender<'NERVOS'> {
  send(signedResult: SignedResult<'NERVOS'>, payParams: SendParams): Promise<string> {
    const { sign: witnesses, hash } = signedResult;
    return sendWithRetries({
      sender: this,
      signedResult,
      payParams,
      hash,
      run: () => chainClients.NERVOS.sendRawTransaction({ ...(payParams.inputTx as Transaction), witnesses }),
      match: matchNervosSendMsg,
    });
  }

  reSend(signedResult: SignedResult<'NERVOS'>, payParams: SendParams): Promise<void> {
    const { hash } = signedResult;
    return resend(this, signedResult, payParams, async () => {
      const { transaction } = await chainClients.NERVOS.getRawTransaction(hash);
      return transaction?.hash === hash;
    });
  }

  insertToModel(hash: string) {
    const { changeAddress, feeSize, feePrice } = this.txParams;
    return keepRow({ ...makeCoinRow(hash, this.txParams, 'ckb'), changeAddress, feeSize, feePrice });
  }

  log(hash: string, payParams: SendParams) {
    return reportSend(hash, payParams);
  }
}

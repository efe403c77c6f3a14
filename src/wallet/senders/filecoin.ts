import { chainClients } from '@/chains/chainClients';
import {
  isHeldByNode,
  matchBroadcast,
  matchFilecoinSendMsg,
  reportTransactionErrorToSentry,
} from '@/chains/failures/sendErrors';
import { calcMessageFee, FilecoinUnit } from '@/chains/filecoin/fees';
import type { FilecoinMessage } from '@/native/keyStore/chains/types';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { broadcastTracked } from './broadcast';
import { makeCoinRow } from './makeRows';
import { reportSend } from './report';
import type { SendFailure, SendParams, SignedResult, TxSender } from './sendParams';
import { keepRow } from './sentRows';

const getInput = ({ input }: SendParams) => input as FilecoinMessage;
const toAttoFil = ({ amount }: SendParams) => FilecoinUnit.FIL(amount).toAttoFIL().toFixed();

export class FilecoinTx implements TxSender<'FILECOIN'> {
  txParams: SendParams;
  /** The signature. */
  rawTx?: SignedResult<'FILECOIN'>['sign'];
  maybeUnsubmit = false;

  constructor(payParams: SendParams) {
    this.txParams = payParams;
  }

  async broadcastTX(signedResult: SignedResult<'FILECOIN'>, payParams: SendParams): Promise<void> {
    await chainClients.FILECOIN.sendRawTransaction(getInput(payParams), signedResult.sign);
    void this.log(signedResult.hash, payParams);
  }

  async send(signedResult: SignedResult<'FILECOIN'>, payParams: SendParams): Promise<string> {
    const { hash, sign } = signedResult;
    this.rawTx = sign;
    await broadcastTracked(this.makeRow(hash), () => this.isTaken(signedResult, payParams));
    void this.log(hash, payParams);
    return hash;
  }

  private async isTaken(signedResult: SignedResult<'FILECOIN'>, payParams: SendParams): Promise<boolean> {
    try {
      await this.broadcastTX(signedResult, payParams);
      return true;
    } catch (error) {
      if (isHeldByNode(error)) return true;
      const read = matchFilecoinSendMsg(error);
      // What a gateway refuses to pass on, the tracker sends again.
      const matched = read.isUnknown ? read : matchBroadcast(error, matchFilecoinSendMsg);
      reportTransactionErrorToSentry(matched.message, signedResult, payParams);
      this.maybeUnsubmit = matched.isUnknown;
      if (matched.isUnknown) return false;
      throw { scope: 'server', ...matched, hash: signedResult.hash } satisfies SendFailure;
    }
  }

  private makeRow(hash: string): Tx {
    const { baseFee, symbol, rawSignParams } = this.txParams;
    const input = getInput(this.txParams);
    const { from, to, nonce, gasPremium, gasLimit } = input;
    return {
      ...makeCoinRow(hash, this.txParams, 'FIL'),
      address: from,
      counterparty: to,
      amount: toAttoFil(this.txParams),
      memo: undefined,
      status: this.maybeUnsubmit ? TxStatus.UNSUBMIT : TxStatus.PENDING,
      nonce: Number(nonce),
      gasPremium,
      gasLimit: Number(gasLimit),
      baseFee,
      fee: calcMessageFee(input, baseFee).toFixed(),
      symbol,
      rawSignParams,
      rawTx: this.rawTx,
    };
  }

  insertToModel(hash: string) {
    return keepRow(this.makeRow(hash));
  }

  log(hash: string, payParams: SendParams) {
    const { from, to } = getInput(payParams);
    return reportSend(hash, payParams, { from, to, amount: toAttoFil(payParams) });
  }
}

import { FilecoinUnit } from '@/chains/filecoin/fees';
import type { FilecoinMessage, FilecoinTxOutput } from '@/native/keyStore/chains/types';
import { chainClients } from '@/wallet/records/chainClients';
import { type Tx, TxStatus } from '@/wallet/transactions/transactions';
import { makeCoinRow } from './bitcoin';
import { reportSend } from './report';
import { isHeldByNode, matchFilecoinSendMsg, reportTransactionErrorToSentry } from './sendErrors';
import type { SendFailure, SendParams, SignedResult, TxSender } from './sendParams';
import { dropRow, keepRow, markAsTaken } from './sentRows';

const getInput = ({ input }: SendParams) => input as FilecoinMessage;
const toAttoFil = ({ amount }: SendParams) => FilecoinUnit.FIL(amount).toAttoFIL().toFixed();

export class FilecoinTx implements TxSender {
  txParams: SendParams;
  /** The signature. */
  rawTx: unknown;
  maybeUnsubmit = false;

  constructor(payParams: SendParams) {
    this.txParams = payParams;
  }

  async broadcastTX(signedResult: SignedResult, payParams: SendParams): Promise<void> {
    const signature = signedResult.sign as FilecoinTxOutput['signature'];
    await chainClients.FILECOIN.sendRawTransaction(getInput(payParams), signature);
    void this.log(String(signedResult.hash), payParams);
  }

  async send(signedResult: SignedResult, payParams: SendParams): Promise<string> {
    const hash = String(signedResult.hash);
    this.rawTx = signedResult.sign;
    this.maybeUnsubmit = true;
    const row = await this.insertToModel(hash);
    try {
      await this.broadcastTX(signedResult, payParams);
      this.maybeUnsubmit = false;
    } catch (error) {
      const matched = matchFilecoinSendMsg(error);
      this.maybeUnsubmit = matched.isUnknown;
      if (!isHeldByNode(error)) {
        reportTransactionErrorToSentry(matched.message, signedResult, payParams);
        if (!matched.isUnknown) {
          if (!row.isOld) dropRow(row.id);
          throw { scope: 'server', ...matched, hash } satisfies SendFailure;
        }
      }
    }
    // Otherwise a tracker sends the message again.
    if (!this.maybeUnsubmit) markAsTaken(row.id);
    void this.log(hash, payParams);
    return hash;
  }

  insertToModel(hash: string) {
    const { baseFee, symbol, rawSignParams } = this.txParams;
    const { from, to, nonce, gasPremium, gasLimit, gasFeeCap } = getInput(this.txParams);
    const row: Tx = {
      ...makeCoinRow(hash, this.txParams, 'FIL'),
      address: from,
      counterparty: to,
      amount: toAttoFil(this.txParams),
      memo: undefined,
      status: this.maybeUnsubmit ? TxStatus.UNSUBMIT : TxStatus.PENDING,
      nonce: Number(nonce),
      gasPremium,
      gasLimit,
      baseFee,
      fee: chainClients.FILECOIN.calcFee(gasFeeCap, Number(gasLimit)).toFixed(),
      symbol,
      rawSignParams,
      rawTx: this.rawTx,
    };
    return keepRow(row);
  }

  log(hash: string, payParams: SendParams) {
    const { from, to } = getInput(payParams);
    return reportSend(hash, payParams, { from, to, amount: toAttoFil(payParams) });
  }
}

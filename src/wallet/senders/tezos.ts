/*
 * Sends signed operations and keeps the account's counter in step with them. The hash is computed
 * from the signed bytes before the broadcast, and the counter is stored first and reset if the
 * broadcast fails. Rows and reports are made from the transfer among the operations, not from the
 * general amount and address fields of the parameters.
 */
import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { base58check } from '@/base/addresses/bitcoinFormat';
import { chainClients } from '@/chains/chainClients';
import { matchSubstrateSendMsg, type SendErrorMatcher } from '@/chains/failures/sendErrors';
import { TezosCalculation } from '@/chains/tezos/calculation';
import { PreapplyError } from '@/chains/tezos/client';
import type { TezosOperation } from '@/chains/tezos/operations';
import { broadcastOrWarn } from './broadcast';
import { makeCoinRow } from './makeRows';
import { reportTx } from './report';
import type { SendParams, SignedResult, TxSender } from './sendParams';
import { keepRow } from './sentRows';

/** Gives the hash of an operation its "o". */
const HASH_PREFIX = Uint8Array.of(5, 116);

const genTxHash = (signedBytes: string) =>
  base58check.encode(concatBytes(HASH_PREFIX, blake2b(hexToBytes(signedBytes), { dkLen: 32 })));

/** A node tries an operation before it is sent: what fails then has not left. */
const matchTezosSendMsg: SendErrorMatcher = (failure) => {
  // The shared matcher still supplies the rest of the result; only isUnknown is overridden, and
  // only for a PreapplyError. Other failures keep whatever certainty the matcher gave them.
  const matched = matchSubstrateSendMsg(failure);
  return failure instanceof PreapplyError ? { ...matched, isUnknown: false } : matched;
};

const getOperations = ({ input }: SendParams) => (input ?? []) as TezosOperation[];

export class TezosTx implements TxSender<'TEZOS'> {
  txParams: SendParams;

  constructor(payParams: SendParams) {
    this.txParams = payParams;
  }

  async send(signedResult: SignedResult<'TEZOS'>, payParams: SendParams): Promise<string> {
    const { getDelegationFromOperations, getTransactionFromOperations } = TezosCalculation;
    const contents = getOperations(payParams);
    // A delegation takes precedence over a transaction in the same list. The chosen operation only
    // supplies counter and source here, while the whole list is what gets injected.
    const operation = getDelegationFromOperations(contents) ?? getTransactionFromOperations(contents);
    if (!operation) throw { scope: 'server', message: 'invalid_tx' };

    const { branch = '', protocol = '', operationBytes = '' } = payParams;
    const { edsig, signature } = signedResult;
    // The signature is appended as hexadecimal, since genTxHash reads the joined text as hex
    // bytes. The edsig form goes to the client separately.
    const signedBytes = operationBytes + signature;
    // Stands before the try block: if storing the counter fails, nothing has been broadcast and no
    // reset is run.
    await TezosCalculation.setCounterToStorage(operation.counter, operation.source);
    try {
      const hash = await broadcastOrWarn({
        sender: this,
        signedResult,
        payParams,
        hash: genTxHash(signedBytes),
        run: () =>
          chainClients.TEZOS.injectOperation({ branch, protocol, signature: edsig, contents }, signedBytes),
        match: matchTezosSendMsg,
      });
      // Not awaited, so the caller gets the hash without waiting for the report, and a report that
      // fails can't lead to the counter being reset.
      void this.log(hash, payParams);
      return hash;
    } catch (failure) {
      // Awaited before the failure is passed on, so a caller that tries again after catching it
      // finds the reset already done.
      await TezosCalculation.resetCounterToStorage();
      throw failure;
    }
  }

  /** Delegations move nothing, so neither history nor reports hold them. */
  private getTransfer(payParams: SendParams) {
    const operations = getOperations(payParams);
    return TezosCalculation.operationsIncludeDelegation(operations)
      ? null
      : TezosCalculation.getTransactionFromOperations(operations);
  }

  async insertToModel(hash: string) {
    const transfer = this.getTransfer(this.txParams);
    // Without a hash there is nothing to identify a row by, so none is kept, just as for a
    // delegation.
    if (!transfer || !hash) return undefined;
    const { source, destination, amount, fee, counter } = transfer;
    // The fields after the spread win over those of the coin row, and memo is cleared explicitly
    // for the same reason.
    return keepRow({
      ...makeCoinRow(hash, this.txParams, 'XTZ'),
      address: source,
      counterparty: destination,
      amount,
      memo: undefined,
      fee,
      nonce: counter,
    });
  }

  async log(txHash: string, payParams: SendParams) {
    const transfer = this.getTransfer(payParams);
    if (!transfer) return undefined;
    const { source, destination, amount, fee, counter } = transfer;
    // Counter and fee become numbers for the report, whereas the row keeps them as the operation
    // has them. The whole fee goes into gasPrice.
    return reportTx(payParams.chainType, {
      txHash,
      from: source,
      to: destination,
      amount,
      nonce: Number(counter),
      gasPrice: Number(fee),
    });
  }
}

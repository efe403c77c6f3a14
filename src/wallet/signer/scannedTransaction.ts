import { type AccessListish, Transaction, type TransactionLike } from 'ethers/transaction';
import { isChecksumEqual } from '@/base/addresses/addresses';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { isEIP1559Tx, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import type { SealedTransactionOf } from './sealed';

const ACCESS_LIST_TYPE = 1;

/** The transaction that the cold device was asked to sign. */
function toTransaction({ input }: SealedTransactionOf<'ETHEREUM'>): Transaction {
  const { to, nonce, value, data, chainId, type, accessList, gasLimit } = input;
  const fields: TransactionLike = {
    to: to || null,
    nonce: Number(nonce),
    gasLimit,
    value,
    data: data || '0x',
    chainId,
  };
  if (isEIP1559Tx(input)) {
    fields.type = TX_ENVELOPE_TYPES.EIP1559;
    fields.maxFeePerGas = input.maxFeePerGas;
    fields.maxPriorityFeePerGas = input.maxPriorityFeePerGas;
  } else {
    const hasAccessList = Array.isArray(accessList) && accessList.length > 0;
    fields.type = Number(type ?? (hasAccessList ? ACCESS_LIST_TYPE : TX_ENVELOPE_TYPES.LEGACY));
    fields.gasPrice = input.gasPrice;
  }
  if (fields.type) fields.accessList = accessList as AccessListish;
  return Transaction.from(fields);
}

function readSigned(text: string): Transaction | undefined {
  try {
    return Transaction.from(addHexPrefix(text.trim()));
  } catch {
    return undefined;
  }
}

/** What was scanned may be any code: it is sent only as the very transaction that was shown, signed by its sender. */
export function checkScannedTransaction(
  text: string,
  asked: SealedTransactionOf<'ETHEREUM'>,
  sender?: string,
): void {
  const signed = readSigned(text);
  if (!signed?.from) throw new Error('invalid_signature');
  if (!isChecksumEqual('ETHEREUM', signed.from, sender)) throw new Error('signature_not_match_watch');
  if (signed.unsignedHash !== toTransaction(asked).unsignedHash)
    throw new Error('signature_of_another_payment');
}

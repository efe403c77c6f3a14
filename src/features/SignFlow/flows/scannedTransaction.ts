import { type AccessListish, Transaction, type TransactionLike } from 'ethers/transaction';
import { isChecksumEqual } from '@/base/addresses/addresses';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { isEIP1559Tx, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { formatEthereumInput } from '@/wallet/signer/inputFormats';
import type { SignParams } from '@/wallet/signRequest/signRequest';

const ACCESS_LIST_TYPE = 1;

/** The transaction that the cold device was asked to sign. */
function toTransaction(signParams: SignParams): Transaction {
  const { to, nonce, value, data, chainId, type, accessList } = formatEthereumInput(signParams);
  const { gas, gasPrice, maxFeePerGas, maxPriorityFeePerGas } = signParams;
  const fields: TransactionLike = {
    to: to || null,
    nonce: Number(nonce),
    gasLimit: String(gas),
    value,
    data: data || '0x',
    chainId,
  };
  if (isEIP1559Tx(signParams)) {
    fields.type = TX_ENVELOPE_TYPES.EIP1559;
    fields.maxFeePerGas = String(maxFeePerGas);
    fields.maxPriorityFeePerGas = String(maxPriorityFeePerGas);
  } else {
    const hasAccessList = Array.isArray(accessList) && accessList.length > 0;
    fields.type = Number(type || (hasAccessList ? ACCESS_LIST_TYPE : TX_ENVELOPE_TYPES.LEGACY));
    fields.gasPrice = String(gasPrice);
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
export function checkScannedTransaction(text: string, asked: SignParams, sender?: string): void {
  const signed = readSigned(text);
  if (!signed?.from) throw new Error('invalid_signature');
  if (!isChecksumEqual('ETHEREUM', signed.from, sender)) throw new Error('signature_not_match_watch');
  if (signed.unsignedHash !== toTransaction(asked).unsignedHash)
    throw new Error('signature_of_another_payment');
}

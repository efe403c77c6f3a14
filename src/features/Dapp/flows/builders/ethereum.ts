import { bytesToHex } from '@noble/hashes/utils.js';
import { isETHAddress } from '@/base/addresses/addresses';
import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { decodeApproveData, isERC20TokenApprove } from '@/chains/ethereum/callData';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { toFields, toNumeric, toOptionalText } from '@/features/Dapp/bridge/payload';
import type { RequestingDApp, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import type { EthereumFee, MessageParams, TransactionParams } from '@/wallet/signRequest/signParams';
import type { RuleName } from '@/wallet/signRequest/validation/ruleNames';

const CHAIN = 'ETHEREUM';

/** What the page knows already, in place of what the sheet would look up. */
const CHECKS_OF_BALANCE: RuleName[] = ['ethFee', 'tokenBalance', 'tokenBalanceAndFee'];

/** Method ids are told apart in lower case. */
function readCallData({ data, input }: Record<string, unknown>): string {
  const callData = data ?? input ?? '';
  if (!is.string(callData)) throw new Error('invalid_data');
  return callData.toLowerCase();
}

/** A transaction as a page or a peer describes it. `dappInfo` is shown with it. */
export function buildEthereumTxRequest(
  transaction: Record<string, unknown>,
  dappInfo: Partial<RequestingDApp> = {},
): SignRequest<TransactionParams<'ETHEREUM'>> {
  const { to, accessList, from, decimal, memo, symbol, orderInfo, senderCustomizable } = transaction;
  const [value, nonce, type] = [transaction.value, transaction.nonce, transaction.type].map(toNumeric);
  const data = readCallData(transaction);
  const chainId = toNumeric(transaction.chainID || transaction.chainId);
  const isApproval = isERC20TokenApprove(data);
  if (isApproval && !decodeApproveData(data)) throw new Error('invalid data length');

  const fee: EthereumFee = isEIP1559Tx(transaction)
    ? {
        maxFeePerGas: toNumeric(transaction.maxFeePerGas),
        maxPriorityFeePerGas: toNumeric(transaction.maxPriorityFeePerGas),
      }
    : { gasPrice: toNumeric(transaction.gasPrice) };
  return {
    signParams: {
      chainType: CHAIN,
      to: toOptionalText(to),
      gas: toNumeric(transaction.gas ?? transaction.gasLimit),
      value,
      data,
      nonce,
      chainId,
      type,
      accessList,
      ...fee,
    },
    previewParams: {
      from: toOptionalText(from),
      decimal: is.number(decimal) ? decimal : undefined,
      memo: toOptionalText(memo),
      symbol: toOptionalText(symbol),
      orderInfo,
      senderCustomizable: Boolean(senderCustomizable),
      feeCustomizable: true,
      // Only a call that moves no coins may go to its sender.
      ...(toBN(value || 0).isZero() && { amount: 0 }),
      ...dappInfo,
    },
    options: {
      previewType: isApproval ? 'PreviewERC20Approve' : 'PreviewTransfer',
      throwError: true,
      ...(chainId !== undefined && chainId !== '' && { skipValidFields: CHECKS_OF_BALANCE }),
    },
  };
}

/**
 * "personal_sign" names the message first, all others the address. Pages mix them up, so the method decides only
 * where both look like addresses.
 */
function readMessage(params: unknown, method: string): { address: string; message: unknown } {
  const [first, second] = Array.isArray(params) ? params : [];
  const isMessageFirst = !isETHAddress(first) || (method === 'personal_sign' && isETHAddress(second));
  const [address, message] = isMessageFirst ? [second, first] : [first, second];
  if (!is.string(address)) throw new Error('invalid_toSignData');
  return { address, message };
}

export function buildPersonalSignRequest(
  params: unknown,
  dappInfo: Partial<RequestingDApp> = {},
  method = 'personal_sign',
): SignRequest<MessageParams<'ETHEREUM'>> {
  const { address, message } = readMessage(params, method);
  if (!is.string(message)) throw new Error('invalid_toSignData');
  return {
    signParams: { chainType: CHAIN, address, message },
    previewParams: { ...dappInfo },
    options: { previewType: 'PreviewPersonalSign' },
  };
}

type TypedDataTypes = Record<string, { type: string }[]>;

/** Only the fourth version knows lists. */
const hasList = (types: TypedDataTypes, name: string, seen = new Set<string>()): boolean => {
  if (seen.has(name)) return false;
  seen.add(name);
  return (types[name] ?? []).some(({ type }) => type.endsWith(']') || hasList(types, type, seen));
};

export function buildTypedDataRequest(
  params: unknown,
  isVersion4: boolean,
  dappInfo: Partial<RequestingDApp> = {},
): SignRequest<MessageParams<'ETHEREUM'>> {
  const { address, message } = readMessage(params, 'eth_signTypedData');
  const typedData = is.string(message) ? JSON.parse(message) : toFields(message);
  if (!isVersion4 && hasList(typedData.types ?? {}, typedData.primaryType)) {
    throw new Error('Arrays are unimplemented in encodeData; use V4 extension');
  }
  const hash = bytesToHex(typedDataHash(JSON.stringify(typedData), isVersion4));
  return {
    signParams: { chainType: CHAIN, address, isHex: true, message: `0x${hash}` },
    previewParams: { typedData, address, ...dappInfo },
    options: { previewType: 'PreviewSignTypedData' },
  };
}

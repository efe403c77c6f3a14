import { isGodwokenChainId } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import {
  isTransactionMode,
  type PreviewParams,
  type SignParams,
  signModes,
} from '@/wallet/signRequest/signRequest';
import { validateSignFields } from '@/wallet/signRequest/validation/validate';
import {
  formatCoinInput,
  formatEthereumInput,
  formatExtra,
  formatForkInput,
  getTronRawData,
} from './formatSignParams';

type Fields = Record<string, unknown>;

interface Check {
  record: Fields;
  rules: string[];
}

interface EosAction {
  name?: string;
  data?: { to?: string; quantity?: string };
}

function checkEthereum(isOnline: boolean, signParams: SignParams, previewParams: PreviewParams): Check {
  const record = { ...previewParams, ...signParams };
  const rules = ['from', 'nonce', 'gas', 'to', 'data', 'chainId', 'password', 'fileId'];
  if (!isGodwokenChainId(signParams.chainId)) rules.push('feeData');
  if (!isOnline) return { record, rules };
  return {
    record: {
      ...record,
      value: previewParams.value || signParams.value,
      to: previewParams.to || signParams.to,
    },
    rules: [...rules, 'tokenBalance', 'ethFee', 'tokenBalanceAndFee', 'value'],
  };
}

function checkEos(isOnline: boolean, record: Fields): Check {
  const [action] = (record.actions ?? []) as EosAction[];
  if (!action) {
    const rules = ['from', 'to', 'password'];
    return { record, rules: isOnline ? [...rules, 'eosBalance', 'amount'] : rules };
  }
  if (action.name !== 'transfer') return { record, rules: ['from'] };
  const [amount] = /^\s*\d*\.?\d+/.exec(action.data?.quantity ?? '') ?? [];
  return {
    record: { ...record, to: action.data?.to, amount: amount?.trim() },
    rules: ['from', 'to', 'eosBalance', 'amount'],
  };
}

const transactionRules: Partial<Record<ChainType, string[]>> = {
  BITCOIN: ['from', 'password'],
  LITECOIN: ['from', 'password'],
  BITCOINCASH: ['from', 'password'],
  COSMOS: ['from', 'password'],
  TRON: ['password'],
  NERVOS: ['password'],
  KUSAMA: ['from', 'password'],
  POLKADOT: ['from', 'password'],
};

function getCheck(signMode: string, signParams: SignParams, previewParams: PreviewParams): Check {
  if (!isTransactionMode(signMode)) {
    return { record: { ...signParams, toSignMessage: signParams.data }, rules: ['toSignMessage'] };
  }
  const { chainType } = signParams;
  const isOnline = signMode === signModes.onlineTransaction;
  const record = { ...previewParams, ...signParams };
  if (chainType === chainTypes.ETHEREUM) return checkEthereum(isOnline, signParams, previewParams);
  if (chainType === chainTypes.EOS) return checkEos(isOnline, record);
  return { record, rules: transactionRules[chainType] ?? [] };
}

/** The last check before a signature, now with the authentication. Throws the text of the first rule that fails. */
export function validateSignInput(
  signMode: string,
  signParams: SignParams,
  previewParams: PreviewParams,
  skipValidFields?: string[] | null,
): void {
  const { record, rules } = getCheck(signMode, signParams, previewParams);
  const { valid, message } = validateSignFields(
    record,
    rules.filter((rule) => !skipValidFields?.includes(rule)),
  );
  if (!valid) throw new Error(message);
}

/** The transaction as the hardware wallet takes it; nothing for a chain that it signs otherwise. */
export function formatHWSignTxInput(signParams: SignParams, displayTexts: object): object | undefined {
  switch (signParams.chainType) {
    case chainTypes.ETHEREUM:
      return {
        ...formatEthereumInput(signParams),
        gasLimit: String(signParams.gas),
        ...(signParams.gasPrice && { gasPrice: String(signParams.gasPrice) }),
      };
    case chainTypes.BITCOIN:
      return {
        ...formatCoinInput(signParams),
        extra: formatExtra(signParams.extra),
        protocol: signParams.protocol ?? 'BITCOIN',
      };
    case chainTypes.LITECOIN:
    case chainTypes.BITCOINCASH:
      return formatForkInput(signParams);
    case chainTypes.EOS: {
      const chainId = String(signParams.chainId);
      const transactions = (signParams.transactions ?? []) as object[];
      return { transactions: transactions.map((entry) => ({ ...entry, ...displayTexts, chainId })) };
    }
    case chainTypes.KUSAMA:
    case chainTypes.POLKADOT:
    case chainTypes.FILECOIN:
    case chainTypes.NERVOS:
      return signParams.input as object;
    case chainTypes.TRON:
      return { rawData: getTronRawData(signParams) };
    case chainTypes.TEZOS:
      return { rawData: signParams.operationBytes };
    default:
      return undefined;
  }
}

/** Typed data has a signature scheme of its own. */
export const isTypedDataMethod = (signMethod?: string): boolean =>
  Boolean(signMethod?.startsWith('eth_signTypedData'));

/** The message as the hardware wallet takes it; nothing for a chain whose messages it doesn't sign. */
export function formatHWSignMsgInput(signParams: SignParams, signMethod?: string): object | undefined {
  const { chainType, data, isHex, publicKey, useTronHeader } = signParams;
  switch (chainType) {
    case chainTypes.ETHEREUM:
      return { message: data, isPersonalSign: !isTypedDataMethod(signMethod) };
    case chainTypes.EOS:
      return { data, isHex, pubkey: publicKey };
    case chainTypes.TRON:
      return { message: data, isHex, isTronHeader: useTronHeader ?? false };
    default:
      return undefined;
  }
}

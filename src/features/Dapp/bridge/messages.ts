import { is } from '@/base/is';
import { toFields } from './payload';
import type { DAppMessage, MessageId } from './types';

const toEthereum = (method: string, params?: unknown[]) => ({
  apiName: 'ethereum.sendAsync',
  payload: { method, ...(params && { params }) },
});

/** The names that older pages use, and what they stand for. */
const aliases: Record<string, (payload: unknown) => Pick<DAppMessage, 'apiName' | 'payload'>> = {
  'eos.transactions': (payload) => ({ apiName: 'legacyEos.transactions', payload }),
  'transaction.personalSign': (payload) => {
    const { address, message } = toFields(payload);
    return toEthereum('personal_sign', [address, message]);
  },
  'transaction.tokenPay': (payload) => toEthereum('eth_sendTransaction', [toFields(payload)]),
  'transaction.signTransaction': (payload) => ({ apiName: 'ethereum.signTransaction', payload }),
  'user.getCurrentAccount': (payload) => ({ apiName: 'ethereum.getSingleEthereumAccount', payload }),
  'user.getAccountList': () => toEthereum('eth_accounts'),
};

const isMessageId = (value: unknown): value is MessageId =>
  (is.string(value) || is.number(value)) && Boolean(value);

/** Reads what a page posted; null for a text that is no request, whose fault `tell` shows. */
export function parseMessage(
  text: string,
  tell: (title: string, message: string) => void,
): DAppMessage | null {
  if (!text.includes('apiName') || !text.includes('messageId')) return null;
  let message: Record<string, unknown>;
  try {
    message = toFields(JSON.parse(text));
  } catch {
    tell('invalid JSON', text);
    return null;
  }
  const { apiName, messageId, payload } = message;
  if (!is.string(apiName) || !apiName) {
    tell('', 'invalid apiName');
    return null;
  }
  if (!isMessageId(messageId)) {
    tell('', 'invalid messageId');
    return null;
  }
  const current = Object.hasOwn(aliases, apiName) ? aliases[apiName]?.(payload) : undefined;
  return { apiName, payload, ...current, messageId };
}

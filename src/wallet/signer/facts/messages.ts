import { spellOutMarks } from '@/base/text';
import { convertHexToText } from '@/chains/ethereum/callData';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import type { Facts } from './facts';

const UNREADABLE = '\ufffd';
const HASH = /^(0x)?[\da-f]{64}$/i;
const BYTES = /^0x([\da-f]{2})+$/i;

/** Text without "0x" is signed as it is, and bytes that are no text can only be shown as they are. */
function toText(data: string, isHex?: boolean): string {
  const text = isHex || BYTES.test(data) ? convertHexToText(data) : data;
  return text.includes(UNREADABLE) ? data : text;
}

export function readMessage({ request, kind }: SealedMessageOf): Facts {
  const { data, isHex } = request;
  // A bare hash can stand for anything, a payment too.
  if (HASH.test(data) && (isHex || kind === 'typedData')) return { deeds: [{ kind: 'blind', data }] };
  return { deeds: [{ kind: 'message', text: spellOutMarks(toText(data, isHex)) }] };
}

import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { spellOutMarks, toAscii } from '@/base/text';
import { convertHexToText } from '@/chains/ethereum/callData';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import type { Facts, Message } from './facts';
import type { FactSource } from './source';
import { readTypedData } from './typedData/typedData';

const UNREADABLE = '\ufffd';
const HASH = /^(0x)?[\da-f]{64}$/i;
const BYTES = /^0x([\da-f]{2})+$/i;
/**
 * Letters, digits, blanks and hyphens alone, as in a login's random word, or any marks among at least 22 small letters
 * and blanks: one hash in 2^63 reads so.
 */
const WORDS = /^([a-zA-Z\d -]+[!.?]?|(?=([^a-z ]*[a-z ]){22})[ -~]+)$/;

/** Text without "0x" is signed as it is, and bytes that are no text can only be shown as they are. */
function toText(data: string, isHex?: boolean): string {
  const text = isHex || BYTES.test(data) ? convertHexToText(data) : data;
  return text.includes(UNREADABLE) ? data : text;
}

/**
 * A new signing key: its hash, nonce and account, and 32 bytes that are empty or name the orders that come with it.
 * Nonce and account are small numbers, and no text has empty bytes.
 */
const ZKSYNC_KEY = /^(0x)?([\da-f]{56}0{64}|[\da-f]{40}(00[\da-f]{6}){2}[\da-f]{64})$/i;
const ZKSYNC_ACCESS = /^\s*(Access zkSync account|Register zkSync pubkey)\b/i;
/** Several orders stand one below the other, also below a fee. */
const ZKSYNC_ORDER = /^[ \t]*(Transfer|Withdraw|ForcedExit) ([\d.]+ )?\S+ to: 0x[\da-f]{40}[ \t]*$/im;
const ZKSYNC_NONCE = /^[ \t]*Nonce: \d+/im;

/**
 * So services ask for the key of an account that they keep: whoever has the signature can make it again. Logins also
 * have their users sign only if they are on the right page.
 */
const ACCOUNT_KEY =
  /\bonly sign this (message|request) (for a trusted client|if you( trust the app|.ve initiated an action))/i;

/** Some messages are worth money: zkSync takes its orders in this form. */
function findWarning(data: string, text: string): Message['warning'] {
  if (ZKSYNC_KEY.test(data) || ZKSYNC_ACCESS.test(text)) return 'sign_zksync_key_warning';
  if (ZKSYNC_ORDER.test(text) && ZKSYNC_NONCE.test(text)) return 'sign_zksync_payment_warning';
  return ACCOUNT_KEY.test(text) ? 'sign_account_key_warning' : undefined;
}

export function readMessage(sealed: SealedMessageOf, source: FactSource): Facts {
  const { request, kind, chainType } = sealed;
  const { data, isHex } = request;
  if (kind === 'typedData' && chainType === 'ETHEREUM') {
    const facts = readTypedData(sealed, source);
    if (facts) return facts;
    if (!HASH.test(data)) throw new Error('invalid_toSignData');
  }
  // A bare hash can stand for anything, a payment too: exchanges and shared accounts take it as a message as well.
  const isText = chainType === 'ETHEREUM' && kind !== 'typedData' && !isHex && !BYTES.test(data);
  const bytes = isText ? `0x${bytesToHex(utf8ToBytes(data))}` : data;
  const words = chainType === 'ETHEREUM' && HASH.test(bytes) ? WORDS.exec(toAscii(bytes))?.[0] : undefined;
  const isBytes = chainType === 'ETHEREUM' ? !words : chainType === 'EOS' && isHex;
  const isBlind = HASH.test(bytes) && (kind === 'typedData' || isBytes);
  if (isBlind) return { deeds: [{ kind: 'blind', data: bytes }] };
  const text = spellOutMarks(words ?? toText(data, isHex));
  const warning = chainType === 'ETHEREUM' ? findWarning(bytes, text) : undefined;
  return { deeds: [{ kind: 'message', text, ...(warning && { warning }) }] };
}

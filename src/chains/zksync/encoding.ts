import { concat, getBytes, sha256, toBeHex } from 'ethers';

// The byte forms that zkSync signs and hashes.

export interface Transfer {
  type: 'Transfer';
  accountId: number;
  from: string;
  to: string;
  /** The token's id on zkSync; it also pays the fee. */
  token: number;
  /** Amounts are in base units. */
  amount: string;
  fee: string;
  nonce: number;
  validFrom: number;
  validUntil: number;
}

export type Withdraw = Omit<Transfer, 'type'> & { type: 'Withdraw' };

export interface ChangePubKey {
  type: 'ChangePubKey';
  accountId: number;
  account: string;
  /** "sync:" and 40 hexadecimal digits. */
  newPkHash: string;
  feeToken: number;
  fee: string;
  nonce: number;
  validFrom: number;
  validUntil: number;
}

export type ZkTransaction = Transfer | Withdraw | ChangePubKey;

export const ALWAYS_VALID = { validFrom: 0, validUntil: 0xffffffff };

const VERSION = 1;
const typeCodes = { Withdraw: 3, Transfer: 5, ChangePubKey: 7 };
const EXPONENT_BITS = 5n;
const AMOUNT_MANTISSA_BITS = 35n;
const FEE_MANTISSA_BITS = 11n;

const toBytes = (value: number | bigint | string, size: number) => toBeHex(value, size);
const toAddressBytes = (address: string) => `0x${address.replace(/^(0x|sync:)/, '').toLowerCase()}`;

/** Amounts travel as a mantissa and a power of ten; one with more digits can't be paid. */
function split(amount: string, mantissaBits: bigint) {
  let mantissa = BigInt(amount);
  let exponent = 0n;
  while (mantissa >> mantissaBits && mantissa % 10n === 0n) {
    mantissa /= 10n;
    exponent += 1n;
  }
  return mantissa >> mantissaBits || exponent >> EXPONENT_BITS ? undefined : { mantissa, exponent };
}

function pack(amount: string, mantissaBits: bigint, size: number, refusal: string): string {
  const parts = split(amount, mantissaBits);
  if (!parts) throw new Error(refusal);
  return toBytes((parts.mantissa << EXPONENT_BITS) | parts.exponent, size);
}

/** Whether a transfer can write the amount, which is in base units. */
export const isTransferable = (amount: string): boolean => split(amount, AMOUNT_MANTISSA_BITS) !== undefined;

const packAmount = (amount: string) =>
  pack(amount, AMOUNT_MANTISSA_BITS, 5, 'Transaction Amount is not packable');
const packFee = (fee: string) => pack(fee, FEE_MANTISSA_BITS, 2, 'Fee Amount is not packable');

function getFields(tx: ZkTransaction): string[] {
  if (tx.type === 'ChangePubKey') {
    return [toAddressBytes(tx.account), toAddressBytes(tx.newPkHash), toBytes(tx.feeToken, 4)];
  }
  const amount = tx.type === 'Transfer' ? packAmount(tx.amount) : toBytes(BigInt(tx.amount), 16);
  return [toAddressBytes(tx.from), toAddressBytes(tx.to), toBytes(tx.token, 4), amount];
}

export const serializeTx = (tx: ZkTransaction): Uint8Array =>
  getBytes(
    concat([
      toBytes(255 - typeCodes[tx.type], 1),
      toBytes(VERSION, 1),
      toBytes(tx.accountId, 4),
      ...getFields(tx),
      packFee(tx.fee),
      toBytes(tx.nonce, 4),
      toBytes(tx.validFrom, 8),
      toBytes(tx.validUntil, 8),
    ]),
  );

export const getTxHash = (tx: ZkTransaction): string => sha256(serializeTx(tx)).replace('0x', 'sync-tx:');

/** What the owner of the Ethereum key signs to allow a new signing key. */
export const getChangePubkeyMessage = ({
  newPkHash,
  nonce,
  accountId,
}: Pick<ChangePubKey, 'newPkHash' | 'nonce' | 'accountId'>): Uint8Array =>
  getBytes(concat([toAddressBytes(newPkHash), toBytes(nonce, 4), toBytes(accountId, 4), toBytes(0, 32)]));

interface Payment {
  /** In whole units. */
  amount: string;
  fee: string;
  symbol: string;
}

/** What the owner of the Ethereum key reads and signs. */
export const getPaymentMessage = (
  { type, to, nonce }: Pick<Transfer | Withdraw, 'type' | 'to' | 'nonce'>,
  { amount, fee, symbol }: Payment,
): string =>
  [
    ...(Number(amount) ? [`${type} ${amount} ${symbol} to: ${to.toLowerCase()}`] : []),
    ...(Number(fee) ? [`Fee: ${fee} ${symbol}`] : []),
    `Nonce: ${nonce}`,
  ].join('\n');

export const getAccessMessage = (chainId: number): string =>
  `Access zkSync account.\n\nOnly sign this message for a trusted client!${
    chainId === 1 ? '' : `\nChain ID: ${chainId}.`
  }`;

/*
 * Pins the byte forms from encoding.ts to fixed hexadecimal strings, so a change in field order,
 * width or packing shows up as a different string. The first table serializes a transaction of
 * each type, the next case covers the message that authorises a signing key, and the last table
 * probes the edges of what the mantissa and exponent of amounts and fees can hold.
 */
import { hexlify } from 'ethers';
import { expect, it } from 'vitest';
import {
  ALWAYS_VALID,
  getChangePubkeyMessage,
  isTransferable,
  serializeTx,
  type ZkTransaction,
} from './encoding';

const OWNER = '0xf39Fd6e51aad88F6F4ce6aB8827279cffFb92266';
/**
 * Both numbers fill more than one byte, so a wrong byte order or width would show: 258 becomes
 * 00000102 and 70000 becomes 00011170.
 */
const common = { ...ALWAYS_VALID, nonce: 258, accountId: 70000 };
const newPkHash = `sync:${'ab'.repeat(20)}`;

// The expected bytes are those of zkSync's own client.
it.each<[ZkTransaction, string]>([
  [
    {
      ...common,
      type: 'Transfer',
      from: OWNER,
      to: '0x00000000000000000000000000000000000A11cE',
      token: 3,
      amount: '1234567891000000000',
      fee: '120000000000000',
    },
    '0xfa0100011170f39fd6e51aad88f6f4ce6ab8827279cfffb9226600000000000000000000000000000000000a11ce000000035bfb8387c8960b00000102000000000000000000000000ffffffff',
  ],
  [
    {
      ...common,
      type: 'Withdraw',
      from: OWNER,
      to: OWNER,
      token: 0,
      amount: '1234567891234567891',
      fee: '2000',
    },
    '0xfc0100011170f39fd6e51aad88f6f4ce6ab8827279cfffb92266f39fd6e51aad88f6f4ce6ab8827279cfffb92266000000000000000000000000112210f4c023b6d3fa0000000102000000000000000000000000ffffffff',
  ],
  [
    { ...common, type: 'ChangePubKey', account: OWNER, newPkHash, feeToken: 3, fee: '500000' },
    '0xf80100011170f39fd6e51aad88f6f4ce6ab8827279cfffb92266abababababababababababababababababababab000000033e8300000102000000000000000000000000ffffffff',
  ],
])('writes a transaction as zkSync reads it', (tx, bytes) => {
  expect(hexlify(serializeTx(tx))).toBe(bytes);
});

it('writes the authorisation of a signing key', () => {
  expect(hexlify(getChangePubkeyMessage({ ...common, newPkHash }))).toBe(
    `0x${'ab'.repeat(20)}0000010200011170${'0'.repeat(64)}`,
  );
});

// An amount's mantissa has 35 bits and a fee's 11, so 34359738367 and 2047 are the largest that
// fit undivided. 34359738370 still passes as 3435973837 with exponent 1, while 34359738368 has no
// final zero to drop.
it.each([
  ['34359738367', '2047', null],
  ['34359738370', '2050', null],
  ['34359738368', '0', 'Transaction Amount is not packable'],
  ['100000000000000000001', '0', 'Transaction Amount is not packable'],
  ['1', '2048', 'Fee Amount is not packable'],
])('takes amounts that zkSync can write: %s and %s', (amount, fee, refusal) => {
  const write = () =>
    serializeTx({ ...common, type: 'Transfer', from: OWNER, to: OWNER, token: 0, amount, fee });
  // Only the amount counts here, so the row refused for its fee still expects true.
  expect(isTransferable(amount)).toBe(!refusal?.includes('Transaction'));
  if (refusal) expect(write).toThrow(refusal);
  else expect(write).not.toThrow();
});

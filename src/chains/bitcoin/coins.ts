import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { RawTx } from '@scure/btc-signer';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import { makeFinder } from '@/chains/madeCoins';
import { orFail } from '@/native/keyStore/chains/encoding';
import type { Utxo } from '@/native/keyStore/chains/types';
import { jsonrpc } from '@/services/http/client';
import type { WithRpcUrls } from '@/store/networks/rpcUrls';
import type { RawTransaction } from './family';
import { hashTransaction } from './helpers';

interface Coin {
  txHash: string;
  vout: number;
  /** In satoshis. */
  amount: Numeric;
}

const isCount = (value: unknown) => is.number(value) || is.string(value);

const isCoin = (told: Partial<Record<keyof Utxo, unknown>>): told is Utxo => {
  const { txHash, vout, amount, address, scriptPubKey, derivedPath, sequence } = told;
  return (
    [txHash, address].every(is.string) &&
    is.number(vout) &&
    isCount(amount) &&
    [scriptPubKey, derivedPath].every((value) => is.nil(value) || is.string(value)) &&
    (is.nil(sequence) || isCount(sequence))
  );
};

/** The coins that a page names. Where it tells their script, it can leave out their address. */
export function readCoins(told: unknown): Utxo[] {
  const coins = (Array.isArray(told) ? told : []).map((coin) => ({ ...coin, address: coin?.address ?? '' }));
  if (!coins.every(isCoin)) throw new Error('invalid_outputs');
  return coins;
}

/** In satoshis, by place. Witnesses, and what Litecoin's private payments add, are no part of the hash. */
function readAmounts(bytes: Uint8Array, hash: string): bigint[] {
  const isMarked = bytes[4] === 0;
  const plain = concatBytes(bytes.subarray(0, 4), bytes.subarray(isMarked ? 6 : 4));
  const transaction = RawTx.decode(plain, { allowUnreadBytes: true });
  const lockTime = new DataView(plain.buffer).getUint32(plain.length - 4, true);
  if (hashTransaction({ ...transaction, lockTime }) !== hash) throw new Error('another transaction');
  return transaction.outputs.map(({ amount }) => amount);
}

const findAmounts = makeFinder(async (hash, url) => {
  const { hex } = await jsonrpc.get<RawTransaction>(url, 'getrawtransaction', [hash, 1]);
  return orFail('invalid_outputs', () => readAmounts(hexToBytes(String(hex)), hash));
});

/**
 * What coins hold beyond the amounts that are told of them would be lost as a fee that no sheet shows. A signature that
 * binds the amount of its own coin helps little: the good ones of several tries make a whole transaction.
 */
export async function checkCoins(told: unknown, network: WithRpcUrls): Promise<void> {
  const coins = (Array.isArray(told) ? told : []) as Coin[];
  const hashes = coins.map(({ txHash }) => String(txHash).toLowerCase());
  const made = await findAmounts(hashes, network);
  coins.forEach(({ vout, amount }, index) => {
    const held = made[index]?.[Number(vout)];
    if (held === undefined || !toBN(amount).eq(String(held))) throw new Error('invalid_outputs');
  });
}

import { bytesToHex, hexToBytes, randomBytes } from '@noble/hashes/utils.js';
import { RawTx } from '@scure/btc-signer';
import { hashTransaction } from '@/chains/bitcoin/helpers';
import type { Coin, State } from './state';

/** Litecoin marks transactions that carry a part of its private payments, and puts that before the lock time. */
const addPrivatePart = (hex: string) => `${hex.slice(0, 8)}0008${hex.slice(8, -8)}00${hex.slice(-8)}`;

/** Puts a coin into a transaction of its own, which nobody has paid for. */
export function giveCoin({ bitcoin }: State, coin: Omit<Coin, 'txHash' | 'vout'>): void {
  const transaction = {
    ...{ version: 2, segwitFlag: false, lockTime: 0, witnesses: undefined },
    inputs: [{ txid: randomBytes(32), index: 0, finalScriptSig: new Uint8Array(), sequence: 0xffffffff }],
    outputs: [{ amount: BigInt(coin.amount), script: hexToBytes(coin.script) }],
  };
  const [txHash, hex] = [hashTransaction(transaction), bytesToHex(RawTx.encode(transaction))];
  bitcoin.raw.set(txHash, coin.chainType === 'LITECOIN' ? addPrivatePart(hex) : hex);
  bitcoin.coins.push({ ...coin, txHash, vout: 0 });
}

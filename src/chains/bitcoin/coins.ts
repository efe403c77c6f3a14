import { isBitcoinCash } from '@/base/chainTypes';
import { is } from '@/base/is';
import { type Numeric, toBN } from '@/base/math';
import type { Utxo } from '@/native/keyStore/chains/types';
import { SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { askTransaction, type BitcoinFamily } from './family';
import { bitcoinToSatoshis } from './helpers';

interface Coin {
  txHash: string;
  vout: number;
  /** In satoshis. */
  amount: Numeric;
}

interface MadeCoin {
  n: number;
  value: number;
}

/** A coin that is said to hold another amount makes the signature worthless; one of the older kind doesn't. */
export const areAmountsSigned = (chainType: BitcoinFamily, segWit: unknown): boolean =>
  isBitcoinCash(chainType) || segWit === SEGWIT_P2WPKH;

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

/** What coins hold beyond the amounts that are told of them would be lost as a fee that no sheet shows. */
export async function checkCoins(chainType: BitcoinFamily, told: unknown): Promise<void> {
  const coins = (Array.isArray(told) ? told : []) as Coin[];
  const hashes = [...new Set(coins.map(({ txHash }) => String(txHash)))];
  const transactions = new Map(
    await Promise.all(hashes.map(async (hash) => [hash, await askTransaction(chainType, hash)] as const)),
  );
  for (const { txHash, vout, amount } of coins) {
    const made = transactions.get(String(txHash))?.vout as MadeCoin[] | undefined;
    const held = made?.find(({ n }) => n === vout);
    if (!held || !bitcoinToSatoshis(held.value).isEqualTo(toBN(amount))) throw new Error('invalid_outputs');
  }
}

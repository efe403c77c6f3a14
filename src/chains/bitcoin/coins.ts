import { isBitcoinCash } from '@/base/chainTypes';
import { type Numeric, toBN } from '@/base/math';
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

import type { Coin, State } from './state';

/** A token that lives on Bitcoin. */
export interface OmniToken {
  propertyId: number;
  symbol: string;
  /** 0 for tokens that can't be divided, else 8. */
  decimal: number;
}

export interface OmniState {
  tokens: OmniToken[];
  /** By property id and output script. */
  balances: Map<string, bigint>;
  /** Whether the token's rules allowed the transaction; Bitcoin itself holds it in either case. */
  sent: Map<string, boolean>;
}

const toKey = (propertyId: number, script: string) => `${propertyId} ${script}`;

export const readOmni = ({ omni }: State, propertyId: number, script: string): bigint =>
  omni.balances.get(toKey(propertyId, script)) ?? 0n;

/** Gives the owner of an output script tokens out of nothing, or takes them. */
export function changeOmni(state: State, propertyId: number, script: string, amount: bigint): void {
  state.omni.balances.set(toKey(propertyId, script), readOmni(state, propertyId, script) + amount);
}

/** "Simple send": OP_RETURN with 20 bytes, which are the mark, version and type 0, property and amount. */
const SIMPLE_SEND = /^6a146f6d6e6900000000(.{8})(.{16})$/;

/** Does what the data in a transaction says: the owner of the first coin pays that of the last other output. */
export function moveOmni(state: State, txHash: string, [first]: Coin[], outputs: Coin[]): void {
  const [, property, value] = outputs.map(({ script }) => SIMPLE_SEND.exec(script)).find(Boolean) ?? [];
  if (!property || !value || !first) return;
  const [propertyId, amount] = [Number(`0x${property}`), BigInt(`0x${value}`)];
  const receiver = outputs.findLast((output) => output.amount > 0 && output.script !== first.script);
  const isValid = amount > 0n && Boolean(receiver) && readOmni(state, propertyId, first.script) >= amount;
  state.omni.sent.set(txHash, isValid);
  if (!isValid || !receiver) return;
  changeOmni(state, propertyId, first.script, -amount);
  changeOmni(state, propertyId, receiver.script, amount);
}

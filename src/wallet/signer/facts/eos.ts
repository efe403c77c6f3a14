import { toBN } from '@/base/math';
import { getApi } from '@/chains/eos/broadcast';
import type { EosAction } from '@/chains/providers/eosTransactions';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import type { Deed, Facts } from './facts';
import type { FactSource } from './source';

/** A quantity such as "1.0000 EOS", whose places are the token's. */
const QUANTITY = /^(\d+)(?:\.(\d+))? ([A-Z]{1,7})$/;

const toText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

function readAction({ account, name, data }: EosAction, signer: string): Deed {
  const [, whole, fraction = '', symbol = ''] = QUANTITY.exec(String(data.quantity)) ?? [];
  if (name === 'transfer' && whole !== undefined) {
    const { from, to } = data;
    return {
      kind: 'payment',
      asset: { symbol, decimal: fraction.length, contract: account, hasAllPlaces: true },
      amount: toBN(whole + fraction).toFixed(),
      ...(from !== signer && { from: String(from) }),
      to: String(to),
    };
  }
  return {
    kind: 'action',
    name,
    rows: Object.entries(data).map(([label, value]) => [label, toText(value)]),
  };
}

/** The actions are read from the packed bytes. Where nobody can unpack them, nobody can tell what they do. */
export function readEos({ input, request }: SealedTransactionOf<'EOS'>, { ask }: FactSource): Facts {
  const transactions = input.transactions.map(({ txHex }) => ({
    txHex,
    read: ask(txHex, () => getApi().describeTransaction(txHex)),
  }));
  const deeds = transactions.flatMap(({ txHex, read }): Deed[] =>
    read
      ? read.actions.map((action) => readAction(action, request.address))
      : [{ kind: 'blind', data: txHex }],
  );
  const [action, ...others] = transactions.flatMap(({ read }) => read?.actions ?? []);
  const memo = others.length === 0 ? action?.data.memo : undefined;
  return { deeds, ...(memo ? { memo: String(memo) } : {}) };
}

import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { getApi } from '@/chains/eos/broadcast';
import { genEosAddress } from '@/chains/eos/node';
import type { EosAction, EosTransaction } from '@/chains/providers/eosTransactions';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { findHolders, SYSTEM } from './eosAuthority';
import type { Asset, Deed, Facts, Operation } from './facts';
import type { FactSource } from './source';

const TOKEN_CONTRACT = 'eosio.token';

/** A quantity such as "1.0000 EOS", whose places are the token's. */
const QUANTITY = /^(\d+)(?:\.(\d+))? ([A-Z]{1,7})$/;

interface Move {
  from: string;
  to: string;
  quantities: string[];
}

/** The members that tell what moves between whom. All tokens share the first action, the others are the system's. */
const TRANSFER: Move = { from: 'from', to: 'to', quantities: ['quantity'] };
const systemMoves: Record<string, Move> = {
  buyram: { from: 'payer', to: 'receiver', quantities: ['quant'] },
  delegatebw: { from: 'from', to: 'receiver', quantities: ['stake_net_quantity', 'stake_cpu_quantity'] },
  undelegatebw: {
    from: 'receiver',
    to: 'from',
    quantities: ['unstake_net_quantity', 'unstake_cpu_quantity'],
  },
};

function findMove({ account, name }: EosAction): Move | undefined {
  if (name === 'transfer') return TRANSFER;
  return account === SYSTEM && Object.hasOwn(systemMoves, name) ? systemMoves[name] : undefined;
}

/** In all; nothing where one of them can't be read. */
function addUp(quantities: unknown[], account: string): { asset: Asset; amount: string } | undefined {
  const parts = quantities.map((quantity) => QUANTITY.exec(String(quantity)));
  const [, , fraction = '', symbol = ''] = parts[0] ?? [];
  const isEqual = parts.every((part) => part?.[3] === symbol && (part[2] ?? '').length === fraction.length);
  if (!symbol || !isEqual) return undefined;
  const total = parts.reduce((sum, part) => sum.plus(`${part?.[1]}${part?.[2] ?? ''}`), toBN(0));
  const contract = genEosAddress(account === SYSTEM ? TOKEN_CONTRACT : account, symbol);
  return {
    asset: { symbol, decimal: fraction.length, contract, hasAllPlaces: true },
    amount: total.toFixed(),
  };
}

const toText = (value: unknown) => (typeof value === 'object' ? JSON.stringify(value) : String(value));

function readAction(action: EosAction, signer: string): Deed {
  const { account, name, data } = action;
  const rows = Object.entries(data).map(([label, value]): [string, string] => [label, toText(value)]);
  // Everybody knows the system's own.
  const operation: Operation = { name, rows: account === SYSTEM ? rows : [...rows, ['contract', account]] };
  const move = findMove(action);
  const paid =
    move &&
    addUp(
      move.quantities.map((member) => data[member]),
      account,
    );
  if (move && paid) {
    const [from, to] = [String(data[move.from]), String(data[move.to])];
    return { kind: 'payment', operation, ...paid, ...(from !== signer && { from }), to };
  }
  const holders = findHolders(action, signer);
  const receiver = move && data[move.to];
  return {
    kind: 'action',
    ...operation,
    contract: account,
    ...(holders && { holders }),
    ...(is.string(receiver) && { receivers: [receiver] }),
  };
}

/** What is signed, and whether that is what will be sent. */
async function unpack(txHex: string, told: EosTransaction | undefined) {
  const transaction = await getApi().describeTransaction(txHex);
  // Where nobody can pack the actions again, the node will compare them.
  const again =
    told &&
    (await getApi()
      .serializeTransaction({ ...transaction, actions: told.actions })
      .catch(() => ''));
  return { actions: transaction.actions, isTrue: !again || again.toLowerCase() === txHex.toLowerCase() };
}

/** The actions are read from the packed bytes. Where nobody can unpack them, nobody can tell what they do. */
export function readEos({ input, request }: SealedTransactionOf<'EOS'>, { ask }: FactSource): Facts {
  const transactions = input.transactions.map(({ txHex }) => {
    const told = txHex === input.txHex ? input.tr : undefined;
    return { txHex, read: ask(txHex, () => unpack(txHex, told)) };
  });
  if (transactions.some(({ read }) => read?.isTrue === false)) throw new Error('invalid_tx');
  const deeds = transactions.flatMap(({ txHex, read }): Deed[] =>
    read
      ? read.actions.map((action) => readAction(action, request.address))
      : [{ kind: 'blind', data: txHex }],
  );
  const [action, ...others] = transactions.flatMap(({ read }) => read?.actions ?? []);
  const memo = others.length === 0 ? action?.data.memo : undefined;
  return { deeds, ...(memo ? { memo: String(memo) } : {}) };
}

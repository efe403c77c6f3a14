import { getApi } from '@/chains/eos/broadcast';
import type { EosAction, EosTransaction } from '@/chains/providers/eosTransactions';
import type { SignParams } from '@/wallet/signRequest/signRequest';

/** As requests describe them. */
export type ToldAction = Pick<EosAction, 'name' | 'data'> & Partial<EosAction>;

const isUnread = ({ data }: EosAction) => Object.keys(data).join() === 'data';

/** Packs the transaction once more, with the actions as the request tells them. */
async function isToldTruly(told: ToldAction[], transaction: EosTransaction, packed: string) {
  if (told.length !== transaction.actions.length) return false;
  if (transaction.actions.some(isUnread)) return true;
  const actions = transaction.actions.map((action, index) => {
    const { name, account = action.account, data } = told[index] as ToldAction;
    return { ...action, account, name: name.toLowerCase(), data };
  });
  const again = await getApi()
    .serializeTransaction({ ...transaction, actions })
    .catch(() => '');
  return again.toLowerCase() === packed.toLowerCase();
}

const getPacked = ({ transactions, txHex }: Partial<SignParams>): string[] =>
  ((transactions as { txHex?: string }[] | undefined) ?? [{ txHex: txHex as string }])
    .map((transaction) => transaction.txHex ?? '')
    .filter(Boolean);

/** The actions in the bytes that are signed; nothing for a request that signs no transaction. */
export async function readSignedActions(
  signParams: Partial<SignParams>,
  told: ToldAction[],
): Promise<EosAction[] | undefined> {
  const packed = getPacked(signParams);
  if (packed.length === 0) return undefined;
  const signed: EosAction[] = [];
  for (const text of packed) {
    const transaction = await getApi().describeTransaction(text);
    const ofTransaction = told.slice(signed.length, signed.length + transaction.actions.length);
    if (!(await isToldTruly(ofTransaction, transaction, text))) throw new Error('invalid_tx');
    signed.push(...transaction.actions);
  }
  if (told.length !== signed.length) throw new Error('invalid_tx');
  return signed;
}

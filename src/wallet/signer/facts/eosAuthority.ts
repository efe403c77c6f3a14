import { is } from '@/base/is';
import { isSameKey } from '@/chains/eos/permissions';
import type { EosAction } from '@/chains/providers/eosTransactions';
import { genWalletId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { selectWalletById } from '@/store/wallets/walletSelectors';

export const SYSTEM = 'eosio';

/** A key, or another account by its name. */
interface Holder {
  name: string;
  /** Of what a signature needs. */
  share: number;
}

interface Authority {
  threshold?: number;
  keys?: { key: string; weight?: number }[];
  accounts?: { permission: { actor: string; permission: string }; weight?: number }[];
}

const isSameHolder = (one: string, other: string) => one === other || isSameKey(one, other);

function readHolders({ threshold = 1, keys = [], accounts = [] }: Authority): Holder[] {
  return [
    ...keys.map(({ key, weight = 1 }) => ({ name: key, share: weight / threshold })),
    ...accounts.map(({ permission: { actor, permission }, weight = 1 }) => ({
      // The code of a contract can be anybody's.
      name: permission === 'eosio.code' ? `${actor}@${permission}` : actor,
      share: weight / threshold,
    })),
  ];
}

/** Who holds one of the account's permissions will do. */
const ANY = 'eosio.any';

const findPermissions = (wallet: WalletRecord | null, name: unknown) =>
  (wallet?.permissions ?? []).filter(({ perm_name }) => name === ANY || perm_name === name);

/** Carries out what accounts have approved of: there a proposal can pay, and change keys, in their names. */
const PROPOSALS = 'eosio.msig';

/**
 * Who could sign for the account after this action and couldn't before; nothing where that are its own keys alone.
 * An empty list stands for holders that nobody knows.
 */
export function findHolders(action: EosAction, account: string): string[] | undefined {
  const { account: contract, name, data } = action;
  if (contract === PROPOSALS && name === 'approve') return [data.proposer].filter(is.string);
  if (contract !== SYSTEM || (name !== 'updateauth' && name !== 'linkauth')) return undefined;
  const wallet = selectWalletById(genWalletId('EOS', account));
  const keys = (wallet?.publicKeys ?? []).map((key) => (typeof key === 'string' ? key : key.publicKey));
  const isOwn = (holder: Holder) => [account, ...keys].some((own) => isSameHolder(own, holder.name));
  const toNames = (holders: Holder[]) =>
    holders.length > 0 ? holders.map((holder) => holder.name) : undefined;

  if (name === 'linkauth') {
    const permissions = findPermissions(wallet, data.requirement);
    if (permissions.length === 0) return [];
    const holders = permissions.flatMap(({ required_auth }) => readHolders(required_auth as Authority));
    return toNames(holders.filter((holder) => !isOwn(holder)));
  }
  if (!data.auth) return [];
  const next = readHolders(data.auth as Authority);
  const before = findPermissions(wallet, data.permission).flatMap(({ required_auth }) =>
    readHolders(required_auth as Authority),
  );
  const isKept = next.some(isOwn);
  const hadAsMuch = ({ name: holder, share }: Holder) =>
    before.some((known) => isSameHolder(known.name, holder) && known.share >= share);
  return toNames(next.filter((holder) => !isOwn(holder) && !(isKept && hadAsMuch(holder))));
}

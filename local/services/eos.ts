/*
 * Plays an EOS node and its wallet server over one shared state. A pushed transaction is unpacked,
 * its signatures, CPU and authorities are checked, and its actions are carried out one after the
 * other and written to a history; a failure on the way puts the state back. The other operations
 * and the wallet methods answer from that state. The path of a request picks the operation by
 * name.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { ABI, Serializer, Signature, Transaction, type TransactionType } from '@wharfkit/antelope';
import { countBlocks, startedAt } from './blocks';
import { emptyChain } from './chain';
import {
  describeAccount,
  describeStake,
  type EosState,
  findAccount,
  refuse,
  toEos,
  toTime,
} from './eosAccounts';
import {
  checkLimits,
  contracts,
  execute,
  getActor,
  isTokenContract,
  readMovement,
  refuseAction,
  type TokenContract,
  tokens,
} from './eosContracts';
import { registerPaidAccounts } from './eosRegistrations';
import type { MakeService } from './service';

const CHAIN_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const FIRST_HEIGHT = 340_000_000;
/**
 * A block every half second: ten seconds after the start the height is 340,000,020.
 */
const getHeight = () => FIRST_HEIGHT + countBlocks(500);
/**
 * The first eight hex digits hold the height, as in EOS block ids: 340,000,000 gives 1443fd00, and
 * zeros fill the id up to 64 digits.
 */
const toBlockId = (height: number) => height.toString(16).padStart(8, '0') + '0'.repeat(56);

/** Each authorization needs a signature by a key of its permission. */
function checkSignatures(state: EosState, packed: Uint8Array, signatures: string[]): Transaction {
  const transaction = Serializer.decode({ data: packed, type: Transaction });
  if (transaction.expiration.toMilliseconds() < Date.now()) {
    throw refuse(3040005, 'expired_tx_exception', 'Expired Transaction', 'expired transaction');
  }
  // EOS signs the chain id, the packed bytes and 32 zero bytes, which take the place of the hash
  // of context-free data. With one part changed, other keys would be recovered.
  const digest = sha256(concatBytes(hexToBytes(CHAIN_ID), packed, new Uint8Array(32)));
  // The signatures carry no key: it is recovered from each of them and the digest, then written in
  // the legacy form in which it is compared with the permission's keys.
  const signers = signatures.map((text) =>
    String(Signature.from(text).recoverDigest(digest).toLegacyString()),
  );
  for (const { actor, permission } of transaction.actions.flatMap(({ authorization }) => authorization)) {
    const { permissions } = findAccount(state, String(actor));
    const wanted = permissions.find(({ perm_name }) => perm_name === String(permission));
    // One matching key of the permission is enough.
    if (wanted?.required_auth.keys.some(({ key }) => signers.includes(key))) continue;
    const authority = `{"actor":"${actor}","permission":"${permission}"}`;
    throw refuse(
      3090003,
      'unsatisfied_authorization',
      'Provided keys, permissions, and delays do not satisfy declared authorizations',
      `transaction declares authority '${authority}', but does not have signatures for it.`,
    );
  }
  return transaction;
}

/** What any transaction takes, in microseconds. */
const CPU_TIME = 300;

/** The first who has signed pays with CPU: before the transaction there must be some, after it enough. */
function checkCpu(state: EosState, { actions }: Transaction, billed = 0): void {
  const [payer] = actions.flatMap(({ authorization }) => authorization);
  const { available } = describeAccount(state, String(payer?.actor)).cpu_limit;
  // With 250 us available, the check before the transaction passes, as billed is 0, but the one
  // after it fails against the 300 of CPU_TIME.
  if (available > 0 && available >= billed) return;
  const time = billed
    ? `billed CPU time (${billed} us) is greater than`
    : 'estimated CPU time (0 us) is not less than';
  throw refuse(
    3080004,
    'tx_cpu_usage_exceeded',
    'Transaction exceeded the current CPU usage limit imposed on the transaction',
    `${time} the maximum billable CPU time for the transaction (${available} us)`,
  );
}

/**
 * active has to stay first, because checkAuthority names the first entry as the minimum authority
 * in its error.
 */
const ANY_ACTION = ['active', 'owner'];

/** An action needs its own account's signature, and a change of the owner's keys that of the owner. */
function checkAuthority(action: Transaction['actions'][number], data: Record<string, string>): void {
  const name = String(action.name);
  const actor = getActor(name, data);
  const own = action.authorization.find((level) => String(level.actor) === actor);
  if (!own) {
    const message = `missing authority of ${actor}`;
    throw refuse(3090004, 'missing_auth_exception', 'Missing required authority', message);
  }
  const wanted = name === 'updateauth' && data.permission === 'owner' ? ['owner'] : ANY_ACTION;
  if (wanted.includes(String(own.permission))) return;
  throw refuse(
    3090005,
    'irrelevant_auth_exception',
    'Irrelevant authority included',
    `action declares irrelevant authority '${JSON.stringify(own)}'; minimum authority is ` +
      JSON.stringify({ actor, permission: wanted[0] }),
  );
}

interface SignedTransaction {
  signatures: string[];
  packed_trx?: string;
  /** Older libraries send it as it reads. */
  transaction?: TransactionType;
}

/** Executes all actions of a transaction, or none. */
function push(state: EosState, { signatures, packed_trx, transaction }: SignedTransaction) {
  // Both forms end as packed bytes, over which the id and the signatures are worked out.
  const packed = packed_trx
    ? hexToBytes(packed_trx)
    : Serializer.encode({ object: Transaction.from(transaction as TransactionType) }).array;
  const txId = bytesToHex(sha256(packed));
  // A failed transaction leaves no actions behind, so it isn't taken for a duplicate when sent
  // again.
  if (state.actions.some((action) => action.txId === txId)) {
    throw refuse(3040008, 'tx_duplicate', 'Duplicate transaction', `duplicate transaction ${txId}`);
  }
  // A deep copy, so that changes made inside accounts and lists can be undone too.
  const before = structuredClone(state);
  try {
    const touched = new Set<string>();
    const decoded = checkSignatures(state, packed, signatures);
    checkCpu(state, decoded);
    for (const action of decoded.actions) {
      const [account, name] = [String(action.account), String(action.name)];
      const contract = contracts[account];
      if (!contract) throw refuseAction('unknown contract');
      const data = Serializer.objectify(action.decodeData(ABI.from(contract)));
      checkAuthority(action, data);
      // Read before execute changes the state that it looks at.
      const movement = readMovement(state, name, data);
      execute(state, account, name, data);
      // For newaccount the account to check is the new one, not the actor.
      touched.add(name === 'newaccount' ? data.name : getActor(name, data));
      state.actions.push({
        id: state.actions.length + 1,
        txId,
        account,
        name,
        data,
        movement,
        blockNumber: getHeight(),
        time: toTime(Date.now()),
      });
    }
    // Limits are checked once, on the outcome of all actions, and not after each of them.
    checkLimits(state, [...touched]);
    // The stake that pays for the transaction may just have been taken back.
    checkCpu(state, decoded, CPU_TIME);
  } catch (error) {
    // Puts the old collections back into the same object, so other code has to reach them through
    // state and not keep a reference to its accounts or actions.
    Object.assign(state, before);
    throw error;
  }
  return { transaction_id: txId, processed: { id: txId, block_num: getHeight() } };
}

/**
 * The actions of a transaction share its id. The first gives block and time, and each becomes a
 * trace with its place in the history as the sequence.
 */
function readTransaction({ actions }: EosState, id: string) {
  const own = actions.filter(({ txId }) => txId === id);
  const [first] = own;
  if (!first) {
    const message = `Transaction ${id} not found in history and no block hint was given`;
    throw refuse(3040011, 'tx_not_found', 'The transaction can not be found', message);
  }
  return {
    id,
    block_num: first.blockNumber,
    block_time: first.time,
    last_irreversible_block: getHeight() - 325,
    traces: own.map(({ id: sequence, account, name, data }) => ({
      receipt: { receiver: account, global_sequence: sequence },
      act: { account, name, data },
      trx_id: id,
    })),
  };
}

/** By the account in whose scope they lie. */
const tables: Record<string, (state: EosState, scope: string) => object[]> = {
  delband: ({ stakes }, scope) => stakes.filter(({ from }) => from === scope).map(describeStake),
  rammarket: ({ ramMarket: { bytes, eos } }) => [
    { base: { balance: `${bytes} RAM` }, quote: { balance: toEos(eos) } },
  ],
};

type Query = Record<string, string>;

/**
 * The keys are request paths without /v1/. get_block turns a height back into a time, the reverse
 * of getHeight: block 340,000,020 lies ten seconds after the start.
 */
const operations: Record<string, (state: EosState, query: Query) => object> = {
  'chain/get_info': () => ({
    chain_id: CHAIN_ID,
    head_block_num: getHeight(),
    head_block_time: toTime(Date.now()),
    last_irreversible_block_num: getHeight() - 325,
  }),
  'chain/get_block': (_, { block_num_or_id }) => ({
    id: toBlockId(Number(block_num_or_id)),
    block_num: Number(block_num_or_id),
    timestamp: toTime(startedAt + (Number(block_num_or_id) - FIRST_HEIGHT) * 500),
    ref_block_prefix: 0,
  }),
  'chain/get_abi': (_, { account_name = '' }) => ({ account_name, abi: contracts[account_name] }),
  'chain/get_account': (state, { account_name = '' }) => describeAccount(state, account_name),
  'chain/get_currency_balance'(state, { code, account = '', symbol }) {
    const token = isTokenContract(code ?? '') ? tokens[code as TokenContract] : undefined;
    // Zero units lead to an empty list, just as an unknown account does.
    const units = token && state.accounts.get(account)?.[token.field];
    if (!token || token.symbol !== symbol || !units) return [];
    // 12345 units with 4 decimals read 1.2345; toFixed keeps the trailing zeros, as in 1.0000.
    return [`${(units / 10 ** token.decimals).toFixed(token.decimals)} ${symbol}`];
  },
  'chain/get_table_rows': (state, { table = '', scope = '', limit = 10 }) => {
    // hasOwn keeps a name such as toString from finding an inherited function.
    const rows = Object.hasOwn(tables, table) ? (tables[table]?.(state, scope) ?? []) : [];
    // Of 12 rows with a limit of 10, ten are sent and more is true.
    return { rows: rows.slice(0, Number(limit)), more: rows.length > Number(limit) };
  },
  'chain/push_transaction': (state, body) => push(state, body as never),
  'history/get_key_accounts': ({ accounts }, { public_key }) => ({
    account_names: [...accounts]
      .filter(([, { permissions }]) =>
        permissions.some(({ required_auth }) => required_auth.keys.some(({ key }) => key === public_key)),
      )
      .map(([name]) => name),
  }),
  'history/get_transaction': (state, { id = '' }) => readTransaction(state, id),
};

/** The chain and history interfaces of a node. */
export const eosNode: MakeService = ({ state, chains }) => ({
  async post(path, body) {
    const name = path.replace('/v1/', '');
    // Has to finish first, so that accounts it adds are in the answer to this same call.
    if (name === 'history/get_key_accounts') await registerPaidAccounts(state, chains);
    return operations[name]?.(state.eos, body);
  },
});

/**
 * For rowId, null, zero and an empty string all ask for the first page.
 */
interface HistoryQuery {
  account: string;
  rowId?: number | '' | null;
  symbol: string;
  code: string;
}

const PAGE_SIZE = 20;

/** The system's contract moves EOS. */
const getToken = (account: string) => (account === 'eosio' ? 'eosio.token' : account);

/**
 * Newest first, and only rows below rowId. The space before the symbol keeps EOS from matching a
 * longer symbol that ends in the same letters. Actions of eosio count under eosio.token, so the
 * EOS they move shows in the history of that token.
 */
const listMovements = ({ actions }: EosState, { account, rowId, symbol, code }: HistoryQuery) =>
  actions
    .filter(({ id, movement }) => movement && (!rowId || id < rowId))
    .filter(({ movement }) => [movement?.sender, movement?.receiver].includes(account))
    .filter((action) => getToken(action.account) === code && action.movement?.quantity.endsWith(` ${symbol}`))
    .reverse()
    .slice(0, PAGE_SIZE)
    .map(({ id, txId, name, data, movement, blockNumber, time }) => ({
      ...movement,
      rowId: id,
      actionId: id,
      actionName: name,
      txId,
      blockNumber,
      timestamp: time,
      memo: data.memo,
      status: 'executed',
    }));

/** The wallet server of EOS. */
export const eosWallets: MakeService = (context) => ({
  methods: {
    ...emptyChain(context).methods,
    'wallet.getTokenListByAddress': (account: string) =>
      context.state.eos.accounts.get(account)?.points
        ? [{ address: 'POINT@pointstoken1', name: 'Points', symbol: 'POINT', decimal: 0, precision: 2 }]
        : [],
    'wallet.getTxListByAccount': (query: HistoryQuery) => listMovements(context.state.eos, query),
  },
});

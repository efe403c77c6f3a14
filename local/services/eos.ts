import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { ABI, Serializer, Signature, Transaction, type TransactionType } from '@wharfkit/antelope';
import { countBlocks, startedAt } from './blocks';
import { emptyChain } from './chain';
import { type MakeService, Refusal } from './service';
import type { State } from './state';

interface Permission {
  perm_name: string;
  parent: string;
  required_auth: {
    threshold: number;
    keys: { key: string; weight: number }[];
    accounts: unknown[];
    waits: unknown[];
  };
}

interface Account {
  /** In UTC, without saying so. */
  created: string;
  permissions: Permission[];
  /** In units of 0.0001 EOS. */
  balance: number;
  /** In hundredths of the test token. */
  points: number;
  /** In bytes and microseconds; change them to see how the app warns. */
  ram: { quota: number; usage: number };
  cpu: { used: number; available: number; max: number };
  net: { used: number; available: number; max: number };
}

interface Action {
  id: number;
  txId: string;
  account: string;
  name: string;
  data: Record<string, string>;
  blockNumber: number;
  /** In UTC, without saying so. */
  time: string;
}

export interface EosState {
  accounts: Map<string, Account>;
  actions: Action[];
}

const CHAIN_ID = 'aca376f206b8fc25a6ed44dbdc66547c36c6c33e3a119ffbeaef943642f0e906';
const FIRST_HEIGHT = 340_000_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(500);
const toTime = (milliseconds: number) => new Date(milliseconds).toISOString().slice(0, -1);
const toBlockId = (height: number) => height.toString(16).padStart(8, '0') + '0'.repeat(56);

const struct = (name: string, fields: Record<string, string>) => ({
  name,
  base: '',
  fields: Object.entries(fields).map(([field, type]) => ({ name: field, type })),
});

const makeContract = (
  actions: Record<string, Record<string, string>>,
  records: ReturnType<typeof struct>[],
) => ({
  version: 'eosio::abi/1.1',
  types: [],
  structs: [...records, ...Object.entries(actions).map(([name, fields]) => struct(name, fields))],
  actions: Object.keys(actions).map((name) => ({ name, type: name, ricardian_contract: '' })),
  tables: [],
});

const stake = { from: 'name', receiver: 'name' };

const tokenContract = makeContract(
  { transfer: { from: 'name', to: 'name', quantity: 'asset', memo: 'string' } },
  [],
);

/** What the token contracts hold of an account, and with how many decimals. */
const tokens = {
  'eosio.token': { symbol: 'EOS', decimals: 4, field: 'balance' },
  pointstoken1: { symbol: 'POINT', decimals: 2, field: 'points' },
} as const;
type TokenContract = keyof typeof tokens;
const isTokenContract = (name: string): name is TokenContract => Object.hasOwn(tokens, name);

const contracts: Record<string, ReturnType<typeof makeContract>> = {
  'eosio.token': tokenContract,
  pointstoken1: tokenContract,
  eosio: makeContract(
    {
      buyram: { payer: 'name', receiver: 'name', quant: 'asset' },
      sellram: { account: 'name', bytes: 'int64' },
      delegatebw: { ...stake, stake_net_quantity: 'asset', stake_cpu_quantity: 'asset', transfer: 'bool' },
      undelegatebw: { ...stake, unstake_net_quantity: 'asset', unstake_cpu_quantity: 'asset' },
      newaccount: { creator: 'name', name: 'name', owner: 'authority', active: 'authority' },
      updateauth: { account: 'name', permission: 'name', parent: 'name', auth: 'authority' },
      voteproducer: { voter: 'name', proxy: 'name', producers: 'name[]' },
    },
    [
      struct('permission_level', { actor: 'name', permission: 'name' }),
      struct('key_weight', { key: 'public_key', weight: 'uint16' }),
      struct('permission_level_weight', { permission: 'permission_level', weight: 'uint16' }),
      struct('wait_weight', { wait_sec: 'uint32', weight: 'uint16' }),
      struct('authority', {
        threshold: 'uint32',
        keys: 'key_weight[]',
        accounts: 'permission_level_weight[]',
        waits: 'wait_weight[]',
      }),
    ],
  ),
};

const refuse = (code: number, name: string, what: string, message: string) =>
  new Refusal(500, {
    code: 500,
    message: 'Internal Service Error',
    error: { code, name, what, details: [{ message, file: '', line_number: 0, method: '' }] },
  });

const refuseAction = (message: string) =>
  refuse(
    3050003,
    'eosio_assert_message_exception',
    'eosio_assert_message assertion failure',
    `assertion failure with message: ${message}`,
  );

const makePermission = (name: string, parent: string, publicKey: string): Permission => ({
  perm_name: name,
  parent,
  required_auth: { threshold: 1, keys: [{ key: publicKey, weight: 1 }], accounts: [], waits: [] },
});

/** Makes an account whose permissions are held by the given keys, with a balance in EOS. */
export function createEosAccount(
  { eos }: State,
  name: string,
  keys: { owner: string; active: string },
  balance = 0,
): Account {
  const account: Account = {
    created: toTime(Date.now()),
    permissions: [makePermission('active', 'owner', keys.active), makePermission('owner', '', keys.owner)],
    balance: Math.round(balance * 10_000),
    points: 0,
    ram: { quota: 8192, usage: 3000 },
    cpu: { used: 0, available: 100_000, max: 100_000 },
    net: { used: 0, available: 100_000, max: 100_000 },
  };
  eos.accounts.set(name, account);
  return account;
}

function findAccount({ accounts }: EosState, name: string): Account {
  const account = accounts.get(name);
  if (account) return account;
  const key = 'boost::tuples::tuple<bool, eosio::chain::name>';
  throw refuse(0, 'exception', 'unspecified', `unknown key (${key}): (0 ${name})`);
}

const toEos = (units: number) => `${(units / 10_000).toFixed(4)} EOS`;

function describeAccount(state: EosState, name: string) {
  const { created, permissions, balance, ram, cpu, net } = findAccount(state, name);
  return {
    account_name: name,
    created,
    core_liquid_balance: toEos(balance),
    ram_quota: ram.quota,
    ram_usage: ram.usage,
    cpu_limit: cpu,
    net_limit: net,
    cpu_weight: 10_000,
    net_weight: 10_000,
    permissions,
    total_resources: {
      owner: name,
      cpu_weight: '1.0000 EOS',
      net_weight: '1.0000 EOS',
      ram_bytes: ram.quota,
    },
    self_delegated_bandwidth: null,
    refund_request: null,
  };
}

function transfer(
  state: EosState,
  contract: TokenContract,
  { from = '', to = '', quantity = '' }: Record<string, string>,
): void {
  const { symbol, decimals, field } = tokens[contract];
  const [amount = '', unit] = quantity.split(' ');
  if (unit !== symbol) throw refuseAction('unable to find key');
  if ((amount.split('.')[1] ?? '').length !== decimals) throw refuseAction('symbol precision mismatch');
  const units = Math.round(Number.parseFloat(amount) * 10 ** decimals);
  const payer = findAccount(state, from);
  const receiver = state.accounts.get(to);
  if (!receiver) throw refuseAction('to account does not exist');
  if (from === to) throw refuseAction('cannot transfer to self');
  if (units <= 0) throw refuseAction('must transfer positive quantity');
  if (payer[field] < units) throw refuseAction('overdrawn balance');
  payer[field] -= units;
  receiver[field] += units;
}

/** Each authorization needs a signature by a key of its permission. */
function checkSignatures(state: EosState, packed: Uint8Array, signatures: string[]): Transaction {
  const transaction = Serializer.decode({ data: packed, type: Transaction });
  if (transaction.expiration.toMilliseconds() < Date.now()) {
    throw refuse(3040005, 'expired_tx_exception', 'Expired Transaction', 'expired transaction');
  }
  const digest = sha256(concatBytes(hexToBytes(CHAIN_ID), packed, new Uint8Array(32)));
  const signers = signatures.map((text) =>
    String(Signature.from(text).recoverDigest(digest).toLegacyString()),
  );
  for (const { actor, permission } of transaction.actions.flatMap(({ authorization }) => authorization)) {
    const { permissions } = findAccount(state, String(actor));
    const wanted = permissions.find(({ perm_name }) => perm_name === String(permission));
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

interface SignedTransaction {
  signatures: string[];
  packed_trx?: string;
  /** Older libraries send it as it reads. */
  transaction?: TransactionType;
}

function push(state: EosState, { signatures, packed_trx, transaction }: SignedTransaction) {
  const packed = packed_trx
    ? hexToBytes(packed_trx)
    : Serializer.encode({ object: Transaction.from(transaction as TransactionType) }).array;
  const txId = bytesToHex(sha256(packed));
  if (state.actions.some((action) => action.txId === txId)) {
    throw refuse(3040008, 'tx_duplicate', 'Duplicate transaction', `duplicate transaction ${txId}`);
  }
  for (const action of checkSignatures(state, packed, signatures).actions) {
    const [account, name] = [String(action.account), String(action.name)];
    const contract = contracts[account];
    if (!contract) throw refuseAction('unknown contract');
    const data = Serializer.objectify(action.decodeData(ABI.from(contract)));
    if (name === 'transfer' && isTokenContract(account)) transfer(state, account, data);
    if (name === 'updateauth') {
      const changed = findAccount(state, data.account).permissions.find(
        ({ perm_name }) => perm_name === data.permission,
      );
      if (changed) changed.required_auth = data.auth;
    }
    state.actions.push({
      id: state.actions.length + 1,
      txId,
      account,
      name,
      data,
      blockNumber: getHeight(),
      time: toTime(Date.now()),
    });
  }
  return { transaction_id: txId, processed: { id: txId, block_num: getHeight() } };
}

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

type Query = Record<string, string>;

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
    const units = token && state.accounts.get(account)?.[token.field];
    if (!token || token.symbol !== symbol || !units) return [];
    return [`${(units / 10 ** token.decimals).toFixed(token.decimals)} ${symbol}`];
  },
  'chain/get_table_rows': (_, { table }) => ({
    rows:
      table === 'rammarket'
        ? [{ base: { balance: '100000000000 RAM' }, quote: { balance: '5000000.0000 EOS' } }]
        : [],
    more: false,
  }),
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
export const eosNode: MakeService = ({ state }) => ({
  post: (path, body) => operations[path.replace('/v1/', '')]?.(state.eos, body),
});

interface HistoryQuery {
  account: string;
  rowId?: number | '' | null;
  symbol: string;
  code: string;
}

const PAGE_SIZE = 20;

const listTransfers = ({ actions }: EosState, { account, rowId, symbol, code }: HistoryQuery) =>
  actions
    .filter(({ name, data }) => name === 'transfer' && [data.from, data.to].includes(account))
    .filter((action) => action.account === code && action.data.quantity?.endsWith(` ${symbol}`))
    .filter(({ id }) => !rowId || id < rowId)
    .reverse()
    .slice(0, PAGE_SIZE)
    .map(({ id, txId, name, data, blockNumber, time }) => ({
      rowId: id,
      actionId: id,
      actionName: name,
      txId,
      blockNumber,
      timestamp: time,
      sender: data.from,
      receiver: data.to,
      memo: data.memo,
      quantity: data.quantity,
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
    'wallet.getTxListByAccount': (query: HistoryQuery) => listTransfers(context.state.eos, query),
  },
});

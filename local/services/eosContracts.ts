import { PublicKey, Serializer } from '@wharfkit/antelope';
import {
  type Authority,
  type EosState,
  findAccount,
  type Movement,
  makeAccount,
  makePermission,
  refuse,
  type Stake,
  toEos,
} from './eosAccounts';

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
export const tokens = {
  'eosio.token': { symbol: 'EOS', decimals: 4, field: 'balance' },
  pointstoken1: { symbol: 'POINT', decimals: 2, field: 'points' },
} as const;
export type TokenContract = keyof typeof tokens;
export const isTokenContract = (name: string): name is TokenContract => Object.hasOwn(tokens, name);

export const contracts: Record<string, ReturnType<typeof makeContract>> = {
  'eosio.token': tokenContract,
  pointstoken1: tokenContract,
  eosio: makeContract(
    {
      buyram: { payer: 'name', receiver: 'name', quant: 'asset' },
      sellram: { account: 'name', bytes: 'int64' },
      delegatebw: { ...stake, stake_net_quantity: 'asset', stake_cpu_quantity: 'asset', transfer: 'bool' },
      undelegatebw: { ...stake, unstake_net_quantity: 'asset', unstake_cpu_quantity: 'asset' },
      refund: { owner: 'name' },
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

export const refuseAction = (message: string) =>
  refuse(
    3050003,
    'eosio_assert_message_exception',
    'eosio_assert_message assertion failure',
    `assertion failure with message: ${message}`,
  );

function check(isTrue: boolean, message: string): asserts isTrue {
  if (!isTrue) throw refuseAction(message);
}

function readUnits(contract: TokenContract, quantity = ''): number {
  const { symbol, decimals } = tokens[contract];
  const [amount = '', unit] = quantity.split(' ');
  check(unit === symbol, 'unable to find key');
  check((amount.split('.')[1] ?? '').length === decimals, 'symbol precision mismatch');
  return Math.round(Number.parseFloat(amount) * 10 ** decimals);
}

const readEos = (quantity?: string) => readUnits('eosio.token', quantity);

type Data = Record<string, string>;

/** In bytes of the payer's RAM. */
const FIRST_BALANCE = 240;

function transfer(state: EosState, contract: TokenContract, { from = '', to = '', quantity }: Data): void {
  const { field } = tokens[contract];
  const units = readUnits(contract, quantity);
  const payer = findAccount(state, from);
  const receiver = state.accounts.get(to);
  check(receiver !== undefined, 'to account does not exist');
  check(from !== to, 'cannot transfer to self');
  check(units > 0, 'must transfer positive quantity');
  check(payer[field] >= units, 'overdrawn balance');
  if (receiver[field] === 0) payer.ram.usage += FIRST_BALANCE;
  payer[field] -= units;
  receiver[field] += units;
}

function pay(state: EosState, name: string, units: number): void {
  const payer = findAccount(state, name);
  check(payer.balance >= units, 'overdrawn balance');
  payer.balance -= units;
}

/** An account must hold the RAM that it fills. */
function checkRam(state: EosState, name: string): void {
  const { quota, usage } = findAccount(state, name).ram;
  if (quota >= usage) return;
  const message = `account ${name} has insufficient ram; needs ${usage} bytes has ${quota} bytes`;
  throw refuse(3080001, 'ram_usage_exceeded', 'Account using more than allotted RAM usage', message);
}

const REFUND_DELAY = 3 * 86_400_000;
const RAM_FEE = 0.005;

const findStake = ({ stakes }: EosState, from: string, to: string): Stake | undefined =>
  stakes.find((entry) => entry.from === from && entry.to === to && !entry.until);

function addStake(state: EosState, added: Stake): void {
  const known = findStake(state, added.from, added.to);
  if (known) Object.assign(known, { cpu: known.cpu + added.cpu, net: known.net + added.net });
  else state.stakes.push(added);
}

const toBytes = (key: string) => Serializer.encode({ object: PublicKey.from(key) }).hexString;

/** The chain takes keys in the order of their bytes, none twice, and no authority that nobody can meet. */
function checkAuthority({ keys, accounts, waits, threshold }: Authority): void {
  const bytes = keys.map(({ key }) => toBytes(key));
  const isSorted = bytes.every((key, index) => index === 0 || key > (bytes[index - 1] ?? ''));
  const weights = [...keys, ...accounts, ...waits].map((part) => Number((part as { weight: number }).weight));
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  if (isSorted && threshold > 0 && total >= threshold) return;
  throw refuse(3050000, 'action_validate_exception', 'Action validate exception', 'Invalid authority');
}

/** Nodes write public keys in their older form. */
function readAuthority(told: unknown): Authority {
  const authority = told as Authority;
  checkAuthority(authority);
  const toLegacy = (key: string) => String(PublicKey.from(key).toLegacyString());
  return { ...authority, keys: authority.keys.map(({ key, weight }) => ({ key: toLegacy(key), weight })) };
}

/** What the actions of the system's contract change. */
const systemActions: Record<string, (state: EosState, data: Data) => void> = {
  buyram(state, { payer = '', receiver = '', quant }) {
    const units = readEos(quant);
    const { ram } = findAccount(state, receiver);
    check(units > 0, 'must purchase a positive amount');
    pay(state, payer, units);
    const { ramMarket } = state;
    const paid = units - Math.ceil(units * RAM_FEE);
    const bytes = Math.floor((ramMarket.bytes * paid) / (ramMarket.eos + paid));
    check(bytes > 0, 'must reserve a positive amount');
    ramMarket.bytes -= bytes;
    ramMarket.eos += paid;
    ram.quota += bytes;
  },
  sellram(state, data) {
    const { account = '' } = data;
    const bytes = Number(data.bytes);
    const seller = findAccount(state, account);
    check(bytes > 0, 'cannot sell negative byte');
    check(seller.ram.quota >= bytes, 'insufficient quota');
    const { ramMarket } = state;
    const units = Math.floor((ramMarket.eos * bytes) / (ramMarket.bytes + bytes));
    check(units > 1, 'token amount received from selling ram is too low');
    ramMarket.bytes += bytes;
    ramMarket.eos -= units;
    seller.ram.quota -= bytes;
    seller.balance += units - Math.ceil(units * RAM_FEE);
  },
  delegatebw(state, data) {
    const { from = '', receiver = '' } = data;
    const [cpu, net] = [readEos(data.stake_cpu_quantity), readEos(data.stake_net_quantity)];
    const isGift = String(data.transfer) === 'true';
    findAccount(state, receiver);
    check(cpu >= 0 && net >= 0 && cpu + net > 0, 'must stake a positive amount');
    check(!isGift || from !== receiver, 'cannot use transfer flag if delegating to self');
    pay(state, from, cpu + net);
    addStake(state, { from: isGift ? receiver : from, to: receiver, cpu, net });
  },
  undelegatebw(state, data) {
    const { from = '', receiver = '' } = data;
    const [cpu, net] = [readEos(data.unstake_cpu_quantity), readEos(data.unstake_net_quantity)];
    check(cpu >= 0 && net >= 0 && cpu + net > 0, 'must unstake a positive amount');
    const known = findStake(state, from, receiver);
    check(known !== undefined && known.net >= net, 'insufficient staked net bandwidth');
    check(known.cpu >= cpu, 'insufficient staked cpu bandwidth');
    known.cpu -= cpu;
    known.net -= net;
    if (known.cpu + known.net === 0) state.stakes.splice(state.stakes.indexOf(known), 1);
    const owner = findAccount(state, from);
    const waiting = owner.refund ?? { cpu: 0, net: 0 };
    // One more unstake lets the earlier ones wait anew.
    owner.refund = { cpu: waiting.cpu + cpu, net: waiting.net + net, time: Date.now() };
  },
  refund(state, { owner = '' }) {
    const account = findAccount(state, owner);
    const { refund } = account;
    check(refund !== undefined, 'refund request not found');
    check(refund.time + REFUND_DELAY <= Date.now(), 'refund is not available yet');
    account.balance += refund.cpu + refund.net;
    account.refund = undefined;
  },
  newaccount(state, data) {
    const { name = '' } = data;
    if (state.accounts.has(name)) {
      const message = `Cannot create account named ${name}, as that name is already taken`;
      throw refuse(3050001, 'account_name_exists_exception', 'Account name already exists', message);
    }
    state.accounts.set(name, makeAccount(readAuthority(data.owner), readAuthority(data.active)));
  },
  updateauth(state, data) {
    const { account = '', permission = '', parent = '' } = data;
    const auth = readAuthority(data.auth);
    const { permissions } = findAccount(state, account);
    const known = permissions.find(({ perm_name }) => perm_name === permission);
    if (known) known.required_auth = auth;
    else permissions.push(makePermission(permission, parent, auth));
  },
};

const addEos = (...quantities: (string | undefined)[]) =>
  toEos(quantities.reduce((sum, quantity) => sum + readEos(quantity), 0));

const movements: Record<string, (data: Data, state: EosState) => Movement> = {
  transfer: ({ from, to, quantity = '' }) => ({ sender: from, receiver: to, quantity }),
  buyram: ({ payer, receiver, quant = '' }) => ({ sender: payer, receiver, quantity: quant }),
  sellram: ({ account }) => ({ sender: account, receiver: 'eosio', quantity: toEos(0) }),
  delegatebw: ({ from, receiver, stake_cpu_quantity: cpu, stake_net_quantity: net }) => ({
    sender: from,
    receiver,
    quantity: addEos(cpu, net),
  }),
  undelegatebw: ({ from, receiver, unstake_cpu_quantity: cpu, unstake_net_quantity: net }) => ({
    sender: from,
    receiver,
    quantity: addEos(cpu, net),
  }),
  refund({ owner = '' }, state) {
    const { cpu = 0, net = 0 } = findAccount(state, owner).refund ?? {};
    return { sender: 'eosio.stake', receiver: owner, quantity: toEos(cpu + net) };
  },
};

/** To be asked before the action is executed. */
export const readMovement = (state: EosState, name: string, data: Data): Movement | undefined =>
  movements[name]?.(data, state);

/** Who must have signed an action of the system's contract, and of the token contracts. */
const ACTORS = ['payer', 'from', 'owner', 'creator', 'account', 'voter'];

export const getActor = (name: string, data: Data): string | undefined =>
  name === 'newaccount' ? data.creator : data[ACTORS.find((field) => field in data) ?? ''];

export function execute(state: EosState, contract: string, name: string, data: Data): void {
  if (isTokenContract(contract)) transfer(state, contract, data);
  else systemActions[name]?.(state, data);
}

/** After the last action: a new account gets its RAM in the same transaction. */
export function checkLimits(state: EosState, accounts: string[]): void {
  for (const name of accounts) checkRam(state, name);
}

import { Refusal } from './service';
import type { State } from './state';

export interface Authority {
  threshold: number;
  keys: { key: string; weight: number }[];
  accounts: unknown[];
  waits: unknown[];
}

export interface Permission {
  perm_name: string;
  parent: string;
  required_auth: Authority;
  linked_actions?: { account: string; action: string }[];
}

/** In units of 0.0001 EOS. */
interface Bandwidth {
  cpu: number;
  net: number;
}

interface Account {
  /** In UTC, without saying so. */
  created: string;
  permissions: Permission[];
  /** In units of 0.0001 EOS. */
  balance: number;
  /** In hundredths of the test token. */
  points: number;
  /** In bytes. */
  ram: { quota: number; usage: number };
  /** What is spent of what the stakes allow, in microseconds and bytes; change it to see how the app warns. */
  used: { cpu: number; net: number };
  /** The stakes that wait for their three days; `time` is that of the request, in milliseconds. */
  refund?: Bandwidth & { time: number };
}

export interface Stake extends Bandwidth {
  from: string;
  to: string;
  /** In milliseconds, for what is only lent for a while. */
  until?: number;
}

/** What an action does to balances, as a history tells it. */
export interface Movement {
  sender?: string;
  receiver?: string;
  quantity: string;
}

interface Action {
  id: number;
  txId: string;
  account: string;
  name: string;
  data: Record<string, string>;
  movement?: Movement;
  blockNumber: number;
  /** In UTC, without saying so. */
  time: string;
}

export interface EosState {
  accounts: Map<string, Account>;
  actions: Action[];
  stakes: Stake[];
  /** The bytes and the units of 0.0001 EOS that the system trades RAM with. */
  ramMarket: { bytes: number; eos: number };
}

const UNITS = 10_000;
/** Microseconds and bytes that a stake of 0.0001 EOS allows. */
const LIMIT_PER_UNIT = 10;
const REFERENCE_ACCOUNT = 'eosio.reserv';

export const toTime = (milliseconds: number) => new Date(milliseconds).toISOString().slice(0, -1);
export const toEos = (units: number) => `${(units / UNITS).toFixed(4)} EOS`;

export const refuse = (code: number, name: string, what: string, message: string) =>
  new Refusal(500, {
    code: 500,
    message: 'Internal Service Error',
    error: { code, name, what, details: [{ message, file: '', line_number: 0, method: '' }] },
  });

export const makePermission = (perm_name: string, parent: string, required_auth: Authority): Permission => ({
  perm_name,
  parent,
  required_auth,
  linked_actions: [],
});

export const toAuthority = (publicKey: string): Authority => ({
  threshold: 1,
  keys: [{ key: publicKey, weight: 1 }],
  accounts: [],
  waits: [],
});

export const makeAccount = (owner: Authority, active: Authority): Account => ({
  created: toTime(Date.now()),
  permissions: [makePermission('active', 'owner', active), makePermission('owner', '', owner)],
  balance: 0,
  points: 0,
  ram: { quota: 0, usage: 3000 },
  used: { cpu: 0, net: 0 },
});

export const makeEosState = (): EosState => ({
  accounts: new Map([[REFERENCE_ACCOUNT, makeAccount(toAuthority(''), toAuthority(''))]]),
  actions: [],
  stakes: [{ from: REFERENCE_ACCOUNT, to: REFERENCE_ACCOUNT, cpu: 1000 * UNITS, net: 1000 * UNITS }],
  ramMarket: { bytes: 100_000_000_000, eos: 5_000_000 * UNITS },
});

/** Makes an account whose permissions are held by the given keys, with a balance in EOS and a little staked. */
export function createEosAccount(
  { eos }: Pick<State, 'eos'>,
  name: string,
  keys: { owner: string; active: string },
  balance = 0,
): Account {
  const account = makeAccount(toAuthority(keys.owner), toAuthority(keys.active));
  account.balance = Math.round(balance * UNITS);
  account.ram.quota = 8192;
  eos.accounts.set(name, account);
  const others = eos.stakes.filter(({ to }) => to !== name);
  eos.stakes = [...others, { from: name, to: name, cpu: UNITS, net: UNITS }];
  return account;
}

export function findAccount({ accounts }: EosState, name: string): Account {
  const account = accounts.get(name);
  if (account) return account;
  const key = 'boost::tuples::tuple<bool, eosio::chain::name>';
  throw refuse(0, 'exception', 'unspecified', `unknown key (${key}): (0 ${name})`);
}

const describeLimit = (weight: number, used: number) => {
  const max = weight * LIMIT_PER_UNIT;
  return { used, available: Math.max(max - used, 0), max };
};

export const describeStake = ({ from, to, cpu, net }: Stake) => ({
  from,
  to,
  net_weight: toEos(net),
  cpu_weight: toEos(cpu),
});

const DAY = 86_400_000;
const LOAN = { cpu: 0.8 * UNITS, net: 0.2 * UNITS, duration: DAY / 3 };

interface LoanQuery {
  account_name: string;
}

/** What the app's backend lends to accounts without charge, once a day. */
export function eosLoans(state: EosState) {
  const canFreeStake = ({ account_name }: LoanQuery) =>
    !state.stakes.some(
      ({ to, until = 0 }) => to === account_name && Date.now() < until - LOAN.duration + DAY,
    );
  return {
    'eos.canFreeStake': canFreeStake,
    'eos.freeStake'(query: LoanQuery) {
      if (!canFreeStake(query)) return 'not_yet';
      const { duration, ...amounts } = LOAN;
      const until = Date.now() + duration;
      state.stakes.push({ from: REFERENCE_ACCOUNT, to: query.account_name, ...amounts, until });
      return 'ok';
    },
  };
}

export function describeAccount(state: EosState, name: string) {
  const { created, permissions, balance, ram, used, refund } = findAccount(state, name);
  const received = state.stakes.filter(({ to, until = Infinity }) => to === name && until > Date.now());
  const own = received.find(({ from }) => from === name);
  const sum = (resource: keyof Bandwidth) => received.reduce((total, stake) => total + stake[resource], 0);
  const [cpu, net] = [sum('cpu'), sum('net')];
  return {
    account_name: name,
    created,
    core_liquid_balance: toEos(balance),
    ram_quota: ram.quota,
    ram_usage: ram.usage,
    cpu_limit: describeLimit(cpu, used.cpu),
    net_limit: describeLimit(net, used.net),
    cpu_weight: cpu,
    net_weight: net,
    permissions,
    total_resources: { owner: name, net_weight: toEos(net), cpu_weight: toEos(cpu), ram_bytes: ram.quota },
    self_delegated_bandwidth: own ? describeStake(own) : null,
    refund_request: refund
      ? {
          owner: name,
          request_time: toTime(refund.time).slice(0, -4),
          net_amount: toEos(refund.net),
          cpu_amount: toEos(refund.cpu),
        }
      : null,
  };
}

/*
 * Plays a Tezos node and its wallet server on accounts held in memory. Forging remembers the
 * operations under the bytes it returns; injection looks them up by those bytes, checks the
 * signature, carries them out and appends them to the sent list, from which the wallet methods
 * read. Bytes must therefore be forged on the same state before they can be injected. Simulation
 * and preapply go through the same execution, but on copied accounts.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { forgeBytesAtLocale } from '@/chains/tezos/forging';
import type { TezosOperation, UnsignedOperation } from '@/chains/tezos/operations';
import { base58check } from '@/native/keyStore/chains/encoding';
import { tezosAddress } from '@/native/keyStore/chains/tezos';
import { countBlocks } from './blocks';
import { emptyChain } from './chain';
import { type MakeService, Refusal } from './service';
import type { State } from './state';

interface Account {
  /** In mutez. */
  balance: number;
  /**
   * The counter last used; the next operation must carry one more.
   */
  counter: number;
  /** The public key, once an operation has told it. */
  manager?: string;
  delegate?: string;
}

/**
 * One entry for each operation, so operations injected together share their hash and time.
 */
interface Sent {
  txHash: string;
  operation: TezosOperation;
  time: string;
}

export interface TezosState {
  accounts: Map<string, Account>;
  /** What forged bytes say. */
  forged: Map<string, TezosOperation[]>;
  /**
   * Oldest first and appended to in place; the position of an entry gives its row id.
   */
  sent: Sent[];
}

const PROTOCOL = 'PsUshuai9QapM5TGj1JpuVGkdxz5GykdnEvS6Rh8SUVrARvZLCY';
const ERRORS = `proto.${PROTOCOL.slice(0, 12)}`;
const CHAIN_ID = 'NetXdQprcVkpaWU';
const FIRST_COUNTER = 1000;
const GAS_USED = 1000;
const BURNED = 64_250;
const FIRST_LEVEL = 4_000_000;
const getLevel = () => FIRST_LEVEL + countBlocks(10_000);

const baker = {
  address: 'tz1WCd2jm4uSt4vntk4vSuUWoZQGhLcDuR9q',
  name: 'Test Baker',
  fee: 0.05,
  freeSpace: '1000000',
};

/**
 * The prefix bytes go before the 32-byte digest, so that the encoded text begins with the
 * characters usual for its kind of hash.
 */
const toHash = (prefix: number[], bytes: Uint8Array) =>
  base58check.encode(Uint8Array.of(...prefix, ...blake2b(bytes, { dkLen: 32 })));

/**
 * Stands in wherever an address has no record. It is shared, so it must not be changed in place;
 * paying spreads it into a new object.
 */
const newAccount: Account = { balance: 0, counter: FIRST_COUNTER };

/**
 * Puts a new object into the map instead of changing the old one, so a reference fetched earlier
 * doesn't see the payment.
 */
function pay(accounts: TezosState['accounts'], address: string, mutez: number): void {
  const account = accounts.get(address) ?? newAccount;
  accounts.set(address, { ...account, balance: account.balance + mutez });
}

/** Gives an address coins out of nothing, in mutez; the first ones make the account. */
export const payTezos = ({ tezos }: Pick<State, 'tezos'>, address: string, mutez: number): void =>
  pay(tezos.accounts, address, mutez);

/** As nodes refuse: a list of errors. */
const refuse = (id: string, fields: object = {}) =>
  new Refusal(500, [{ kind: 'temporary', id: `${ERRORS}.${id}`, ...fields }]);

/** Carries the operations out on the given accounts. */
function run(accounts: TezosState['accounts'], contents: TezosOperation[]): void {
  // Operations take effect in turn, so a reveal makes the key known to a transaction behind it in
  // the same list. The account is fetched anew each time because a payment to oneself replaces its
  // object.
  for (const operation of contents) {
    const { source: contract, counter, fee } = operation;
    const account = accounts.get(contract);
    if (!account) throw refuse('implicit.empty_implicit_contract', { implicit: contract });
    // With the counter at 1000, an operation must carry 1001: 1000 is refused as in the past, 1002
    // as in the future.
    const expected = account.counter + 1;
    if (Number(counter) !== expected) {
      const id = Number(counter) < expected ? 'counter_in_the_past' : 'counter_in_the_future';
      throw refuse(`contract.${id}`, { contract, expected: String(expected), found: counter });
    }
    if (operation.kind === 'reveal') {
      // A key can be revealed once, and other kinds of operation need it revealed beforehand.
      if (account.manager) throw refuse('contract.previously_revealed_key', { contract });
      account.manager = operation.public_key;
    } else if (!account.manager) {
      throw refuse('contract.unrevealed_key', { contract });
    }
    // Must be determined before the payment below, which creates the destination's account.
    const isNew = operation.kind === 'transaction' && !accounts.has(operation.destination);
    const amount = operation.kind === 'transaction' ? Number(operation.amount) : 0;
    // The sender bears the burn for a new account: a fee of 500 and an amount of 1,000,000 to an
    // unknown address cost 1,064,750 mutez.
    const cost = Number(fee) + amount + (isNew ? BURNED : 0);
    if (account.balance < cost) {
      const balance = String(account.balance);
      throw refuse('contract.balance_too_low', { contract, balance, amount: String(cost) });
    }
    // Counter and balance change after the checks, so a refused operation leaves its own account's
    // counter and balance as they were.
    account.counter = expected;
    account.balance -= cost;
    if (operation.kind === 'transaction') pay(accounts, operation.destination, amount);
    if (operation.kind === 'delegation') account.delegate = operation.delegate;
  }
}

/** What would become of the operations. */
function rehearse({ accounts }: TezosState, contents: TezosOperation[]) {
  // Copies each account as well as the map, since execution changes accounts in place and would
  // otherwise charge the real ones. A refusal passes on to the caller.
  run(new Map([...accounts].map(([address, account]) => [address, { ...account }])), contents);
  return {
    contents: contents.map((operation) => ({
      ...operation,
      metadata: {
        balance_updates: [],
        operation_result: { status: 'applied', consumed_milligas: String(GAS_USED * 1000) },
      },
    })),
  };
}

function forge({ forged }: TezosState, operation: UnsignedOperation): string {
  const bytes = forgeBytesAtLocale(operation);
  // Keeps the operations beside their bytes, which spares injection from decoding them.
  forged.set(bytes, operation.contents);
  return bytes;
}

function inject({ accounts, forged, sent }: TezosState, signedBytes: string): string {
  const bytes = hexToBytes(signedBytes);
  // The last 128 hex digits are the 64-byte signature; what stands before must equal the forged
  // text exactly.
  const contents = forged.get(signedBytes.slice(0, -128));
  if (!contents) throw refuse('prevalidation.parse_error');
  const source = contents[0]?.source ?? '';
  const reveal = contents.find((operation) => operation.kind === 'reveal');
  // A first operation brings its key in its own reveal, as the account has none stored yet; later
  // ones rely on the stored key.
  const key = reveal?.public_key ?? accounts.get(source)?.manager;
  if (!key) throw refuse('contract.unrevealed_key', { contract: source });
  // Drops the four prefix bytes of the encoded key and leaves the raw key.
  const publicKey = base58check.decode(key).slice(4);
  // What is signed is the 32-byte digest of a byte 3 followed by the operation without its
  // signature; a signer that leaves out that byte fails the check.
  const message = blake2b(concatBytes(Uint8Array.of(3), bytes.slice(0, -64)), { dkLen: 32 });
  // The key must belong to the source address as well as fit the signature, or another key's valid
  // signature would do.
  if (tezosAddress(publicKey) !== source || !ed25519.verify(bytes.slice(-64), message, publicKey)) {
    throw refuse('operation.invalid_signature');
  }
  // Runs before anything is added to the sent list, so a refusal here leaves no entry behind.
  run(accounts, contents);
  const txHash = toHash([5, 116], bytes);
  const time = new Date().toISOString();
  sent.push(...contents.map((operation) => ({ txHash, operation, time })));
  return txHash;
}

function getHeader() {
  const level = getLevel();
  // Hashes the digits of the level, so the same level gives the same block hash: 4000012 becomes
  // the bytes 4, 0, 0, 0, 0, 1, 2.
  const hash = toHash([1, 52], Uint8Array.from(String(level), Number));
  return { protocol: PROTOCOL, chain_id: CHAIN_ID, hash, level, timestamp: new Date().toISOString() };
}

const HEAD = '/chains/main/blocks/head';

function readContract({ accounts }: TezosState, path: string): unknown {
  // The last part is optional: a path ending in /contracts/tz1abc/counter yields the address and
  // "counter", one without it asks for the whole record.
  const [, address = '', field] = /\/context\/contracts\/(\w+)(?:\/(\w+))?$/.exec(path) ?? [];
  // A key's account is there before anyone has paid it, a contract isn't.
  const account = accounts.get(address) ?? (address.startsWith('tz') ? newAccount : undefined);
  if (!account) throw new Refusal(404, []);
  const { balance, counter, manager = null, delegate } = account;
  // Numbers go out as strings, and the delegate's key is left out when there is none.
  const contract = { balance: String(balance), counter: String(counter), ...(delegate && { delegate }) };
  if (!field) return contract;
  return field === 'manager_key' ? manager : contract[field as keyof typeof contract];
}

export const tezosNode: MakeService = ({ state: { tezos } }) => ({
  get: (path) => (path === `${HEAD}/header` ? getHeader() : readContract(tezos, path)),
  post(path, body) {
    switch (path) {
      case `${HEAD}/helpers/scripts/run_operation`:
        return rehearse(tezos, (body as { operation: UnsignedOperation }).operation.contents);
      case `${HEAD}/helpers/forge/operations`:
        return forge(tezos, body);
      case `${HEAD}/helpers/preapply/operations`:
        // Each element is rehearsed on its own copy of the accounts, so it doesn't see the effects
        // of those before it.
        return (body as UnsignedOperation[]).map(({ contents }) => rehearse(tezos, contents));
      case '/injection/operation':
        return inject(tezos, body);
      default:
        return undefined;
    }
  },
});

/**
 * Kinds that move no coins get an empty receiver and an amount of '0'.
 */
const toEntry = ({ txHash, operation, time }: Sent, position: number) => ({
  rowId: position + 1,
  txHash,
  is_success: true,
  sender: operation.source,
  receiver: operation.kind === 'transaction' ? operation.destination : '',
  amount: operation.kind === 'transaction' ? operation.amount : '0',
  fee: operation.fee,
  nonce: Number(operation.counter),
  burned: '0',
  time,
});

/** The wallet server of Tezos. */
export const tezosWallets: MakeService = (context) => {
  // Holds the very array that injection appends to, so later operations show up; replacing the
  // array in the state would cut this link.
  const { sent } = context.state.tezos;
  // Rows are numbered before filtering and reversing, so an operation keeps its row id in each
  // list while the newest comes first.
  const list = (kind: TezosOperation['kind'], address?: string) =>
    sent
      .map((entry, position) => ({ ...toEntry(entry, position), kind: entry.operation.kind }))
      .filter(
        (entry) => entry.kind === kind && (!address || [entry.sender, entry.receiver].includes(address)),
      )
      .reverse();
  return {
    methods: {
      ...emptyChain(context).methods,
      'wallet.getTxListByAddress': ({ address }: { address: string }) => list('transaction', address),
      'wallet.getTxByHash': (query: { txHash: string }) =>
        list('transaction').filter(({ txHash }) => txHash === query.txHash),
      'wallet.getBakerInfo': ({ address }: { address: string }) => (address === baker.address ? baker : null),
      'wallet.getBakerLists': () => [baker],
      'wallet.getDelegateTxByHash': (query: { txHash: string }) =>
        list('delegation').find(({ txHash }) => txHash === query.txHash) ?? null,
      'wallet.getDelegateTxsListByAddress': ({ address }: { address: string }) => list('delegation', address),
    },
  };
};

/*
 * Plays a Cosmos node and its wallet server over one shared state of accounts and messages. A
 * broadcast decodes the signed bytes, derives the sender from the public key, checks signature,
 * sequence, fee and gas, then moves coins and appends to the history. The REST readers and the
 * wallet methods only read those accounts and messages. payCosmos and payCosmosTogether fill them
 * from outside, and an account has to be paid before it can send.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { cosmosAddress } from '@/native/keyStore/chains/cosmos';
import { createCodec } from '@/native/keyStore/kpx/codec';
import { countBlocks } from './blocks';
import { emptyChain, getFeeGears } from './chain';
import { type MakeService, Refusal } from './service';
import type { State } from './state';

interface Coin {
  denom: string;
  amount: string;
}

/**
 * sequence is the number that the next transaction has to carry; it rises by one with each that
 * passes the checks.
 */
interface Account {
  accountNumber: number;
  sequence: number;
  coins: Map<string, bigint>;
  /** By validator, in uatom. */
  delegations: Map<string, bigint>;
}

interface Party {
  address: string;
  coins: Coin[];
}

/**
 * One entry per message, so a transaction with two messages fills two rows that share a txHash.
 * rowId counts from 1 in the order of arrival and serves as the cursor for paging.
 */
interface Message {
  rowId: number;
  msgType: string;
  value: { amount?: Coin | Coin[]; inputs?: Party[]; outputs?: Party[]; [party: string]: unknown };
  txHash: string;
  status: string;
  fee: string;
  memo: string;
  blockNumber: number;
  timestamp: number;
}

export interface CosmosState {
  accounts: Map<string, Account>;
  messages: Message[];
}

/**
 * The names with a slash are type URLs, so run can decode a message by the typeUrl it carries.
 * Their fields keep snake case because the decoded value goes into the history as it is, where
 * listMessages looks for from_address and to_address.
 */
const { encodeMessage, decodeMessage } = createCodec({
  Any: { typeUrl: 'string', value: 'bytes' },
  Coin: { denom: 'string', amount: 'string' },
  PubKey: { key: 'bytes' },
  SignerInfo: { publicKey: 'Any', modeInfo: 'bytes', sequence: 'uint64' },
  Fee: { amount: ['Coin'], gasLimit: 'uint64' },
  AuthInfo: { signerInfos: ['SignerInfo'], fee: 'Fee' },
  TxBody: { messages: ['Any'], memo: 'string' },
  SignDoc: { bodyBytes: 'bytes', authInfoBytes: 'bytes', chainId: 'string', accountNumber: 'uint64' },
  TxRaw: { bodyBytes: 'bytes', authInfoBytes: 'bytes', signatures: ['bytes'] },
  '/cosmos.bank.v1beta1.MsgSend': { from_address: 'string', to_address: 'string', amount: ['Coin'] },
  '/cosmos.staking.v1beta1.MsgDelegate': {
    delegator_address: 'string',
    validator_address: 'string',
    amount: 'Coin',
  },
});

/** Coins beside ATOM have decimals of their own. */
export const COSMOS_DOLLAR = 'ibc/8E27BA2D5493AF5636760E354E46004562C46AB7EC0CC4C1CA14E9E20E2545B5';
const coins: Record<string, { symbol: string; decimal: number }> = {
  uatom: { symbol: 'ATOM', decimal: 6 },
  [COSMOS_DOLLAR]: { symbol: 'USDT', decimal: 8 },
};

const CHAIN_IDS = ['cosmoshub-4', 'theta-testnet-001'];
const MIN_GAS_PRICE = 0.0025;
/** A payment to a new account takes nearly as much. */
const LEAST_GAS = 110_000;
const FIRST_HEIGHT = 15_000_000;
/**
 * A block every six seconds: a minute after the start the height is 15,000,010.
 */
const getHeight = () => FIRST_HEIGHT + countBlocks(6000);

const notFound = (message: string) => new Refusal(404, { code: 5, message, details: [] });

/** Gives an address coins out of nothing; the first ones make the account. */
export function payCosmos({ cosmos }: State, address: string, amount: bigint, denom = 'uatom'): void {
  // The account number comes from the count of accounts, so the first is 1, and numbers stay
  // unique as long as no account is removed.
  const account = cosmos.accounts.get(address) ?? {
    accountNumber: cosmos.accounts.size + 1,
    sequence: 0,
    coins: new Map(),
    delegations: new Map(),
  };
  account.coins.set(denom, (account.coins.get(denom) ?? 0n) + amount);
  cosmos.accounts.set(address, account);
}

const EXCHANGE = 'cosmos1fl48vsnmsdzcv85q5d2q4z5ajdha8yu34mf0eh';

/** Pays several addresses with one message, as exchanges do. */
export function payCosmosTogether(state: State, amounts: Record<string, bigint>): void {
  // The recipients are credited here, while the exchange is only named as the payer and has
  // nothing taken from it.
  const outputs = Object.entries(amounts).map(([address, amount]) => {
    payCosmos(state, address, amount);
    return { address, coins: [{ denom: 'uatom', amount: String(amount) }] };
  });
  const sum = Object.values(amounts).reduce((total, amount) => total + amount, 0n);
  const inputs = [{ address: EXCHANGE, coins: [{ denom: 'uatom', amount: String(sum) }] }];
  // The hash is made from rowId, so each such payment gets its own.
  const rowId = state.cosmos.messages.length + 1;
  state.cosmos.messages.push({
    rowId,
    msgType: '/cosmos.bank.v1beta1.MsgMultiSend',
    value: { inputs, outputs },
    txHash: bytesToHex(sha256(new TextEncoder().encode(`exchange ${rowId}`))).toUpperCase(),
    status: 'SUCCESS',
    fee: '5000',
    memo: '',
    blockNumber: getHeight(),
    timestamp: Math.floor(Date.now() / 1000),
  });
}

/** Why the chain refuses a transaction, with the code and in the words of its checks. */
class Rejection extends Error {
  constructor(
    readonly code: number,
    message: string,
  ) {
    super(message);
  }
}

/**
 * Throws at the first coin that falls short. A balance equal to the amount is enough and leaves a
 * zero in the map rather than removing the coin.
 */
function take(account: Account, coins: Coin[]): void {
  for (const { denom, amount } of coins) {
    const balance = account.coins.get(denom) ?? 0n;
    if (balance < BigInt(amount)) {
      const text = `spendable balance ${balance}${denom} is smaller than ${amount}${denom}: insufficient funds`;
      throw new Rejection(5, text);
    }
    account.coins.set(denom, balance - BigInt(amount));
  }
}

/** Carries one message out and says how histories tell it. */
function run(state: State, sender: string, account: Account, typeUrl: string, bytes: Uint8Array) {
  if (typeUrl === '/cosmos.bank.v1beta1.MsgSend') {
    const value = decodeMessage(typeUrl, bytes);
    // The coins leave the signer's account in any case; without this check the history could name
    // another payer.
    if (value.from_address !== sender) throw new Rejection(4, 'pubKey does not match signer address');
    take(account, value.amount);
    // An unknown recipient becomes an account here, through payCosmos.
    for (const { denom, amount } of value.amount) payCosmos(state, value.to_address, BigInt(amount), denom);
    return value;
  }
  if (typeUrl === '/cosmos.staking.v1beta1.MsgDelegate') {
    const { amount, ...value } = decodeMessage(typeUrl, bytes);
    if (value.delegator_address !== sender) throw new Rejection(4, 'pubKey does not match signer address');
    // A message without a coin counts as zero, which take lets through and which adds nothing to
    // the stake.
    const coin = amount ?? { denom: '', amount: '0' };
    take(account, [coin]);
    const staked = account.delegations.get(value.validator_address) ?? 0n;
    account.delegations.set(value.validator_address, staked + BigInt(coin.amount));
    return { ...value, amount: coin };
  }
  throw new Rejection(2, `unable to resolve type URL ${typeUrl}: tx parse error`);
}

/**
 * Rebuilds the document that was signed from the raw bytes as they came, since encoding the
 * decoded parts again might give other bytes and so another hash.
 */
function checkSignature(account: Account, publicKey: Uint8Array, sequence: number | bigint, raw: Uint8Array) {
  const { bodyBytes, authInfoBytes, signatures } = decodeMessage('TxRaw', raw);
  // Protobuf leaves a zero out of the bytes, hence undefined in its place.
  const accountNumber = account.accountNumber || undefined;
  const isValid = CHAIN_IDS.some((chainId) => {
    const document = encodeMessage('SignDoc', { bodyBytes, authInfoBytes, chainId, accountNumber });
    // The document is hashed already, and prehash: false keeps the library from hashing it once
    // more. A missing signature counts as invalid.
    return signatures[0] && secp256k1.verify(signatures[0], sha256(document), publicKey, { prehash: false });
  });
  const { sequence: expected } = account;
  // Told ahead of a bad signature when both apply: with 3 expected, a transaction that carries 2
  // gets code 32.
  if (Number(sequence) !== expected) {
    const text = `account sequence mismatch, expected ${expected}, got ${sequence}: incorrect account sequence`;
    throw new Rejection(32, text);
  }
  if (isValid) return;
  const place = `account number (${account.accountNumber}), sequence (${expected}) and chain-id (${CHAIN_IDS[0]})`;
  throw new Rejection(4, `signature verification failed; please verify ${place}: unauthorized`);
}

/**
 * The checks come first and change nothing; from take on, the state changes. A duplicate is looked
 * for before all else, as its old sequence would otherwise bring a mismatch error instead.
 */
function execute(state: State, raw: Uint8Array, txHash: string): void {
  // The node says no more than that.
  if (state.cosmos.messages.some((message) => message.txHash === txHash)) throw new Rejection(19, '');
  const { bodyBytes, authInfoBytes } = decodeMessage('TxRaw', raw);
  const { messages, memo } = decodeMessage('TxBody', bodyBytes);
  const { signerInfos, fee } = decodeMessage('AuthInfo', authInfoBytes);
  const [signer] = signerInfos;
  const publicKey = decodeMessage('PubKey', signer?.publicKey?.value ?? new Uint8Array()).key;
  // The envelope doesn't name the sender: the address follows from the public key.
  const sender = cosmosAddress(publicKey);
  const account = state.cosmos.accounts.get(sender);
  if (!account) throw new Rejection(9, `account ${sender} not found: unknown address`);
  checkSignature(account, publicKey, signer?.sequence ?? 0, raw);

  const paid = fee?.amount ?? [];
  // Rounded up to whole uatom: a gas limit of 200,000 needs 500. Only the first coin of the fee is
  // weighed.
  const required = Math.ceil(Number(fee?.gasLimit) * MIN_GAS_PRICE);
  if (Number(paid[0]?.amount ?? 0) < required) {
    const text = `insufficient fees; got: ${paid[0]?.amount ?? 0}uatom required: ${required}uatom: insufficient fee`;
    throw new Rejection(13, text);
  }
  // A limit of 100,000 with 250uatom passes the fee check but fails here, still before anything is
  // taken.
  if (Number(fee?.gasLimit) < LEAST_GAS) {
    const gas = `gasWanted: ${fee?.gasLimit}, gasUsed: ${LEAST_GAS}`;
    throw new Rejection(11, `out of gas in location: WritePerByte; ${gas}: out of gas`);
  }
  // The fee and the sequence go before the messages, so a payment that fails for lack of coins
  // still costs both, and the next try needs the new sequence.
  take(account, paid);
  account.sequence += 1;
  for (const { typeUrl, value } of messages) {
    // run is called while the entry is being built; if it throws, the message leaves no entry.
    state.cosmos.messages.push({
      rowId: state.cosmos.messages.length + 1,
      msgType: typeUrl,
      value: run(state, sender, account, typeUrl, value),
      txHash,
      status: 'SUCCESS',
      fee: paid[0]?.amount ?? '0',
      memo,
      blockNumber: getHeight(),
      timestamp: Math.floor(Date.now() / 1000),
    });
  }
}

const toCoins = (coins: Map<string, bigint>): Coin[] =>
  [...coins].map(([denom, amount]) => ({ denom, amount: String(amount) }));

/**
 * Refusals by the chain go back inside a normal answer with their code, while other errors, such
 * as bytes that don't decode, are thrown on to the caller.
 */
function broadcast(state: State, { tx_bytes, mode }: { tx_bytes: string; mode: string }) {
  const raw = base64.decode(tx_bytes);
  // Upper case, because readTransaction and the duplicate check compare hashes as plain text.
  const txhash = bytesToHex(sha256(raw)).toUpperCase();
  const answer = { height: '0', txhash, codespace: '', code: 0, raw_log: '', logs: [] };
  try {
    execute(state, raw, txhash);
  } catch (error) {
    if (!(error instanceof Rejection)) throw error;
    // An asynchronous call is answered before the transaction is looked at.
    if (mode !== 'BROADCAST_MODE_ASYNC') {
      return { tx_response: { ...answer, codespace: 'sdk', code: error.code, raw_log: error.message } };
    }
  }
  return { tx_response: answer };
}

function readAccount({ accounts }: CosmosState, address: string) {
  const account = accounts.get(address);
  if (!account)
    throw notFound(`rpc error: code = NotFound desc = account ${address} not found: key not found`);
  const { accountNumber, sequence } = account;
  return {
    account: {
      '@type': '/cosmos.auth.v1beta1.BaseAccount',
      address,
      pub_key: null,
      account_number: String(accountNumber),
      sequence: String(sequence),
    },
  };
}

function readTransaction({ messages }: CosmosState, hash: string) {
  // Rejected transactions leave no message of their own to find. Where several messages share the
  // hash, the first stands for the transaction.
  const message = messages.find(({ txHash }) => txHash === hash);
  if (!message) throw notFound(`tx not found: ${hash}`);
  return { tx_response: { height: String(message.blockNumber), txhash: hash, code: 0, raw_log: '[]' } };
}

/**
 * An unknown address gets an empty list, not an error as in readAccount.
 */
function readDelegations({ accounts }: CosmosState, address: string) {
  const delegations = [...(accounts.get(address)?.delegations ?? [])];
  return {
    delegation_responses: delegations.map(([validator, amount]) => ({
      delegation: { delegator_address: address, validator_address: validator, shares: `${amount}.0` },
      balance: { denom: 'uatom', amount: String(amount) },
    })),
    pagination: { next_key: null, total: String(delegations.length) },
  };
}

/** Coins that come from other chains have no such record. */
function readMetadata(_state: CosmosState, denom: string) {
  const coin = denom.startsWith('ibc/') ? undefined : coins[denom];
  if (!coin) throw notFound(`client metadata for denom ${denom}`);
  const display = coin.symbol.toLowerCase();
  // For uatom this gives uatom with exponent 0 and atom with exponent 6: 1 atom is 1,000,000
  // uatom.
  const denom_units = [
    { denom, exponent: 0, aliases: [] },
    { denom: display, exponent: coin.decimal, aliases: [] },
  ];
  return { metadata: { denom_units, base: denom, display, symbol: coin.symbol } };
}

type Reader = (state: CosmosState, subject: string) => object;

/**
 * Each pattern has to match the whole path, and its group, if it has one, becomes the subject.
 * Denominations use (.+) because those from other chains contain a slash.
 */
const readers: [path: RegExp, read: Reader][] = [
  [/^\/cosmos\/auth\/v1beta1\/accounts\/([^/]+)$/, readAccount],
  [
    /^\/cosmos\/bank\/v1beta1\/balances\/([^/]+)$/,
    ({ accounts }, address) => {
      const balances = toCoins(accounts.get(address)?.coins ?? new Map());
      return { balances, pagination: { next_key: null, total: String(balances.length) } };
    },
  ],
  [/^\/cosmos\/bank\/v1beta1\/denoms_metadata\/(.+)$/, readMetadata],
  [
    /^\/cosmos\/base\/tendermint\/v1beta1\/blocks\/latest$/,
    () => ({ block: { header: { chain_id: CHAIN_IDS[0], height: String(getHeight()) } } }),
  ],
  [/^\/cosmos\/staking\/v1beta1\/delegations\/([^/]+)$/, readDelegations],
  [
    /^\/cosmos\/staking\/v1beta1\/delegators\/([^/]+)\/unbonding_delegations$/,
    () => ({ unbonding_responses: [], pagination: { next_key: null, total: '0' } }),
  ],
  [/^\/cosmos\/distribution\/v1beta1\/delegators\/([^/]+)\/rewards$/, () => ({ rewards: [], total: [] })],
  [/^\/cosmos\/tx\/v1beta1\/txs\/([^/]+)$/, readTransaction],
];

/** The REST interface of a node. */
export const cosmosNode: MakeService = ({ state }) => ({
  get(path) {
    for (const [pattern, read] of readers) {
      const match = pattern.exec(path);
      if (match) return read(state.cosmos, match[1] ?? '');
    }
    return undefined;
  },
  post: (path, body) => (path === '/cosmos/tx/v1beta1/txs' ? broadcast(state, body) : undefined),
});

interface HistoryQuery {
  address: string;
  rowId?: number | null;
  symbols: string[];
  direction?: string;
}

const PAGE_SIZE = 20;

const isParty = (parties: Party[] | undefined, address: string) =>
  Boolean(parties?.some((party) => party.address === address));

/**
 * Outputs are left out because the inputs carry the same coins in total.
 */
const listCoins = ({ amount = [], inputs = [] }: Message['value']) => [
  ...[amount].flat(),
  ...inputs.flatMap((input) => input.coins),
];

/**
 * Gives the newest messages first, 20 at most. With 45 matching rows numbered 1 to 45, the first
 * call gives 45 to 26, and rowId 26 then gives 25 to 6.
 */
function listMessages({ messages }: CosmosState, { address, rowId, symbols, direction }: HistoryQuery) {
  // A payment to oneself counts as sent, so it shows under SEND and not under another direction.
  const isOwn = ({ value }: Message) =>
    [value.from_address, value.delegator_address].includes(address) || isParty(value.inputs, address);
  const isAbout = (message: Message) =>
    isOwn(message) || message.value.to_address === address || isParty(message.value.outputs, address);
  // filter makes a new array, so reverse leaves the shared history in its order.
  return messages
    .filter(isAbout)
    .filter((message) => !direction || isOwn(message) === (direction === 'SEND'))
    .filter(({ value }) => listCoins(value).some(({ denom }) => symbols.includes(denom)))
    .filter((message) => !rowId || message.rowId < rowId)
    .reverse()
    .slice(0, PAGE_SIZE);
}

/** The wallet server of Cosmos. */
export const cosmosWallets: MakeService = (context) => {
  // Held for the life of the service, so the cosmos object may be changed but not replaced in the
  // state.
  const { cosmos } = context.state;
  return {
    methods: {
      ...emptyChain(context).methods,
      'wallet.getTokenListByAddress': (address: string) =>
        toCoins(cosmos.accounts.get(address)?.coins ?? new Map())
          .filter(({ denom }) => Object.hasOwn(coins, denom))
          .map(({ denom, amount }) => ({
            address: denom,
            name: coins[denom]?.symbol,
            ...coins[denom],
            balance: amount,
            logo: `${context.url}/images/${coins[denom]?.symbol}.svg`,
          })),
      'wallet.getFeeGears': () => getFeeGears(['0.1', '0.025', '0.01']),
      'wallet.getMsgListByAddress': (query: HistoryQuery) => listMessages(cosmos, query),
      'wallet.getMsgByHash': ({ txHash }: { txHash: string }) =>
        cosmos.messages.find((message) => message.txHash === txHash) ?? null,
    },
  };
};

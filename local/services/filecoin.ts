/*
 * Answers for a Filecoin node and its wallet server from accounts and messages kept in memory,
 * which both services share. A pushed message is checked, stored as waiting and, unless the state
 * is paused, carried out at once; the wallet server lists it from then on. While it waits, a
 * message of the same sender and nonce with a sufficiently higher premium can replace it, and the
 * old one then points to the new one. Amounts are bigint attoFIL in the accounts and decimal
 * strings in answers.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { concatBytes } from '@noble/hashes/utils.js';
import { base32nopad, base64 } from '@scure/base';
import type { Message } from 'iso-filecoin/message';
import { filecoinAddress } from '@/native/keyStore/chains/filecoin';
import { countBlocks } from './blocks';
import { filecoin as emptyFilecoin } from './chain';
import { type MakeService, ServiceError } from './service';
import type { State } from './state';

type LotusMessage = Parameters<typeof Message.fromLotus>[0];

/** Chain libraries that only load as modules. */
const loadLibraries = async () => ({
  ...(await import('iso-filecoin/message')),
  ...(await import('iso-filecoin/utils')),
  ...(await import('@ipld/dag-cbor')),
});

interface Sent {
  cid: string;
  message: LotusMessage;
  height: number;
  time: number;
  /** No block holds it yet. */
  isWaiting?: boolean;
  /** The id of the message that has taken its place. */
  replacedBy?: string;
}

export interface FilecoinState {
  /** In attoFIL. */
  accounts: Map<string, { balance: bigint; nonce: number }>;
  /**
   * In the order of arrival, which is also the order in which they are carried out.
   */
  messages: Sent[];
  /** While it is set no block takes a message. */
  isPaused?: boolean;
}

const BASE_FEE = 100n;
const GAS_USED = 1_500_000;
const FIRST_HEIGHT = 3_500_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(30_000);

/** Gives an address attoFIL out of nothing; the first ones make the account. */
export function payFilecoin({ filecoin }: Pick<State, 'filecoin'>, address: string, amount: bigint): void {
  // Puts a new object in the map, so an account fetched earlier is out of date after this.
  const { balance = 0n, nonce = 0 } = filecoin.accounts.get(address) ?? {};
  filecoin.accounts.set(address, { balance: balance + amount, nonce });
}

/**
 * Returns the stored account itself, so that changes to it count; an address without an account
 * makes it throw.
 */
function findActor({ accounts }: FilecoinState, address: string) {
  const account = accounts.get(address);
  if (account) return account;
  throw new ServiceError(
    `resolution lookup failed (${address}): resolve address ${address}: actor not found`,
    1,
  );
}

/** Recovers the sender of a signature by a secp256k1 key, the only kind that is checked here. */
function isSignedBySender(message: Message, { Type, Data }: { Type: number; Data: string }): boolean {
  const signature = base64.decode(Data);
  if (Type !== 1 || signature.length !== 65) return false;
  // The signed digest is blake2b with 32 bytes over the message's CID, not over the message
  // itself. Whatever key comes out, its address must equal the sender.
  const publicKey = secp256k1.Signature.fromBytes(signature.slice(0, 64))
    .addRecoveryBit(signature[64] ?? 0)
    .recoverPublicKey(blake2b(message.cidBytes(), { dkLen: 32 }))
    .toBytes(true);
  const network = message.from.startsWith('t') ? 'TESTNET' : 'MAINNET';
  return filecoinAddress(publicKey, 'SECP256k1', network) === message.from;
}

interface SignedMessage {
  Message: LotusMessage;
  Signature: { Type: number; Data: string };
}

/** Carries out what waits and hasn't been replaced. */
export function takeMessages(state: Pick<State, 'filecoin'>): void {
  for (const sent of state.filecoin.messages) {
    // A replaced message keeps isWaiting, so both marks have to be looked at.
    if (!sent.isWaiting || sent.replacedBy) continue;
    const { From, To, Value, GasPremium } = sent.message;
    const account = findActor(state.filecoin, From);
    // With a premium of 100 the gas costs (100 + 100) × 1500000 = 300000000 attoFIL. The sender
    // pays before the receiver is credited, as payFilecoin puts a new object in the map; in the
    // other order a transfer to oneself would lose the debit.
    account.balance -= BigInt(Value) + (BASE_FEE + BigInt(GasPremium)) * BigInt(GAS_USED);
    account.nonce += 1;
    payFilecoin(state, To, BigInt(Value));
    sent.isWaiting = false;
  }
}

/** The waiting message with the same nonce: another one has to pay a quarter more to take its place. */
function findRival({ messages }: FilecoinState, { From, Nonce, GasPremium }: LotusMessage): Sent | undefined {
  const rival = messages.find(
    ({ isWaiting, replacedBy, message }) =>
      isWaiting && !replacedBy && message.From === From && message.Nonce === Nonce,
  );
  if (!rival) return undefined;
  const held = BigInt(rival.message.GasPremium);
  // A held premium of 100 asks for 126, one of 101 for 127: the division drops the fraction, and
  // the 1 added makes it strictly more than a quarter.
  const least = (held * 5n) / 4n + 1n;
  if (BigInt(GasPremium) >= least) return rival;
  const advice = `increase GasPremium to ${least} from ${held} to trigger replace by fee`;
  const reason = `message from ${From} with nonce ${Nonce} already in mpool, ${advice}`;
  throw new ServiceError(`mpool push: ${reason}: replace by fee has too low GasPremium`, 1);
}

async function push(state: State, { Message: sent, Signature: signature }: SignedMessage) {
  // Runs before the message is built; the values come from JSON, where the declared types are not
  // enforced.
  if (typeof sent.Nonce !== 'number' || typeof sent.GasLimit !== 'number') {
    throw new ServiceError('json: cannot unmarshal string into Go struct field Message.Nonce of type uint64');
  }
  const { Message, lotusCid, decode, encode } = await loadLibraries();
  const message = Message.fromLotus({ ...sent, Params: sent.Params ?? '' });
  if (!isSignedBySender(message, signature)) {
    throw new ServiceError('mpool push: secp256k1 signature verification failed', 1);
  }
  const account = findActor(state.filecoin, sent.From);
  if (sent.Nonce < account.nonce) {
    throw new ServiceError(
      `mpool push: minimum expected nonce is ${account.nonce}: message nonce too low`,
      1,
    );
  }
  const amount = BigInt(sent.Value);
  // Reserves the full cap and limit: with a cap of 200 and a limit of 1500000 it is the amount and
  // 300000000 attoFIL more.
  const needed = amount + BigInt(sent.GasFeeCap) * BigInt(sent.GasLimit);
  if (account.balance < needed) {
    const reason = `required ${needed}, balance ${account.balance}: not enough funds to execute transaction`;
    throw new ServiceError(`mpool push: not enough funds including pending messages, ${reason}`, 1);
  }
  // The last of the checks: none of them has changed the state, so a message refused up to here
  // leaves no trace.
  const rival = findRival(state.filecoin, sent);

  const bytes = concatBytes(Uint8Array.of(signature.Type), base64.decode(signature.Data));
  // The serialized message is decoded first so that CBOR holds it as a nested list rather than as
  // a byte string; the CID covers both the message and the signature.
  const signed = lotusCid(encode([decode(message.serialize()), bytes]));
  // The leading b is the multibase mark of lower-case base32 without padding.
  const cid = `b${base32nopad.encode(signed).toLowerCase()}`;
  if (rival) rival.replacedBy = cid;
  const place = { height: getHeight(), time: Math.floor(Date.now() / 1000) };
  state.filecoin.messages.push({ cid, message: sent, ...place, isWaiting: true });
  // While paused, the message stays waiting until takeMessages is called.
  if (!state.filecoin.isPaused) takeMessages(state);
  return { '/': cid };
}

/** Of a replaced message nodes tell what has become of its replacement. */
function findLast(state: FilecoinState, cid: string): Sent {
  // If A was replaced by B and B by C, asking for A gives C.
  const sent = findMessage(state, cid);
  return sent.replacedBy ? findLast(state, sent.replacedBy) : sent;
}

function findMessage({ messages }: FilecoinState, cid: string): Sent {
  const sent = messages.find((message) => message.cid === cid);
  if (!sent) throw new ServiceError(`blockstore: block not found: ipld: could not find ${cid}`, 1);
  return sent;
}

export const filecoinNode: MakeService = ({ state }) => {
  const { filecoin } = state;
  return {
    methods: {
      'Filecoin.ChainHead': () => ({ Cids: [], Blocks: [], Height: getHeight() }),
      'Filecoin.WalletBalance': (address: string) => String(filecoin.accounts.get(address)?.balance ?? 0n),
      'Filecoin.StateGetActor'(address: string) {
        const { balance, nonce } = findActor(filecoin, address);
        return { Code: {}, Head: {}, Nonce: nonce, Balance: String(balance) };
      },
      'Filecoin.ChainGetMessage': ({ '/': cid }: { '/': string }) => ({
        ...findMessage(filecoin, cid).message,
        CID: { '/': cid },
      }),
      'Filecoin.StateSearchMsg'({ '/': cid }: { '/': string }) {
        const { height, isWaiting, cid: found } = findLast(filecoin, cid);
        // Null tells that the message is in no block yet. The CID in the answer below is that of
        // the last replacement, which may differ from the one asked for.
        if (isWaiting) return null;
        return {
          Message: { '/': found },
          Receipt: { ExitCode: 0, Return: null, GasUsed: GAS_USED },
          Height: height,
        };
      },
      'Filecoin.GasEstimateFeeCap': () => String(BASE_FEE * 2n),
      'Filecoin.GasEstimateGasLimit'({ From, Value }: { From: string; Value: string }) {
        const { balance } = findActor(filecoin, From);
        if (balance >= BigInt(Value)) return GAS_USED;
        const reason = `actor balance less than needed: ${balance} < ${Value}`;
        throw new ServiceError(`CallWithGas failed: fatal error: ${reason}`, 1);
      },
      'Filecoin.MpoolPush': (signed: SignedMessage) => push(state, signed),
    },
  };
};

const toEntry = ({ cid, message, height, time }: Sent, position: number) => ({
  blocks: [{ baseFee: String(BASE_FEE), timestamp: time, height }],
  cid,
  from: message.From,
  to: message.To,
  value: message.Value,
  gasFeeCap: message.GasFeeCap,
  gasPremium: message.GasPremium,
  gasLimit: message.GasLimit,
  gasUsed: GAS_USED,
  exit: 0,
  nonce: message.Nonce,
  rowId: position + 1,
});

/** The wallet server of Filecoin. */
export const filecoinWallets: MakeService = (context) => {
  const { filecoin } = context.state;
  // Filtered before it is mapped, so rowId counts from 1 through the messages carried out, oldest
  // first.
  const listEntries = () => filecoin.messages.filter(({ isWaiting }) => !isWaiting).map(toEntry);
  return {
    methods: {
      ...emptyFilecoin(context).methods,
      'wallet.getTxListByAddress': ({ addresses }: { addresses: string[] }) =>
        listEntries()
          .filter(({ from, to }) => addresses.includes(from) || addresses.includes(to))
          .reverse(),
      'wallet.getTxByHash': ({ cid }: { cid: string }) =>
        listEntries().find((entry) => entry.cid === cid) ?? null,
      'wallet.getConfiguration': () => ({ maxFee: String(10n ** 17n) }),
    },
  };
};

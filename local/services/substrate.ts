/*
 * Encodes, accepts and lists transfers on Kusama and Polkadot. The assembly service turns a
 * payload into the bytes to sign and then joins them with the signature; the node takes the result
 * in `submit`, rebuilds the signed bytes, checks the signature and moves the coins. The wallet
 * server reads the same accounts and transfers, so a payment shows at once. Encoder and decoder
 * have to agree on the layout byte by byte, because a single difference makes the signature fail.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { blake2b } from '@noble/hashes/blake2.js';
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { verify } from '@scure/sr25519';
import { decodeSS58 } from '@/base/addresses/addressCodecs';
import { ADDRESS_KUSAMA, ADDRESS_POLKADOT } from '@/base/constants';
import { toLittleEndian } from '@/base/format/bytes';
import { type Payload, toCompact } from '@/chains/substrate/payload';
import { substrateAddress } from '@/native/keyStore/chains/substrate';
import { countBlocks } from './blocks';
import { emptyChain } from './chain';
import { type MakeService, Refusal, ServiceError } from './service';
import type { State } from './state';

type Chain = 'KUSAMA' | 'POLKADOT';

/**
 * Amounts are in the coin's smallest unit. `free` doesn't include `reserved`, so the two add up to
 * what the account owns.
 */
interface Account {
  free: bigint;
  /** What a stake or another deposit holds. */
  reserved: bigint;
  nonce: number;
}

/**
 * A payment that failed in its block is kept as well: its amount didn't move, but its fee was
 * taken.
 */
interface Transfer {
  chain: Chain;
  txHash: string;
  /** Public keys in hexadecimal. */
  from: string;
  to: string;
  amount: bigint;
  /**
   * Includes the tip.
   */
  fee: bigint;
  status: 'SUCCESS' | 'FAILED';
  height: number;
  /**
   * In seconds, with a fraction.
   */
  time: number;
}

export interface SubstrateState {
  /** By chain and public key. */
  accounts: Map<string, Account>;
  /**
   * Oldest first; `listTransfers` numbers its rows by this order.
   */
  transfers: Transfer[];
}

/**
 * The node checks signatures against these numbers, whatever the payload said, so a payload made
 * for another version is refused as badly signed.
 */
const runtime = { specVersion: 9430, transactionVersion: 24 };
/** Both coins live on their Asset Hubs. */
const chains = {
  KUSAMA: {
    coin: ADDRESS_KUSAMA,
    deposit: 333_333_333n,
    fee: 52_666_674n,
    firstHeight: 20_000_000,
    genesisHash: '0x48239ef607d7928874027a43a67689209727dfb3d3dc5e5b03a39bdc2eda771a',
  },
  POLKADOT: {
    coin: ADDRESS_POLKADOT,
    deposit: 10_000_000_000n,
    fee: 158_000_000n,
    firstHeight: 18_000_000,
    genesisHash: '0x68d56f15f85d3136970ec16946040bc1752654e906147f7e43e9d539d7c3de2f',
  },
};

/** The numbers that a chain gives its calls, by the hash of its first block. */
const pallets: Record<string, { balances: number; proxy: number }> = {
  [chains.KUSAMA.genesisHash]: { balances: 10, proxy: 42 },
  [chains.POLKADOT.genesisHash]: { balances: 10, proxy: 42 },
  '0xb0a8d493285c2df73290dfb7e61f870f17b41801197a149ca93654499ea3dafe': { balances: 4, proxy: 30 },
  '0x91b171bb158e2d3848fa23a9f1c25182fb8e20313b2c1eb49219da7a70ce90c3': { balances: 5, proxy: 29 },
};
/**
 * Decides how the extra part ends: in two zero bytes on a hub, in one elsewhere. `submit` reads
 * two, as both of its chains are hubs.
 */
const isHub = (genesisHash: string) =>
  Object.values(chains).some((chain) => chain.genesisHash === genesisHash);
/**
 * The same call has other numbers on another chain, so an unknown first block is refused and not
 * guessed at.
 */
function getPallets(genesisHash: string) {
  const known = pallets[genesisHash];
  if (!known) throw new Refusal(400, { message: `no chain begins with ${genesisHash}` });
  return known;
}

const TRANSFER_ALLOW_DEATH = 0;
const TRANSFER_KEEP_ALIVE = 3;
const ADD_PROXY = 1;
const getHeight = (chain: Chain) => chains[chain].firstHeight + countBlocks(6000);
/**
 * Puts the height into the hash, so that no blocks need to be stored and `chain_getBlock` can read
 * it back. On Kusama, height 20,000,000 gives 0x48, zeros and then 1312d00.
 */
const toBlockHash = (chain: Chain, height: number) =>
  height === 0
    ? chains[chain].genesisHash
    : `${chains[chain].genesisHash.slice(0, 4)}${height.toString(16).padStart(62, '0')}`;

/**
 * An unknown account is stored with zeros on first sight, even by a mere query, so that callers
 * can change the returned object in place.
 */
function findAccount({ accounts }: SubstrateState, chain: Chain, publicKey: string): Account {
  const id = `${chain} ${publicKey}`;
  const account = accounts.get(id) ?? { free: 0n, reserved: 0n, nonce: 0 };
  accounts.set(id, account);
  return account;
}

/**
 * Drops the network's prefix. One key has the same bytes on both chains, which is why the
 * account's id names the chain as well.
 */
const toPublicKey = (address: string) => bytesToHex(decodeSS58(address));

/** Gives an address coins out of nothing. */
export function paySubstrate(
  { substrate }: Pick<State, 'substrate'>,
  chain: Chain,
  address: string,
  amount: bigint,
) {
  findAccount(substrate, chain, toPublicKey(address)).free += amount;
}

/** Has a deposit hold a part of what the address owns. */
export function reserveSubstrate(
  { substrate }: Pick<State, 'substrate'>,
  chain: Chain,
  address: string,
  amount: bigint,
) {
  // Moves the amount from one part to the other, so the total stays the same.
  const account = findAccount(substrate, chain, toPublicKey(address));
  account.free -= amount;
  account.reserved += amount;
}

const uint32 = (value: number | string) => toLittleEndian(BigInt(value), 4);
const fromHex = (text: string) => hexToBytes(text.replace(/^0x/, ''));

/** A period that is a power of two, in four bits, and the block's place in it. */
function encodeEra(era: Payload['era']): Uint8Array {
  // Text is an era that has been encoded already.
  if (typeof era === 'string') return fromHex(era);
  const exponent = Math.ceil(Math.log2(era.period));
  const period = 2 ** exponent;
  // A period of 50 becomes 64, with exponent 6. Block 1000 has place 40 in it, which gives 5 | 40
  // << 4 = 645, or the bytes 85 02. The place has twelve bits, enough for periods up to 4096.
  return toLittleEndian(BigInt((exponent - 1) | ((Number(era.current) % period) << 4)), 2);
}

function encodeCall(payload: Payload): Uint8Array {
  if ('method' in payload) return fromHex(payload.method);
  const { balances } = getPallets(payload.genesisHash);
  const receiver = decodeSS58(payload.to);
  // The last zero says that a plain public key of 32 bytes follows. `submit` and `decodeMethod`
  // count on this head of three bytes.
  const call = Uint8Array.of(balances, TRANSFER_ALLOW_DEATH, 0);
  return concatBytes(call, receiver, toCompact(BigInt(payload.amount)));
}

/** No proof of the chain's description goes along, and on a hub no other asset pays the fee. */
const encodeExtra = ({ era, nonce, tip, genesisHash }: Payload) =>
  concatBytes(
    encodeEra(era),
    toCompact(BigInt(nonce)),
    toCompact(BigInt(tip || 0)),
    new Uint8Array(isHub(genesisHash) ? 2 : 1),
  );

/**
 * Here the call comes before the extra part, while the finished extrinsic has them the other way
 * round. The versions and hashes are signed but not sent, so the node has to fill in its own.
 */
const toRawData = (payload: Payload) =>
  concatBytes(
    encodeCall(payload),
    encodeExtra(payload),
    uint32(payload.specVersion),
    uint32(payload.transactionVersion),
    fromHex(payload.genesisHash),
    fromHex(payload.blockHash),
    Uint8Array.of(0),
  );

function assemble({ sign, payload }: { sign: string; payload: Payload }): string {
  // 0x84 means format 4 with a signature, and the zero a plain public key. `sign` has to begin
  // with the byte for its kind, since `submit` reads one byte before the 64 of the signature.
  const signer = concatBytes(Uint8Array.of(0x84, 0), decodeSS58(payload.address), fromHex(sign));
  const extrinsic = concatBytes(signer, encodeExtra(payload), encodeCall(payload));
  // The length counts what follows it, not itself.
  return `0x${bytesToHex(concatBytes(toCompact(BigInt(extrinsic.length)), extrinsic))}`;
}

interface CallQuery {
  method: string;
  chainType: Chain;
  genesisHash: string;
}

/** Reads a call as the chain does that it is for. */
function decodeMethod({ method, chainType, genesisHash }: CallQuery) {
  const { balances, proxy } = getPallets(genesisHash);
  const [pallet, call] = fromHex(method);
  // The 0x and the three bytes of the head take 8 characters, and the key the next 64. A proxy's
  // delegate stands in the same place as a receiver.
  const receiver = substrateAddress(fromHex(method.slice(8, 72)), chainType);
  const describe = (sectionName: string, methodName: string, args: object) => ({
    method: { sectionName, methodName, meta: { args: Object.keys(args).map((name) => ({ name })) } },
    args,
  });
  if (pallet === proxy && call === ADD_PROXY) {
    return describe('proxy', 'addProxy', { delegate: receiver, proxyType: 'Any', delay: '0' });
  }
  const isTransfer = call === TRANSFER_ALLOW_DEATH || call === TRANSFER_KEEP_ALIVE;
  if (pallet !== balances || !isTransfer) {
    const message = `findMetaCall: Unable to find Call with index ${method.slice(0, 6)}/[${pallet},${call}]`;
    throw new Refusal(500, { message });
  }
  // The amount begins after the head of 3 bytes and the key of 32.
  const value = String(reader(fromHex(method).slice(35)).compact());
  const name = call === TRANSFER_KEEP_ALIVE ? 'transferKeepAlive' : 'transferAllowDeath';
  return describe('balances', name, { dest: receiver, value });
}

/** The service that encodes what the app wants to sign and send. */
export const substrateAssembly: MakeService = () => ({
  post(path, body: { payload: Payload; sign: string } & CallQuery) {
    switch (path) {
      case '/api/v1/substrate/payloadToRaw':
        return { rawData: `0x${bytesToHex(toRawData(body.payload))}` };
      case '/api/v1/substrate/assembleSignature':
        return { signedTx: assemble(body) };
      case '/api/v1/substrate/paymentInfo':
        return { weight: 145_570_000, class: 'Normal', partialFee: String(chains[body.chainType].fee) };
      case '/api/v1/substrate/decodeMethod':
        return { decodedData: decodeMethod(body), genesisHash: body.genesisHash };
      default:
        return undefined;
    }
  },
});

/**
 * Reads bytes from front to back. The position is shared by all its methods, so they have to be
 * called in the order of the layout.
 */
function reader(bytes: Uint8Array) {
  let position = 0;
  const take = (length: number) => {
    position += length;
    return bytes.slice(position - length, position);
  };
  // Little-endian. `take` returns a copy, so reversing it leaves the source as it is; no bytes at
  // all count as zero.
  const integer = (length: number) => BigInt(`0x${bytesToHex(take(length).reverse()) || '0'}`);
  return {
    take,
    rest: () => bytes.slice(position),
    compact() {
      const first = bytes[position] ?? 0;
      // The two low bits tell the size, and the value stands above them: the bytes 15 01 are 277,
      // and 277 >> 2 is 69.
      if ((first & 3) !== 3) return integer([1, 2, 4][first & 3] ?? 1) >> 2n;
      // In this mode the first byte holds the count of bytes less four: 07 announces five, as for
      // 10,000,000,000.
      position += 1;
      return integer((first >> 2) + 4);
    },
  };
}

/**
 * The message is the same for all refusals; the reason travels in the error's data.
 */
const refuse = (reason: string, code = 1010) => new ServiceError('Invalid Transaction', code, reason);

/** The hash of the block at which the era began, which the signature covers. */
function findEraHash(chain: Chain, era: Uint8Array): string {
  const code = (era[0] ?? 0) | ((era[1] ?? 0) << 8);
  const period = 2 ** ((code & 15) + 1);
  const phase = code >> 4;
  // Finds the latest block with the era's place. For period 64 and place 40, height 20,000,000
  // leads to 19,999,976. Once the next such block is reached the hash changes, and an older
  // signature no longer fits.
  return toBlockHash(chain, Math.floor((getHeight(chain) - phase) / period) * period + phase);
}

/**
 * All refusals come before the first change to a balance or nonce, so a refused extrinsic costs
 * nothing. After that the fee is due, even if the payment itself fails.
 */
function submit(state: SubstrateState, chain: Chain, extrinsic: string): string {
  const bytes = fromHex(extrinsic);
  const input = reader(bytes);
  // Skips the length, then the format and the kind of address, as `assemble` wrote them.
  input.compact();
  input.take(2);
  const signer = input.take(32);
  const [isSr25519] = input.take(1);
  const signature = input.take(64);
  // Kept so that the extra part can be cut out below exactly as it was sent, without encoding it
  // again.
  const start = input.rest();
  const era = input.take(start[0] === 0 ? 1 : 2);
  const nonce = input.compact();
  const tip = input.compact();
  const [asset, mode] = input.take(2);
  const call = input.rest();
  const extra = start.slice(0, start.length - call.length);
  const signed = concatBytes(
    ...[call, extra, uint32(runtime.specVersion), uint32(runtime.transactionVersion)],
    ...[toBlockHash(chain, 0), findEraHash(chain, era)].map(fromHex),
    Uint8Array.of(0),
  );
  // The two libraries take their arguments in different orders.
  const isValid = isSr25519 ? verify(signed, signature, signer) : ed25519.verify(signature, signed, signer);
  if (!isValid || asset || mode) throw refuse('Transaction has a bad signature');

  const account = findAccount(state, chain, bytesToHex(signer));
  // The nonce grows with each accepted extrinsic, so sending the same one again ends here.
  if (nonce < account.nonce) throw refuse('Transaction is outdated');
  const transfer = reader(call);
  const [pallet, operation] = transfer.take(3);
  const isKeptAlive = operation === TRANSFER_KEEP_ALIVE;
  const { balances } = getPallets(toBlockHash(chain, 0));
  if (pallet !== balances || !(isKeptAlive || operation === TRANSFER_ALLOW_DEATH))
    throw refuse('Transaction call is not expected');
  const to = bytesToHex(transfer.take(32));
  const amount = transfer.compact();
  const fee = chains[chain].fee + tip;
  // A reserve doesn't help to pay: the free part alone has to cover amount, fee and tip.
  if (account.free < amount + fee) {
    throw refuse('Inability to pay some fees (e.g. account balance too low)');
  }
  account.nonce += 1;
  account.free -= fee;
  // On Kusama, 1,000,000,000 less the fee leaves 947,333,326. Sending 700,000,000 would leave
  // 247,333,326, below the deposit of 333,333,333: the account is emptied and the rest is lost, or
  // with keep-alive the payment fails.
  const isRemoved = account.free - amount < chains[chain].deposit;
  // An account with a reserve can't be removed: its payment fails in the block, and has cost its fee.
  const isPaid = !isRemoved || (account.reserved === 0n && !isKeptAlive);
  if (isPaid) {
    // With all that is left.
    account.free = isRemoved ? 0n : account.free - amount;
    // Has to follow the sender's new balance: in a payment to oneself both are the same object,
    // and the amount comes back.
    findAccount(state, chain, to).free += amount;
  }
  // Covers the bytes as they were sent, with their length. A failed payment gets its hash too, and
  // the list tells its status.
  const txHash = `0x${bytesToHex(blake2b(bytes, { dkLen: 32 }))}`;
  const place = { height: getHeight(chain), time: Date.now() / 1000 };
  const status = isPaid ? 'SUCCESS' : 'FAILED';
  state.transfers.push({ chain, txHash, from: bytesToHex(signer), to, amount, fee, status, ...place });
  return txHash;
}

export const substrateNode =
  (chain: Chain): MakeService =>
  ({ state: { substrate } }) => ({
    methods: {
      // Reads the height from the digits after the first byte of the hash; null asks for the
      // current block.
      chain_getBlock: (hash: string | null) => ({
        block: {
          header: { number: `0x${(hash ? Number(`0x${hash.slice(4)}`) : getHeight(chain)).toString(16)}` },
        },
      }),
      chain_getBlockHash: (height: number | string | null) =>
        toBlockHash(chain, Number(height ?? getHeight(chain))),
      payment_queryInfo: () => ({ class: 'normal', partialFee: String(chains[chain].fee) }),
      // Counts an extrinsic as soon as `submit` has accepted it; a new address starts at 0.
      account_nextIndex: (address: string) => findAccount(substrate, chain, toPublicKey(address)).nonce,
      state_getRuntimeVersion: () => ({ specName: chain.toLowerCase(), ...runtime }),
      author_submitExtrinsic: (extrinsic: string) => submit(substrate, chain, extrinsic),
    },
  });

interface Query {
  addresses: string[];
}

/**
 * Uses the first address alone. Rows are numbered before the list is turned to newest first, so a
 * transfer keeps its `rowId` when others follow. A payment to oneself appears once, as sent.
 */
function listTransfers({ transfers }: SubstrateState, chain: Chain, { addresses: [address = ''] }: Query) {
  const own = toPublicKey(address);
  return transfers
    .filter((transfer) => transfer.chain === chain && [transfer.from, transfer.to].includes(own))
    .map(({ txHash, from, to, amount, fee, status, height, time }, position) => ({
      rowId: position + 1,
      eventIndex: 0,
      txHash,
      contractAddress: chains[chain].coin,
      direction: from === own ? 'SEND' : 'RECEIVE',
      counterparty: substrateAddress(hexToBytes(from === own ? to : from), chain),
      amount: String(amount),
      fee: String(fee),
      status,
      blockNumber: height,
      timestamp: time,
    }))
    .reverse();
}

/** The wallet server of Kusama or Polkadot. */
export const substrateWallets =
  (chain: Chain): MakeService =>
  (context) => {
    const { substrate } = context.state;
    // The general methods are spread first, so that those below replace any of the same name.
    return {
      methods: {
        ...emptyChain(context).methods,
        'wallet.getPulledBlockNumber': () => getHeight(chain),
        'wallet.getBalance'({ addresses: [address = ''] }: Query) {
          // The available balance is the whole free part, with no fee or deposit taken off.
          const { free, reserved } = findAccount(substrate, chain, toPublicKey(address));
          const freeBalance = String(free);
          return { freeBalance, reservedBalance: String(reserved), availableBalance: freeBalance };
        },
        'wallet.getTxListByAddress': (query: Query) => listTransfers(substrate, chain, query),
        'wallet.getTxByHash': ({ txHash, ...query }: Query & { txHash: string }) =>
          listTransfers(substrate, chain, query).find((transfer) => transfer.txHash === txHash) ?? null,
        'wallet.checkLatestVersion': ({ specVersion }: { specVersion: number }) =>
          specVersion === runtime.specVersion,
        'wallet.getExistentialDeposit': () => String(chains[chain].deposit),
      },
    };
  };

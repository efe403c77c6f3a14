/*
 * Plays a node and a wallet server over one shared state of live cells and past transactions.
 * Cells enter it through payNervos or as outputs of a sent transaction. Sending converts the
 * node's form, hashes it, finds the cells to spend, then checks signatures and capacities; the
 * state changes only after these checks have passed. The wallet methods read the same cells and
 * history, so a transaction shows in balances and lists as soon as it is accepted.
 */
import {
  blake2b,
  blake160,
  cellOccupied,
  getTransactionSize,
  PERSONAL,
  rawTransactionToHash,
} from '@nervosnetwork/ckb-sdk-utils';
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { ADDRESS_CKB } from '@/base/constants';
import { fromNodeForm, toNodeForm } from '@/chains/nervos/nodeForm';
import { addressToScript, type OutPoint, type Script, scriptToShortAddress } from '@/chains/nervos/scripts';
import { hashTransaction, type NodeTransaction } from '@/chains/nervos/transaction';
import { countBlocks } from './blocks';
import { emptyChain, getFeeGears } from './chain';
import { type MakeService, ServiceError } from './service';
import type { State } from './state';

/**
 * A live cell, identified by hash and index together. The index is a number here but a hex string
 * in transactions, so lookups convert it first.
 */
interface Cell {
  txHash: string;
  index: number;
  /** In shannons. */
  capacity: bigint;
  lock: Script;
  type?: Script | null;
}

/**
 * A record of an accepted transaction. Sender and receiver are taken from the first input and the
 * first output alone.
 */
interface Sent {
  txHash: string;
  transaction: NodeTransaction;
  /** What the locks of sender and receiver were given: their key hashes. */
  from: string;
  to: string;
  fee: bigint;
  height: number;
  time: number;
}

export interface NervosState {
  cells: Cell[];
  sent: Sent[];
  /** The transactions that made cells out of nothing, by hash. */
  given: Map<string, NodeTransaction>;
}

const SHANNONS = 100_000_000n;
const MIN_FEE_RATE = 1000;
const FIRST_HEIGHT = 12_000_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(10_000);
/**
 * The hash is just the height in hex, padded to 64 digits, so get_block can read the number back
 * out of it: 12,000,000 ends in b71b00.
 */
const toBlockHash = (height: number) => `0x${height.toString(16).padStart(64, '0')}`;
const toHex = (value: number | bigint) => `0x${value.toString(16)}`;

/** Gives an address a cell out of nothing. */
export function payNervos(
  { nervos }: Pick<State, 'nervos'>,
  address: string,
  ckb: number,
  type?: Script,
): void {
  // Rounding comes first because BigInt throws on a fraction; 61.5 CKB become 6,150,000,000
  // shannons.
  const capacity = BigInt(Math.round(ckb * 1e8));
  const lock = addressToScript(address);
  // The made-up input counts the earlier gifts, so two equal payments to one address still hash
  // differently. Otherwise the second would replace the first in the map and both cells would
  // share one out point.
  const transaction: NodeTransaction = {
    ...{ version: '0x0', cellDeps: [], headerDeps: [], outputsData: ['0x'], witnesses: [] },
    inputs: [{ previousOutput: { txHash: toBlockHash(nervos.given.size), index: '0x0' }, since: '0x0' }],
    outputs: [{ capacity: toHex(capacity), lock, type }],
  };
  const txHash = hashTransaction(transaction);
  nervos.given.set(txHash, transaction);
  nervos.cells.push({ txHash, index: 0, capacity, lock, type });
}

const unverified = (reason: string) =>
  new ServiceError(`TransactionFailedToVerify: Verification failed ${reason}`, -302);

/**
 * Only looks the cells up, in the order of the inputs, and leaves the state alone; an out point
 * that is not live, because it was spent or never existed, throws. Later checks rely on each cell
 * standing at its input's position.
 */
function takeCells({ cells }: NervosState, { inputs }: NodeTransaction): Cell[] {
  return inputs.map(({ previousOutput: { txHash, index } }) => {
    const cell = cells.find((live) => live.txHash === txHash && live.index === Number(index));
    if (cell) return cell;
    // The index follows the hash as eight hex digits, so index 1 reads 00000001.
    const outPoint = `OutPoint(${txHash}${Number(index).toString(16).padStart(8, '0')})`;
    throw new ServiceError(`TransactionFailedToResolve: Resolve failed Unknown(${outPoint})`, -301);
  });
}

/** The signature stands in the first witness of the inputs under one lock, after 20 bytes of lengths. */
function checkSignatures(txHash: string, { witnesses }: NodeTransaction, spent: Cell[]): void {
  // Inputs under the same key hash share one signature, so each distinct hash is checked once.
  const locks = [...new Set(spent.map(({ lock }) => lock.args))];
  for (const args of locks) {
    // Takes the witnesses at the positions of this lock's inputs, and also those beyond the last
    // input. With two inputs under different locks and three witnesses, the first lock covers
    // witnesses 0 and 2. The bytes are fresh arrays, so blanking them below leaves the transaction
    // intact.
    const group = witnesses
      .filter((_, position) => position >= spent.length || spent[position]?.lock.args === args)
      .map((witness) => hexToBytes(witness.slice(2)));
    const position = spent.findIndex(({ lock }) => lock.args === args);
    // Bytes 20 to 84 are the 65 of the signature. The slice copies them, and must do so before the
    // next step zeroes the originals. A missing witness gives an empty signature, which fails the
    // length test.
    const signature = group[0]?.slice(20, 85) ?? new Uint8Array();
    // The signed message covers the witness with the signature's place blank, since a signature
    // can't cover itself.
    group[0]?.fill(0, 20, 85);
    const hasher = blake2b(32, null, null, PERSONAL).update(hexToBytes(txHash.slice(2)));
    for (const witness of group) {
      // Each witness is hashed after its own length, written as eight bytes.
      const length = new Uint8Array(BigUint64Array.of(BigInt(witness.length)).buffer);
      hasher.update(concatBytes(length, witness));
    }
    const message = hasher.digest('hex') as string;
    // The length is tested first, so that the library parses only 64 bytes plus a recovery byte.
    // The public key recovered from them, compressed and hashed, must equal the lock's arguments
    // without their 0x.
    const isValid =
      signature.length === 65 &&
      blake160(
        secp256k1.Signature.fromBytes(signature.slice(0, 64))
          .addRecoveryBit(signature[64] ?? 0)
          .recoverPublicKey(hexToBytes(message))
          .toBytes(true),
        'hex',
      ) === args.slice(2);
    if (isValid) continue;
    const cause =
      'ValidationFailure: see error code -31 on page https://nervosnetwork.github.io/ckb-script-error-codes';
    throw unverified(`Script(TransactionScriptError { source: Inputs[${position}].Lock, cause: ${cause} })`);
  }
}

/**
 * Returns the fee in shannons, or throws. Each output must hold at least one CKB per byte that its
 * cell occupies: 61 bytes need 6,100,000,000 shannons.
 */
function checkCapacities({ outputs }: NodeTransaction, spent: Cell[], size: number): bigint {
  outputs.forEach((output, position) => {
    if (
      BigInt(output.capacity) >=
      BigInt(cellOccupied(output as Parameters<typeof cellOccupied>[0])) * SHANNONS
    )
      return;
    throw unverified(`Transaction(InsufficientCellCapacity(Outputs[${position}]))`);
  });
  const paid = spent.reduce((total, { capacity }) => total + capacity, 0n);
  const kept = outputs.reduce((total, { capacity }) => total + BigInt(capacity), 0n);
  // Tested before the subtraction, so that overspending gets its own error and not a complaint
  // about a negative fee.
  if (kept > paid) throw unverified('Transaction(OutputsSumOverflow)');
  const fee = paid - kept;
  // At 1000 shannons per 1000 bytes the least fee equals the size: 485 bytes need 485 shannons. A
  // fraction would be rounded up.
  const least = Math.ceil((size * MIN_FEE_RATE) / 1000);
  if (fee >= BigInt(least)) return fee;
  const reason = `so the transaction fee should be ${least} shannons at least, but only got ${fee}`;
  throw new ServiceError(
    `PoolRejectedTransactionByMinFeeRate: The min fee rate is ${MIN_FEE_RATE}, ${reason}`,
    -1104,
  );
}

function sendTransaction(nervos: NervosState, sentForm: object): string {
  const transaction = fromNodeForm<NodeTransaction>(sentForm);
  const sdkForm = transaction as Parameters<typeof getTransactionSize>[0];
  const txHash = rawTransactionToHash(sdkForm);
  const spent = takeCells(nervos, transaction);
  checkSignatures(txHash, transaction, spent);
  const fee = checkCapacities(transaction, spent, getTransactionSize(sdkForm));

  const made = transaction.outputs.map(
    ({ capacity, lock, type }, index): Cell => ({ txHash, index, capacity: BigInt(capacity), lock, type }),
  );
  // Compares objects by identity, which works because takeCells returns the very entries of this
  // list. The list is replaced, not changed in place, so readers must fetch it from the state each
  // time.
  nervos.cells = [...nervos.cells.filter((cell) => !spent.includes(cell)), ...made];
  const from = spent[0]?.lock.args ?? '';
  // The first output counts as the payment, here and in the history's amounts, so change belongs
  // after it.
  const to = transaction.outputs[0]?.lock.args ?? '';
  nervos.sent.push({ txHash, transaction, from, to, fee, height: getHeight(), time: Date.now() / 1000 });
  return txHash;
}

export const nervosNode: MakeService = ({ state: { nervos } }) => ({
  methods: {
    get_tip_block_number: () => toHex(getHeight()),
    get_block: (hash: string) => ({ header: { hash, number: toHex(BigInt(hash)) }, transactions: [] }),
    get_transaction(hash: string) {
      const sent = nervos.sent.find(({ txHash }) => txHash === hash);
      // Transactions that made cells out of nothing have no height of their own and are reported
      // in the first block.
      const transaction = sent?.transaction ?? nervos.given.get(hash);
      if (!transaction) return { transaction: null, tx_status: { status: 'unknown', block_hash: null } };
      return {
        transaction: { ...(toNodeForm(transaction) as object), hash },
        tx_status: { status: 'committed', block_hash: toBlockHash(sent?.height ?? FIRST_HEIGHT) },
      };
    },
    get_live_cell(outPoint: object) {
      const { txHash, index } = fromNodeForm<OutPoint>(outPoint);
      const cell = nervos.cells.find((live) => live.txHash === txHash && live.index === Number(index));
      if (!cell) return { cell: null, status: 'unknown' };
      const { capacity, lock, type = null } = cell;
      return { cell: { output: toNodeForm({ capacity: toHex(capacity), lock, type }) }, status: 'live' };
    },
    /** The live cells under a lock whose arguments begin so. */
    get_cells: ({ script }: { script: Script }, _order: string, limit: string) => ({
      objects: nervos.cells
        .filter(({ lock }) => lock.args.startsWith(script.args))
        .slice(0, Number(limit))
        .map(({ txHash, index }) => ({ out_point: toNodeForm({ txHash, index: toHex(index) }) })),
    }),
    send_transaction: (transaction: object) => sendTransaction(nervos, transaction),
  },
});

interface Account {
  addresses: string[];
}

const listCells = ({ cells }: NervosState, { addresses: [address = ''] }: Account) =>
  cells.filter(({ lock }) => lock.args === addressToScript(address).args);

/**
 * Lists what the address sent or received, newest first. Rows are numbered before the reversal, so
 * three transactions show as 3, 2, 1 and keep their numbers when a fourth arrives. A payment to
 * oneself counts as sent.
 */
function listSent({ sent }: NervosState, { addresses: [address = ''] }: Account) {
  const { args } = addressToScript(address);
  return sent
    .filter(({ from, to }) => [from, to].includes(args))
    .map(({ txHash, transaction, from, to, fee, height, time }, position) => ({
      rowId: position + 1,
      txHash,
      contractAddress: ADDRESS_CKB,
      direction: from === args ? 'SEND' : 'RECEIVE',
      counterparty: scriptToShortAddress({ args: from === args ? to : from }, address.startsWith('ckb')),
      amount: String(BigInt(transaction.outputs[0]?.capacity ?? 0)),
      fee: String(fee),
      status: 'SUCCESS',
      blockNumber: height,
      timestamp: time,
    }))
    .reverse();
}

/** In bytes; an output for the change comes on top. */
const BASE_SIZE = 425;
/**
 * The estimate assumes that all the account's cells are spent: three give 425 + 180 = 605 bytes,
 * and none counts as one, giving 485.
 */
const SIZE_PER_INPUT = 60;

/** The wallet server of Nervos. It knows an account's first address alone. */
export const nervosWallets: MakeService = (context) => {
  const { nervos } = context.state;
  return {
    methods: {
      ...emptyChain(context).methods,
      'wallet.getBalance'(account: Account) {
        // Sums leave as decimal strings because JSON can't carry a bigint.
        const sum = (cells: Cell[]) => String(cells.reduce((total, { capacity }) => total + capacity, 0n));
        // Cells with a type script count as locked, so their capacity stays out of the available
        // balance.
        const cells = listCells(nervos, account);
        return {
          available: sum(cells.filter(({ type }) => !type)),
          locked: sum(cells.filter(({ type }) => type)),
        };
      },
      'wallet.getAllUnspent': (account: Account) => ({
        unspents: listCells(nervos, account).map(({ capacity, type, ...cell }) => ({
          ...cell,
          capacity: String(capacity),
          derivedPath: '0/0',
          ...(type && { type }),
        })),
      }),
      'wallet.getFeeGears': () => getFeeGears(['3000', '2000', String(MIN_FEE_RATE)]),
      'wallet.getFeeSize': (account: Account) =>
        BASE_SIZE + SIZE_PER_INPUT * Math.max(1, listCells(nervos, account).length),
      'wallet.getTxListByAddress': (account: Account) => listSent(nervos, account),
      'wallet.getTxByHash': ({ txHash, ...account }: Account & { txHash: string }) =>
        listSent(nervos, account).find((sent) => sent.txHash === txHash) ?? null,
    },
  };
};

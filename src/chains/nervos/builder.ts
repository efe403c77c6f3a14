import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { addressToScript, type OutPoint, type Script, systemScripts } from '@/chains/nervos/scripts';
import {
  DepType,
  hashTransaction,
  type Transaction,
  toHexNumber,
  toSdkTxWithoutHash,
} from '@/chains/nervos/transaction';
import type { CkbTxInput } from '@/native/keyStore/chains/types';
import type { Amount } from '@/store/models/types';
import { getNetwork } from '@/store/wallets/derivations';

/** The smallest capacity of a cell that a key guards, in shannons. */
export const MIN_CELL_CAPACITY = '6100000000';

/** The bytes that a change cell adds to a transaction. */
export const CHANGE_OUTPUT_SIZE = 101;
export const CHANGE_OUTPUT_DATA_SIZE = 8;

export const TransactionStatus = { Pending: 'pending', Success: 'success', Failed: 'failed' } as const;
export type TransactionStatus = (typeof TransactionStatus)[keyof typeof TransactionStatus];

/** A live cell as the wallet server lists it. */
export interface Cell {
  txHash: string;
  index: string | number;
  capacity: Amount;
  lock: Script;
  /** Of cells that hold more than coins; these are never spent for their coins. */
  type?: Script | null;
  derivedPath: string;
}

const CKB_DECIMALS = 8;
/** Rates are for so many bytes. */
const RATE_SIZE = 1000;

export const ckbToShannons = (ckb: Numeric): BigNumber => toBN(ckb).shiftedBy(CKB_DECIMALS);
export const shannonsToCkb = (shannons: Numeric): BigNumber => toBN(shannons).shiftedBy(-CKB_DECIMALS);

/** In CKB, for a rate in shannons per 1000 bytes. */
export const formatFee = (rate: Numeric, size: Numeric): string =>
  shannonsToCkb(toBN(size).div(RATE_SIZE).times(toBN(rate))).toFixed(CKB_DECIMALS);

/** In whole shannons. */
export const calcFee = (size: Numeric, rate: Numeric): number =>
  ckbToShannons(formatFee(rate, size)).toNumber();

/** Fees in sign parameters are in thousandths of a shannon. */
export const calcNFTFee = (inputCapacity: Numeric, outputCapacity: Numeric): number =>
  toBN(inputCapacity).minus(toBN(outputCapacity)).times(RATE_SIZE).toNumber();

export const formatNFTFee = (fee: Numeric): string =>
  shannonsToCkb(toBN(fee).div(RATE_SIZE)).toFixed(CKB_DECIMALS);

const bytesOf = ({ args }: Script) => 32 + 1 + (args.length - 2) / 2;

/** What a cell must hold at least to exist, in CKB: one for each of its bytes. */
export const cellOccupied = ({
  lock,
  type,
}: {
  capacity: Numeric;
  lock: Script;
  type?: Script | null;
}): number => 8 + bytesOf(lock) + (type ? bytesOf(type) : 0);

/** Where nodes find the code that checks signatures of the address's lock. */
function getLockCode(address: string): OutPoint {
  const { codeHash } = addressToScript(address);
  const script = systemScripts.find((known) => known.codeHash === codeHash);
  const outPoint = getNetwork() === 'TESTNET' ? script?.testnetOutPoint : script?.mainnetOutPoint;
  if (!outPoint) throw new Error('invalid_address');
  return outPoint;
}

const toInput = ({ txHash, index, lock, capacity, derivedPath }: Cell): Transaction['inputs'][number] => ({
  previousOutput: { txHash, index: toHexNumber(index) },
  since: '0',
  lock,
  capacity,
  derivedPath,
});

/** Takes the smallest cells first, until they pay for all with nothing left or with enough for a change cell. */
function collectCells(cells: Cell[], amount: BigNumber, rate: Numeric, size: Numeric) {
  const fee = toBN(calcFee(size, rate));
  const feeWithChange = toBN(calcFee(toBN(size).plus(CHANGE_OUTPUT_SIZE + CHANGE_OUTPUT_DATA_SIZE), rate));
  const smallestFirst = cells
    .filter(({ type }) => !type)
    .sort((one, other) => toBN(one.capacity).comparedTo(toBN(other.capacity)) ?? 0);

  const inputs: Transaction['inputs'] = [];
  let rest = amount.plus(fee).negated();
  for (const cell of smallestFirst) {
    inputs.push(toInput(cell));
    rest = rest.plus(toBN(cell.capacity));
    if (rest.isZero()) return { inputs, fee, change: undefined };
    const change = rest.plus(fee).minus(feeWithChange);
    if (change.isGreaterThanOrEqualTo(MIN_CELL_CAPACITY)) return { inputs, fee: feeWithChange, change };
  }
  throw new Error(rest.isGreaterThan(0) ? 'capacity_not_enough_for_change' : 'insufficient_balance');
}

/** Pays the outputs from the cells. Size and rate give the fee; the change address is the sender's. */
export function generateTx(
  cells: Cell[],
  outputs: { address: string; capacity: Numeric }[],
  changeAddress: string,
  size: Numeric = 0,
  rate: Numeric = 0,
): Transaction {
  const depGroup = { outPoint: getLockCode(changeAddress), depType: DepType.DepGroup };
  const toOutput = (address: string, capacity: BigNumber) => ({
    capacity: capacity.toFixed(),
    data: '0x',
    lock: addressToScript(address),
  });

  const paid = outputs.map(({ address, capacity }) => {
    const shannons = toBN(capacity);
    if (!shannons.isGreaterThanOrEqualTo(MIN_CELL_CAPACITY)) throw new Error('insufficient_balance');
    return toOutput(address, shannons);
  });
  const amount = paid.reduce((total, { capacity }) => total.plus(capacity), toBN(0));
  const { inputs, fee, change } = collectCells(cells, amount, rate, size);
  const allOutputs = change ? [...paid, toOutput(changeAddress, change)] : paid;

  return {
    version: '0',
    cellDeps: [depGroup],
    headerDeps: [],
    inputs,
    outputs: allOutputs,
    outputsData: allOutputs.map(() => '0x'),
    witnesses: [],
    fee: fee.toFixed(),
  };
}

/** What the key store needs to sign the transaction. */
export function generateKpxInput(transaction: Transaction): CkbTxInput {
  const inputs = transaction.inputs.map(({ previousOutput: { txHash, index }, since }) => ({
    previousOutput: { txHash, index: Number(index) },
    since,
  }));
  return {
    inputs,
    cachedCells: transaction.inputs.map(({ capacity, lock, type, derivedPath }, position) => ({
      capacity,
      lock,
      ...(type && { type }),
      derivedPath,
      outPoint: inputs[position]?.previousOutput,
    })),
    witnesses: inputs.map(() => ({ lock: '0x', inputType: '0x', outputType: '0x' })),
    txHash: hashTransaction(toSdkTxWithoutHash(transaction)),
  };
}

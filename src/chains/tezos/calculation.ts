import { isBigNumber, type Numeric, toBN } from '@/base/math';
import { storage } from '@/base/storage';
import { TezosConstants } from '@/chains/tezos/constants';
import type {
  DelegationOperation,
  RevealOperation,
  TezosOperation,
  TransactionOperation,
} from '@/chains/tezos/operations';

const { TEZOS_API_STATUS, TEZOS_COUNTER, TEZOS_DEFAULT_TRANSFER, TEZOS_OPERATION_KIND } = TezosConstants;

interface OperationResult {
  status?: string;
  consumed_gas?: string;
  consumed_milligas?: string;
}

/** An operation as a node answers it after it has run it. */
export interface RunOperation {
  kind: string;
  metadata?: {
    operation_result?: OperationResult;
    internal_operation_results?: { result?: OperationResult }[];
  };
}

/** Milligas is whole gas and more: newer nodes give nothing else. */
function getConsumedGas(result: OperationResult | undefined): number {
  const milligas = Number(result?.consumed_milligas);
  return milligas ? milligas / 1000 : Number(result?.consumed_gas ?? 0);
}

export const isApplied = ({ metadata }: RunOperation): boolean =>
  metadata?.operation_result?.status === TEZOS_API_STATUS.APPLIED;

/** The fee that the run transactions need, which also serves as their gas limit; not a number without any. */
export function makeAverageGas(contents: RunOperation[]): number {
  const amounts = contents
    .filter((content) => content.kind === TEZOS_OPERATION_KIND.TRANSACTION && isApplied(content))
    .map(({ metadata }) =>
      [
        metadata?.operation_result,
        ...(metadata?.internal_operation_results ?? []).map(({ result }) => result),
      ]
        .map(getConsumedGas)
        .reduce((total, gas) => total + gas, TEZOS_DEFAULT_TRANSFER.EXTRA_GAS),
    );
  const average = Math.ceil(amounts.reduce((total, gas) => total + gas, 0) / amounts.length);
  const hasReveal = contents.some(({ kind }) => kind === TEZOS_OPERATION_KIND.REVEAL);
  return (
    TEZOS_DEFAULT_TRANSFER.MINIMAL_FEE + average + (hasReveal ? TEZOS_DEFAULT_TRANSFER.GAS_LIMIT_REVEAL : 0)
  );
}

export const getMaxFeeForUnknowAddress = (): number =>
  TEZOS_DEFAULT_TRANSFER.GAS_LIMIT_REVEAL +
  TEZOS_DEFAULT_TRANSFER.GAS_LIMIT +
  TEZOS_DEFAULT_TRANSFER.EXTRA_GAS +
  TEZOS_DEFAULT_TRANSFER.EXTRA_GAS_MAX_LEVEL;

/** The numbers of an account's next operations, when the chain has counted up to the given one. */
export function makeOperationCounter(counter: Numeric, hasReveal: boolean): { reveal: string; main: string } {
  const next = toBN(counter).plus(1);
  return { reveal: next.toFixed(), main: next.plus(hasReveal ? 1 : 0).toFixed() };
}

const withReveal = <Main extends TezosOperation>(
  makeMain: (counter: string) => Main,
  { source, counter }: { source: string; counter: string },
  manager: string | null | undefined,
  publicKey: string,
): TezosOperation[] => {
  const counters = makeOperationCounter(counter, !manager);
  const reveal: RevealOperation = {
    counter: counters.reveal,
    kind: TEZOS_OPERATION_KIND.REVEAL,
    source,
    fee: '0',
    gas_limit: String(TEZOS_DEFAULT_TRANSFER.GAS_LIMIT_REVEAL),
    storage_limit: '0',
    public_key: publicKey,
  };
  const main = makeMain(counters.main);
  return manager ? [main] : [reveal, main];
};

const defaultLimits = {
  fee: String(TEZOS_DEFAULT_TRANSFER.FEE + TEZOS_DEFAULT_TRANSFER.MINIMAL_FEE),
  gas_limit: String(TEZOS_DEFAULT_TRANSFER.GAS_LIMIT),
  storage_limit: String(TEZOS_DEFAULT_TRANSFER.STORAGE_LIMIT),
};

/** A transfer without receiver and amount; the manager is the public key that the chain knows already. */
export const getDefaultOperation = (
  account: { source: string; counter: string },
  manager: string | null | undefined,
  publicKey: string,
): TezosOperation[] =>
  withReveal(
    (counter): TransactionOperation => ({
      counter,
      destination: '',
      source: account.source,
      kind: TEZOS_OPERATION_KIND.TRANSACTION,
      amount: String(TEZOS_DEFAULT_TRANSFER.AMOUNT),
      ...defaultLimits,
    }),
    account,
    manager,
    publicKey,
  );

/** Without a baker, the delegation is withdrawn. */
export const getDelegateOperation = (
  { delegate, ...account }: { source: string; delegate?: string; counter: string },
  manager: string | null | undefined,
  publicKey: string,
): TezosOperation[] =>
  withReveal(
    (counter): DelegationOperation => ({
      counter,
      source: account.source,
      kind: TEZOS_OPERATION_KIND.DELEGATION,
      ...defaultLimits,
      ...(delegate && { delegate }),
    }),
    account,
    manager,
    publicKey,
  );

const isTransaction = (operation: TezosOperation): operation is TransactionOperation =>
  operation.kind === TEZOS_OPERATION_KIND.TRANSACTION;
const isDelegation = (operation: TezosOperation): operation is DelegationOperation =>
  operation.kind === TEZOS_OPERATION_KIND.DELEGATION;

export const operationsIncludeDelegation = (operations: TezosOperation[]): boolean =>
  operations.some(isDelegation);
export const getTransactionFromOperations = (operations: TezosOperation[]): TransactionOperation | null =>
  operations.find(isTransaction) ?? null;
export const getDelegationFromOperations = (operations: TezosOperation[]): DelegationOperation | null =>
  operations.find(isDelegation) ?? null;
export const getAddressFromOperations = (operations: TezosOperation[]): string | undefined =>
  operations.find(({ source }) => source)?.source;

export type OperationPatch = {
  [Field in 'fee' | 'amount' | 'gas_limit' | 'storage_limit' | 'counter']?: Numeric;
} & { destination?: string; delegate?: string };

/** The given gas limit never counts beside a fee: the two are one number. */
function toFields({ fee, ...patch }: OperationPatch): Partial<TransactionOperation> {
  const fields = fee === undefined || fee === null || fee === '' ? patch : { ...patch, fee, gas_limit: fee };
  return Object.fromEntries(
    Object.entries(fields).map(([name, value]) => [
      name,
      typeof value === 'number' || isBigNumber(value) ? toBN(value).toFixed() : value,
    ]),
  );
}

const mergeInto =
  (isTarget: (operation: TezosOperation) => boolean) =>
  (operations: TezosOperation[], patch: OperationPatch): TezosOperation[] => {
    const fields = toFields(patch);
    return operations.map((operation) =>
      isTarget(operation) ? ({ ...operation, ...fields } as TezosOperation) : operation,
    );
  };

export const mergeDataToTransactionOperations = mergeInto(isTransaction);
export const mergeDataToDelegateOperations = mergeInto(isDelegation);

const { TEZOS_USER_COUNTER } = storage.KEYS;
const COUNTER_TIME = 'TEZOS_USER_COUNTER_TIME';
/** A node forgets an operation that no block has taken for so long, in milliseconds. */
const COUNTER_LIFETIME = 2 * 60 * 60 * 1000;

/** Remembers the last operation that the app has sent. */
export async function setCounterToStorage(counter: Numeric, source: string): Promise<number> {
  await storage.setItem(COUNTER_TIME, String(Date.now()));
  await storage.setItem(TEZOS_USER_COUNTER, `${source}${TEZOS_COUNTER.SEPARATOR}${counter}`);
  return Number(counter);
}

export const resetCounterToStorage = (): Promise<void> => storage.setItem(TEZOS_USER_COUNTER, '');

async function isCounterOutdated(): Promise<boolean> {
  const time = Number(await storage.getItem(COUNTER_TIME));
  if (time) return Date.now() - time > COUNTER_LIFETIME;
  // An older version has left the counter without a time.
  await storage.setItem(COUNTER_TIME, String(Date.now()));
  return false;
}

/** Whether the account's last operation still waits for a block; after a reveal, two of them wait together. */
export async function currentCounterNotUpdated(nodeCounter: Numeric, address: string): Promise<boolean> {
  const [source, counter] = ((await storage.getItem(TEZOS_USER_COUNTER)) ?? '').split(
    TEZOS_COUNTER.SEPARATOR,
  );
  const waiting = Number(counter) - Number(nodeCounter);
  return source === address && (waiting === 1 || waiting === 2) && !(await isCounterOutdated());
}

/** Numbers the operations anew, unless an earlier one of the account still waits. */
export async function updateCounter(
  operations: TezosOperation[],
  nodeCounter: Numeric,
  address: string,
): Promise<TezosOperation[]> {
  if (await currentCounterNotUpdated(nodeCounter, address)) throw new Error(TEZOS_COUNTER.ERROR_MESSAGE);
  const hasReveal = operations.some(({ kind }) => kind === TEZOS_OPERATION_KIND.REVEAL);
  const counters = makeOperationCounter(nodeCounter, hasReveal);
  const isMain = operationsIncludeDelegation(operations) ? isDelegation : isTransaction;
  return operations.map((operation) => {
    if (operation.kind === TEZOS_OPERATION_KIND.REVEAL) return { ...operation, counter: counters.reveal };
    return isMain(operation) ? { ...operation, counter: counters.main } : operation;
  });
}

/** In seconds, as a decimal text; the empty text for one that is no date. */
export function pipeISOToUnixUniversalTime(date: string): string {
  const time = toBN(Date.parse(date)).div(1000);
  return time.isNaN() ? '' : time.toFixed();
}

export const TezosCalculation = {
  makeAverageGas,
  makeOperationCounter,
  getDefaultOperation,
  getDelegateOperation,
  operationsIncludeDelegation,
  getTransactionFromOperations,
  getDelegationFromOperations,
  mergeDataToTransactionOperations,
  getAddressFromOperations,
  setCounterToStorage,
  resetCounterToStorage,
  currentCounterNotUpdated,
  updateCounter,
  getMaxFeeForUnknowAddress,
  pipeISOToUnixUniversalTime,
};

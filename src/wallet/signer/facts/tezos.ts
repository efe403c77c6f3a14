import { toBN } from '@/base/math';
import { type ParsedBatch, type ParsedOperation, parseOperations } from '@/chains/tezos/parsing';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import { type Deed, type Facts, formatAmount, type Operation } from './facts';

const names = { reveal: 'tezos_reveal', transaction: 'transfer', delegation: 'delegation' };

function describe(operation: ParsedOperation): Operation {
  const { kind, amount, destination, delegate, entrypoint, parameters, fee } = operation;
  const coin = getChainCoin('TEZOS');
  const toText = (mutez: string) => `${formatAmount(coin, mutez)} ${coin.symbol}`;
  const rows: [string, string | undefined][] = [
    ['amount', amount && toText(amount)],
    ['payee_address', destination],
    ['tezos_delegation_address', delegate],
    ['method', entrypoint],
    ['data', parameters],
    ['miner_fee', toText(fee)],
  ];
  const isEnd = kind === 'delegation' && !delegate;
  return {
    name: isEnd ? 'msg_undelegate' : names[kind],
    rows: rows.filter((row): row is [string, string] => Boolean(row[1])),
  };
}

function readOperation(parsed: ParsedOperation): Deed {
  const { kind, amount = '0', destination = '', entrypoint } = parsed;
  const operation = describe(parsed);
  if (kind !== 'transaction' || (entrypoint && toBN(amount).isZero())) {
    return { kind: 'action', ...operation, ...(destination && { contract: destination }) };
  }
  return { kind: 'payment', operation, asset: getChainCoin('TEZOS'), amount, to: destination };
}

function readBatch(bytes: string): ParsedBatch {
  try {
    return parseOperations(bytes);
  } catch {
    return { operations: [], rest: bytes };
  }
}

export function readTezos({ input }: SealedTransactionOf<'TEZOS'>): Facts {
  const { operations, rest } = readBatch(input.rawData);
  const fee = operations.reduce((total, operation) => total.plus(operation.fee), toBN(0)).toFixed();
  return {
    deeds: [...operations.map(readOperation), ...(rest ? [{ kind: 'blind', data: rest } as const] : [])],
    fee: { amount: fee, asset: getChainCoin('TEZOS') },
  };
}

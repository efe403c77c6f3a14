import { toBN } from '@/base/math';
import { type ParsedOperation, parseOperations } from '@/chains/tezos/parsing';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getChainCoin } from './coins';
import type { Deed, Facts } from './facts';

function readOperation({ kind, amount = '0', destination = '', ...operation }: ParsedOperation): Deed[] {
  const { delegate, entrypoint, parameters } = operation;
  if (kind === 'reveal') return [];
  if (kind === 'delegation') return [{ kind: 'action', name: kind, rows: [['delegate', delegate ?? '']] }];
  const deeds: Deed[] = [];
  if (entrypoint) {
    deeds.push({ kind: 'call', contract: destination, data: `${entrypoint} ${parameters ?? ''}` });
  }
  if (!entrypoint || toBN(amount).gt(0)) {
    deeds.push({ kind: 'payment', asset: getChainCoin('TEZOS'), amount, to: destination });
  }
  return deeds;
}

export function readTezos({ input }: SealedTransactionOf<'TEZOS'>): Facts {
  const operations = parseOperations(input.rawData);
  const fee = operations.reduce((total, operation) => total.plus(operation.fee), toBN(0)).toFixed();
  return {
    deeds: operations.flatMap(readOperation),
    fee: { amount: fee, asset: getChainCoin('TEZOS') },
  };
}

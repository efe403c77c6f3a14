import { toBN } from '@/base/math';
import { getLiveCell, getRawTransaction } from './client';
import type { OutPoint } from './scripts';
import type { Transaction } from './transaction';

/** A cell of a payment that no block holds yet stands in that payment alone. */
async function findOutput(outPoint: OutPoint) {
  const { cell } = await getLiveCell(outPoint);
  if (cell) return cell.output;
  const { transaction } = await getRawTransaction(outPoint.txHash);
  return transaction?.outputs[Number(outPoint.index)];
}

/**
 * What cells hold beyond what is told of them would be lost: coins as a fee that no sheet shows, and whatever
 * else lives in them with the cell.
 */
export async function checkCells({ inputs }: Pick<Transaction, 'inputs'>): Promise<void> {
  await Promise.all(
    inputs.map(async ({ previousOutput, capacity = 0 }) => {
      const output = await findOutput(previousOutput);
      const isTold = output && !output.type && toBN(output.capacity).eq(toBN(capacity));
      if (!isTold) throw new Error('invalid_outputs');
    }),
  );
}

import { toBN } from '@/base/math';
import { makeFinder } from '@/chains/madeCoins';
import { orFail } from '@/native/keyStore/chains/encoding';
import type { WithRpcUrls } from '@/store/networks/rpcUrls';
import { getRawTransaction } from './client';
import { hashTransaction, type Transaction, toSdkTxWithoutHash } from './transaction';

type Inputs = Pick<Transaction, 'inputs'>;
type Output = Transaction['outputs'][number];

const findOutputs = makeFinder(async (hash, url): Promise<Output[]> => {
  const { transaction } = await getRawTransaction(hash, url);
  return orFail('invalid_outputs', () => {
    if (!transaction || hashTransaction(toSdkTxWithoutHash(transaction)) !== hash) throw new Error(hash);
    return transaction.outputs;
  });
});

/** What the inputs spend, as the transactions that made it say. */
export async function findCells({ inputs }: Inputs, network: WithRpcUrls): Promise<Output[]> {
  const made = await findOutputs(
    inputs.map(({ previousOutput }) => previousOutput.txHash.toLowerCase()),
    network,
  );
  return inputs.map(({ previousOutput }, position) => {
    const output = made[position]?.[Number(previousOutput.index)];
    if (!output) throw new Error('invalid_outputs');
    return output;
  });
}

/**
 * What cells hold beyond what is told of them would be lost: coins as a fee that no sheet shows, and whatever
 * else lives in them with the cell.
 */
export async function checkCells(transaction: Inputs, network: WithRpcUrls): Promise<void> {
  const cells = await findCells(transaction, network);
  transaction.inputs.forEach(({ capacity = 0 }, position) => {
    const cell = cells[position];
    if (!cell || cell.type || !toBN(cell.capacity).eq(toBN(capacity))) throw new Error('invalid_outputs');
  });
}

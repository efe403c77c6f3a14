/*
 * Turns a page kind and an id into indented JSON of the node's answers, keyed by RPC method. A
 * table gives the calls for each kind, and explore sends them side by side.
 */
import type { EthereumChain } from './ethereum/chains';

const questions: Record<string, (id: string) => [method: string, params: unknown[]][]> = {
  tx: (hash) => [
    ['eth_getTransactionByHash', [hash]],
    ['eth_getTransactionReceipt', [hash]],
  ],
  address: (address) => [
    ['eth_getBalance', [address, 'latest']],
    ['eth_getTransactionCount', [address, 'latest']],
  ],
  block: (height) => [['eth_getBlockByNumber', [`0x${Number(height).toString(16)}`, true]]],
};

/** The node's own words about a transaction, an address or a block; undefined for any other page. */
export async function explore(chain: EthereumChain, kind = '', id = ''): Promise<string | undefined> {
  // The own-property check keeps inherited names such as toString from counting as a kind. An
  // empty id fails the pattern.
  if (!Object.hasOwn(questions, kind) || !/^\w+$/.test(id)) return undefined;
  const answers = (questions[kind]?.(id) ?? []).map(async ([method, params]) => [
    method,
    await chain.request(method, params),
  ]);
  return JSON.stringify(Object.fromEntries(await Promise.all(answers)), null, 2);
}

/*
 * Maps each wallet chain type to a function that asks a given node for its latest block height.
 * Chains with the same node interface share a getter; the others go through their own client or a
 * plain HTTP path. Errors are not caught here, so a failed request rejects to the caller.
 */
import type { WalletChainType } from '@/base/chainTypes';
import { createEthereumClient } from '@/chains/ethereum/client';
import { createEosNode } from '@/chains/providers/eosNode';
import { FilecoinRPCProvider } from '@/chains/providers/filecoinRpc';
import { withoutEndSlash } from '@/chains/providers/nodeRequest';
import { createTronWebByProvider } from '@/chains/providers/tronWeb';
import { get, jsonrpc } from '@/services/http/client';

/**
 * Answers keep the form the node uses, a number or a text, so callers have to convert before
 * comparing heights.
 */
type HeightGetter = (url: string) => Promise<unknown>;

const getBlockCount: HeightGetter = (url) => jsonrpc.get(url, 'getblockcount', []);
const getSubstrateHeight: HeightGetter = async (url) => {
  // A null block hash asks for the newest block.
  const { block } = await jsonrpc.get<{ block: { header: { number: string } } }>(url, 'chain_getBlock', [
    null,
  ]);
  return block.header.number;
};

/** Each asks the given URL itself, whatever node the app uses at the time. */
export const BLOCK_HEIGHT_GETTERS: Record<WalletChainType, HeightGetter> = {
  ETHEREUM: (url) => createEthereumClient(url).getBlockNumber(),
  FILECOIN: async (url) => {
    const { chainHead } = new FilecoinRPCProvider(url, '').getLotusClient();
    return (await chainHead<{ Height: number }>()).Height;
  },
  BITCOIN: getBlockCount,
  LITECOIN: getBlockCount,
  BITCOINCASH: getBlockCount,
  EOS: async (url) => (await createEosNode(url).get_info()).head_block_num,
  COSMOS: async (url) => {
    // The path starts with a slash, so one at the end of the URL is removed first.
    const latest = '/cosmos/base/tendermint/v1beta1/blocks/latest';
    return (await get<{ block: { header: { height: string } } }>(withoutEndSlash(url) + latest)).block.header
      .height;
  },
  TRON: async (url) => (await createTronWebByProvider(url).getCurrentBlock()).block_header.raw_data.number,
  // Comes as a hexadecimal text: "0x10" means height 16.
  NERVOS: (url) => jsonrpc.get(url, 'get_tip_block_number', []),
  TEZOS: async (url) =>
    (await get<{ level: number }>(`${withoutEndSlash(url)}/chains/main/blocks/head/header`)).level,
  KUSAMA: getSubstrateHeight,
  POLKADOT: getSubstrateHeight,
};

import { isToken } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import { findByChain, isEthereum, type WalletChainType } from '@/base/chainTypes';
import { isBigNumber, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { createEthClient, type EthBatch } from '@/services/http/ethRpcClient';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RefreshableToken } from '@/store/tokens/types';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

/** A balance in base units, alone or among further fields that the chain tells of the token. */
export type BalanceValue = string | { balance: string; [field: string]: unknown };

type Reader = (token: RefreshableToken) => Promise<unknown>;

const SUBSTRATE_PARTS = [
  'availableBalance',
  'freeBalance',
  'lockedBalance',
  'vestingBalance',
  'reservedBalance',
] as const;
type SubstratePart = (typeof SUBSTRATE_PARTS)[number];

const readSubstrate =
  (client: { getBalance(address: string): Promise<Partial<Record<SubstratePart, unknown>>> }): Reader =>
  async ({ walletAddress }) => {
    const answer = await client.getBalance(walletAddress);
    const parts = SUBSTRATE_PARTS.flatMap((part) => (part in answer ? [[part, answer[part]]] : []));
    return { ...Object.fromEntries(parts), balance: answer.availableBalance };
  };

const readers: Record<WalletChainType, Reader | null> = {
  // Read in batches.
  ETHEREUM: null,
  // The list of an account's tokens holds their balances.
  TRON: null,
  BITCOIN: ({ walletAddress, address }) => chainClients.BITCOIN.getBalance(walletAddress, address),
  LITECOIN: ({ walletAddress }) => chainClients.LITECOIN.getBalance(walletAddress),
  BITCOINCASH: ({ walletAddress }) => chainClients.BITCOINCASH.getBalance(walletAddress),
  EOS: (token) => chainClients.EOS.getBalance(token),
  COSMOS: async ({ walletAddress, address }) => {
    const coins = await chainClients.COSMOS.getBalance(walletAddress);
    return coins.find(({ denom }) => denom === address)?.amount ?? 0;
  },
  NERVOS: async ({ walletAddress }) => (await chainClients.NERVOS.getBalance(walletAddress)).available,
  FILECOIN: ({ walletAddress }) => chainClients.FILECOIN.getBalance(walletAddress),
  TEZOS: ({ walletAddress }) => chainClients.TEZOS.getBalance(walletAddress),
  KUSAMA: readSubstrate(chainClients.KUSAMA),
  POLKADOT: readSubstrate(chainClients.POLKADOT),
};

const toAmount = (value: unknown) => {
  const amount = toBN(value as string | number | null | undefined);
  return amount.isNaN() ? undefined : amount.toFixed();
};

/** Nothing for an answer without a readable balance. */
export function toBalanceValue(answer: unknown): BalanceValue | undefined {
  if (typeof answer !== 'object' || answer === null || isBigNumber(answer)) return toAmount(answer);
  const balance = toAmount((answer as { balance?: unknown }).balance);
  return balance === undefined ? undefined : { ...answer, balance };
}

export const toTokenFields = (value: BalanceValue) =>
  typeof value === 'string' ? { balance: value } : value;

/** Nodes are asked for this many balances at once. */
const BATCH_SIZE = 20;

/** The node of each EVM network: a refresh may go on while the user switches to another network. */
function makeNodeFinder() {
  const current = selectNetworkByWallet(selectCurrentWallet());
  const networks = [current, ...selectNetworksByChain('ETHEREUM')];
  return (chainId: RefreshableToken['chainId']) =>
    getSelectedRpcUrl(
      networks.find((network) => isEthereum(network.chainType) && isEqualChainId(network.chainId, chainId)),
    );
}

function makeEthereumReader() {
  const findNode = makeNodeFinder();
  const batches = new Map<string, EthBatch>();

  const getBatch = (url: string, position: number) => {
    const key = `${Math.floor(position / BATCH_SIZE)} ${url}`;
    const batch = batches.get(key) ?? createEthClient(url).createBatch();
    batches.set(key, batch);
    return batch;
  };

  return {
    read: ({ walletAddress, address, chainId }: RefreshableToken, position: number) =>
      new Promise<unknown>((resolve, reject) => {
        const url = findNode(chainId);
        if (!url) throw new Error('network_not_match');
        const makeRequest = isToken(address)
          ? chainClients.ETHEREUM.getTokenBalanceRequest
          : chainClients.ETHEREUM.getEtherBalanceRequest;
        getBatch(url, position).add(makeRequest(walletAddress, address, resolve, reject, true));
      }),
    send: () => {
      for (const batch of batches.values()) void batch.execute();
    },
  };
}

/** Asks for all balances at the same time; nothing stands for a token whose chain gave no answer. */
export function fetchBalances(tokens: RefreshableToken[]): Promise<(BalanceValue | undefined)[]> {
  const ethereum = makeEthereumReader();
  const answers = tokens.map(async (token, position) => {
    try {
      const answer = isEthereum(token.chainType)
        ? ethereum.read(token, position)
        : findByChain(readers, token.chainType)?.(token);
      return toBalanceValue(await answer);
    } catch {
      return undefined;
    }
  });
  ethereum.send();
  return Promise.all(answers);
}

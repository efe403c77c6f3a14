import { isToken } from '@/base/addresses/addresses';
import { isEqualChainId } from '@/base/caip2';
import {
  type ChainType,
  findByChain,
  isEthereum,
  isSubstrate,
  type WalletChainType,
} from '@/base/chainTypes';
import { isBigNumber, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { createEthClient, type EthBatch } from '@/services/http/ethRpcClient';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RefreshableToken } from '@/store/tokens/types';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

type Reader = (token: RefreshableToken) => Promise<unknown>;

/** What Substrate chains tell of a coin beside its balance. */
const SUBSTRATE_PARTS = [
  'availableBalance',
  'freeBalance',
  'lockedBalance',
  'vestingBalance',
  'reservedBalance',
] as const;

/** A balance in base units, alone or among its parts. */
export type BalanceValue =
  string | ({ balance: string } & Partial<Record<(typeof SUBSTRATE_PARTS)[number], string>>);

const readSubstrate =
  (client: { getBalance(address: string): Promise<{ availableBalance?: unknown }> }): Reader =>
  async ({ walletAddress }) => {
    const answer = await client.getBalance(walletAddress);
    return { ...answer, balance: answer.availableBalance };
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

function toAmount(value: unknown): string | undefined {
  const amount = toBN(value as string | number | null | undefined);
  return amount.isFinite() && !amount.isNegative() ? amount.toFixed() : undefined;
}

/** Nothing for an answer without a readable balance; whatever else it tells of the token is left out. */
export function toBalanceValue(answer: unknown, chainType: ChainType): BalanceValue | undefined {
  if (typeof answer !== 'object' || answer === null || isBigNumber(answer)) return toAmount(answer);
  const fields = answer as Record<string, unknown>;
  const balance = toAmount(fields.balance);
  if (balance === undefined || !isSubstrate(chainType)) return balance;
  const parts = SUBSTRATE_PARTS.flatMap((part) => {
    const amount = toAmount(fields[part]);
    return amount === undefined ? [] : [[part, amount]];
  });
  return { ...Object.fromEntries(parts), balance };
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
      return toBalanceValue(await answer, token.chainType);
    } catch {
      return undefined;
    }
  });
  ethereum.send();
  return Promise.all(answers);
}

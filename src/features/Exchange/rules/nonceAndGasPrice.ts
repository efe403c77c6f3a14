import type { ChainId } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import { ethereumClient } from '@/chains/ethereum/client';
import { findFastestGear } from '@/chains/fees/fastestGear';
import { getFeeGears } from '@/chains/fees/feeGears';
import type { WalletRecord } from '@/store/models/types';

/** In wei; null before the first answer. */
interface CachedPrices {
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  baseFeePerGas?: Numeric;
}

type Owner = Pick<WalletRecord, 'chainType' | 'address'>;

const PAUSE = 5000;

const NO_PRICES: CachedPrices = {
  gasPrice: null,
  maxFeePerGas: null,
  maxPriorityFeePerGas: null,
  baseFeePerGas: null,
};

let prices = NO_PRICES;
const nonces = new Map<string, string>();

/** Answers can overtake each other: only the one to the latest question of its kind counts. */
const latestRequests = new Map<string, symbol>();
function startRequest(kind: string): () => boolean {
  const request = Symbol(kind);
  latestRequests.set(kind, request);
  return () => latestRequests.get(kind) === request;
}

/** Failures leave the last prices standing. */
export async function updateGasPriceAsync(chainId: ChainId): Promise<void> {
  const isLatest = startRequest('prices');
  try {
    const { gears, extra, baseFeePerGas } = await getFeeGears('ETHEREUM', chainId);
    const gear = extra?.quandrel ?? findFastestGear(gears);
    if (!gear || !isLatest()) return;
    const { gasPrice, maxFeePerGas, maxPriorityFeePerGas } = gear;
    prices = { gasPrice, maxFeePerGas, maxPriorityFeePerGas, baseFeePerGas };
  } catch {
    // The next round asks again.
  }
}

/** Failures leave the last nonce standing. */
export async function updateNonceAsync({ chainType, address }: Owner): Promise<void> {
  if (!isEthereum(chainType)) return;
  const owner = address.toLowerCase();
  const isLatest = startRequest(owner);
  try {
    const nonce = await ethereumClient.getNonce(owner);
    if (isLatest()) nonces.set(owner, String(nonce));
  } catch {
    // The next round asks again.
  }
}

/** What is known at this moment, without waiting for the node. The nonce is a decimal text. */
export const getNonceAndGasPrice = (address: string): CachedPrices & { nonce?: string } => ({
  ...prices,
  nonce: nonces.get(address.toLowerCase()),
});

/** What one network says of nonces and prices is wrong on another. */
let knownChainId: string | undefined;
function forgetOtherChains(chainId: ChainId): void {
  if (knownChainId === String(chainId)) return;
  knownChainId = String(chainId);
  latestRequests.clear();
  nonces.clear();
  prices = NO_PRICES;
}

let timer: ReturnType<typeof setTimeout> | undefined;
let runningLoop: symbol | undefined;

export function stopUpdateNonceAndGasPrice(): void {
  clearTimeout(timer);
  runningLoop = undefined;
}

/** Replaces the loop that runs: to be called again whenever the wallet or its network changes. */
export function intervalUpdateNonceAndGasPrice(wallet: Owner, chainId: ChainId): void {
  stopUpdateNonceAndGasPrice();
  forgetOtherChains(chainId);
  const loop = Symbol('loop');
  runningLoop = loop;

  const refresh = async () => {
    await Promise.all([updateGasPriceAsync(chainId), updateNonceAsync(wallet)]);
    if (runningLoop === loop) timer = setTimeout(refresh, PAUSE);
  };
  void refresh();
}

/*
 * Holds probe results in one React state keyed by RPC URL, so that components asking about the
 * same URL share one answer. A probe first publishes undefined for its URL, which puts the readers
 * back to loading, and then the result when it arrives.
 */
import { createContext, type ReactNode, useContext, useMemo, useState } from 'react';
import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { calcPingAndBlockNumberByRPCWithState, type RPCProbeResult } from '@/chains/networks/rpcHealth';

type ProbeResults = Readonly<Record<string, RPCProbeResult | undefined>>;

interface NetworkStateValue {
  /** The latest result by RPC URL; a URL without one is being probed. */
  networkStates: ProbeResults;
  updateNetworkState: (chainType: ChainType, url: string) => Promise<void>;
  batchUpdateNetworkState: (chainType: ChainType, urls: readonly string[]) => void;
}

const Context = createContext<NetworkStateValue | undefined>(undefined);

export const useNetworkStateContext = () => useContext(Context);

function makeProbes(publish: (results: ProbeResults) => void) {
  const probe = async (chainType: ChainType, url: string) =>
    publish({ [url]: await calcPingAndBlockNumberByRPCWithState(chainType, url) });

  const updateNetworkState = (chainType: ChainType, url: string) => {
    publish({ [url]: undefined });
    return probe(chainType, url);
  };
  // Clears all the URLs in one update, then probes them side by side; each failure is caught
  // separately, so one dead URL does not hold up the others.
  const batchUpdateNetworkState = (chainType: ChainType, urls: readonly string[]) => {
    publish(Object.fromEntries(urls.map((url) => [url, undefined])));
    for (const url of urls) probe(chainType, url).catch(doNothing);
  };
  return { updateNetworkState, batchUpdateNetworkState };
}

/** Keeps how well each RPC URL answered, for all screens. */
export function NetworkStateContext({ children }: { children: ReactNode }) {
  const [networkStates, setNetworkStates] = useState<ProbeResults>({});
  // Made once, so the functions can stand in effect dependencies without setting them off again.
  // The merge starts from the current state, so probes that end close together keep each other's
  // results.
  const [probes] = useState(() =>
    makeProbes((results) => setNetworkStates((current) => ({ ...current, ...results }))),
  );
  const value = useMemo(() => ({ networkStates, ...probes }), [networkStates, probes]);
  return <Context.Provider value={value}>{children}</Context.Provider>;
}

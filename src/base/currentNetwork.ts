import type { NetworkKind } from '@/base/caip2';

type CurrentNetwork = { network: NetworkKind } | null | undefined;

let readCurrentNetwork: () => CurrentNetwork = () => undefined;

/** Start-up says how the current wallet's network is found, so that address rules need no store. */
export function setCurrentNetworkReader(read: () => CurrentNetwork): void {
  readCurrentNetwork = read;
}

export const getCurrentNetwork = (): CurrentNetwork => readCurrentNetwork();

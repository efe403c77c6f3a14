/*
 * Passes on what NetInfo tells in the app's own shape, as a single answer or as a subscription
 * that ends when the returned function is called.
 */
import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Connectivity } from './connectivityTypes';

const toConnectivity = ({ isConnected, type, details }: NetInfoState): Connectivity => ({
  isConnected,
  type,
  details,
});

export const fetchConnectivity = async (): Promise<Connectivity> => toConnectivity(await NetInfo.fetch());

export const onConnectivityChange = (listener: (state: Connectivity) => void): (() => void) =>
  NetInfo.addEventListener((state) => listener(toConnectivity(state)));

/** NetInfo also tells what there is at the start, and of each change of the network. */
export function onReconnect(listener: () => void): () => void {
  let wasOffline = false;
  return NetInfo.addEventListener(({ isConnected }) => {
    // An unknown state leaves `wasOffline` as it was, so offline, unknown, online still counts as
    // one reconnection.
    if (isConnected === null) return;
    if (wasOffline && isConnected) listener();
    wasOffline = !isConnected;
  });
}

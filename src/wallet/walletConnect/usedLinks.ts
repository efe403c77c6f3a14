import { selectWalletConnectSessions } from '@/store/dapps/dappSelectors';
import { getTopic } from './links';
import { getSessions } from './signClient';

const connecting = new Set<string>();

/** To be called when a link begins to be connected. Returns what takes the note back. */
export function noteConnecting(uri: string): () => void {
  const topic = getTopic(uri);
  connecting.add(topic);
  return () => void connecting.delete(topic);
}

/** Whether the user has the link connected now. */
export const isConnecting = (topic: string): boolean => connecting.has(topic);

/** A link makes one session. */
export function hasSession(uri: string): boolean {
  const v1Sessions = selectWalletConnectSessions() as { handshakeTopic?: string }[];
  const topics = [
    ...getSessions().map(({ pairingTopic }) => pairingTopic),
    ...v1Sessions.map(({ handshakeTopic }) => handshakeTopic),
  ];
  return topics.includes(getTopic(uri));
}

/** Whether the link is being connected, or has been: opened again it does nothing. */
export const isUsed = (uri: string): boolean => connecting.has(getTopic(uri)) || hasSession(uri);

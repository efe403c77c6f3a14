import { doNothing } from '@/base/errorReporter';

interface Envelope {
  topic: string;
  type: 'pub' | 'sub' | 'ack';
  payload: string;
  silent: boolean;
}

export interface BridgeSocket {
  publish(topic: string, payload: string): void;
  /** Sends what still waits, and ends the connection. */
  close(): void;
}

const RETRY_MS = 1000;

function toSocketUrl(bridge: string): string {
  const url = new URL(bridge.replace(/^http/i, 'ws'));
  if (!/^wss?:$/.test(url.protocol)) throw new Error('Invalid bridge');
  url.searchParams.set('protocol', 'wc');
  url.searchParams.set('version', '1');
  return url.href;
}

/** Stays connected with a bridge and hands on what it brings for the topics. */
export function openBridgeSocket(
  bridge: string,
  topics: string[],
  onPayload: (topic: string, payload: string) => void,
): BridgeSocket {
  const url = toSocketUrl(bridge);
  const waiting: Envelope[] = [];
  let socket: WebSocket;
  let isClosed = false;

  const write = (envelope: Envelope) => socket.send(JSON.stringify(envelope));
  const flush = () => waiting.splice(0).forEach(write);

  function receive(text: unknown): void {
    const { topic, payload } = JSON.parse(String(text)) as Partial<Envelope>;
    if (typeof topic !== 'string' || typeof payload !== 'string' || !topics.includes(topic)) return;
    write({ topic, type: 'ack', payload: '', silent: true });
    onPayload(topic, payload);
  }

  function connect(): void {
    const current = new WebSocket(url);
    socket = current;
    current.onopen = () => {
      for (const topic of topics) write({ topic, type: 'sub', payload: '', silent: true });
      flush();
      if (isClosed) current.close();
    };
    current.onmessage = ({ data }) => {
      if (isClosed) return;
      try {
        receive(data);
      } catch {
        // Whoever knows the topic can send what makes no sense.
      }
    };
    current.onerror = doNothing;
    current.onclose = () => {
      if (!isClosed) setTimeout(() => !isClosed && connect(), RETRY_MS);
    };
  }
  connect();

  return {
    publish(topic, payload) {
      waiting.push({ topic, type: 'pub', payload, silent: true });
      if (socket.readyState === WebSocket.OPEN) flush();
    },
    close() {
      isClosed = true;
      if (socket.readyState === WebSocket.OPEN || waiting.length === 0) socket.close();
    },
  };
}

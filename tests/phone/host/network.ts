/*
 * Carries the app's HTTP requests and web sockets. A request goes to the tests' answers first and
 * reaches the real network just when none of them responds; sockets go straight to the network.
 * `serveNetwork` returns to the engine at once and reports what happens later as `emit` events,
 * under the id that came with the call. Its maps of requests and sockets let later calls find them
 * by that id, and let `close` end what is left.
 */
import WebSocket from 'ws';
import type { HostCalls, HostEvent, HttpRequest } from '../protocol';

/** What a test answers in the network's place. */
export type Answer = (url: string, init: RequestInit) => Promise<Response | undefined>;

type Tell = (event: HostEvent) => void;
type NetworkCalls = Pick<HostCalls, 'http' | 'httpAbort' | 'socket' | 'socketSend' | 'socketClose'>;

const CLOSED_NORMALLY = 1000;

/** The latest answer that a test has for the address. */
export async function askTests(answers: Answer[], url: string, init: RequestInit = {}) {
  // The array is read anew at each request, so an answer added during a test counts, and comes
  // before the older ones.
  for (const answer of answers.toReversed()) {
    const response = await answer(url, init);
    if (response) return response;
  }
  return undefined;
}

export function makeFetch(answers: Answer[]): typeof fetch {
  return async (input, init = {}) => {
    // Patterns get the address in its full form: a bare host, for one, has its closing slash here.
    const url = new URL(String(input)).href;
    return (await askTests(answers, url, init)) ?? fetch(url, init);
  };
}

export function serveNetwork(tell: Tell, request: typeof fetch): NetworkCalls & { close(): void } {
  const emit = (name: string, ...args: unknown[]) => tell({ kind: 'emit', name, args });
  const running = new Map<number, AbortController>();
  const sockets = new Map<number, WebSocket>();

  async function send(id: number, { method, url, headers, data, responseType, timeout }: HttpRequest) {
    const control = new AbortController();
    running.set(id, control);
    const timer = timeout ? setTimeout(() => control.abort(), timeout) : undefined;
    const body = data?.string ?? (data?.base64 ? Buffer.from(data.base64, 'base64') : undefined);
    try {
      const response = await request(url, {
        method,
        headers,
        body: /^(GET|HEAD)$/i.test(method) ? undefined : body,
        signal: control.signal,
      });
      const bytes = Buffer.from(await response.arrayBuffer());
      const text = bytes.toString(responseType === 'base64' ? 'base64' : 'utf8');
      // A response made with `new Response` has no address of its own, so the one asked for takes
      // its place.
      emit('didReceiveNetworkResponse', [
        id,
        response.status,
        Object.fromEntries(response.headers),
        response.url || url,
      ]);
      emit('didReceiveNetworkData', [id, text]);
      emit('didCompleteNetworkResponse', [id, null, false]);
    } catch (error) {
      // The last value is true after `httpAbort` as well as after the timeout, as both use the
      // same controller.
      emit('didCompleteNetworkResponse', [id, String(error), control.signal.aborted]);
    }
    clearTimeout(timer);
    running.delete(id);
  }

  return {
    http: (id, one) => void send(id, one),
    httpAbort: (id) => running.get(id)?.abort(),
    socket(id, url, protocols, headers) {
      const socket = new WebSocket(url, protocols, { headers });
      sockets.set(id, socket);
      socket.on('open', () => emit('websocketOpen', { id, protocol: socket.protocol }));
      socket.on('message', (content, isBinary) => {
        const data = Buffer.from(content.toString('base64'), 'base64').toString(isBinary ? 'base64' : 'utf8');
        emit('websocketMessage', { id, type: isBinary ? 'binary' : 'text', data });
      });
      socket.on('close', (code, reason) => emit('websocketClosed', { id, code, reason: String(reason) }));
      // Without a listener, an `error` event would be thrown in the tests' process.
      socket.on('error', ({ message }) => emit('websocketFailed', { id, message }));
    },
    socketSend: (id, data, isBinary) => sockets.get(id)?.send(isBinary ? Buffer.from(data, 'base64') : data),
    socketClose: (id, code, reason) => sockets.get(id)?.close(code || CLOSED_NORMALLY, reason),
    close() {
      for (const control of running.values()) control.abort();
      // `terminate` cuts the connection without waiting for the other side's closing handshake.
      for (const socket of sockets.values()) socket.terminate();
    },
  };
}

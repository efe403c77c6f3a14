import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';

export interface Received {
  url: string;
  headers: Record<string, unknown>;
  body: unknown;
}

export interface Answer {
  status?: number;
  body?: unknown;
}

/** An HTTP server for tests that keeps what it receives; texts are sent as they are, the rest as JSON. */
export async function startServer(answer: (request: Received) => Answer | Promise<Answer>) {
  const received: Received[] = [];
  const server = createServer(async (request, response) => {
    let text = '';
    try {
      for await (const chunk of request) text += chunk;
    } catch {
      // Whoever asked has gone, as at the end of a test that needs no more answers.
      return;
    }
    const entry = { url: request.url ?? '', headers: request.headers, body: text && JSON.parse(text) };
    received.push(entry);
    const { status = 200, body } = await answer(entry);
    response.statusCode = status;
    // Tests of components ask as a page does.
    response.setHeader('access-control-allow-origin', '*');
    response.setHeader('access-control-allow-headers', '*, content-type');
    response.end(typeof body === 'string' ? body : JSON.stringify(body));
  });
  // One that closes a resting connection can do so just when the next request is on its way.
  server.keepAliveTimeout = 0;
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  const { port } = server.address() as AddressInfo;
  return {
    url: `http://127.0.0.1:${port}`,
    received,
    stop: () =>
      new Promise((resolve) => {
        server.close(resolve);
        server.closeAllConnections();
      }),
  };
}

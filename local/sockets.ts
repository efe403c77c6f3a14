import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';

/** Serves web sockets, each place by the function that takes its clients. */
export function serveSockets(
  server: Server,
  places: Record<string, (clients: WebSocketServer) => void>,
): { close(): void } {
  const servers = new Map(
    Object.entries(places).map(([path, attach]) => {
      const clients = new WebSocketServer({ noServer: true });
      attach(clients);
      return [path, clients];
    }),
  );
  server.on('upgrade', (request, socket, head) => {
    const { pathname } = new URL(request.url ?? '/', 'http://local');
    const clients = servers.get(pathname);
    if (!clients) return void socket.destroy();
    clients.handleUpgrade(request, socket, head, (client) => clients.emit('connection', client, request));
  });
  return {
    close() {
      for (const { clients } of servers.values()) for (const client of clients) client.terminate();
    },
  };
}

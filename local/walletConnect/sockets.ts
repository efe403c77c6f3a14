import type { Server } from 'node:http';
import { WebSocketServer } from 'ws';
import { attachBridge } from './bridge';
import { attachRelay } from './relay';

const PLACES: Record<string, (clients: WebSocketServer) => void> = {
  '/walletConnect/relay': attachRelay,
  '/walletConnect/bridge': attachBridge,
};

/** Serves the relay and the bridge over which DApps elsewhere reach the app. */
export function serveWalletConnect(server: Server): { close(): void } {
  const places = new Map(
    Object.entries(PLACES).map(([path, attach]) => {
      const clients = new WebSocketServer({ noServer: true });
      attach(clients);
      return [path, clients];
    }),
  );
  server.on('upgrade', (request, socket, head) => {
    const { pathname } = new URL(request.url ?? '/', 'http://local');
    const clients = places.get(pathname);
    if (!clients) return void socket.destroy();
    clients.handleUpgrade(request, socket, head, (client) => clients.emit('connection', client, request));
  });
  return {
    close() {
      for (const clients of places.values()) for (const client of clients.clients) client.terminate();
    },
  };
}

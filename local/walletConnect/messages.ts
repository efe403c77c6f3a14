import type { WebSocket } from 'ws';

/** Reads what a client sends; whatever is no JSON ends the connection. */
export function onMessage<Message>(socket: WebSocket, handle: (message: Message) => void): void {
  socket.on('message', (data) => {
    try {
      handle(JSON.parse(String(data)) as Message);
    } catch {
      socket.close();
    }
  });
}

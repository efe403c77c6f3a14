import type { WebSocketServer } from 'ws';
import { Mailbox } from './mailbox';
import { onMessage } from './messages';

interface Envelope {
  topic: string;
  type: 'pub' | 'sub' | 'ack';
  payload: string;
  silent?: boolean;
}

/** The bridge of WalletConnect, version 1: it carries what it can't read. */
export function attachBridge(clients: WebSocketServer): void {
  const mailbox = new Mailbox<Envelope>((socket, _, envelope) => socket.send(JSON.stringify(envelope)));
  clients.on('connection', (socket) => {
    socket.on('close', () => mailbox.leaveAll(socket));
    onMessage<Envelope>(socket, (envelope) => {
      if (envelope.type === 'sub') mailbox.follow(socket, envelope.topic);
      if (envelope.type === 'pub') mailbox.publish(socket, envelope.topic, envelope);
    });
  });
}

import { createHash } from 'node:crypto';
import type { WebSocket, WebSocketServer } from 'ws';
import { Mailbox } from './mailbox';
import { onMessage } from './messages';

interface Published {
  message: string;
  tag: number;
}

interface Params {
  topic: string;
  topics: string[];
  message: string;
  tag: number;
  messages: { topic: string; message: string; tag: number }[];
  pairingTopic: string;
  sessionTopic: string;
  sessionProposal: string;
  sessionProposalResponse: string;
  sessionSettlementRequest: string;
}

interface Request {
  id: number | string;
  method?: string;
  params: Params;
}

/** Clients take a relay that is silent for half a minute for a lost one. */
const PING_MS = 10_000;

/** What the protocol calls the messages that the relay itself puts on their way. */
const TAGS = { propose: 1100, proposeResponse: 1101, settle: 1102 };

const toId = (topic: string) => createHash('sha256').update(topic).digest('hex');

/** The relay of WalletConnect, version 2: it carries what it can't read. */
export function attachRelay(clients: WebSocketServer): void {
  let count = 0;
  const mailbox = new Mailbox<Published>((socket, topic, published) => {
    count += 1;
    const data = { topic, publishedAt: Date.now(), ...published };
    const params = { id: toId(topic), data };
    const id = Date.now() * 1000 + (count % 1000);
    socket.send(JSON.stringify({ id, jsonrpc: '2.0', method: 'irn_subscription', params }));
  });

  const followAll = (socket: WebSocket, topics: string[]) => {
    for (const topic of topics) mailbox.follow(socket, topic);
    return topics.map(toId);
  };

  const methods: Record<string, (socket: WebSocket, params: Params) => unknown> = {
    irn_subscribe: (socket, { topic }) => followAll(socket, [topic])[0],
    irn_batchSubscribe: (socket, { topics }) => followAll(socket, topics),
    // Those who come back get what was kept when they subscribe.
    irn_batchFetchMessages: () => ({ messages: [], hasMore: false }),
    irn_unsubscribe: (socket, { topic }) => {
      mailbox.leave(socket, topic);
      return true;
    },
    irn_publish: (socket, { topic, message, tag }) => {
      mailbox.publish(socket, topic, { message, tag });
      return true;
    },
    wc_proposeSession: (socket, { pairingTopic, sessionProposal }) => {
      followAll(socket, [pairingTopic]);
      mailbox.publish(socket, pairingTopic, { message: sessionProposal, tag: TAGS.propose });
      return true;
    },
    wc_approveSession: (socket, params) => {
      const { pairingTopic, sessionTopic, sessionProposalResponse, sessionSettlementRequest } = params;
      followAll(socket, [sessionTopic]);
      mailbox.publish(socket, pairingTopic, { message: sessionProposalResponse, tag: TAGS.proposeResponse });
      mailbox.publish(socket, sessionTopic, { message: sessionSettlementRequest, tag: TAGS.settle });
      return true;
    },
  };

  clients.on('connection', (socket) => {
    const pings = setInterval(() => socket.ping(), PING_MS);
    socket.on('close', () => {
      clearInterval(pings);
      mailbox.leaveAll(socket);
    });
    onMessage<Request>(socket, ({ id, method, params }) => {
      // Clients acknowledge what they get.
      if (!method) return;
      const run = Object.hasOwn(methods, method) ? methods[method] : undefined;
      const answer = run
        ? { result: run(socket, params) }
        : { error: { code: -32601, message: `The relay doesn't know ${method}` } };
      socket.send(JSON.stringify({ id, jsonrpc: '2.0', ...answer }));
    });
  });
}

import EventEmitter from 'eventemitter3';
import { is } from '@/base/is';
import { randomId } from '@/base/randomId';
import { type PeerMeta, toPeerMeta } from '@/features/WalletConnect/peer';
import { t } from '@/i18n/translate';
import { type BridgeSocket, openBridgeSocket } from './bridgeSocket';
import { readMark, seal, unseal } from './messageCipher';

/** A session as it is stored. `key` encrypts its messages. */
export interface V1Session {
  connected: boolean;
  accounts: string[];
  chainId: number | string;
  bridge: string;
  key: string;
  clientId: string;
  clientMeta: PeerMeta | null;
  peerId: string;
  peerMeta: PeerMeta | null;
  handshakeId: number;
  handshakeTopic: string;
  /** The marks of the latest requests for a signature: a bridge can deliver each again. */
  served?: string[];
}

export interface CallRequest {
  id: number;
  method: string;
  params: unknown[];
}

export interface RpcError {
  message: string;
  code?: number;
}

type Account = Pick<V1Session, 'accounts' | 'chainId'>;

interface Events {
  /** A peer asks to connect. */
  session_request: () => void;
  call_request: (request: CallRequest) => void;
  disconnect: () => void;
}

/** What a JSON-RPC error says that names no other code. */
const SERVER_ERROR = -32000;
/** More than anybody signs in one session. */
const KEPT_MARKS = 1000;

const isForSignature = (method: string) => /^(eth_sendTransaction$|eth_sign|personal_sign$)/.test(method);

function parseUri(uri: string): Pick<V1Session, 'handshakeTopic' | 'bridge' | 'key'> {
  const [, handshakeTopic = '', query = ''] = /wc:([a-z\d-]+)@1\?(.*)$/i.exec(uri) ?? [];
  const params = new URLSearchParams(query);
  const [bridge, key] = [params.get('bridge') ?? '', params.get('key') ?? ''];
  if (!handshakeTopic || !bridge || !/^[\da-f]{64}$/i.test(key)) throw new Error(t('invalid_url'));
  return { handshakeTopic, bridge, key };
}

/** The app's end of a connection over WalletConnect, version 1. */
export class Connector extends EventEmitter<Events> {
  readonly session: V1Session;
  private readonly socket: BridgeSocket;
  private isEnded = false;

  /** Takes a stored session up again, or else waits for the peer of the link to ask. */
  constructor({ uri, session, clientMeta }: { uri: string; session?: V1Session; clientMeta: PeerMeta }) {
    super();
    this.session = session
      ? { ...session, clientMeta }
      : {
          ...parseUri(uri),
          connected: false,
          accounts: [],
          chainId: 0,
          clientId: randomId(),
          clientMeta,
          peerId: '',
          peerMeta: null,
          handshakeId: 0,
        };
    const { bridge, handshakeTopic, clientId } = this.session;
    this.socket = openBridgeSocket(bridge, [handshakeTopic, clientId], (topic, payload) =>
      this.receive(topic, payload),
    );
  }

  get connected(): boolean {
    return this.session.connected;
  }

  get peerMeta(): PeerMeta | null {
    return this.session.peerMeta;
  }

  approveSession(account: Account): void {
    const { handshakeId: id, clientId: peerId, clientMeta: peerMeta } = this.session;
    this.send({ id, result: { ...this.describe(account), peerId, peerMeta } });
    this.session.connected = true;
  }

  updateSession(account: Account): void {
    this.request('wc_sessionUpdate', this.describe(account));
  }

  approveRequest(id: number, result: unknown): void {
    this.send({ id, result: result ?? null });
  }

  rejectRequest(id: number, { message, code = SERVER_ERROR }: RpcError): void {
    this.send({ id, error: { code, message } });
  }

  /** Ends the session, or refuses to begin one. */
  killSession(): void {
    const { connected, handshakeId } = this.session;
    const none = { approved: false, chainId: null, networkId: null, accounts: null };
    if (connected) this.request('wc_sessionUpdate', none);
    else if (handshakeId) this.rejectRequest(handshakeId, { message: 'Session Rejected' });
    this.end();
  }

  /** Leaves the bridge; the session stays. */
  close(): void {
    this.removeAllListeners();
    this.socket.close();
  }

  private describe({ accounts, chainId }: Account) {
    Object.assign(this.session, { accounts, chainId });
    return { approved: true, chainId, networkId: 0, accounts, rpcUrl: '' };
  }

  private request(method: string, params: object): void {
    this.send({ id: Date.now() * 1000 + Math.floor(Math.random() * 1000), method, params: [params] });
  }

  private send(message: object): void {
    const { peerId, key } = this.session;
    if (peerId) this.socket.publish(peerId, seal({ jsonrpc: '2.0', ...message }, key));
  }

  private end(): void {
    if (this.isEnded) return;
    this.isEnded = true;
    Object.assign(this.session, { connected: false, handshakeId: 0 });
    this.emit('disconnect');
    this.close();
  }

  private receive(topic: string, payload: string): void {
    const { id, method, params } = unseal(payload, this.session.key) as Partial<CallRequest>;
    if (!is.number(id) || !is.string(method) || !Array.isArray(params)) return;
    // Only the first who asks can become the peer: others may have seen the link too.
    if (method === 'wc_sessionRequest') {
      if (topic === this.session.handshakeTopic && !this.session.peerId) this.meet(id, params[0]);
    } else if (method === 'wc_sessionUpdate') {
      if ((params[0] as { approved?: unknown } | undefined)?.approved === false) this.end();
    } else if (!this.connected) this.rejectRequest(id, { message: 'Session not approved' });
    else if (!isForSignature(method) || this.isNew(payload)) {
      this.emit('call_request', { id, method, params });
    }
  }

  private isNew(payload: string): boolean {
    const { served = [] } = this.session;
    const mark = readMark(payload);
    if (served.includes(mark)) return false;
    this.session.served = [...served, mark].slice(-KEPT_MARKS);
    return true;
  }

  private meet(handshakeId: number, request: unknown): void {
    const { peerId, peerMeta } = (request ?? {}) as Record<string, unknown>;
    if (!is.string(peerId) || !peerId) return;
    Object.assign(this.session, { handshakeId, peerId, peerMeta: toPeerMeta(peerMeta) });
    this.emit('session_request');
  }
}

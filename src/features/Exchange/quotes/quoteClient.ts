import { type ActivationState, Client, type StompHeaders, type StompSubscription } from '@stomp/stompjs';
import { getDeviceToken } from '@/base/device';
import { addQuandrelBreadcrumb, captureQuandrelException } from '@/base/errorReporter';
import { QUANDREL_CONTRACT_VERSION } from '@/features/Exchange/rules/orderMath';
import { DOMAINS, getEndpoint } from '@/platform/gateway';
import { selectQuandrelStore, selectQuandrelUrlConfig } from '@/services/exchange/quandrelStore';
import { getQuandrelPublisherHost } from '@/services/http/hosts';
import { delay } from '@/services/tasks/tasks';
import { selectAuthToken } from '@/store/deviceSelectors';
import { isOwnHost } from '@/store/localData/ownHosts';
import { type QuoteUpdate, readQuote } from './readQuote';

export const QuoteSubscriptionKind = {
  quandrelRateSubscription: 0,
  userRateSubscription: 1,
  newOrderSubscription: 2,
  lastOrderSubscription: 3,
} as const;
export type QuoteSubscriptionKind = (typeof QuoteSubscriptionKind)[keyof typeof QuoteSubscriptionKind];

/** Events of the socket aren't handed on: they carry its address, and with it the login token. */
export interface QuoteHandlers {
  onConnect?: () => void;
  onDisconnect?: () => void;
  onWebSocketClose?: () => void;
  onWebSocketError?: () => void;
  onStompError?: () => void;
  onChangeState?: (state: ActivationState) => void;
  beforeConnect?: () => void | Promise<void>;
}

/** Gets a quote, or why there is none. */
export type QuoteListener = (error: Error | null, quote?: QuoteUpdate) => void;

const RECONNECT_DELAY = 5000;
const SILENCE_LIMIT = 6000;

async function getBrokerURL(host: string): Promise<string> {
  const address = host.replace(/\/rpc$/, '').replace(/^http/, 'ws');
  const login = `?Authorization=${encodeURIComponent(`Token ${selectAuthToken() ?? ''}`)}`;
  const url = `${address}/exchange/websocket${isOwnHost(host) ? login : ''}`;
  return (await getEndpoint(DOMAINS.exchange))?.purge(url) ?? url;
}

function getCommonHeaders(): StompHeaders {
  const protocols = selectQuandrelUrlConfig().orderProtocolsLegacy;
  return {
    'X-QUANDREL-VERSION': selectQuandrelStore().addressBookV5?.version || QUANDREL_CONTRACT_VERSION,
    ...(isOwnHost(getQuandrelPublisherHost()) && { 'X-DEVICE-TOKEN': getDeviceToken() }),
    ...(protocols?.length && { 'X-STRATEGY': protocols.join(',') }),
  };
}

function receive(body: string, listener: QuoteListener): void {
  if (body === 'None') return;
  try {
    listener(null, readQuote(body));
  } catch (error) {
    listener(error instanceof Error ? error : new Error(String(error)));
  }
}

/** The connection over which the exchange pushes its rates and orders, with one subscription at a time. */
export class QuoteStompClient {
  readonly DEACTIVATE_DELAY = 5000;
  readonly client: Client;
  subscribeMap: Partial<Record<QuoteSubscriptionKind, StompSubscription>> = {};
  private deactivation?: ReturnType<typeof setTimeout>;
  private silence?: ReturnType<typeof setTimeout>;

  constructor(handlers: QuoteHandlers) {
    this.client = new Client({
      connectionTimeout: 10_000,
      reconnectDelay: RECONNECT_DELAY,
      heartbeatIncoming: 4000,
      heartbeatOutgoing: 4000,
      forceBinaryWSFrames: true,
      appendMissingNULLonIncoming: true,
      // Else a dead network keeps the socket closing for minutes, and no new one opens.
      discardWebsocketOnCommFailure: true,
      beforeConnect: async (client) => {
        // The hosts come with the remote configuration.
        while (client.active && !getQuandrelPublisherHost()) await delay(RECONNECT_DELAY);
        client.brokerURL = await getBrokerURL(getQuandrelPublisherHost());
        await handlers.beforeConnect?.();
      },
      onConnect: () => handlers.onConnect?.(),
      onDisconnect: () => handlers.onDisconnect?.(),
      onWebSocketClose: () => {
        this.subscribeMap = {};
        // The network is silent, not the exchange: nobody is taken for idle.
        this.stopSilenceTimer();
        handlers.onWebSocketClose?.();
      },
      onWebSocketError: () => handlers.onWebSocketError?.(),
      onStompError: ({ headers }) => {
        captureQuandrelException(new Error(headers.message));
        handlers.onStompError?.();
      },
      onChangeState: (state) => handlers.onChangeState?.(state),
    });
  }

  get connected(): boolean {
    return this.client.connected;
  }

  activate(): void {
    clearTimeout(this.deactivation);
    this.client.activate();
  }

  /** Waits for a moment: whoever comes back at once finds the connection up. */
  deactivate(): void {
    clearTimeout(this.deactivation);
    this.stopSilenceTimer();
    this.deactivation = setTimeout(() => void this.client.deactivate(), this.DEACTIVATE_DELAY);
  }

  /** Answers false while there is no connection; then nothing ever comes. */
  subscribe(
    kind: QuoteSubscriptionKind,
    destination: string,
    listener: QuoteListener,
    headers: StompHeaders,
  ): StompSubscription | false | undefined {
    if (!this.connected) return false;
    try {
      this.unSubscribeAll();
      addQuandrelBreadcrumb(`subscribe ${kind} ${destination}`);
      const allHeaders = { ...headers, ...getCommonHeaders() };
      this.subscribeMap[kind] = this.client.subscribe(
        destination,
        ({ body }) => receive(body, listener),
        allHeaders,
      );
    } catch (error) {
      captureQuandrelException(error);
    }
    return this.subscribeMap[kind];
  }

  unSubscribeAll(): void {
    const subscriptions = Object.values(this.subscribeMap);
    this.subscribeMap = {};
    if (this.connected) for (const subscription of subscriptions) subscription.unsubscribe();
  }

  /** Calls back when no more offers come. */
  restartSilenceTimer(onSilence: () => void): void {
    this.stopSilenceTimer();
    this.silence = setTimeout(onSilence, SILENCE_LIMIT);
  }

  stopSilenceTimer(): void {
    clearTimeout(this.silence);
  }
}

let sharedClient: QuoteStompClient | undefined;

/** The one client of the app. Only the first call's handlers count: they have to serve every screen. */
export function createStompClient(handlers: QuoteHandlers): QuoteStompClient {
  sharedClient ??= new QuoteStompClient(handlers);
  return sharedClient;
}

export const getStompClient = (): QuoteStompClient | undefined => sharedClient;

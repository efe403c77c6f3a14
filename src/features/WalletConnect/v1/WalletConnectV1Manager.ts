import EventEmitter from 'eventemitter3';
import { isAppLink } from '@/base/appLinks';
import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { toDAppError } from '@/features/Dapp/flows/dappAction';
import { ask } from '@/features/Dapp/flows/questions';
import type { PeerMeta } from '@/features/WalletConnect/peer';
import { callerApp } from '@/platform/callerApp';
import { openUrl } from '@/platform/linking';
import { delay } from '@/services/tasks/tasks';
import { DEEPLINKS } from '@/store/dapps/constants';
import { updateWalletConnectSessions } from '@/store/dapps/dappActions';
import { selectWalletConnectSessions } from '@/store/dapps/dappSelectors';
import { selectIsOffline } from '@/store/localData/globalSelectors';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { WEBSITE } from '@/store/remoteConfig/website';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { isWalletConnectLink } from '@/wallet/walletConnect/links';
import { type CallRequest, Connector, type V1Session } from './Connector';
import { WalletConnectDAppFlow } from './WalletConnectDAppFlow';

interface CreationOptions {
  uri: string;
  currentWallet: WalletRecord;
  currentNetwork: NetworkRecord;
  /** Opened after an answer. */
  redirectUrl?: string;
  requestOriginatedFrom?: DEEPLINKS;
  /** Taken up again. */
  session?: V1Session;
}

/** How the app presents itself to every peer. */
export const defaultClientMeta: PeerMeta = {
  description: 'Velmora wallet APP',
  url: WEBSITE,
  icons: [`${WEBSITE}/logo.png`],
  name: 'Velmora',
};

/** The user comes back to the DApp after these. */
const REDIRECT_METHODS = [
  'eth_requestAccounts',
  'eth_sendTransaction',
  'eth_signTransaction',
  'eth_sign',
  'personal_sign',
  'eth_signTypedData',
  'eth_signTypedData_v3',
  'eth_signTypedData_v4',
  'wallet_watchAsset',
  'wallet_addEthereumChain',
  'wallet_switchEthereumChain',
];

const REDIRECT_DELAY = 300;

function decode(uri: string): string {
  try {
    return decodeURIComponent(uri);
  } catch {
    return uri;
  }
}

const findStoredSession = () => selectWalletConnectSessions()[0] as V1Session | undefined;

/** While a wallet of another chain is current the peer goes on with this one. */
let servedWalletId: string | undefined;

/**
 * A connection over WalletConnect, version 1. It serves Ethereum wallets alone. The app's one session is the current
 * instance; a new one takes its place when the user has approved it.
 */
export class WalletConnectV1Manager extends EventEmitter<{ session_request: () => void }> {
  static currentInstance: WalletConnectV1Manager | null = null;

  connector: Connector | null;
  /** Tells the session, also once its connection has been replaced. */
  private readonly key: string;
  readonly chainType = 'ETHEREUM';
  readonly uri: string;
  readonly currentWallet: WalletRecord;
  readonly currentNetwork: NetworkRecord;
  readonly currentAddress: string;
  readonly redirectUrl?: string;
  readonly requestOriginatedFrom?: DEEPLINKS;
  readonly requestsToRedirect: Record<number, true> = {};

  static readonly isWalletConnectProtocol = isWalletConnectLink;

  static getInstance(): WalletConnectV1Manager | null {
    return WalletConnectV1Manager.currentInstance;
  }

  static isCurrentInstanceMatch(uri: string): boolean {
    const { currentInstance } = WalletConnectV1Manager;
    return Boolean(currentInstance) && decode(currentInstance?.uri ?? '') === decode(uri);
  }

  static createInstance(options: CreationOptions): WalletConnectV1Manager {
    const { currentInstance } = WalletConnectV1Manager;
    if (currentInstance && WalletConnectV1Manager.isCurrentInstanceMatch(options.uri)) return currentInstance;
    return new WalletConnectV1Manager(options);
  }

  /** Leaves the connection; its session stays. One that waits for its approval goes on. */
  static resetInstance(): void {
    const { currentInstance } = WalletConnectV1Manager;
    if (currentInstance?.connector?.connected) currentInstance.drop();
  }

  static async persistSession(): Promise<void> {
    const connector = WalletConnectV1Manager.currentInstance?.connector;
    if (connector?.connected) updateWalletConnectSessions([{ ...connector.session }]);
  }

  static encodeUri({ handshakeTopic, bridge, key }: Pick<V1Session, 'handshakeTopic' | 'bridge' | 'key'>) {
    return `wc:${handshakeTopic}@1?bridge=${bridge}&key=${key}`;
  }

  /** Called before the app notes that it is online again. */
  static handleNetChange(isConnected: boolean | null): void {
    const { currentInstance } = WalletConnectV1Manager;
    if (!currentInstance || !isConnected || !selectIsOffline()) return;
    const { currentWallet, currentNetwork } = currentInstance;
    currentInstance.drop();
    WalletConnectV1Manager.restoreSession(currentWallet, currentNetwork);
  }

  /** Has the session follow the current wallet and its network. */
  static updateSession(wallet: WalletRecord, network: NetworkRecord): void {
    if (isEthereum(wallet.chainType)) {
      servedWalletId = wallet.id;
      WalletConnectV1Manager.restoreSession(wallet, network);
      const account = { chainId: network.chainId, accounts: [wallet.address] };
      WalletConnectV1Manager.currentInstance?.updateSession(account);
      return;
    }
    const [address = ''] = findStoredSession()?.accounts ?? [];
    const served = selectWalletById(servedWalletId ?? genWalletId('ETHEREUM', address));
    if (served) WalletConnectV1Manager.restoreSession(served, selectNetworkByWallet(served));
  }

  static restoreSession(currentWallet: WalletRecord, currentNetwork: NetworkRecord): void {
    const session = findStoredSession();
    if (!session) return;
    const uri = WalletConnectV1Manager.encodeUri(session);
    WalletConnectV1Manager.createInstance({ uri, currentWallet, currentNetwork, session });
  }

  static async killSession(): Promise<void> {
    await WalletConnectV1Manager.currentInstance?.killSession();
    // It is stored without a connection while no Ethereum wallet serves it.
    if (findStoredSession()) updateWalletConnectSessions([]);
  }

  /** The peer loses the wallet that it was told. */
  static handleWalletDeleted(address: string): void {
    const { connector } = WalletConnectV1Manager.currentInstance ?? {};
    if (connector?.session.accounts.includes(address)) connector.killSession();
  }

  constructor(options: CreationOptions) {
    super();
    this.uri = options.uri;
    this.currentWallet = options.currentWallet;
    this.currentNetwork = options.currentNetwork;
    this.currentAddress = options.currentWallet.address;
    this.redirectUrl = options.redirectUrl;
    this.requestOriginatedFrom = options.requestOriginatedFrom;
    this.connector = this.connect(options);
    this.key = this.connector.session.key;
  }

  connect({ uri, session }: Pick<CreationOptions, 'uri' | 'session'>): Connector {
    const connector = new Connector({ uri, session, clientMeta: defaultClientMeta });
    if (session) {
      WalletConnectV1Manager.currentInstance?.drop();
      WalletConnectV1Manager.currentInstance = this;
    }
    this.subscribe(connector);
    return connector;
  }

  async approve(accounts: string[], chainId: number | string): Promise<void> {
    if (!this.connector) throw new Error('wallet_connect_request_error_content');
    this.connector.approveSession({ accounts, chainId });
    if (WalletConnectV1Manager.currentInstance !== this) {
      await WalletConnectV1Manager.killSession().catch(doNothing);
    }
    WalletConnectV1Manager.currentInstance = this;
    await WalletConnectV1Manager.persistSession();
  }

  approveRequest(id: number, result: unknown): void {
    this.findConnector()?.approveRequest(id, result);
    this.needsRedirect(id);
  }

  rejectRequest(id: number, error: unknown): void {
    this.findConnector()?.rejectRequest(id, toDAppError(error));
    this.needsRedirect(id);
  }

  /** The instance forgets its connection first, whose end would otherwise end it again. */
  async killSession(): Promise<void> {
    const { connector } = this;
    const isCurrent = WalletConnectV1Manager.currentInstance === this;
    this.forget();
    if (!connector) return;
    if (isCurrent) updateWalletConnectSessions([]);
    connector.killSession();
  }

  updateSession(account: { chainId: number | string; accounts: string[] }): void {
    if (!this.connector?.connected) return;
    this.connector.updateSession(account);
    void WalletConnectV1Manager.persistSession();
  }

  needsRedirect(id: number): void {
    if (!this.requestsToRedirect[id]) return;
    delete this.requestsToRedirect[id];
    void this.redirect();
  }

  /** Brings the user back to the app whose link began the connection. */
  async redirect(): Promise<void> {
    if (this.requestOriginatedFrom !== DEEPLINKS.ORIGIN_DEEPLINK) return;
    // A way back that leads here again could ask without end.
    if (isAppLink(this.redirectUrl ?? '')) return;
    await delay(REDIRECT_DELAY);
    if (this.redirectUrl) await openUrl(this.redirectUrl).catch(doNothing);
    else callerApp.goBack();
  }

  private subscribe(connector: Connector): void {
    connector.on('session_request', () => void this.emit('session_request'));
    connector.on('call_request', (request) => {
      // What the connection has noted of the request must outlive the app.
      if (findStoredSession()?.served !== connector.session.served) {
        void WalletConnectV1Manager.persistSession();
      }
      // The user stays with what is being signed.
      if (!WalletConnectDAppFlow.signFlowIsDisplaying()) this.cacheRequeseRedirect(request);
      this.handleCallRequest(request);
    });
    connector.on('disconnect', () => void this.killSession());
  }

  private cacheRequeseRedirect({ id, method }: CallRequest): void {
    if (REDIRECT_METHODS.includes(method)) this.requestsToRedirect[id] = true;
  }

  private handleCallRequest(payload: CallRequest): void {
    const { currentWallet, currentNetwork, connector } = this;
    const [topic = ''] = this.uri.split('@');
    let isLeft = false;
    const flow = new WalletConnectDAppFlow(currentWallet, currentNetwork, connector?.peerMeta, {
      ask: (question) => ask(topic, question),
      disconnect: () => {
        isLeft = true;
      },
    });
    flow
      .handleRequest({ chainType: this.chainType, actionName: 'sendAsync', payload })
      .then(
        (result) => this.approveRequest(payload.id, result),
        (error) => this.rejectRequest(payload.id, error),
      )
      .finally(() => isLeft && WalletConnectV1Manager.killSession());
  }

  private forget(): void {
    this.connector = null;
    if (WalletConnectV1Manager.currentInstance === this) WalletConnectV1Manager.currentInstance = null;
  }

  private drop(): void {
    this.connector?.close();
    this.forget();
  }

  /** A request can outlive its connection: a switch of the network that it asks for already replaces that. */
  private findConnector(): Connector | null {
    if (this.connector) return this.connector;
    const { currentInstance } = WalletConnectV1Manager;
    return currentInstance?.connector?.session.key === this.key ? currentInstance.connector : null;
  }
}

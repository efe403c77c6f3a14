import type Client from '@walletconnect/sign-client';
import { WALLET_CONNECT_PROJECT_ID, WALLET_CONNECT_RELAY_URL } from '@/base/buildConfig';
import { eventBus } from '@/base/eventBus';
import { WEBSITE } from '@/store/remoteConfig/website';
import { clientStorage, hasStoredSession } from './storage';

declare module '@/base/eventBus' {
  interface AppEvents {
    'wc/session_updated': [];
    'wc/session_deleted': [];
  }
}

export type SignClient = Client;
export type Session = ReturnType<Client['session']['get']>;

/** The session screens and the floating entry read the sessions again, or forget them. */
export const SESSION_UPDATE_EVENT_NAME = 'wc/session_updated';
export const SESSION_DELETE_EVENT_NAME = 'wc/session_deleted';
export const emitUpdateSession = (): void => void eventBus.emit(SESSION_UPDATE_EVENT_NAME);
export const emitDeleteSession = (): void => void eventBus.emit(SESSION_DELETE_EVENT_NAME);

const metadata = {
  name: 'Velmora Wallet',
  description: 'Velmora Wallet for WalletConnect',
  url: WEBSITE,
  icons: [`${WEBSITE}/favicon-32x32.png`],
};

let client: SignClient | undefined;
let creation: Promise<SignClient> | undefined;

/** The client, once it runs. */
export const getSignClient = (): SignClient | undefined => client;

/** The newest first, which is the current one: an older one stays only where it could not be ended. */
export const getSessions = (): Session[] => [...(client?.session.getAll() ?? [])].reverse();

async function create(relayUrl: string): Promise<SignClient> {
  const { SignClient: ClientClass } = await import('@walletconnect/sign-client');
  client = await ClientClass.init({
    projectId: WALLET_CONNECT_PROJECT_ID,
    relayUrl,
    metadata,
    storage: clientStorage,
    telemetryEnabled: false,
    logger: 'silent',
  });
  return client;
}

/** One client serves the whole run: a second one would answer every request of a DApp again. */
export function createSignClient(relayUrl = WALLET_CONNECT_RELAY_URL): Promise<SignClient> {
  creation ??= create(relayUrl).catch((error) => {
    creation = undefined;
    throw error;
  });
  return creation;
}

/** The client where it runs or is needed: it is large, and most users have no session. */
export async function findSignClient(): Promise<SignClient | undefined> {
  return client ?? (creation || (await hasStoredSession()) ? createSignClient() : undefined);
}

/** The chains that a session serves, by their CAIP-2 ids. */
export const getSessionChains = ({ namespaces }: Session): string[] => [
  ...new Set(
    Object.values(namespaces)
      .flatMap(({ accounts }) => accounts)
      .map((account) => account.split(':').slice(0, 2).join(':')),
  ),
];

/** The address that a DApp was told first. */
export const getSessionAddress = ({ namespaces }: Session): string =>
  namespaces.eip155?.accounts[0]?.split(':')[2] ?? '';

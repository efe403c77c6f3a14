import { isEthereum } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import type { WalletRecord } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { handleSessionRequest } from './requests';
import { SDK_ERRORS } from './sdkErrors';
import {
  emitDeleteSession,
  emitUpdateSession,
  findSignClient,
  getSessionAddress,
  getSignClient,
  type SignClient,
} from './signClient';
import { noteAddress } from './toldAddresses';

let subscribed: SignClient | undefined;

/** Listens to the client. */
export function subscribe(): void {
  const client = getSignClient();
  if (!client) throw new Error('network_error');
  if (subscribed === client) return;
  subscribed = client;
  client.on('session_proposal', (proposal) =>
    NavigationService.navigateWithoutThrottle({
      screen: 'WCSessionProposalScreen',
      passProps: { proposal },
    }),
  );
  client.on('session_request', (request) => void handleSessionRequest(client, request));
  client.on('session_update', emitUpdateSession);
  client.on('session_delete', emitDeleteSession);
  client.on('session_expire', emitDeleteSession);
}

/** Tells the DApp the wallet that is current now. */
export async function updateSession({ address, chainType }: Pick<WalletRecord, 'address' | 'chainType'>) {
  const client = getSignClient();
  const [session] = client?.session.getAll() ?? [];
  if (!client || !session || !isEthereum(chainType) || getSessionAddress(session) === address) return;
  try {
    const { topic } = session;
    const namespaces = Object.entries(session.namespaces).map(([name, { accounts, ...rest }]) => {
      const chains = accounts.map((account) => account.split(':').slice(0, 2).join(':'));
      return [name, { ...rest, accounts: chains.map((chain) => `${chain}:${address}`) }];
    });
    await noteAddress(topic, address, client.session.keys);
    await client.update({ topic, namespaces: Object.fromEntries(namespaces) });
    emitUpdateSession();
  } catch (error) {
    Toast.info(messageOf(error));
  }
}

async function disconnectAll(client: SignClient, topics: string[]): Promise<void> {
  const reason = SDK_ERRORS.USER_DISCONNECTED;
  await Promise.all(topics.map((topic) => client.disconnect({ topic, reason })));
}

const getActivePairings = (client: SignClient) =>
  client.pairing.getAll({ active: true }).map(({ topic }) => topic);

export async function disconnectParings(): Promise<void> {
  const client = getSignClient();
  if (client) await disconnectAll(client, getActivePairings(client));
}

/** Ends the sessions and pairings that exist now; those that begin meanwhile stay. */
export async function disconnectSession(): Promise<void> {
  const client = getSignClient() ?? (await findSignClient());
  const sessions = [...(client?.session.keys ?? [])];
  const pairings = client ? getActivePairings(client) : [];
  if (client) await disconnectAll(client, sessions);
  emitDeleteSession();
  if (client?.session.length) emitUpdateSession();
  if (client) await disconnectAll(client, pairings);
}

/** A DApp that was told the deleted wallet loses its session. */
export async function handleWalletDeleted(address: string): Promise<void> {
  const [session] = getSignClient()?.session.getAll() ?? [];
  const addresses = session?.namespaces.eip155?.accounts.map((account) => account.split(':')[2]) ?? [];
  if (addresses.some((known) => known?.toLowerCase() === address.toLowerCase())) await disconnectSession();
}

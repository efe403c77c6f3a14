import { SDK_ERRORS } from './sdkErrors';
import {
  emitDeleteSession,
  emitUpdateSession,
  findSignClient,
  getSessions,
  getSignClient,
  type Session,
  type SignClient,
} from './signClient';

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

/** The new session takes the place of all others. */
export async function endOtherSessions({ topic, pairingTopic }: Session): Promise<void> {
  const client = getSignClient();
  if (!client) return;
  const topics = [...client.session.keys, ...getActivePairings(client)];
  await disconnectAll(
    client,
    topics.filter((other) => other !== topic && other !== pairingTopic),
  );
  emitUpdateSession();
}

/** A DApp that was told the deleted wallet loses its session. */
export async function handleWalletDeleted(address: string): Promise<void> {
  const [session] = getSessions();
  const addresses = session?.namespaces.eip155?.accounts.map((account) => account.split(':')[2]) ?? [];
  if (addresses.some((known) => known?.toLowerCase() === address.toLowerCase())) await disconnectSession();
}

import { isEthereum } from '@/base/chainTypes';
import { messageOf } from '@/base/text';
import type { WalletRecord } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { handleSessionRequest } from './requests';
import {
  emitDeleteSession,
  emitUpdateSession,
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

import { isEthereum } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { DAppFlowBase } from '@/features/Dapp/flows/DAppFlowBase';
import { ask, PAUSE } from '@/features/Dapp/flows/questions';
import { ASKER_GONE_EVENT } from '@/features/sheets/walletSelector/useWalletSwitch';
import { delay } from '@/services/tasks/tasks';
import type { WalletRecord } from '@/store/models/types';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import { SDK_ERRORS } from '@/wallet/walletConnect/sdkErrors';
import {
  emitDeleteSession,
  emitUpdateSession,
  getSessionAddress,
  getSessionChains,
  getSessions,
  getSignClient,
  type Session,
  type SignClient,
} from '@/wallet/walletConnect/signClient';
import { isConnecting } from '@/wallet/walletConnect/usedLinks';
import { getProposer, type ProposalEvent } from './proposal';
import { handleSessionRequest } from './requests';
import { noteAddress } from './toldAddresses';

let subscribed: SignClient | undefined;

/** An older session can end while the new one stands. */
const tellEnd = () => (getSessions().length > 0 ? emitUpdateSession() : emitDeleteSession());

/** Nobody answers a proposal later. */
const LIFE_OF_PROPOSAL = 5 * 60_000;

const openProposal = (proposal: ProposalEvent) =>
  new Promise<void>((resolve, reject) => {
    const onClosed = (isConnected: boolean) => (isConnected ? resolve() : reject(new Error('user_canceled')));
    NavigationService.navigateWithoutThrottle({
      screen: 'WCSessionProposalScreen',
      passProps: { proposal, onClosed },
    });
  });

/** Ends with the proposal that shows. */
let shown = Promise.resolve();

/** Only a link that the user has just opened takes the place of the proposal that he is about to approve. */
async function openNextProposal(proposal: ProposalEvent): Promise<void> {
  let latest: typeof shown | undefined;
  while (latest !== shown && !isConnecting(proposal.params.pairingTopic)) {
    latest = shown;
    await latest;
  }
  const answer = openProposal(proposal);
  shown = Promise.race([answer.catch(doNothing), delay(LIFE_OF_PROPOSAL)]);
  return answer;
}

/** A pairing outlives a refusal, so its DApp can propose again and again. */
async function propose(client: SignClient, proposal: ProposalEvent): Promise<void> {
  let isShown = false;
  try {
    await ask(getProposer(proposal.params.pairingTopic), (onShown) => {
      isShown = true;
      onShown();
      return openNextProposal(proposal);
    });
  } catch {
    // The screen has told the DApp itself.
    if (isShown) return;
    // Answered at once it would only propose again at once.
    await delay(PAUSE);
    await client.reject({ id: proposal.id, reason: SDK_ERRORS.USER_REJECTED_METHODS }).catch(doNothing);
  }
}

/** Listens to the client. */
export function subscribe(): void {
  const client = getSignClient();
  if (!client) throw new Error('network_error');
  if (subscribed === client) return;
  subscribed = client;
  client.on('session_proposal', (proposal) => void propose(client, proposal));
  client.on('session_request', (request) => void handleSessionRequest(client, request));
  client.on('session_request_expire', () => {
    DAppFlowBase.closeLeftSheet();
    eventBus.emit(ASKER_GONE_EVENT);
  });
  client.on('session_update', emitUpdateSession);
  client.on('session_delete', tellEnd);
  client.on('session_expire', tellEnd);
}

/** Providers hand this event on to their pages, but not the update. */
async function tellPage(client: SignClient, session: Session, address: string): Promise<void> {
  const [chainId] = getSessionChains(session);
  const isHeard = Object.values(session.namespaces).some(({ events }) => events.includes('accountsChanged'));
  if (!chainId || !isHeard) return;
  await client.emit({ topic: session.topic, chainId, event: { name: 'accountsChanged', data: [address] } });
}

/** Tells the DApp the wallet that is current now. */
export async function updateSession({ address, chainType }: Pick<WalletRecord, 'address' | 'chainType'>) {
  const client = getSignClient();
  const [session] = getSessions();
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
    tellPage(client, session, address).catch(doNothing);
  } catch (error) {
    Toast.info(messageOf(error));
  }
}

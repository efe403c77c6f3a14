/*
 * Answers the signature requests that a connected DApp sends over WalletConnect.
 * handleSessionRequest finds the session, turns away methods that aren't served and lets one
 * request per topic through `ask`; `serve` then picks the path for messages, for signing only or
 * for signing and sending. Each path builds its sign request first, checks that the DApp was told
 * the address, and only then opens a sheet through a DAppFlowBase. Transactions also bring wallet
 * and network in line with the request before that. Steps stop by throwing, and the handler turns
 * what was thrown into the error that the DApp receives.
 */
import { genEthereumCaip2FromChainId, isEqualChainId, parseCAIP2 } from '@/base/caip2';
import { isEthereum } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { toFields } from '@/features/Dapp/bridge/payload';
import {
  buildEthereumTxRequest,
  buildPersonalSignRequest,
  buildTypedDataRequest,
} from '@/features/Dapp/flows/builders/ethereum';
import { DAppFlowBase, type FlowFields, type SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { toDAppError } from '@/features/Dapp/flows/dappAction';
import { ask, isAsking } from '@/features/Dapp/flows/questions';
import { SWITCH_TO_WRONG_WALLET_ERROR_MESSAGE } from '@/features/sheets/walletSelector/useWalletSwitch';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { toPeerMeta } from '@/features/WalletConnect/peer';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { genWalletId } from '@/store/models/ids';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { dispatch } from '@/store/storeAccessor';
import { switchCurrentWallet } from '@/store/wallets/walletActions';
import { selectCurrentWallet, selectWalletById } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui/toast/Toast';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import { makeBusyError, TransactionQueueService } from '@/wallet/signRequest/TransactionQueueService';
import { disconnectSession } from '@/wallet/walletConnect/disconnect';
import { redirect } from '@/wallet/walletConnect/redirect';
import { SDK_ERRORS } from '@/wallet/walletConnect/sdkErrors';
import type { Session, SignClient } from '@/wallet/walletConnect/signClient';
import { isToldAddress } from './toldAddresses';

/** The methods by which DApps ask for signatures. */
export const EIP155_SIGNING_METHODS = {
  PERSONAL_SIGN: 'personal_sign',
  ETH_SIGN: 'eth_sign',
  ETH_SIGN_TRANSACTION: 'eth_signTransaction',
  ETH_SIGN_TYPED_DATA: 'eth_signTypedData',
  ETH_SIGN_TYPED_DATA_V3: 'eth_signTypedData_v3',
  ETH_SIGN_TYPED_DATA_V4: 'eth_signTypedData_v4',
  ETH_SEND_RAW_TRANSACTION: 'eth_sendRawTransaction',
  ETH_SEND_TRANSACTION: 'eth_sendTransaction',
} as const;

/** What the app answers. */
export const SERVED_METHODS: readonly string[] = Object.values(EIP155_SIGNING_METHODS).filter(
  (method) => method !== EIP155_SIGNING_METHODS.ETH_SEND_RAW_TRANSACTION,
);

export interface SessionRequest {
  id: number;
  topic: string;
  params: {
    /** In seconds. */
    request: { method: string; params: unknown; expiryTimestamp?: number };
    /**
     * A CAIP-2 id such as 'eip155:1', whose reference is '1'.
     */
    chainId: string;
  };
}

/**
 * Made once for each request and handed down through all steps. isGone is a function because its
 * answer can change while a sheet is open.
 */
interface Call extends Pick<FlowFields, 'disconnect'> {
  request: SessionRequest['params']['request'];
  chainId: string;
  /** The DApp no longer waits for the answer. Its user may have asked again. */
  isGone: () => boolean;
  /** The user has been asked something. */
  onShown: () => void;
}

/**
 * toRpcError compares this very message, so another wording would no longer be answered as a
 * refusal by the user.
 */
const refusal = () => new Error('user_canceled');

const describePeer = ({ peer }: Session) => {
  const { url, icons, name } = toPeerMeta(peer.metadata);
  return { dappUrl: url, dappLogo: icons[0] ?? '', dappName: name };
};

/** The gate to signatures, for the wallet that is current by now. */
function makeFlow(session: Session, { isGone, onShown, disconnect }: Call): DAppFlowBase {
  // Checked whenever a flow is made, since the request may have expired while an earlier question
  // was open. The flow keeps the wallet and network that are current at this moment, so it has to
  // be made after any switch.
  if (isGone()) throw refusal();
  const { dappUrl, dappLogo: logo, dappName } = describePeer(session);
  const currentWallet = selectCurrentWallet();
  return new DAppFlowBase({
    flowType: 'walletConnect',
    chainType: 'ETHEREUM',
    dappUrl,
    logo,
    dappName,
    isGone,
    currentWallet,
    currentNetwork: selectNetworkByWallet(currentWallet),
    // All that the user is asked until the request is answered is one question.
    ask: (question) => question(onShown),
    disconnect,
  });
}

/** Wallet and network must not change beneath the sheet of another request. */
function checkIsFree(): void {
  const busy = TransactionQueueService.getInstance().getRefusal();
  // Thrown as it is, so that its own code can reach the DApp: in the tests 1002 comes back, not
  // the code of a refusal.
  if (busy) throw busy;
}

/** Has the user choose the wallet where one of another chain is current. */
function offerWallet(address: string, { onShown, isGone }: Call): Promise<void> {
  // Settles through the callbacks: it resolves when the named wallet has been chosen, and rejects
  // as a refusal when another one was switched to or the user cancels.
  return new Promise((resolve, reject) => {
    // Small letters on both sides, because the same Ethereum address may be written with or
    // without checksum capitals.
    const isMeant = (chosen: string) => chosen.toLowerCase() === address.toLowerCase();
    void showWalletSwitcher({
      chainType: 'ETHEREUM',
      isHalfModal: true,
      isGone,
      beforeSwitch: async ({ address: chosen }) => {
        // A choice without an address passes here and is left to afterSwitch. A wrong wallet
        // throws without settling the outer promise, so the request goes on waiting.
        if (!chosen || isMeant(chosen)) return;
        Toast.info(t('wallet_connect_switch_to_wrong_wallet'));
        throw SWITCH_TO_WRONG_WALLET_ERROR_MESSAGE;
      },
      afterSwitch: ({ address: chosen }) => (isMeant(chosen) ? resolve() : reject(refusal())),
      onCancelSwitch: () => reject(refusal()),
    });
    onShown();
  });
}

/** A DApp may only name wallets that the user has shown it. */
async function checkWallet(session: Session, address: unknown, call: Call): Promise<void> {
  // The string check has to come first, as the address comes from the DApp and isToldAddress calls
  // toLowerCase on it. To the DApp the answer looks the same as a refusal by the user.
  if (!is.string(address) || !(await isToldAddress(session, address))) throw refusal();
  // Another Ethereum wallet passes without a question; for transactions `align` then makes the
  // sender current.
  if (!isEthereum(selectCurrentWallet().chainType)) await offerWallet(address, call);
}

/** Makes the sender current, and has the user agree where its network is another one than the DApp's. */
async function align(session: Session, from: string, caip2: string, call: Call): Promise<void> {
  // The sheet of a request that came at the same time may be open by now.
  checkIsFree();
  const sender = selectWalletById(genWalletId('ETHEREUM', from));
  // The switch has to come before the network is read, because the network is looked up by the
  // current wallet. With ALICE current and a payment from BOB, BOB is current from here on.
  if (sender && sender.id !== selectCurrentWallet().id) dispatch(switchCurrentWallet(sender.id));
  const currentNetwork = selectNetworkByWallet(selectCurrentWallet());
  if (currentNetwork.caip2 === caip2) return;
  const network = selectNetworksByCaip2(caip2);
  // The message differs from that of a refusal, so toRpcError passes this error on through
  // toDAppError.
  if (!network) throw new Error('rpc_network_alert_does_not_exist');
  // Awaited, so an error from this question ends the request before a signing sheet opens.
  await makeFlow(session, call).execAction('wallet_switchEthereumChain', {
    params: [{ chainId: network.chainId, rpcUrl: getSelectedRpcUrl(network) }],
    dappInfo: describePeer(session),
  });
}

function buildMessageRequest(
  method: string,
  params: unknown,
  session: Session,
): SignRequest<MessageParams<'ETHEREUM'>> {
  const { ETH_SIGN_TYPED_DATA, ETH_SIGN_TYPED_DATA_V3 } = EIP155_SIGNING_METHODS;
  const dappInfo = describePeer(session);
  // The prefix matches the plain name as well as _v3 and _v4. The second argument is false for _v3
  // alone; personal_sign and eth_sign go to the other builder.
  const request = method.startsWith(ETH_SIGN_TYPED_DATA)
    ? buildTypedDataRequest(params, method !== ETH_SIGN_TYPED_DATA_V3, dappInfo)
    : buildPersonalSignRequest(params, dappInfo, method);
  request.options.signMethod = method;
  return request;
}

const signatureOf = (signResult: unknown) => toFields(signResult).sign;

async function signMessage(session: Session, call: Call): Promise<unknown> {
  const { request } = call;
  const signRequest = buildMessageRequest(request.method, request.params, session);
  // The address is taken from the built request, so the one that is checked is the one the signing
  // request carries. The flow is made afterwards, because this check may have the user change the
  // current wallet.
  await checkWallet(session, signRequest.signParams.address, call);
  const { signResult } = await makeFlow(session, call).sign('ethereumPersonalSign', signRequest);
  return signatureOf(signResult);
}

/**
 * Builds and checks the transaction, aligns wallet and network, then asks for the signature. The
 * flow is returned along with the result, so that sendTransaction sends through the one that
 * signed.
 */
async function signTransaction(session: Session, call: Call) {
  const { request, chainId } = call;
  // The builder knows both spellings, and prefers the older one.
  const { chainID, ...transaction } = toFields(Array.isArray(request.params) ? request.params[0] : undefined);
  // An empty or zero chainID gives way to chainId. If neither is told, the chain of the request
  // holds. With 'eip155:1' the reference is '1': a told '0x1' agrees with it, while 56 is refused
  // with a warning.
  const told = chainID || transaction.chainId;
  const [, reference] = parseCAIP2(chainId);
  if (!is.nil(told) && !isEqualChainId(told as string, reference)) {
    Toast.warning(t('wallet_connect_chain_id_not_match'));
    throw refusal();
  }
  // The older spelling was taken out above and chainId is overwritten, so the builder sees only
  // the chain of the request.
  const signRequest = buildEthereumTxRequest({ ...transaction, chainId: reference }, describePeer(session));
  const { from } = signRequest.previewParams;
  await checkWallet(session, from, call);
  await align(session, from as string, genEthereumCaip2FromChainId(reference), call);
  // Made only after `align`, or it would hold the wallet and network from before the switch.
  const flow = makeFlow(session, call);
  const signed = await flow.sign('ethereumSignTransaction', signRequest);
  // The request can expire while the user signs. Then the signature is dropped here, before it is
  // sent or handed to the DApp.
  if (call.isGone()) throw refusal();
  return { flow, signed };
}

async function sendTransaction(session: Session, call: Call): Promise<string> {
  const { flow, signed } = await signTransaction(session, call);
  const { signResult, signParams } = signed;
  return flow.send({ signResult, signParams: { ...signParams, mode: 'WalletConnect2' } });
}

/**
 * Returns the signature without broadcasting it, and tracks either outcome. A failure is tracked
 * with its message and thrown on, because the handler still has to answer the DApp.
 */
async function signOnly(session: Session, call: Call): Promise<string> {
  const { name: title, url } = session.peer.metadata;
  const report = (failure?: object) =>
    track('wallet_connect_transfer_sign_check', {
      title,
      url,
      actionType: 'click',
      caip2: call.chainId,
      type: 'wc2.0',
      ...failure,
    });
  try {
    const { signed } = await signTransaction(session, call);
    report();
    return addHexPrefix(String(signatureOf(signed.signResult)));
  } catch (error) {
    report({ message: messageOf(error) });
    throw error;
  }
}

async function serve(session: Session, call: Call): Promise<unknown> {
  const { method } = call.request;
  // Asked again, as the handler's own check lies before `ask` and another sheet may have opened
  // since.
  checkIsFree();
  if (method === EIP155_SIGNING_METHODS.ETH_SEND_TRANSACTION) return sendTransaction(session, call);
  if (method === EIP155_SIGNING_METHODS.ETH_SIGN_TRANSACTION) return signOnly(session, call);
  // Everything that isn't a transaction ends here. That holds because the handler has already
  // turned away methods outside SERVED_METHODS, eth_sendRawTransaction among them.
  return signMessage(session, call);
}

function toRpcError(error: unknown): { code: number; message: string } {
  if (messageOf(error) === 'user_canceled') return SDK_ERRORS.USER_REJECTED_METHODS;
  // The spread comes last, so a code that toDAppError gives wins and -32000 is only the fallback.
  return { code: -32000, ...toDAppError(error) };
}

/** Serves a request of a connected DApp, which gets one answer whatever happens. */
export async function handleSessionRequest(client: SignClient, { id, topic, params }: SessionRequest) {
  const session = client.session.getAll({ topic })[0];
  // Without a session there is no peer to answer, so the request is dropped.
  if (!session) return;
  // Catches a failed delivery itself. Otherwise a result that couldn't be delivered would land in
  // the catch block below and be answered a second time, as an error.
  const respond = (answer: { result: unknown } | { error: { code: number; message: string } }) =>
    client.respond({ topic, response: { id, jsonrpc: '2.0', ...answer } }).catch((error) => {
      captureException(error);
      Toast.info(messageOf(error));
    });

  const { method, expiryTimestamp = Number.POSITIVE_INFINITY } = params.request;
  // The expiry is in seconds and the clock in milliseconds, so 1700000000 is compared as
  // 1700000000000. Without an expiry the product stays infinite, and only the client's list of
  // pending requests decides.
  const isGone = () =>
    expiryTimestamp * 1000 <= Date.now() || !client.getPendingSessionRequests().some((one) => one.id === id);
  if (!SERVED_METHODS.includes(method)) {
    // The words are the peer's, and may not lie over a request that is being signed.
    if (!Toast.isShown() && !TransactionQueueService.getInstance().getRefusal()) {
      Toast.show({ message: `Unsupported request method: ${method}`, numberOfLines: 2 });
    }
    await respond({ error: SDK_ERRORS.UNSUPPORTED_METHODS });
    return;
  }
  let isLeft = false;
  // Only notes the wish. The session is ended after the answer, since the answer travels over that
  // same session.
  const disconnect = () => {
    isLeft = true;
  };
  try {
    // Inside the try block, so a DApp that comes while the queue is busy gets an answer too.
    checkIsFree();
    const asker = `wc:${topic}`;
    // One open request per session: a second one on the same topic is answered as busy instead of
    // waiting.
    if (isAsking(asker)) throw makeBusyError();
    const result = await ask(asker, (onShown) => serve(session, { ...params, isGone, onShown, disconnect }));
    await respond({ result });
    await redirect();
  } catch (error) {
    if (isGone()) Toast.warning(t('expired_tx_exception'));
    await respond({ error: toRpcError(error) });
  }
  // Reached after success and after failure alike. An error while disconnecting is reported and
  // doesn't reject the handler.
  if (isLeft) await disconnectSession().catch(captureException);
}

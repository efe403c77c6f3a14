/*
 * Answers what a page asks of Ethereum, either as a direct action or as an RPC call through
 * sendAsync. That method looks the call up in ethereumMethods and passes whatever isn't there to
 * the node. Both ways share buildTransaction, which fills in the chain and the sender, and
 * signatures come out of the signing result through signatureOf. Signing a transaction returns it
 * to the page, while sending one goes on to flow.send.
 */
import { parseChainIdToNum } from '@/base/caip2';
import { is } from '@/base/is';
import { addHexPrefix } from '@/chains/ethereum/callData';
import { toFields } from '@/features/Dapp/bridge/payload';
import { buildApproveAndSwapRequest } from '@/features/Dapp/flows/builders/approveAndSwap';
import {
  buildEthereumTxRequest,
  buildPersonalSignRequest,
  buildTypedDataRequest,
} from '@/features/Dapp/flows/builders/ethereum';
import type { DAppFlowBase, SignRequest } from '@/features/Dapp/flows/DAppFlowBase';
import { track } from '@/services/analytics/analytics';
import { type EthPayload, ethRpcClient } from '@/services/http/ethRpcClient';
import type { MessageParams } from '@/wallet/signRequest/signParams';
import type { SignResult } from '@/wallet/signRequest/signRequest';
import type { Action, Actions } from './types';

const signatureOf = ({ signResult }: SignResult) => (signResult as { sign?: unknown }).sign;

const getAccounts: Action = (flow) => flow.execAction('getEthereumAccounts');
const getAccount: Action = (flow) => flow.execAction('getSingleEthereumAccount');

/** Wallets of other chains can be current, whose chain ids need not be numbers. */
const getChainId: Action = ({ currentNetwork }) =>
  `0x${(parseChainIdToNum(currentNetwork.chainId) || 0).toString(16)}`;

/** The page's own chain id counts. Pages that name no sender mean the account that they have been shown. */
const buildTransaction = async (flow: DAppFlowBase, transaction: Record<string, unknown>) =>
  buildEthereumTxRequest(
    {
      chainId: flow.currentNetwork.chainId,
      ...transaction,
      from: transaction.from ?? (await getAccount(flow, undefined)),
    },
    flow.dappInfo,
  );

const sendTransaction: Action = async (flow, payload) => {
  const { params, from } = toFields(payload);
  // Object.values also accepts an object with numbered keys in place of an array. Only the first
  // entry is used; without one the request is built from `from` alone.
  const [transaction] = is.objectLike(params) ? Object.values(params) : [];
  // A sender inside the transaction wins over the one beside `params`. When neither is there,
  // buildTransaction asks for the account.
  const request = await buildTransaction(flow, { from, ...toFields(transaction) });
  return flow.send(await flow.sign('ethereumSignTransaction', request));
};

/**
 * Makes an action out of a builder, so that the message methods differ just in how they read their
 * params.
 */
const signMessage =
  (
    build: (params: unknown, flow: DAppFlowBase, method: string) => SignRequest<MessageParams<'ETHEREUM'>>,
  ): Action =>
  async (flow, payload) => {
    const { method, params } = toFields(payload);
    const request = build(params, flow, String(method));
    // Set here for all builders, because the typed data ones aren't given the method.
    request.options.signMethod = String(method);
    return signatureOf(await flow.sign('ethereumPersonalSign', request));
  };

const signText = signMessage((params, { dappInfo }, method) =>
  buildPersonalSignRequest(params, dappInfo, method),
);
/**
 * Serves both eth_signTypedData and its v4; v3 differs by the flag alone.
 */
const signTypedData = signMessage((params, { dappInfo }) => buildTypedDataRequest(params, true, dappInfo));
const signTypedDataV3 = signMessage((params, { dappInfo }) => buildTypedDataRequest(params, false, dappInfo));

/**
 * The name of the RPC method doubles as the name of the action, so both wallet_ methods need an
 * action of the same name in the flow.
 */
const changeChain: Action = (flow, payload) => flow.execAction(String(toFields(payload).method), payload);

/** What the app answers itself; all else goes to the node as it is. */
export const ethereumMethods: Actions = {
  eth_coinbase: getAccount,
  // Given as it is stored, unlike eth_chainId, which answers with a hex string.
  net_version: ({ currentNetwork }) => currentNetwork.chainId,
  eth_chainId: getChainId,
  eth_requestAccounts: getAccounts,
  personal_listAccounts: getAccounts,
  eth_accounts: getAccounts,
  eth_sendTransaction: sendTransaction,
  eth_sign: signText,
  personal_sign: signText,
  eth_signTypedData: signTypedData,
  eth_signTypedData_v3: signTypedDataV3,
  eth_signTypedData_v4: signTypedData,
  wallet_addEthereumChain: changeChain,
  wallet_switchEthereumChain: changeChain,
};

export const ethereumActions: Actions = {
  isEnabled: (flow) => flow.isApproved(),
  isApproved: (flow) => flow.isApproved(),
  enable: getAccounts,
  getSingleEthereumAccount: getAccount,

  sendAsync(flow, payload) {
    // A batch is an array without a method of its own, so it matches no entry and goes to the node
    // whole.
    const method = Array.isArray(payload) ? '' : String(toFields(payload).method);
    // The name comes from the page. Without hasOwn, 'toString' would find the inherited function
    // and call it as an action.
    const serve = Object.hasOwn(ethereumMethods, method) ? ethereumMethods[method] : undefined;
    // The handler gets the whole payload and not just its params, as some handlers read `method`
    // or `from` too.
    return serve ? serve(flow, payload) : ethRpcClient.send(payload as EthPayload);
  },

  async signTransaction(flow, payload) {
    const request = await buildTransaction(flow, toFields(payload));
    // Nothing is broadcast here: the page receives the signed transaction as hex with its prefix.
    return addHexPrefix(signatureOf(await flow.sign('ethereumSignTransaction', request)));
  },

  async approveAndSwap(flow, payload) {
    // Comes first, so that for other sites the payload isn't even read and no signing starts.
    if (!flow.isOwnSite()) throw new Error('approveAndSwap is a private api');
    const request = buildApproveAndSwapRequest(payload);
    const { signResult } = await flow.sign('ethereumSignApproveAndSwap', request);
    // Reached only once signing has succeeded; a refusal throws above and isn't counted.
    track('quandrel_iex_approve_and_swap', {
      maker_token_symbol: request.previewParams.inputTokenSymbol,
      taker_token_symbol: request.previewParams.outputTokenSymbol,
      origin: 'gasStation',
    });
    return signResult;
  },
};

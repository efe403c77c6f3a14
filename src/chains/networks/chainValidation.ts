/*
 * Decides whether a network that a page or a form proposes can be used. For a page's request the
 * checks run from cheap to costly: the shape of the parameter, a lookup among the known networks,
 * one call to the proposed node, then the name and currency; the first fault ends the run and
 * becomes the message. A form's chain id goes through the same node call, but the outcome is a
 * boolean and a toast. The block number check reports by throwing instead. Nothing is kept between
 * calls.
 */
import {
  type ChainId,
  ETHEREUM_CHAIN_KEYS,
  isEqualChainId,
  isPrefixedFormattedHexString,
  isSafeChainId,
  parseChainIdToNum,
} from '@/base/caip2';
import { isBitcoin, isEthereum } from '@/base/chainTypes';
import { TIMEOUT } from '@/base/constants';
import { toBN } from '@/base/math';
import { isValidURL } from '@/base/validators';
import { bitcoinClient } from '@/chains/bitcoin/walletServer';
import { createEthereumClient } from '@/chains/ethereum/client';
import { toFailureText } from '@/chains/failures/failureText';
import { t } from '@/i18n/translate';
import { gatewayHttpClient } from '@/platform/gateway';
import type { NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import { Toast } from '@/ui/toast/Toast';

/** The parameter of a page's request to add a network, once it is validated (EIP-3085). */
export interface AddChainParameter {
  chainId: string;
  chainName: string;
  nativeCurrency?: { symbol: string; decimals: number } | null;
  rpcUrls: string[];
  blockExplorerUrls?: string[] | null;
  iconUrls?: unknown;
}

export interface ChainValidation {
  valid: boolean;
  message: string;
  /** The known network with that chain id. */
  network?: NetworkRecord;
}

/**
 * Gives null for a value that is no array and undefined when no entry passes, so callers test for
 * a falsy result. The order of the list decides which URL is used.
 */
const getFirstValidUrl = (urls: unknown): string | null | undefined =>
  Array.isArray(urls) ? urls.find(isValidURL) : null;

export const getFirstValidRPCUrl = getFirstValidUrl;
export const getFirstValidBlockExplorerUrl = getFirstValidUrl;

/**
 * The result stays unknown because a node may answer anything: a body with an error and no result
 * gives undefined, while a failed request rejects and is left to the caller.
 */
async function askChainId(url: string, more?: { params: unknown[] }): Promise<unknown> {
  const request = { jsonrpc: '2.0', id: 1, method: 'eth_chainId', ...more };
  const { data } = await gatewayHttpClient.post(url, request, { timeout: TIMEOUT });
  return data?.result;
}

/**
 * Null is excluded by hand since its typeof is 'object'. Arrays pass, which is why findNameFault
 * tests for them separately.
 */
const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;
const isFilledText = (value: unknown): value is string => typeof value === 'string' && value !== '';

/** Why the parameter can't be a request at all; these checks need no network. */
function findFormFault(chain: unknown): string | undefined {
  if (!isObject(chain)) return `Expected single, object parameter. Received:\n${JSON.stringify(chain)}`;

  const otherKeys = Object.keys(chain).filter((key) => !ETHEREUM_CHAIN_KEYS.includes(key));
  if (otherKeys.length > 0) {
    return `Received unexpected keys on object parameter. Unsupported keys:\n${otherKeys}`;
  }
  const { rpcUrls, blockExplorerUrls, chainId } = chain;
  if (!getFirstValidRPCUrl(rpcUrls)) {
    return `Expected an array with at least one valid string HTTPS url 'rpcUrls', Received:\n${rpcUrls}`;
  }
  // Null or an absent list is fine, but an empty array is truthy, has no valid entry and is
  // refused.
  if (blockExplorerUrls && !getFirstValidBlockExplorerUrl(blockExplorerUrls)) {
    return `Expected null or array with at least one valid string HTTPS URL 'blockExplorerUrl'. Received: ${blockExplorerUrls}`;
  }
  // Lower case comes first, so that '0X2A' is judged like '0x2a'; the messages still quote what
  // the page sent.
  const id = typeof chainId === 'string' ? chainId.toLowerCase() : chainId;
  if (!isPrefixedFormattedHexString(id)) {
    return `Expected 0x-prefixed, unpadded, non-zero hexadecimal string 'chainId'. Received:\n${chainId}`;
  }
  // Larger ids would lose digits once they are numbers: 0x20000000000000 is 2^53, one past the
  // last integer that is exact, and is refused.
  if (!isSafeChainId(parseChainIdToNum(id))) {
    return `Invalid chain ID "${id}": numerical value greater than max safe value. Received:\n${chainId}`;
  }
  return undefined;
}

/**
 * Relies on findFormFault having passed: the id is then a string and a valid URL exists.
 */
async function findNodeFault({ rpcUrls, chainId }: AddChainParameter): Promise<string | undefined> {
  const url = getFirstValidRPCUrl(rpcUrls) ?? '';
  const id = chainId.toLowerCase();
  try {
    const answer = await askChainId(url);
    // Compared as text with the lower-cased id: a request for '0x2A' matches the answer '0x2a'. An
    // answer without a result counts as a mismatch.
    return answer === id ? undefined : `Chain ID returned by RPC URL ${url} does not match ${id}`;
  } catch {
    return 'node_can_not_connect_network';
  }
}

function findNameFault({ chainName, nativeCurrency }: Record<string, unknown>): string | undefined {
  if (!isFilledText(chainName)) return `Expected non-empty string 'chainName'. Received:\n${chainName}`;
  if (nativeCurrency === undefined || nativeCurrency === null) return undefined;
  if (!isObject(nativeCurrency) || Array.isArray(nativeCurrency)) {
    return `Expected null or object 'nativeCurrency'. Received:\n${nativeCurrency}`;
  }
  const { decimals, symbol } = nativeCurrency;
  // Strictly the number, so the string '18' is refused too.
  if (decimals !== 18) {
    return `Expected the number 18 for 'nativeCurrency.decimals' when 'nativeCurrency' is provided. Received: ${decimals}`;
  }
  if (!isFilledText(symbol)) return `Expected a string 'nativeCurrency.symbol'. Received: ${symbol}`;
  return symbol.length > 6
    ? `Expected 1-6 character string 'nativeCurrency.symbol'. Received:\n${symbol}`
    : undefined;
}

/** Checks a page's request to add a network; only a chain that the app doesn't know is asked for its id. */
export async function validateChain(chain: unknown, networks: NetworkRecord[]): Promise<ChainValidation> {
  const formFault = findFormFault(chain);
  if (formFault) return { valid: false, message: formFault };

  // The cast holds for chainId and rpcUrls, which the form check has seen; the name and currency
  // are still unchecked here.
  const request = chain as AddChainParameter;
  const network = networks.find(({ chainId }) => isEqualChainId(chainId, request.chainId));
  // A known network ends the checks, so a faulty name or currency in the request doesn't matter:
  // the stored record is used.
  if (network) return { valid: true, message: '', network };

  // The name is looked at only when the node has no fault; an empty message stands for a valid
  // request.
  const message = (await findNodeFault(request)) ?? findNameFault({ ...request }) ?? '';
  return { valid: !message, message };
}

const LONGEST_CHAIN_ID = 12;
/**
 * Cuts to twelve characters, dots included: the 20 digits of 10^19 become '100000000...'.
 */
const shorten = (chainId: string) =>
  chainId.length > LONGEST_CHAIN_ID ? `${chainId.slice(0, LONGEST_CHAIN_ID - 3)}...` : chainId;

/** Whether a node serves the chain that a form names; tells the user when it doesn't. */
export async function validateChainIdOnSubmit(formChainId: ChainId, rpcUrl: string): Promise<boolean> {
  // Returns false so that each failing branch can warn and return in one step.
  const warn = (message: string) => {
    Toast.hide();
    Toast.warning(message);
    return false;
  };
  try {
    const chainId = await askChainId(rpcUrl, { params: [] });
    if (typeof chainId !== 'string') return warn(t('fail_to_validate_chain_id'));
    if (isEqualChainId(chainId, formChainId)) return true;
    return warn(t('chain_id_not_match', { formChainId, endpointChainId: shorten(toBN(chainId).toFixed()) }));
  } catch (error) {
    return warn(`${t('fail_to_validate_chain_id')}: ${toFailureText(error)}`);
  }
}

/** Fails when the network's node knows no block; nodes of most chain types pass unasked. */
export async function handleValidBlockNumber(network: NetworkRecord): Promise<void> {
  const { chainType } = network;
  if (!isEthereum(chainType) && !isBitcoin(chainType)) return;
  const url = getSelectedRpcUrl(network) ?? '';
  const blockNumber = isEthereum(chainType)
    ? await createEthereumClient(url).getBlockNumber()
    : await bitcoinClient.getBlockNumber(url);
  // Zero fails like a missing number; an error thrown by either client reaches the caller as it
  // is.
  if (!blockNumber) throw new Error(t('node_can_not_connect_network'));
}

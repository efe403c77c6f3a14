import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH, ETHEREUM_BLOCK_GAS_LIMIT } from '@/base/constants';
import { doNothing } from '@/base/errorReporter';
import { textOverflow } from '@/base/format/text';
import { type Numeric, toBN } from '@/base/math';
import { toHex } from '@/chains/ethereum/callData';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { fetchFeeGears } from '@/chains/fees/fetchFeeGears';
import { getL1Fee } from '@/chains/fees/optimism';
import { api } from '@/services/api/api';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { FeeGears, NetworkRecord } from '@/store/models/types';
import { getSelectedRpcUrl } from '@/store/networks/rpcUrls';
import type { Tx } from '@/store/transactions/txRecord';
import { checkRefusedPayments, forgetRefused, isSamePayment } from '@/wallet/senders/refusedPayments';
import type { CompletedFields } from '@/wallet/signer/signParameters';
import type { EthereumCall, EthereumFee } from '@/wallet/signRequest/signParams';
import { sendUnsubmitTxs } from '@/wallet/trackers/evmTracker';
import { addGasBuffer, askToPayAgain } from './transferRules';

const { ETHEREUM } = chainTypes;

export const isPositive = (amount: unknown): boolean => toBN(amount as Numeric).gt(0);

/** Nodes and signers take whole numbers, pages write them in hexadecimal too. */
export const toWhole = (amount: unknown): string | undefined =>
  isPositive(amount)
    ? toBN(amount as Numeric)
        .integerValue()
        .toFixed()
    : undefined;

interface NonceAnswer {
  nonce: string;
  /** Earlier attempts at the same payment that a node has refused, and that may have been made nonetheless. */
  earlier: Tx[];
}

/**
 * Rejects with "transaction_was_already_imported" when the same payment turns out to have been made. `isWanted`: the
 * request names no nonce of its own.
 */
export async function readNonce(
  network: NetworkRecord,
  address: string,
  call: EthereumCall,
  isWanted = true,
): Promise<NonceAnswer> {
  const nonce = await createNetworkNode(network).getNonce(address);
  const [{ made, doubtful }] = await Promise.all([
    checkRefusedPayments(network, address, nonce),
    isWanted && sendUnsubmitTxs(network, address),
  ]);
  const isSame = (tx: Tx) => isSamePayment(tx, call);
  if (made.some(isSame)) throw new Error('transaction_was_already_imported');
  return { nonce: String(nonce), earlier: doubtful.filter(isSame) };
}

/** Takes the nonce, unless the payment may have been made before and the user doesn't want to make it again. */
export async function takeNonce(
  { nonce, earlier }: NonceAnswer,
  take: (nonce: string) => void,
  close: () => void,
): Promise<void> {
  if (earlier.length > 0) {
    if (!(await askToPayAgain())) return close();
    await forgetRefused(earlier);
  }
  take(nonce);
}

export async function estimateGas(
  network: NetworkRecord,
  from: string,
  { to, value, data }: EthereumCall,
): Promise<string> {
  const estimate = await createNetworkNode(network).getEstimateGas({
    from,
    to: to || undefined,
    value: toHex(value || 0),
    data: data || '0x',
  });
  return addGasBuffer(estimate, ETHEREUM_BLOCK_GAS_LIMIT).toFixed();
}

type Fees = Pick<CompletedFields, 'gasPrice' | 'maxFeePerGas' | 'maxPriorityFeePerGas'>;

/** The place of a gear; fresh gears can be fewer than those that it was chosen from. */
export const findGear = ({ gears, defaultGear }: FeeGears, index: number): number => {
  if (gears[index]) return index;
  return gears[defaultGear] ? defaultGear : 0;
};

/**
 * What a gear asks; nothing when it names no price. A priority fee of the whole price is what a legacy
 * transaction pays: some nodes name nothing else.
 */
export function getGearFees({ gears }: FeeGears, index: number, isEIP1559: boolean): Fees | undefined {
  const { gasPrice, maxFeePerGas = gasPrice, maxPriorityFeePerGas = maxFeePerGas } = gears[index] ?? {};
  if (!isPositive(isEIP1559 ? maxFeePerGas : gasPrice)) return undefined;
  if (!isEIP1559) return { gasPrice: toWhole(gasPrice) };
  return { maxFeePerGas: toWhole(maxFeePerGas), maxPriorityFeePerGas: toWhole(maxPriorityFeePerGas) ?? '0' };
}

const lacksFees = (asked: EthereumFee) =>
  isEIP1559Tx(asked)
    ? !isPositive(asked.maxFeePerGas) || !isPositive(asked.maxPriorityFeePerGas)
    : !isPositive(asked.gasPrice);

/** What the request lacks is paid as the network asks now; older gears serve when it can't be asked. */
export async function loadFees(
  { chainId }: NetworkRecord,
  asked: EthereumFee,
): Promise<(Fees & { gearIndex: number; nodePrice?: string }) | undefined> {
  const stored = selectFeeGearsByChain(ETHEREUM, chainId);
  const isNeeded = lacksFees(asked);
  if (!isNeeded && stored) return undefined;

  let feeGears = stored;
  try {
    feeGears = await fetchFeeGears(ETHEREUM, chainId);
  } catch (error) {
    if (isNeeded && !stored) throw error;
  }
  if (!isNeeded || !feeGears) return undefined;
  const gearIndex = findGear(feeGears, feeGears.defaultGear);
  const fees = getGearFees(feeGears, gearIndex, isEIP1559Tx(asked));
  if (!fees) throw new Error('invalid_response');
  // Levels for a single price have their reserve already.
  const lacksReserve = fees.gasPrice && feeGears.gears[gearIndex]?.maxFeePerGas;
  return { ...fees, gearIndex, ...(lacksReserve && { nodePrice: fees.gasPrice }) };
}

/** What publishing the transaction on layer 1 adds to its fee. */
export const loadL1Fee = (
  network: NetworkRecord,
  { to, value }: EthereumCall,
  { nonce, gas, gasPrice, maxFeePerGas, data }: CompletedFields,
) =>
  getL1Fee(
    {
      nonce: nonce || 0,
      gasLimit: gas,
      gasPrice: maxFeePerGas ?? gasPrice,
      value: value || 0,
      data: data || '0x',
      // The length counts, not the address.
      to: to || ADDRESS_ETH,
    },
    getSelectedRpcUrl(network) ?? '',
  );

export interface TokenDescription {
  symbol?: string;
  decimal?: number;
  logo?: string;
}

const MAX_SYMBOL_LENGTH = 20;

async function askContract(network: NetworkRecord, address: string): Promise<TokenDescription> {
  const node = createNetworkNode(network);
  const [decimals, symbol] = await Promise.all([
    node.getTokenDecimals(address),
    node.getTokenSymbol(address).catch(() => ''),
  ]);
  return { decimal: decimals.toNumber(), ...(symbol && { symbol }) };
}

const search = (chainType: ChainType, address: string, { chainId }: NetworkRecord) =>
  isEqualChainId(chainId, MAINNET_CHAIN_ID)
    ? api.tokens.searchToken(chainType, address, chainId)
    : api.tokens.searchContract(address, chainId);

async function findDescription(network: NetworkRecord, address: string): Promise<TokenDescription> {
  const contract = askContract(network, address);
  contract.catch(doNothing);
  const found = await search(ETHEREUM, address, network).catch(() => []);
  const token = found.find((entry) => !entry.address || isUpperCaseEqual(entry.address, address));
  if (!token || token.decimal === undefined) return contract;
  const { decimal = Number(token.decimal) } = await contract.catch((): TokenDescription => ({}));
  return { symbol: token.symbol, decimal, logo: token.logo ?? token.logoUrl };
}

/** The backend knows well-known tokens with their logos; what amounts mean tells their own contract. */
export async function describeToken(network: NetworkRecord, address: string): Promise<TokenDescription> {
  const { symbol, ...token } = await findDescription(network, address);
  return { ...token, ...(symbol && { symbol: textOverflow(String(symbol), MAX_SYMBOL_LENGTH) }) };
}

import { type ChainId, ETHEREUM_MAINNET, isEqualChainId, isEthereumMainnet } from '@/base/caip2';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { BigNumber, type Numeric, toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { readQuantity } from '@/chains/ethereum/client';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { isEIP1559Supported } from '@/chains/fees/eip1559';
import { addReserve, getHighestFee, NODE } from '@/chains/fees/nodeFees';
import { jsonrpc } from '@/services/http/client';
import { getBlockchainHost, getWalletJsonrpcV3Host } from '@/services/http/hosts';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { FeeGear, FeeGears, NetworkRecord } from '@/store/models/types';
import { selectNetworksByChain } from '@/store/networks/networkSelectors';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

const METHOD = 'wallet.getFeeGears';

/** Screens of different chains read the same rate under either name. */
const withRate = (gear: FeeGear): FeeGear => {
  const rate = gear.gasPrice ?? gear.feePrice;
  return { ...gear, gasPrice: rate, feePrice: rate };
};

async function askServer(host: string, params: unknown[]): Promise<FeeGears> {
  const feeGears = await jsonrpc.get<FeeGears>(host, METHOD, params);
  const { gears } = feeGears;
  // Stored, no levels would take the place of those known, and a name that is no text break the fee screens for good.
  if (gears.length === 0 || gears.some(({ speed }) => typeof (speed ?? '') !== 'string'))
    throw new Error('invalid_response');
  return { ...feeGears, gears: gears.map(withRate) };
}

/** The network with that chain id, which need not be the current one. */
function findNetwork(chainId: ChainId | undefined): NetworkRecord {
  const current = selectNetworkByWallet(selectCurrentWallet());
  const network = [current, ...selectNetworksByChain('ETHEREUM')].find(
    (candidate) =>
      isEthereum(candidate.chainType) &&
      (chainId === undefined || isEqualChainId(candidate.chainId, chainId)),
  );
  if (!network) throw new Error('network_not_match');
  return network;
}

function makeNodeRecord(price: Numeric, fields: Partial<FeeGear> = {}): FeeGears {
  const now = Math.floor(Date.now() / 1000);
  return {
    gears: [withRate({ speed: 'AVERAGE', gasPrice: toBN(price).toFixed(), ...fields })],
    defaultGear: 0,
    provider: NODE,
    expiredAt: now,
    updatedAt: now,
  };
}

async function askNode(network: NetworkRecord): Promise<FeeGears> {
  const node = createNetworkNode(network);
  if (!isEIP1559Supported(network.chainType, network.chainId))
    return makeNodeRecord(addReserve(await node.getGasPrice()));

  const [price, tip] = await Promise.all([node.getGasPrice(), node.getMaxPriorityFeePerGas()]);
  // Chains refuse a priority fee above the whole fee.
  const priorityFee = BigNumber.min(readQuantity(tip), price);
  const baseFee = price.minus(priorityFee);
  return {
    ...makeNodeRecord(price, {
      maxFeePerGas: getHighestFee(baseFee, priorityFee).toFixed(),
      maxPriorityFeePerGas: priorityFee.toFixed(),
    }),
    baseFeePerGas: baseFee.toFixed(),
  };
}

/** In seconds. */
const LONG_AGO = 600;

const isOutdated = ({ updatedAt }: FeeGears) => Date.now() / 1000 - Number(updatedAt) > LONG_AGO;

/** The fee levels of a network as they are now; without a chain id, of the current EVM network. */
export async function getFeeGears(chainType: ChainType = 'ETHEREUM', chainId?: ChainId): Promise<FeeGears> {
  if (!isEthereum(chainType)) return askServer(getBlockchainHost(chainType), []);
  const network = findNetwork(chainId);
  if (!isEthereumMainnet(network.caip2)) return askNode(network);
  try {
    return await askServer(getWalletJsonrpcV3Host(), [{ feeType: 'EIP1559', caip2: ETHEREUM_MAINNET }]);
  } catch (error) {
    // Without the server's levels, those of just before serve; where there are none, or the user has refused to sign
    // in, the node helps out.
    const stored = selectFeeGearsByChain(chainType, network.chainId);
    const isServing = stored && stored.provider !== NODE && !isOutdated(stored);
    if (isServing && messageOf(error) !== 'user_canceled') throw error;
    return askNode(network);
  }
}

export const feeGearsHub = { getFeeGears };

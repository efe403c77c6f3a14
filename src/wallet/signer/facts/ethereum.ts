import { isChecksumEqual, toChecksumAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { toSymbol } from '@/base/format/text';
import { toBN } from '@/base/math';
import { messageOf } from '@/base/text';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import { isRefusedByChain } from '@/chains/failures/refusedCall';
import { decodeDeposit, isDepositContract } from '@/chains/zksync/deposits';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getCoin } from '@/wallet/signRequest/coin';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { Asset, Deed, Facts } from './facts';
import { type FactSource, readWith } from './source';
import { readTokenCall } from './tokenCalls';

const CHAIN = 'ETHEREUM';

const toAddress = (digits: string) => toChecksumAddress(`0x${digits}`, CHAIN);

/** A contract names itself as it likes: a text that says nothing gives way to its address. */
async function askContract(network: NetworkRecord, contract: string): Promise<Asset> {
  const node = createNetworkNode(network);
  const [symbol, decimal] = await Promise.all([
    node.getTokenSymbol(contract).catch(() => ''),
    node.getTokenDecimals(contract).then(
      (decimals) => decimals.toNumber(),
      (error) => {
        // A collection has none. Where the node is only busy, amounts stand in base units beside the address.
        if (isRefusedByChain(error) || messageOf(error) === 'invalid_number') return null;
        throw error;
      },
    ),
  ]);
  const toldBy = network.isSystem === false ? 'asker' : 'contract';
  return { symbol: toSymbol(symbol) || contract, decimal, contract, toldBy };
}

/** The token behind an address: the wallet's own record counts, else what the contract says. */
export function findToken(
  { chainId, owner }: { chainId: string; owner: string },
  contract: string,
  { ask, told }: FactSource,
): Asset {
  const network = findEthereumNetwork(chainId);
  // So exchanges name the coin of the network. What that is called elsewhere the wallet can't know.
  if (contract === ADDRESS_ETH && network) return getCoin({ currentNetwork: network });
  const place = { chainType: CHAIN, chainId, walletAddress: owner } as const;
  const known = selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: contract }));
  if (known) return { symbol: toSymbol(known.symbol), decimal: known.decimal, contract };
  const found = network && ask(`${chainId} ${contract}`, () => askContract(network, contract));
  if (found || !told?.token) return found ?? { symbol: contract, contract };
  const { symbol = '', decimal } = told.token;
  return { symbol: toSymbol(symbol) || contract, decimal, contract, toldBy: 'asker' };
}

/** The same for a place that has nothing to read yet. */
export const readToken = async (
  place: { chainId: string; owner: string },
  contract: string,
): Promise<Asset> =>
  readWith((source) => findToken(place, toChecksumAddress(contract, CHAIN), source), new Map());

export function readEthereum({ input, request }: SealedTransactionOf<'ETHEREUM'>, source: FactSource): Facts {
  const { to, value, chainId, gasLimit, gasPrice, maxFeePerGas } = input;
  const data = input.data && input.data !== '0x' ? input.data : '';
  const coin: Asset = getCoin({
    currentNetwork: findEthereumNetwork(chainId),
    feeToken: { symbol: source.told?.coin },
  });
  const contract = toChecksumAddress(to, CHAIN);
  const findAsset = (token: string) => findToken({ chainId, owner: request.address }, token, source);
  const deeds: Deed[] = [];
  const deposit = isDepositContract(chainId, to) ? decodeDeposit(data, value) : undefined;
  if (deposit) {
    const { token, amount, to: payee } = deposit;
    deeds.push({ kind: 'payment', asset: findAsset(token), amount, to: payee });
    deeds.push({ kind: 'call', contract, data: '' });
  } else if (data || !to) {
    const owner = toChecksumAddress(request.address, CHAIN);
    const read = to ? readTokenCall(data, { contract, owner, findToken: findAsset, toAddress }) : undefined;
    deeds.push(...(read ?? [{ kind: 'call' as const, ...(to && { contract }), data }]));
  }
  // Coins go along with any call.
  if (!deposit && (toBN(value).gt(0) || deeds.length === 0)) {
    deeds.push({ kind: 'payment', asset: coin, amount: value, to: contract });
  }
  const isOwn = (from?: string) => isChecksumEqual(CHAIN, from, request.address);
  const price = maxFeePerGas ?? gasPrice;
  return {
    deeds: deeds.map((deed) =>
      deed.kind === 'payment' && isOwn(deed.from) ? { ...deed, from: undefined } : deed,
    ),
    ...(gasLimit && price && { fee: { amount: toBN(gasLimit).times(price).toFixed(), asset: coin } }),
  };
}

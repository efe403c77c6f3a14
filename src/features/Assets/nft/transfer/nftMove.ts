import { toBN } from '@/base/math';
import type { EthereumOperations } from '@/chains/ethereum/client';
import { t } from '@/i18n/translate';
import { ApiError } from '@/services/http/apiError';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { NftABI } from '../NftABI';
import { ABIStand, type NftContract, type NftItem } from '../NftService';

interface NftMove {
  from: string;
  to: string;
  /** In digits; an ERC-721 token is always one. */
  amount: string;
}

export const isOfOwnKind = ({ abiMethod }: NftContract) =>
  abiMethod?.standard?.toUpperCase() === ABIStand.NONE;

/** The call that moves the NFT. */
export function encodeTransferTx(
  { nft, contract }: { nft: NftItem; contract: NftContract },
  { from, to, amount }: NftMove,
): { result: string } {
  const { abiMethod, ercType } = contract;
  if (abiMethod && isOfOwnKind(contract)) {
    const { tokenId } = nft;
    return NftABI.encodeTransferNonStand({ from, to, value: amount, tokenId }, abiMethod);
  }
  if (ercType === ABIStand.ERC721) return NftABI.encodeTransfer721({ from, to, nft });
  if (ercType === ABIStand.ERC1155) return NftABI.encodeTransfer1155({ from, to, nft, amount });
  throw new Error('tx not supported');
}

/** Contracts of collectibles need no decimals, and most refuse the question. */
async function hasDecimals(node: Pick<EthereumOperations, 'getTokenDecimals'>, contractAddress: string) {
  try {
    return (await node.getTokenDecimals(contractAddress)).gt(0);
  } catch (error) {
    const isUnanswered = error instanceof ApiError && error.code === undefined;
    if (isUnanswered) throw error;
    return false;
  }
}

/**
 * A server names the contract: one that holds coins would take the item's id for an amount. Only the call for
 * items in many units tells the two apart.
 */
export async function refuseCoins(
  { contractAddress }: Pick<NftItem, 'contractAddress'>,
  contract: NftContract,
  { wallet, network }: { wallet: WalletRecord; network: NetworkRecord },
  node: Pick<EthereumOperations, 'getTokenDecimals'>,
): Promise<void> {
  if (contract.ercType === ABIStand.ERC1155 && !isOfOwnKind(contract)) return;
  const { chainType, address: walletAddress } = wallet;
  const { chainId } = network;
  const id = genAssetTokenId({ chainType, chainId, walletAddress, tokenAddress: contractAddress });
  if (selectAssetTokenById(id) || (await hasDecimals(node, contractAddress))) {
    throw new Error('tx not supported');
  }
}

/** What keeps so many units from being sent. */
export function findAmountProblem(amount: string, balance: number, symbol: string): string | undefined {
  if (!/^\d+$/.test(amount)) return t('invalid_amount', { symbol });
  if (toBN(amount).gt(balance)) return t('$symbol_insufficient_balance', { symbol });
  if (toBN(amount).isZero()) {
    return t('symbol_transaction_amount_should_be_gt_amount', { symbol, amount: '0' });
  }
  return undefined;
}

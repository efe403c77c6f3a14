/*
 * Builds the Ethereum asset record for a zkSync token by copying the token's own data and adding
 * the wallet and the chain. Chain, wallet address and token address all go into the id, and
 * `isMain` is true only for a token whose address equals `ADDRESS_ETH` exactly.
 */
import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import { genAssetTokenId } from '@/store/models/ids';
import type { AssetTokenRecord, NetworkRecord, WalletRecord } from '@/store/models/types';

/**
 * Used both for the record and inside its id, which must agree.
 */
const { ETHEREUM } = chainTypes;

/** The token of Ethereum that a zkSync token stands for, as lists and forms take it. */
export const toAssetToken = (
  token: ZksyncToken,
  wallet: Pick<WalletRecord, 'id' | 'address'>,
  { chainId }: Pick<NetworkRecord, 'chainId'>,
): AssetTokenRecord => ({
  address: token.address,
  symbol: token.symbol,
  decimal: token.decimal,
  balance: token.balance,
  logo: token.logo,
  price: token.price,
  id: genAssetTokenId({
    chainId,
    chainType: ETHEREUM,
    walletAddress: wallet.address,
    tokenAddress: token.address,
  }),
  chainType: ETHEREUM,
  walletId: wallet.id,
  walletAddress: wallet.address,
  chainId,
  isMain: token.address === ADDRESS_ETH,
});

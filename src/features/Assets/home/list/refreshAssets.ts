import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { chainTypes, isEthereum } from '@/base/chainTypes';
import { ADDRESS_ETH } from '@/base/constants';
import { updateAssetInfo } from '@/chains/cosmos/staking';
import { eosService } from '@/chains/eos/accounts';
import { updateLockedBalance } from '@/chains/nervos/lockedBalance';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { getRiskLevelParams } from '@/store/tokens/risk';
import { updateAssetToken } from '@/store/tokens/tokenRecords';
import { selectAssetTokenById, selectVisibleAssetTokens } from '@/store/tokens/tokenSelectors';
import { updateWalletTokenListAndBalance } from '@/wallet/tokens/refresh';
import { updateBatchAssetTokenBalanceChunk } from '@/wallet/tokens/tokenActions';
import { updateTronAccount } from '@/wallet/tokens/tronAccount';

/** What a chain tells of an account besides its balances. */
async function refreshChainExtra(wallet: WalletRecord, network: NetworkRecord): Promise<void> {
  const { chainType, address } = wallet;
  switch (chainType) {
    case chainTypes.EOS:
      return eosService.updateAccountPermissions(wallet);
    case chainTypes.COSMOS:
      return updateAssetInfo(address, network);
    case chainTypes.TRON:
      return updateTronAccount(address);
    case chainTypes.NERVOS:
      return updateLockedBalance(address, network.chainId);
  }
}

/** Refreshes a wallet's tokens; the promise is that of the token list alone. */
export function refreshAssets(wallet: WalletRecord, network: NetworkRecord): Promise<void> {
  refreshChainExtra(wallet, network).catch(() => {
    // The old figures stay.
  });
  const riskLevel = getRiskLevelParams(wallet.showAllTokenSwitch);
  return updateWalletTokenListAndBalance(wallet, network, riskLevel);
}

/** Refreshes the balances that a node tells to everyone; those of other chains come from the backend. */
export async function refreshWithoutLogin(wallet: WalletRecord, network: NetworkRecord): Promise<void> {
  if (!isEthereum(wallet.chainType)) return;
  await dispatch(updateBatchAssetTokenBalanceChunk(selectVisibleAssetTokens(wallet.id, network.chainId)));
}

const OUTDATED_GAS = '60000';

/** Older versions kept more gas for a transfer of ether than it takes. */
export function updateLocalEthTokenConfig(
  { chainType, address }: WalletRecord,
  network: NetworkRecord,
): void {
  if (chainType !== chainTypes.ETHEREUM) return;
  const { chainId } = network;
  const id = genAssetTokenId({ chainId, chainType, walletAddress: address, tokenAddress: ADDRESS_ETH });
  if (selectAssetTokenById(id)?.defaultGas !== OUTDATED_GAS) return;
  dispatch(updateAssetToken({ id, defaultGas: DEFAULT_TOKEN_LIST.ETHEREUM.defaultGas }));
}

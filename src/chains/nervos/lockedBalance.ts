import { chainTypes } from '@/base/chainTypes';
import { ADDRESS_CKB } from '@/base/constants';
import { getBalance } from '@/chains/nervos/client';
import { genAssetTokenId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { updateAssetToken } from '@/store/tokens/tokenRecords';

/** Stores how much of the account's CKB can't be spent now; a failed request changes nothing. */
export async function updateLockedBalance(address: string, chainId?: number | string | null): Promise<void> {
  const id = genAssetTokenId({
    chainType: chainTypes.NERVOS,
    walletAddress: address,
    tokenAddress: ADDRESS_CKB,
    chainId,
  });
  const balance = await getBalance(address).catch(() => undefined);
  if (balance) dispatch(updateAssetToken({ id, locked: balance.locked }));
}

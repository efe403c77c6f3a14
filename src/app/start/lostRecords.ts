import { isEos } from '@/base/chainTypes';
import { DEFAULT_NAME } from '@/features/Identity/identityName';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { createIdentity } from '@/store/identityActions';
import { genWalletId } from '@/store/models/ids';
import { dispatch } from '@/store/storeAccessor';
import { deleteWalletTokens } from '@/store/tokens/tokenRecords';
import { getExportMode, getWalletDefaultName, KPX_API_VERSION } from '@/store/wallets/sources';
import { createEosPendingAccount, createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import {
  selectAllWallets,
  selectCurrentWallet,
  selectIdentity,
  selectIdentityWallets,
  selectLostWalletIds,
} from '@/store/wallets/walletSelectors';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import { placeOnNetwork } from '@/wallet/accounts/identityWallets';

type KeptStore = Awaited<ReturnType<typeof legacyKeyStore.listStores>>[number];

/** The user may or may not have written the phrase down: one more question for it does no harm. */
function restoreIdentity(stores: KeptStore[]): void {
  const ids = new Set(selectIdentityWallets().map(({ fileId }) => fileId));
  // Newer chains have key stores of their own, which name no identity.
  const own = stores.filter(({ wallets }) => wallets.some(({ id }) => ids.has(id)));
  const owner = own.find(({ identity }) => identity)?.identity;
  if (!owner) return;
  const { identifier, ipfsId } = owner;
  const unknown = { name: DEFAULT_NAME, isBackup: false, email: '', quizPassed: false };
  dispatch(createIdentity({ identifier, ipfsId, ...unknown }));
}

const describeWallets = ({ bridge, wallets }: KeptStore) =>
  wallets.map((wallet) => ({
    ...wallet,
    fileId: wallet.id,
    name: getWalletDefaultName(wallet.chainType),
    exportMode: getExportMode(wallet.chainType, wallet.source),
    avatar: pickRandomAvatar(),
    enableDK: false,
    ...(bridge === 'KPX' && { apiVersion: KPX_API_VERSION }),
  }));

function restoreWallets(stores: KeptStore[]): void {
  const { identifier } = selectIdentity();
  // An identity whose making was cut short has left its keys, but has never been the user's.
  const own = stores.filter(({ identity }) => !identity || identity.identifier === identifier);
  const records = own.flatMap(describeWallets);
  // An EOS key without a name has no account yet.
  const isPending = ({ chainType, address }: (typeof records)[number]) => isEos(chainType) && !address;
  for (const record of records.filter(isPending)) dispatch(createEosPendingAccount(record));
  // Of others the user may have removed the records alone.
  const isLost = ({ chainType, address }: (typeof records)[number]) =>
    selectAllWallets().length === 0 || selectLostWalletIds().includes(genWalletId(chainType, address));
  const wallets = records.filter((record) => !isPending(record) && isLost(record));
  // Tokens that are still listed would not count as new, and stay out of sight.
  for (const { chainType, address } of wallets) dispatch(deleteWalletTokens(chainType, address));
  dispatch(createWallet(wallets.map(placeOnNetwork)));
}

/** Makes the records anew that lead to the keys on this device, and shows a wallet. */
export async function restoreLostRecords(): Promise<void> {
  const stores = await legacyKeyStore.listStores();
  if (selectIdentity().identifier) restoreWallets(stores);
  else restoreIdentity(stores);
  const [first] = selectAllWallets();
  if (first && !selectCurrentWallet().chainType) dispatch(switchCurrentWallet(first.id));
}

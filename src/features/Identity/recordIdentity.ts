/*
 * Turns the key store's answer for a created identity into store records. The records are written
 * synchronously; signing in and registering the device then run in the background, and their
 * failures are ignored, so the caller can go on at once.
 */
import { quiz } from '@/features/Identity/quiz';
import type { legacyKeyStore } from '@/native/bridges/legacy';
import { autoAuthByPassword } from '@/services/login/login';
import { firebaseMessage } from '@/services/push/push';
import { createIdentity } from '@/store/identityActions';
import { genWalletId } from '@/store/models/ids';
import type { IdentityRecord } from '@/store/models/types';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { dispatch } from '@/store/storeAccessor';
import { getExportMode, getWalletDefaultName } from '@/store/wallets/sources';
import { createWallet, switchCurrentWallet } from '@/store/wallets/walletActions';
import { pickRandomAvatar } from '@/ui/icon/avatars';

type IdentityAnswer = Awaited<ReturnType<typeof legacyKeyStore.createIdentity>>;
export type LegacyWallet = IdentityAnswer['wallets'][number];

const ignore = () => {};

/** A wallet of the identity as the store keeps it. */
export function describeIdentityWallet(wallet: LegacyWallet, passwordHint: string) {
  const { id, chainType, source } = wallet;
  const network = selectDefaultNetworkByEnv(chainType);
  if (!network) throw new Error(`There is no network for ${chainType}`);
  // The key store's fields come first, so the ones below win where names coincide. `fileId` keeps
  // the key store's id, by which the removal of an identity later looks for remaining keys.
  const record = {
    ...wallet,
    fileId: id,
    passwordHint,
    name: getWalletDefaultName(chainType),
    exportMode: getExportMode(chainType, source),
    avatar: pickRandomAvatar(),
    enableDK: false,
  };
  return { wallet: record, network };
}

interface Secrets {
  password: string;
  passwordHint: string;
}

/** Records a new identity together with its first wallets, then signs in and registers the device. */
export function recordIdentity(
  { identifier, ipfsId, wallets }: IdentityAnswer,
  { name, isBackup }: Pick<IdentityRecord, 'name' | 'isBackup'>,
  { password, passwordHint }: Secrets,
): void {
  const [first] = wallets;
  if (!first) throw new Error('unexpected_error_occurred');
  // Built before the first dispatch: a chain without a network throws here, while the store is
  // still untouched.
  const records = wallets.map((wallet) => describeIdentityWallet(wallet, passwordHint));

  dispatch(createIdentity({ identifier, ipfsId, name, isBackup, email: '', quizPassed: false }));
  dispatch(createWallet(records));
  // Comes after `createWallet`, so that the wallet made current is already recorded.
  dispatch(switchCurrentWallet(genWalletId(first.chainType, first.address)));

  autoAuthByPassword(password).catch(ignore);
  // `quiz.init` waits for the device's registration and is skipped when that fails.
  firebaseMessage.syncDevice().then(quiz.init).catch(ignore);
}

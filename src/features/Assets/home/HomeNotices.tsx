/*
 * Decides which notices lie over the home page and which stand at its lower edge. HomeNotices
 * draws the popups, some of them only while the page is visible; BottomArea puts a banner above a
 * note bar, and each of these two judges for itself whether it has anything to show. Dismissal
 * goes through the store: marking an alert as read or changing the EOS status alters what the
 * selectors give, and the notice follows.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEos } from '@/base/chainTypes';
import { WCEntry } from '@/features/Common/walletConnect/WCEntry';
import { t } from '@/i18n/translate';
import type { LatestVersionRecord } from '@/services/api/device';
import { NotificationType } from '@/services/api/notifications';
import { readNotification } from '@/services/notifications/notifications';
import type { NotificationRecord } from '@/services/notifications/records';
import { selectAlertNotifications, selectStickyNotifications } from '@/services/notifications/selectors';
import { selectEosPermissions, selectIsOffline } from '@/store/localData/globalSelectors';
import { updateEosPermissions } from '@/store/localData/globalSetters';
import type { WalletRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { DerivedMode, isIdentityWallet } from '@/store/wallets/sources';
import { selectIdentity, selectWalletById } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { DataDamagedModal } from './notices/DataDamagedModal';
import { EosKeyUpgradeBanner } from './notices/EosKeyUpgradeBanner';
import { NotificationPopup } from './notices/NotificationPopup';
import { QuizEntryBanner } from './notices/QuizEntryBanner';
import { StickyNoteBar } from './notices/StickyNoteBar';
import { TorviTutorialModal } from './notices/TorviTutorialModal';
import { VersionUpgradePopup } from './notices/VersionUpgradePopup';
import { GuideTips } from './tips/GuideTips';

/**
 * Also true where the question doesn't arise, for other chains and for wallets outside the
 * identity. Only an identity's EOS wallet with another derivedMode gives false.
 */
const isEosWalletMigrated = ({ chainType, source, derivedMode }: WalletRecord) =>
  !isEos(chainType) || !isIdentityWallet(source) || derivedMode === DerivedMode.PATH_DIRECTLY;

/** Shows the oldest unread notification that can be drawn. */
function AlertNotice() {
  const unread = useSelector((state: RootState) => selectAlertNotifications(state));
  // Notifications the popup couldn't draw are passed over until this component unmounts, which
  // happens when the page is left. They aren't marked as read, so they get another try later.
  const [undrawable, setUndrawable] = useState<string[]>([]);
  // Searches from the end: of a, b and c it takes c, and b once c has proved undrawable. An
  // Activity without an image is skipped from the start.
  const noti = unread.findLast(
    ({ id, type, image }) => !undrawable.includes(id) && (type !== NotificationType.Activity || image),
  );
  if (!noti) return null;
  return (
    <NotificationPopup
      modalVisible
      noti={noti}
      handleModalClose={({ id }: NotificationRecord) => void dispatch(readNotification(id))}
      onUndrawable={({ id }: NotificationRecord) => setUndrawable((ids) => [...ids, id])}
    />
  );
}

interface Props {
  isVisible: boolean;
  latest?: LatestVersionRecord;
  isDataDamaged: boolean;
  onDataDamagedClosed: () => void;
}

/** What stands above the home page. */
export function HomeNotices({ isVisible, latest, isDataDamaged, onDataDamagedClosed }: Props) {
  const isOffline = useSelector(selectIsOffline);
  const { email } = useSelector(selectIdentity);
  return (
    <>
      {isVisible && <AlertNotice />}
      <VersionUpgradePopup isPassive={false} latest={latest} />
      {isVisible && !email && <GuideTips isOffline={isOffline} />}
      {isVisible && <TorviTutorialModal />}
      <WCEntry />
      <DataDamagedModal visible={isDataDamaged} onClosed={onDataDamagedClosed} />
    </>
  );
}

function toEosPermissionsManage(walletId: string): void {
  NavigationService.navigate({ screen: 'EosPermissionsManage', passProps: { walletId } });
  // Any status but 1 takes the note off the page. The navigation already has the id, so it can be
  // cleared here.
  updateEosPermissions({ status: 2, walletId: '' });
}

function EntryBanner({ wallet }: { wallet: WalletRecord }) {
  const isOffline = useSelector(selectIsOffline);
  const { isBackup, quizPassed } = useSelector(selectIdentity);
  if (isOffline) return null;
  // The EOS upgrade comes before the quiz, which waits until the identity has a backup.
  if (!isEosWalletMigrated(wallet)) return <EosKeyUpgradeBanner currentWallet={wallet} />;
  return isBackup && !quizPassed ? <QuizEntryBanner /> : null;
}

function BottomNotice({ wallet }: { wallet: WalletRecord }) {
  const note = useSelector((state: RootState) => selectStickyNotifications(state)).at(-1);
  const { status, walletId } = useSelector(selectEosPermissions);
  const eosWallet = useSelector((state: RootState) => selectWalletById(state, walletId));
  // A sticky notification displaces the EOS note, which can appear once none is left.
  if (note) return <StickyNoteBar type="notification" note={note} />;
  // The note concerns the wallet named by walletId, which needn't be the current one. The current
  // wallet still matters: while it awaits its EOS upgrade, the note is held back.
  if (status !== 1 || !eosWallet || !isEosWalletMigrated(wallet)) return null;
  return (
    <StickyNoteBar
      type="note"
      title={t('permissions_exceptions_$accountname', { accountname: eosWallet.address })}
      onPress={() => toEosPermissionsManage(walletId)}
    />
  );
}

/** What stands at the lower edge of the home page, below the tokens. */
export const BottomArea = ({ wallet }: { wallet: WalletRecord }) => (
  <View>
    <EntryBanner wallet={wallet} />
    <BottomNotice wallet={wallet} />
  </View>
);

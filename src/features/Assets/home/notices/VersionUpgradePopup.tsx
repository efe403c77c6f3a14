import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { getVersion } from '@/base/device';
import { ErrorReporter } from '@/base/errorReporter';
import { is } from '@/base/is';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { track } from '@/services/analytics/analytics';
import type { LatestVersionRecord } from '@/services/api/device';
import { addSkipVersion } from '@/store/deviceActions';
import { selectVersionSkips } from '@/store/deviceSelectors';
import { dispatch } from '@/store/storeAccessor';
import { Button, Modal } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, StyleSheet } from '@/ui/style';
import { ChangeLog } from './ChangeLog';
import { shouldOfferVersion } from './versionOffer';
import { findVersionPlace } from './versionPlaces';

const STARTED_AT = Date.now();

interface Props {
  /** The newest version; until it is known there is nothing to offer. */
  latest?: LatestVersionRecord;
  /** The user asked for the version, so it is offered although it was put off before. */
  isPassive: boolean;
  onCancel?: () => void;
}

const report = (result: 'confirm' | 'cancel', is_success: boolean) =>
  track('popup_upgrade$click', { result, is_success });

async function download(told?: string): Promise<void> {
  const url = findVersionPlace(told);
  try {
    await openUrl(url);
    report('confirm', true);
  } catch (error) {
    ErrorReporter.captureMessage(`Open ${url} failed: ${error}`);
    report('confirm', false);
    showAlert('', t('upgrade_failed'));
  }
}

/** Offers a newer version of the app. */
export function VersionUpgradePopup({ latest, isPassive, onCancel }: Props) {
  const skips = useSelector(selectVersionSkips);
  const isVisible = shouldOfferVersion(latest, {
    appVersion: getVersion(),
    isPassive,
    skips,
    now: Date.now(),
    startedAt: STARTED_AT,
  });

  const putOff = () => {
    if (latest) dispatch(addSkipVersion(latest.version));
    onCancel?.();
    report('cancel', false);
  };

  return (
    <Modal
      isVisible={isVisible}
      backdropPressToClose={false}
      swipeToClose={false}
      onBackButtonPress={putOff}
      accessibilityLabel={latest?.title}
    >
      <View style={styles.card}>
        <Text accessibilityRole="header" style={styles.title}>
          {String(latest?.title || t('version_updates'))}
        </Text>
        <ChangeLog body={latest?.body ?? ''} />
        <Button
          size="large"
          title={t(is.iOS() ? 'upgrade_on_app_store' : 'download_apk_to_upgrade')}
          onPress={() => void download(latest?.downloadUrl)}
          containerStyle={styles.confirm}
        />
        <Pressable accessibilityRole="button" onPress={putOff} style={styles.later}>
          <Text style={styles.laterText}>{t('upgrade_later')}</Text>
        </Pressable>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  card: { width: 315, padding: 20, paddingBottom: 8, borderRadius: 16, backgroundColor: color.white },
  title: {
    marginBottom: 14,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '600',
    color: color.t2,
    textAlign: 'center',
  },
  confirm: { marginTop: 16, marginBottom: 12 },
  later: { alignItems: 'center', justifyContent: 'center', height: 44, marginTop: -8 },
  laterText: { fontSize: 15, color: color.blueText },
});

import { useEffect, useRef, useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { BUILD_ENV, ENV } from '@/base/buildConfig';
import { getDeviceLocale, getReadableVersion, getVersion } from '@/base/device';
import { captureMessage, doNothing } from '@/base/errorReporter';
import { is } from '@/base/is';
import { messageOf } from '@/base/text';
import { compareSemver } from '@/base/validators';
import { VersionUpgradePopup } from '@/features/Assets/home/notices/VersionUpgradePopup';
import { CacheImage } from '@/features/Common/CacheImage';
import { hasTranslation, t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { openUrl } from '@/platform/linking';
import { askForRating } from '@/platform/storeRating';
import { api } from '@/services/api/api';
import type { LatestVersionRecord } from '@/services/api/device';
import { getSitesHost } from '@/services/http/hosts';
import { toFeedback, toPostView } from '@/services/support/pages';
import { updateLatestVersion } from '@/store/deviceActions';
import { selectDistributionInfo, selectLatest } from '@/store/deviceSelectors';
import { createConfigHooks, getFallbackData } from '@/store/localData/configHooks';
import { selectIsDev } from '@/store/localData/globalSelectors';
import { updateIsDev } from '@/store/localData/globalSetters';
import type { Contact } from '@/store/remoteConfig/types';
import { selectIsInReview } from '@/store/reviewFlag';
import { dispatch } from '@/store/storeAccessor';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image, List, Toast } from '@/ui';
import { BottomDialog } from '@/ui/dialog/BottomDialog';
import { showAlert } from '@/ui/dialog/showAlert';
import { SettingItem } from '@/ui/list/SettingItem';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';

const TAPS_TO_DEV_MODE = 7;

const abbreviations: Partial<Record<string, string>> = {
  [ENV.PRODUCTION]: '',
  [ENV.STAGING]: 'stg',
  [ENV.DEVELOPMENT]: 'dev',
};

export const getEnvAbbr = (env: string): string => abbreviations[env] ?? env.toLowerCase();

const getStore = () => ({ store: is.iOS() ? 'App Store' : 'Google Play' });

function DevDetails() {
  const { locale, branchName, distributionHash, timestamp } = useSelector(selectDistributionInfo);
  const lines = [
    `device language: ${getDeviceLocale()}`,
    `crowdin language: ${locale ?? ''}`,
    `branch name: ${branchName ?? ''}`,
    `distribution hash: ${distributionHash ?? ''}`,
    `timestamp: ${timestamp ?? ''}`,
  ];
  return lines.map((line) => (
    <Text key={line} style={styles.version}>
      {line}
    </Text>
  ));
}

/** The app's name plate; a hidden switch for developers. */
function Header() {
  const isDev = useSelector(selectIsDev);
  const clicks = useRef(0);

  const handleMagicDoor = () => {
    if (clicks.current < TAPS_TO_DEV_MODE) {
      clicks.current += 1;
      return;
    }
    clicks.current = 0;
    Toast.info(t(isDev ? 'close_devmode' : 'open_devmode'));
    updateIsDev(!isDev);
  };

  return (
    <Pressable testID="aboutHeader" onPress={handleMagicDoor} style={styles.header}>
      <Image source={icon.group5} style={styles.logo} />
      <Text
        testID="version"
        style={styles.version}
      >{`v${getReadableVersion()} ${getEnvAbbr(BUILD_ENV)}`}</Text>
      {isDev && <DevDetails />}
    </Pressable>
  );
}

function VersionRow() {
  const { version } = useSelector(selectLatest);
  const [found, setFound] = useState<LatestVersionRecord>();
  const isChecking = useRef(false);
  const isNewer = Boolean(version) && compareSemver(getVersion(), String(version)) === -1;

  const check = async () => {
    const record = await api.device.getLatest().catch(doNothing);
    await Toast.hide();
    if (!record?.version || !is.string(record.version)) return showAlert('', t('invalid_response'));
    if (compareSemver(record.version, getVersion()) <= 0) return showAlert('', t('no_update_available'));
    setFound(record);
    dispatch(updateLatestVersion({ ...record }));
  };

  const checkVersion = () => {
    if (isChecking.current) return;
    isChecking.current = true;
    Toast.loading(t('loading'));
    void check().finally(() => {
      isChecking.current = false;
    });
  };

  return (
    <>
      <SettingItem
        testID="checkVersion"
        title={t('version_updates')}
        hasArrow={false}
        extraAfter={
          isNewer && (
            <View style={styles.newVersion}>
              <Text style={styles.newVersionText}>{version}</Text>
              <View style={styles.dot} />
            </View>
          )
        }
        onPress={checkVersion}
      />
      <VersionUpgradePopup latest={found} isPassive onCancel={() => setFound(undefined)} />
    </>
  );
}

/** On Android only where the app came from the store that takes the rating. */
function useCanRate(): boolean {
  const [canRate, setCanRate] = useState(is.iOS());
  useEffect(() => {
    if (is.iOS()) return;
    legacyKeyStore.getChannel().then((channel) => setCanRate(channel === 'googleplay'), doNothing);
  }, []);
  return canRate;
}

function RatingDialog({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const goFeedback = () => {
    onClose();
    toFeedback({ isQuandrel: false, currentAddress: selectCurrentWallet()?.address });
  };
  const handleRate = async () => {
    onClose();
    Toast.loading(t('loading'));
    await askForRating().catch((error) => captureMessage(messageOf(error)));
    await Toast.hide();
  };
  return (
    <BottomDialog
      position="bottom"
      visible={visible}
      headTitle={t('app_rate')}
      description={t('app_rate_modal_desc', getStore())}
      icon={icon.rateApp}
      onClose={onClose}
      leftButton={{
        title: t('feedback'),
        color: '#E6F3FC',
        textStyle: styles.feedback,
        onPress: goFeedback,
      }}
      rightButton={{ title: t('favorable_comment'), color: color.main, onPress: handleRate }}
    />
  );
}

const isChannel = (entry: Partial<Contact> | null): entry is Contact =>
  [entry?.icon, entry?.link, entry?.text].every(is.string);

function useChannels(): Contact[] {
  const [channels, setChannels] = useState(() => getFallbackData().OStaticContacts.contacts);
  useEffect(() => {
    createConfigHooks('contacts')
      .syncContactsConfig(getFallbackData().OStaticContacts)
      .then(({ contacts }) => {
        if (Array.isArray(contacts)) setChannels(contacts.filter(isChannel));
      })
      .catch(doNothing);
  }, []);
  return channels;
}

const Channels = () => (
  <View style={styles.channels}>
    <Text accessibilityRole="header" style={styles.channelsTitle}>
      {t('official_channel')}
    </Text>
    <View style={styles.grid}>
      {useChannels().map(({ icon: picture, link, text }) => (
        <Pressable
          key={`${text}-${link}`}
          accessibilityRole="link"
          onPress={() => openUrl(link).catch(doNothing)}
          style={styles.channel}
        >
          <CacheImage source={{ uri: picture }} defaultSource={icon.globe} style={styles.channelIcon} />
          <Text numberOfLines={2} style={styles.channelText}>
            {hasTranslation(text) ? t(text) : text}
          </Text>
        </Pressable>
      ))}
    </View>
  </View>
);

const openReleaseNotes = () => {
  const page = Platform.OS === 'android' ? 'android-release-v2' : 'release-v2';
  toPostView(`${getSitesHost()}/support/questions/${page}`, t('release_log'));
};

function AboutScreen() {
  const isInReview = useSelector(selectIsInReview);
  const canRate = useCanRate();
  const [isRating, setIsRating] = useState(false);

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Header />
      <List>
        {canRate && (
          <SettingItem
            testID="rate"
            title={t('app_rate')}
            description={t('app_rate_desc', getStore())}
            hasArrow={false}
            extraAfter={<Image source={icon.starLight} />}
            onPress={() => setIsRating(true)}
          />
        )}
        {!isInReview && (
          <SettingItem testID="releaseNotes" title={t('release_log')} onPress={openReleaseNotes} />
        )}
        <VersionRow />
      </List>
      <Channels />
      <RatingDialog visible={isRating} onClose={() => setIsRating(false)} />
    </ScrollView>
  );
}

AboutScreen.navigationOptions = () => ({ title: t('about_us') });

/** The app's version and where its makers can be reached. */
export const About = withScreenComponent(AboutScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 32 },
  header: { alignItems: 'center', paddingTop: 32, paddingHorizontal: 20 },
  logo: { width: 72, height: 72, marginBottom: 12 },
  version: { color: color.t4, fontSize: 13, lineHeight: 20, textAlign: 'center' },
  newVersion: { flexDirection: 'row', alignItems: 'center' },
  newVersionText: { color: color.t4, fontSize: 14 },
  dot: { width: 6, height: 6, marginLeft: 6, borderRadius: 3, backgroundColor: color.red },
  feedback: { color: color.blueText },
  channels: { marginTop: 20, paddingVertical: 16, backgroundColor: color.white },
  channelsTitle: { paddingHorizontal: 20, color: color.t2, fontSize: 15, lineHeight: 22 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', paddingHorizontal: 8 },
  channel: { width: '25%', alignItems: 'center', paddingTop: 16, paddingHorizontal: 1 },
  channelIcon: { ...size.icon, width: 36, height: 36 },
  channelText: { marginTop: 8, color: color.t4, fontSize: 12, lineHeight: 16, textAlign: 'center' },
});

import { useEffect, useRef, useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { isGTAndroidP } from '@/base/device';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { getPlainHeader } from '@/features/Common/pageParts';
import { type TextKey, t } from '@/i18n/translate';
import { dispatch } from '@/store/storeAccessor';
import { createTorvi } from '@/store/wallets/walletActions';
import { selectHardWalletsById } from '@/store/wallets/walletSelectors';
import { Button, Image, type ImageSource, Toast } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { showAlert } from '@/ui/dialog/showAlert';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { checkUpdate } from '@/wallet/hardware/torvi';
import { type Device, getLifecycle, handleConnect, isInactivated } from './connection';
import { deviceQueue } from './deviceQueue';
import { alertError, handleUpdateApp } from './gate';
import { DevicePageHeader, DeviceTipLine } from './pageParts';
import { TorviGuideBanner } from './TorviGuideBanner';
import { useDeviceSearch } from './useDeviceSearch';

const CONNECT_TIMEOUT = 30;

/** Pairs the device; nothing when the app is too old for it. */
async function pair({ id, name }: Device) {
  await handleConnect({ id, name, timeout: CONNECT_TIMEOUT, isConnectDirectly: true });
  dispatch(createTorvi({ id, name }));
  const { sdkMode } = await checkUpdate();
  if (sdkMode === 'update') return undefined;
  return { status: await getLifecycle(), firstTime: await isInactivated() };
}

const Searching = ({ retry }: { retry: () => void }) => (
  <>
    <DevicePageHeader title={t('searching_torvi')} description={t('please_make_the_torvi_close_the_phone')} />
    <View style={styles.middle}>
      <View style={styles.search}>
        <Spin duration={2400} style={styles.radar}>
          <Image source={icon.torviRing} style={styles.ring} />
        </Spin>
        <Image source={icon.torviSearch} style={styles.picture} />
      </View>
      <Button
        type="ghost"
        testID="retry"
        title={t('retry')}
        color={color.white}
        textStyle={styles.retryText}
        onPress={retry}
      />
    </View>
    <TorviGuideBanner />
  </>
);

const CheckItem = ({ thumb, name, line }: { thumb: ImageSource; name: TextKey; line?: TextKey }) => (
  <View style={styles.item}>
    <Image source={thumb} style={size.icon} />
    <View style={styles.itemTexts}>
      <Text style={styles.itemName}>{t(name)}</Text>
      {line ? <Text style={styles.itemLine}>{t(line)}</Text> : null}
    </View>
  </View>
);

const NotFound = ({ retry }: { retry: () => void }) => {
  const isAndroid = Platform.OS === 'android';
  return (
    <>
      <ScrollView style={styles.body}>
        <DevicePageHeader title={t('no_hardware')} />
        <Text style={styles.checkTitle}>{t('please_confirm_the_following_items')}</Text>
        <CheckItem
          thumb={icon.bluetooth}
          name="open_the_bluetooth"
          line={isAndroid ? 'some_android_need_bluetooth_permission' : undefined}
        />
        {isAndroid && (
          <CheckItem thumb={icon.location} name="location" line="some_android_need_location_permission" />
        )}
        <CheckItem thumb={icon.torvi} name="open_the_torvi_and_close_to_the_phone" />
      </ScrollView>
      <PrimaryActionButton testID="retry" title={t('retry')} onPress={retry} />
    </>
  );
};

interface FoundProps {
  devices: Device[];
  selected: Device | undefined;
  onSelect: (device: Device) => void;
  onConnect: () => void;
}

const DeviceFoundList = ({ devices, selected, onSelect, onConnect }: FoundProps) => (
  <>
    <ScrollView style={styles.body}>
      <DevicePageHeader title={t('hardware_found')} />
      <View style={styles.list}>
        {devices.map((device) => (
          <Pressable
            key={device.id}
            testID="foundDevice"
            accessibilityRole="radio"
            aria-checked={device.id === selected?.id}
            onPress={() => onSelect(device)}
            style={({ pressed }) => [styles.device, pressed && styles.pressed]}
          >
            <Image source={icon.walletTorviNormal} style={styles.deviceIcon} />
            <Text numberOfLines={1} style={styles.deviceName}>
              {device.name}
            </Text>
            {device.id === selected?.id && <Image source={icon.checkBlue} style={size.icon} />}
          </Pressable>
        ))}
      </View>
      {isGTAndroidP && (
        <View style={styles.tip}>
          <DeviceTipLine text={t('please_check_the_drop_down_menu')} />
        </View>
      )}
    </ScrollView>
    <PrimaryActionButton testID="connectDevice" title={t('connect_hardware')} onPress={onConnect} />
  </>
);

function Screen() {
  const { devices, hasFailed, setConnecting, retry } = useDeviceSearch();
  const [chosen, setChosen] = useState<Device>();
  const paddingBottom = useBottomInset();
  const selected = chosen ?? devices[0];

  const isBusy = useRef(false);
  const isGone = useRef(false);
  useEffect(() => {
    isGone.current = false;
    return () => {
      isGone.current = true;
      // The device may take half a minute to answer.
      if (isBusy.current) void Toast.hide();
    };
  }, []);

  const connect = async () => {
    if (!selected || isBusy.current) return;
    if (selectHardWalletsById(selected.id).length > 0) {
      showAlert(null, t('hardware_has_been_bound'));
      return;
    }
    isBusy.current = true;
    setConnecting(true);
    Toast.loading(t('connecting'));
    try {
      const state = await deviceQueue.run(() => pair(selected));
      await Toast.hide();
      if (isGone.current) return;
      if (state) {
        const passProps = { ...state, device: selected };
        NavigationService.navigateWithoutThrottle({ screen: 'HardWalletSetupFlow', passProps });
      } else {
        handleUpdateApp();
      }
    } catch (error) {
      setConnecting(false);
      await Toast.hide();
      if (!isGone.current) alertError(error);
    } finally {
      isBusy.current = false;
    }
  };

  const renderContent = () => {
    if (hasFailed) return <NotFound retry={retry} />;
    if (devices.length === 0) return <Searching retry={retry} />;
    return <DeviceFoundList devices={devices} selected={selected} onSelect={setChosen} onConnect={connect} />;
  };
  return <View style={[styles.page, { paddingBottom }]}>{renderContent()}</View>;
}

Screen.displayName = 'HardWalletSearchDevice';
Screen.navigationOptions = getPlainHeader(color.white);

/** Finds a hardware wallet and pairs it. */
export const HardWalletSearchDevice = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  body: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  search: { width: 200, height: 200, alignItems: 'center', justifyContent: 'center', marginBottom: 20 },
  radar: { position: 'absolute' },
  ring: { width: 190, height: 190 },
  picture: { width: 110, height: 110 },
  retryText: { color: color.main },
  checkTitle: { marginHorizontal: 20, marginBottom: 8, color: color.t4, fontSize: 14, lineHeight: 21 },
  item: { flexDirection: 'row', marginHorizontal: 20, paddingVertical: 12 },
  itemTexts: { flex: 1, marginLeft: 14 },
  itemName: { color: color.t2, fontSize: 15, lineHeight: 24 },
  itemLine: { color: color.t4, fontSize: 13, lineHeight: 20 },
  list: { marginHorizontal: 20, borderTopWidth: size.pixel, borderTopColor: color.t7 },
  device: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t7,
  },
  pressed: { opacity: 0.6 },
  deviceIcon: { width: 32, height: 32 },
  deviceName: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 16 },
  tip: { marginHorizontal: 20, marginTop: 10 },
});

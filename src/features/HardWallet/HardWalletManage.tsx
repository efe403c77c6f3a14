import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useState } from 'react';
import { Platform, Pressable, ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { doNothing } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { SettingButtonItem, SettingItem } from '@/features/Common/SettingItem';
import { type TextKey, t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { getEnvConfig } from '@/services/http/hosts';
import { toDappView } from '@/services/support/pages';
import type { RootState, TorviDevice } from '@/store/state';
import { dispatch } from '@/store/storeAccessor';
import { updateTorvi } from '@/store/wallets/walletActions';
import { selectTorvi } from '@/store/wallets/walletSelectors';
import { Button, Image, Loading, Placeholder } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type Page, usePage } from '@/ui/navigation/usePage';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { checkUpdate, isTorviConnected, setDeviceName } from '@/wallet/hardware/torvi';
import { hasMode } from './applets';
import { bindingCodes } from './bindingCodes';
import { deviceQueue } from './deviceQueue';
import { alertError, handleUpdateApp } from './gate';
import { unbindDevice } from './unbind';
import { NO_BATTERY_VALUE, useDeviceStatus } from './useDeviceStatus';

const DEVICE_NAME = /^[0-9A-Za-z]{1,12}$/;
const CHARGING = 'FF';
/** The device takes a moment to appear under its new name. */
const RECONNECT_DELAY = 500;

/** iOS gives no colons. */
const formatAddress = (id: string) => (Platform.OS === 'ios' ? (id.match(/.{1,2}/g) ?? []).join(':') : id);

/** Runs work with the device behind a loading toast; false when it failed, which `onError` has told. */
async function runLoading(
  { during, isOpen }: Page,
  text: TextKey,
  work: () => Promise<void>,
  onError = alertError,
): Promise<boolean> {
  try {
    await during(t(text), () => deviceQueue.run(work));
    return true;
  } catch (error) {
    if (isOpen()) onError(error);
    return false;
  }
}

const tellFailure = (error: unknown) => showAlert(null, tt(messageOf(error)));
const askToConnect = () => showAlert(null, t('please_connect_torvi_first'));

function rename({ id, name }: TorviDevice, page: Page, onRenamed: () => void): void {
  const confirmRename = async (text: string) => {
    const newName = text.trim();
    if (!newName || newName === name) return;
    if (!DEVICE_NAME.test(newName)) {
      showAlert(null, t('please_input_valid_device_name'));
      return;
    }
    const isRenamed = await runLoading(page, 'updating', async () => {
      await setDeviceName(newName);
      dispatch(updateTorvi({ id, name: newName }));
    });
    if (isRenamed) setTimeout(onRenamed, RECONNECT_DELAY);
  };
  showPrompt({
    title: t('change_the_device_name'),
    message: t('please_input_valid_device_name'),
    placeholder: name,
    onConfirm: (text) => void confirmRename(text),
  });
}

async function viewCode({ id }: TorviDevice, page: Page): Promise<void> {
  let isConnected = false;
  await runLoading(page, 'loading', async () => {
    isConnected = Boolean(await isTorviConnected(id).catch(() => false));
  });
  if (!page.isOpen()) return;
  if (!isConnected) return askToConnect();
  try {
    const authCode = (await bindingCodes.get(id)) ?? '';
    NavigationService.navigate({ screen: 'HardWalletAuthCode', passProps: { authCode } });
  } catch (error) {
    tellFailure(error);
  }
}

async function toAppletManage(device: TorviDevice, page: Page): Promise<void> {
  let isConnected = false;
  let isAppOld = false;
  const isAnswered = await runLoading(
    page,
    'loading',
    async () => {
      isConnected = Boolean(await isTorviConnected(device.id));
      isAppOld = hasMode((await checkUpdate()).sdkMode, 'update');
    },
    tellFailure,
  );
  if (!isAnswered || !page.isOpen()) return;
  if (!isConnected) return askToConnect();
  if (isAppOld) return handleUpdateApp();
  track('wallet_manage_torvimanage', { from: 'torvi_manage' });
  NavigationService.navigate({ screen: 'HardWalletAppletManage', passProps: { device } });
}

function confirmUnbind({ id }: TorviDevice, page: Page, hasCode: boolean): void {
  const unbind = async () => {
    try {
      await page.during(t('unbinding'), () => unbindDevice(id));
      showSuccess(t('unbind_successful'), NavigationService.restartApp);
    } catch (error) {
      if (page.isOpen()) alertError(error);
    }
  };
  const message = hasCode ? t('please_confirm_binding_code_has_been_backuped') : undefined;
  showAlert(t('sure_to_unbind'), message, [
    { text: t('cancel'), style: 'cancel' },
    { text: t('confirm'), style: 'destructive', onPress: () => void unbind() },
  ]);
}

const openTutorial = () => toDappView(`${getEnvConfig().TORVI_URL}/get-started`, t('tutorial'));

type Status = ReturnType<typeof useDeviceStatus>;

function ConnectControl({ connectStatus, connect, disconnect }: Status) {
  if (connectStatus === 'unconnected') {
    return (
      <Button
        size="small"
        testID="connect"
        title={t('connect')}
        color={color.white}
        textStyle={styles.connectText}
        onPress={() => void connect()}
      />
    );
  }
  if (connectStatus === 'connecting') return <Text style={styles.status}>{t('connecting')}</Text>;
  return (
    <Pressable
      testID="disconnect"
      accessibilityRole="button"
      hitSlop={12}
      onPress={() => void disconnect()}
      style={styles.connected}
    >
      <View style={styles.dot} />
      <Text style={styles.status}>{t('connected')}</Text>
    </Pressable>
  );
}

function Battery({ batteryPower, isUpdating, connectStatus }: Status) {
  if (batteryPower === NO_BATTERY_VALUE && isUpdating) return <Loading color={color.white} />;
  const isCharging = batteryPower === CHARGING;
  const text = batteryPower === NO_BATTERY_VALUE ? batteryPower : `${batteryPower}%`;
  const isLit = connectStatus === 'connected';
  return (
    <Text testID="battery" style={[styles.battery, isLit && styles.lit, isCharging && styles.charging]}>
      {isCharging ? t('charging') : text}
    </Text>
  );
}

function Content({ device }: { device: TorviDevice }) {
  const { id, name = '', version } = device;
  const status = useDeviceStatus({ id, name });
  const page = usePage();
  const [hasCode, setHasCode] = useState(false);
  useEffect(() => {
    bindingCodes.get(id).then((code) => setHasCode(Boolean(code)), doNothing);
  }, [id]);

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.body}>
      <LinearGradient colors={color.gradient.torviStatus} style={styles.card}>
        <View style={styles.cardLine}>
          <Pressable
            testID="rename"
            accessibilityRole="button"
            accessibilityLabel={`${t('change_the_device_name')}: ${name}`}
            hitSlop={10}
            onPress={() => rename(device, page, () => void status.connect())}
            style={styles.nameButton}
          >
            <Text testID="deviceName" numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Image source={icon.editable} tintColor={color.white} style={size.iconMini} />
          </Pressable>
          <ConnectControl {...status} />
        </View>
        <Text style={styles.label}>{t('battery_power')}</Text>
        <Battery {...status} />
      </LinearGradient>

      <View style={styles.group}>
        <SettingItem testID="tutorial" title={t('tutorial')} onPress={openTutorial} />
      </View>
      <View style={styles.group}>
        <SettingItem
          testID="applets"
          title={t('torvi_applet_manage')}
          onPress={() => void toAppletManage(device, page)}
        />
        <SettingItemBorder />
        {hasCode && (
          <>
            <SettingItem
              testID="viewCode"
              title={t('auth_code')}
              onPress={() => void viewCode(device, page)}
            />
            <SettingItemBorder />
          </>
        )}
        <SettingItem title={t('hardware_version')} extraAfter={version} hasArrow={false} />
        <SettingItemBorder />
        <SettingItem title={t('bluetooth_address')} extraAfter={formatAddress(id)} hasArrow={false} />
      </View>
      <View style={styles.group}>
        <SettingButtonItem
          testID="unbind"
          title={t('unbind')}
          border={false}
          style={styles.unbind}
          onPress={() => confirmUnbind(device, page, hasCode)}
        />
      </View>
    </ScrollView>
  );
}

function Screen({ id }: { id: string }) {
  const device = useSelector((state: RootState) => selectTorvi(state, id));
  return device ? <Content key={id} device={device} /> : <Placeholder type="NoResult" />;
}

Screen.displayName = 'HardWalletManage';
Screen.navigationOptions = () => ({ title: t('manage_torvi') });

/** Everything about one paired device. */
export const HardWalletManage = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  body: { paddingBottom: 30 },
  card: { margin: 15, marginBottom: 5, padding: 20, borderRadius: 12 },
  cardLine: { minHeight: 32, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  nameButton: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 6, marginRight: 12 },
  name: { flexShrink: 1, color: color.white, fontSize: 18, fontWeight: '500' },
  connectText: { color: color.t2 },
  connected: { flexDirection: 'row', alignItems: 'center' },
  dot: { width: 8, height: 8, marginRight: 6, borderRadius: 4, backgroundColor: color.coolGreen },
  status: { color: color.white, fontSize: 14 },
  label: { marginTop: 24, color: 'rgba(255, 255, 255, 0.7)', fontSize: 13 },
  battery: { marginTop: 2, color: 'rgba(255, 255, 255, 0.5)', fontSize: 30, lineHeight: 40 },
  lit: { color: color.white },
  charging: { fontSize: 18 },
  group: { marginTop: 10 },
  unbind: { color: color.red },
});

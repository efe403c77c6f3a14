import { useCallback, useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { messageOf } from '@/base/text';
import { LoadFailed } from '@/features/Common/LoadFailed';
import { t, tt } from '@/i18n/translate';
import { Loading, Placeholder } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { checkUpdate } from '@/wallet/hardware/torvi';
import { AppletRow } from './AppletRow';
import { type AppletInfo, hasMode, isAppletSupported, sortApplets } from './applets';
import { type Device, handleConnect } from './connection';
import { deviceQueue } from './deviceQueue';
import { handleBindCheck, handleUpdateApp, PROMPT_DELAY } from './gate';

const close = () => NavigationService.pop();

/** Nothing when the app must be updated first, for which the user is asked. */
async function loadApplets(device: Device): Promise<AppletInfo[] | undefined> {
  await handleConnect(device);
  await handleBindCheck(device);
  const { sdkMode, availableAppList } = await checkUpdate();
  if (hasMode(sdkMode, 'update')) {
    setTimeout(handleUpdateApp, PROMPT_DELAY);
    return undefined;
  }
  return sortApplets(availableAppList.filter(isAppletSupported));
}

function useApplets(device: Device) {
  const [applets, setApplets] = useState<AppletInfo[]>();
  const [hasFailed, setHasFailed] = useState(false);
  const { id, name } = device;

  const isGone = useRef(false);
  const load = useCallback(async () => {
    setApplets(undefined);
    setHasFailed(false);
    try {
      setApplets(await deviceQueue.run(() => loadApplets({ id, name })));
    } catch (error) {
      if (isGone.current) return;
      setHasFailed(true);
      showAlert(null, tt(messageOf(error)), [{ text: t('confirm'), onPress: close }]);
    }
  }, [id, name]);

  useEffect(() => {
    isGone.current = false;
    void load();
    return () => {
      isGone.current = true;
    };
  }, [load]);
  return { applets, hasFailed, load };
}

interface Props {
  device: Device;
  /** Begin with all that waits. */
  updateNow?: boolean;
}

function Screen({ device, updateNow = false }: Props) {
  const { applets, hasFailed, load } = useApplets(device);
  const busyRows = useRef(new Set<string>()).current;

  const goBack = () => {
    if (busyRows.size === 0) return close();
    showAlert(null, t('update_uncompleted_are_you_sure_to_leave'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: close },
    ]);
  };
  useScreenHandlers({
    goBack,
    onBackHandlerEvent: () => {
      goBack();
      return true;
    },
  });

  if (hasFailed) {
    return <LoadFailed onRetry={() => void load()} />;
  }
  if (!applets) {
    return (
      <View style={styles.loading}>
        <Loading />
        <Text style={styles.loadingText}>{t('loading')}</Text>
      </View>
    );
  }
  if (applets.length === 0) return <Placeholder type="NoResult" titles={[t('no_data')]} />;
  return (
    <ScrollView style={styles.page}>
      {applets.map((applet) => (
        <AppletRow
          key={applet.name}
          applet={applet}
          deviceId={device.id}
          updateNow={updateNow}
          busyRows={busyRows}
        />
      ))}
    </ScrollView>
  );
}

Screen.displayName = 'HardWalletAppletManage';
Screen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('applet_manage'),
  gestureEnabled: false,
  headerLeft: () => renderHeaderButtons(route, { id: 'goBack', icon: icon.back, testID: 'navBack' }),
});

/** Installs, updates and imports what a device can hold. */
export const HardWalletAppletManage = withScreenComponent(Screen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: color.white },
  loadingText: { marginTop: 10, color: color.t4, fontSize: 14 },
});

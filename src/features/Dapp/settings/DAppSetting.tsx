import { useRef, useState } from 'react';
import { ScrollView, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { useAsync } from '@/base/hooks';
import { KEYS, storage } from '@/base/storage';
import { SettingItem } from '@/features/Common/SettingItem';
import { type TextKey, t } from '@/i18n/translate';
import { httpCache } from '@/native/nativeModules';
import { clearApproveCache, updateWeb3Inject } from '@/store/dapps/dappActions';
import { selectIsAlwaysInjectWeb3 } from '@/store/dapps/dappSelectors';
import { List, Switch, Toast } from '@/ui';
import { showPrompt } from '@/ui/dialog/showPrompt';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

const tellFailure = () => Toast.warning(t('unexpected_error_occurred'));

function useHttpCache() {
  const [size, setSize] = useState('<1kb');
  const isCleaning = useRef(false);
  useAsync(
    async () => setSize(await httpCache.getSemanticSizes()),
    [],
    () => {},
  );

  const clean = async () => {
    if (isCleaning.current) return;
    isCleaning.current = true;
    try {
      await storage.setItem(KEYS.WEBVIEW_CACHE_CLEAR_NEXT, '1');
      await httpCache.clear();
      Toast.success(t('clean_cache_success'));
      if (size) setSize('0');
    } catch {
      tellFailure();
    }
    isCleaning.current = false;
  };
  return { size, clean };
}

const forgetApprovals = () =>
  showPrompt({
    isConfirm: true,
    title: t('dapp_setting_dissconnect_address'),
    message: t('dapp_setting_dapp_need_reapprove_after_disconnect'),
    onConfirm: () => {
      if (!clearApproveCache()) return tellFailure();
      Toast.success(t('disconnected'));
    },
  });

const Notice = ({ text }: { text: TextKey }) => <Text style={styles.notice}>{t(text)}</Text>;

function DAppSettingScreen() {
  const isPrivate = !useSelector(selectIsAlwaysInjectWeb3);
  const { size, clean } = useHttpCache();
  return (
    <ScrollView style={styles.page}>
      <List>
        <SettingItem
          title={t('dapp_privacy_mode')}
          hasArrow={false}
          extraAfter={
            <Switch
              testID="privacyMode"
              value={isPrivate}
              onValueChange={(isOn) => void updateWeb3Inject(!isOn)}
            />
          }
        />
      </List>
      <Notice text="when_privacy_mode_is_enabled_dapp_must_request_approvement_to_get_accounts" />
      <List>
        <SettingItem
          testID="cleanHttpCache"
          title={t('clean_http_cache')}
          hasArrow={false}
          extraAfter={size}
          onPress={() => void clean()}
        />
      </List>
      <List>
        <SettingItem
          testID="forgetApprovals"
          title={t('dapp_setting_dissconnect_address')}
          hasArrow={false}
          onPress={forgetApprovals}
        />
      </List>
      <Notice text="dapp_setting_dapp_need_reapprove_after_disconnect" />
    </ScrollView>
  );
}

DAppSettingScreen.navigationOptions = () => ({ title: t('dapp_setting') });

/** What pages may know of the user, and what the browser has kept of them. */
export const DAppSetting = withScreenComponent(DAppSettingScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  notice: { marginTop: 8, marginHorizontal: 20, color: color.t4, fontSize: 12, lineHeight: 17 },
});

import { ScrollView, Text } from 'react-native';
import { useSelector } from 'react-redux';
import { getAvailableLocaleObj } from '@/i18n/locales';
import { t } from '@/i18n/translate';
import { setPrivacyMode } from '@/store/deviceActions';
import { selectCurrency, selectLocale, selectPrivacyMode } from '@/store/deviceSelectors';
import { selectIsDev, selectSettings } from '@/store/localData/globalSelectors';
import { selectIsInReview } from '@/store/reviewFlag';
import { dispatch } from '@/store/storeAccessor';
import { List, Switch } from '@/ui';
import { SettingItem } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { SecuritySetting } from './locks/SecuritySetting';

const open = (target: NavTarget) => () => NavigationService.navigate(target);

function PrivacySetting() {
  const isHidden = useSelector(selectPrivacyMode);
  return (
    <>
      <List>
        <SettingItem
          title={t('hidden_balance')}
          hasArrow={false}
          extraAfter={
            <Switch
              testID="privacySwitch"
              value={isHidden}
              onValueChange={(next) => dispatch(setPrivacyMode(next))}
            />
          }
        />
      </List>
      <Text style={styles.note}>{t('will_hide_asset_amount_in_privacy_mode')}</Text>
    </>
  );
}

function SettingScreen() {
  const locale = useSelector(selectLocale);
  const currency = useSelector(selectCurrency);
  const isDev = useSelector(selectIsDev);
  const isInReview = useSelector(selectIsInReview);
  const { networkDetection } = useSelector(selectSettings);

  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <SecuritySetting />
      <PrivacySetting />
      <List>
        <SettingItem
          testID="language"
          title={t('multi_language')}
          extraAfter={getAvailableLocaleObj(locale).name}
          onPress={open({ screen: 'Language' })}
        />
        <SettingItem
          testID="currency"
          title={t('currency_unit')}
          extraAfter={currency}
          onPress={open({ screen: 'Currency' })}
        />
        <SettingItem testID="nodes" title={t('node_setting')} onPress={open({ screen: 'Node' })} />
        {!isInReview && (
          <SettingItem testID="dapps" title={t('dapp_setting')} onPress={open({ screen: 'DAppSetting' })} />
        )}
        {networkDetection?.network299Visible === true && (
          <SettingItem
            testID="networkDetection"
            title={t('network_detection')}
            onPress={open({ screen: 'NetworkDetection', passProps: { uri: networkDetection.network299Url } })}
          />
        )}
      </List>
      {isDev && (
        <List>
          <SettingItem
            testID="environment"
            title={t('env_setting')}
            onPress={open({ screen: 'Environment' })}
          />
          <SettingItem testID="codepush" title="Codepush Setting" onPress={open({ screen: 'Codepush' })} />
        </List>
      )}
    </ScrollView>
  );
}

SettingScreen.navigationOptions = () => ({ title: t('usage_setting') });

/** The preferences of the whole app. */
export const Setting = withScreenComponent(SettingScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { paddingBottom: 24 },
  note: { marginTop: 8, marginHorizontal: 20, color: color.t4, fontSize: 12, lineHeight: 18 },
});

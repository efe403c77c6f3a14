import { useEffect } from 'react';
import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { isEos } from '@/base/chainTypes';
import { getVersion } from '@/base/device';
import { handleNextDebounce, selectAllTips, type TipKey, updateTipStatus } from '@/features/Common/guideTips';
import { t } from '@/i18n/translate';
import { selectIsNewInstalled } from '@/store/deviceSelectors';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Button, Image } from '@/ui';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { GuideModal, guideTextStyles } from './GuideModal';
import { networksPicture, walletsPicture } from './tipPictures';

/** The version that brought what the sheet tells about. */
const INTRODUCED_VERSION = '2.10.0';

function useNewVersionSheet() {
  const seenVersion = useSelector(selectAllTips).newVersionOnboard;
  const isNewInstalled = useSelector(selectIsNewInstalled);
  useEffect(() => {
    const version = getVersion();
    if (version === seenVersion) return;
    const isIntroduced = version.startsWith(INTRODUCED_VERSION);
    if (!isNewInstalled && !isIntroduced) return;
    if (!isNewInstalled) {
      NavigationService.navigateWithoutThrottle(withModalName('NewVersionOnboardModal'));
    }
    updateTipStatus({ tip: 'newVersionOnboard', status: version });
  }, [seenVersion, isNewInstalled]);
}

interface TipProps {
  tipStatus?: number;
  close: () => void;
}

const SwitchWalletTip = ({ tipStatus, close }: TipProps) => (
  <GuideModal
    hasArrow
    testID="tipSwitchWallet"
    tipStatus={tipStatus}
    position="top"
    onClosed={close}
    style={[styles.belowHeader, styles.atLeft]}
    arrowStyle={styles.leftArrow}
  >
    <Image source={walletsPicture} style={styles.banner} />
    <Text style={guideTextStyles.text}>{t('switch_wallet_tip')}</Text>
  </GuideModal>
);

const SwitchNetworkTip = ({ tipStatus, close }: TipProps) => (
  <GuideModal
    hasArrow
    testID="tipSwitchNetwork"
    tipStatus={tipStatus}
    position="top"
    onClosed={close}
    style={styles.belowHeader}
    arrowStyle={styles.middleArrow}
  >
    <Image source={networksPicture} style={styles.banner} />
    <Text style={guideTextStyles.text}>{t('switch_network_tip')}</Text>
  </GuideModal>
);

const FunctionBarTip = ({ tipStatus, close }: TipProps) => (
  <GuideModal
    hasArrow
    hasRectangle
    testID="tipFunctionBar"
    tipStatus={tipStatus}
    position="top"
    onClosed={close}
    rectangleStyle={styles.functionBar}
    style={styles.belowFunctionBar}
    arrowStyle={styles.middleArrow}
  >
    <Text style={guideTextStyles.text}>{t('use_functionbar_tip')}</Text>
  </GuideModal>
);

function HelpCenterTip({ tipStatus, close }: TipProps) {
  const learn = () => {
    close();
    NavigationService.navigate({ screen: 'HelpCenter' });
  };
  return (
    <GuideModal tipStatus={tipStatus} onClosed={close}>
      <Image source={icon.velmoraLogo} style={styles.logo} />
      <Text style={guideTextStyles.text}>{t('visit_more_wallet_tutorial_desc')}</Text>
      <Button
        size="large"
        testID="guideHelpCenter"
        title={t('go')}
        onPress={close}
        containerStyle={styles.button}
      />
      <Button
        type="ghost"
        title={t('go_to_learn')}
        onPress={learn}
        containerStyle={styles.link}
        textStyle={styles.linkText}
      />
    </GuideModal>
  );
}

const DeviceOfflineTip = ({ tipStatus, close }: TipProps) => (
  <GuideModal tipStatus={tipStatus}>
    <Text accessibilityRole="header" style={guideTextStyles.title}>
      {t('device_offline_title')}
    </Text>
    <Text style={guideTextStyles.text}>{t('device_offline_desc')}</Text>
    <Button
      size="large"
      testID="guideOffline"
      title={t('understood')}
      onPress={close}
      containerStyle={styles.button}
    />
  </GuideModal>
);

const EosManageTip = ({ tipStatus, close }: TipProps) => (
  <GuideModal
    hasArrow
    testID="entryEosManage"
    tipStatus={tipStatus}
    position="top"
    onClosed={close}
    animationDuration={0}
    style={styles.eosBubble}
    arrowStyle={styles.eosArrow}
  >
    <Text style={styles.eosText}>{t('entry_eos_manage_tip')}</Text>
  </GuideModal>
);

const SHOWN = 1;
const HIDDEN = 2;

/** Shows new users around the home page: one tip after the other, each of them once. */
export function GuideTips({ isOffline }: { isOffline: boolean }) {
  const tips = useSelector(selectAllTips);
  const { chainType } = useSelector(selectCurrentWallet);
  useNewVersionSheet();

  const inChain = (tip: TipKey, next?: TipKey): TipProps => ({
    tipStatus: tips[tip],
    close: () => handleNextDebounce(tips, tip, next),
  });
  const once = (tip: TipKey, isDue: boolean): TipProps => ({
    ...inChain(tip),
    tipStatus: isDue && !tips[tip] ? SHOWN : HIDDEN,
  });

  return (
    <>
      <SwitchWalletTip {...inChain('switchNewWallet', 'switchNetwork')} />
      <SwitchNetworkTip {...inChain('switchNetwork', 'functionBar')} />
      <FunctionBarTip {...inChain('functionBar', 'helpCenter')} />
      <HelpCenterTip {...inChain('helpCenter')} />
      <DeviceOfflineTip {...once('offlineGuide', isOffline)} />
      <EosManageTip {...once('entryEosManage', isEos(chainType))} />
    </>
  );
}

const styles = StyleSheet.create({
  belowHeader: { alignSelf: 'center', marginTop: 54 },
  atLeft: { alignSelf: 'flex-start', marginLeft: 10 },
  leftArrow: { left: 14 },
  middleArrow: { alignSelf: 'center' },
  functionBar: { top: 180, left: 12, right: 12, height: 70 },
  belowFunctionBar: { alignSelf: 'center', marginTop: 262 },
  banner: { alignSelf: 'center', width: 275, height: 118, marginBottom: 14 },
  logo: { alignSelf: 'center', width: 56, height: 56, marginBottom: 14 },
  button: { marginTop: 20 },
  link: { marginTop: 4, marginBottom: -8 },
  linkText: { fontSize: 14, color: color.blueText },
  eosBubble: {
    alignSelf: 'flex-end',
    width: 'auto',
    maxWidth: 230,
    marginTop: 100,
    marginRight: 15,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 8,
    backgroundColor: color.main,
  },
  eosArrow: { top: -4, right: 16, width: 10, height: 10, backgroundColor: color.main },
  eosText: { fontSize: 12, lineHeight: 17, color: color.white },
});

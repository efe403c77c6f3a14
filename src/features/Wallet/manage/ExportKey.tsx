/*
 * Shows an exported keystore or private key on two pages, as text to copy and as a QR code. Two
 * thin screens pass their secret and titles to the shared ExportKey, which keeps the tab bar and
 * the pager on one index. Shortly after mounting it opens a screenshot warning, and the copy
 * button stays disabled until that is closed. Going back skips the guide that came before.
 */
import { useEffect, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { Pager } from '@/features/Common/Pager';
import { ScreenshotWarning } from '@/features/Identity/ScreenshotWarning';
import { t } from '@/i18n/translate';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { CopyWithRiskTip } from './CopyWithRiskTip';
import { ShelteredQRCode } from './ShelteredQRCode';

interface TabBarProps {
  /**
   * The key is both the React key and the testID of a tab.
   */
  tabs: { key: string; title: string }[];
  index: number;
  onChange: (index: number) => void;
}

const ExportTabBar = ({ tabs, index, onChange }: TabBarProps) => (
  <View accessibilityRole="tablist" style={styles.tabs}>
    {tabs.map(({ key, title }, position) => {
      const isActive = position === index;
      return (
        <Pressable
          key={key}
          accessibilityRole="tab"
          aria-selected={isActive}
          testID={key}
          onPress={() => onChange(position)}
          style={[styles.tab, isActive && styles.activeTab]}
        >
          <Text style={[styles.tabText, isActive && styles.activeText]}>{title}</Text>
        </Pressable>
      );
    })}
  </View>
);

interface Props {
  secret: string;
  /** Begins the keys of the tabs. */
  name: 'Keystore' | 'PrivateKey';
  tabTitle: string;
  copyTitle: string;
}

/**
 * In milliseconds. Copying is already blocked during this wait, not just while the warning is
 * open.
 */
const WARNING_DELAY = 500;

/** A secret as text and as QR code, once the user has been warned of screenshots. */
function ExportKey({ secret, name, tabTitle, copyTitle, route }: Props & ScreenProps) {
  useSecretParams({ route });
  // Both the tabs and a swipe of the pager set it, so neither can fall out of step with the other.
  const [index, setIndex] = useState(0);
  // The window's width serves until the first layout reports the real one. A reported width of 0
  // is ignored and the last value kept, as pages of no width would show nothing.
  const [width, setWidth] = useState<number>(size.windowWidth);
  // Moves from 'due' to 'open' to 'read'. Three values are needed because the warning is hidden
  // both before and after it is shown, yet only 'read' allows copying.
  const [warning, setWarning] = useState<'due' | 'open' | 'read'>('due');
  const closeWarning = () => setWarning('read');

  // Runs once per mount, so the warning does not come back on a change of tab. The cleanup drops
  // the timer if the user leaves within the delay.
  useEffect(() => {
    const timer = setTimeout(() => setWarning('open'), WARNING_DELAY);
    return () => clearTimeout(timer);
  }, []);

  // Past the guide, to the screen that exported the secret.
  useScreenHandlers({ goBack: () => NavigationService.pop(2) });

  // The close handler and the "understood" button both count as having read the warning.
  return (
    <View style={styles.page}>
      <ExportTabBar
        tabs={[
          { key: `${name}Copy`, title: tabTitle },
          { key: `${name}QRCode`, title: t('qrcode') },
        ]}
        index={index}
        onChange={setIndex}
      />
      <Pager
        index={index}
        onIndexChange={setIndex}
        width={width}
        pageWidth={width}
        onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width || width)}
        style={styles.pager}
      >
        <CopyWithRiskTip
          backupText={secret}
          headTitle={copyTitle}
          btnText={copyTitle}
          btnDisabled={warning !== 'read'}
          description={t('$target_risk_tip_description', { target: copyTitle })}
        />
        <ShelteredQRCode backupText={secret} />
      </Pager>
      <ScreenshotWarning
        visible={warning === 'open'}
        description={t('do_not_sharing_it_causing_loss')}
        onClose={closeWarning}
        rightButton={{ testID: 'screenshotRead', title: t('understood'), onPress: closeWarning }}
      />
    </View>
  );
}

/**
 * Called in two steps: the title key is fixed when the module loads, and the inner function
 * receives the route and translates the title when the header is needed.
 */
const getHeader =
  (title: 'export_keystore' | 'export_private_key') =>
  ({ route }: Required<ScreenProps>) => ({
    title: t(title),
    // The id must equal the name of the goBack handler that ExportKey registers, which pops two
    // screens. With WalletManage, BackupGuide and ExportKeystore on the stack, that lands on
    // WalletManage.
    headerLeft: () => renderHeaderButtons(route, { id: 'goBack', icon: icon.back }),
  });

/**
 * The keystore prop is filled by the guide's passProps. The name gives the tabs the keys
 * KeystoreCopy and KeystoreQRCode.
 */
const ExportKeystoreScreen = ({ keystore, route }: { keystore: string } & ScreenProps) => (
  <ExportKey
    route={route}
    secret={keystore}
    name="Keystore"
    tabTitle="Keystore"
    copyTitle={t('copy_keystore')}
  />
);
ExportKeystoreScreen.navigationOptions = getHeader('export_keystore');
export const ExportKeystore = withScreenComponent(ExportKeystoreScreen);

/**
 * The same page for a private key, with the tab keys PrivateKeyCopy and PrivateKeyQRCode. Here the
 * tab's title is translated, while "Keystore" above is a fixed word.
 */
const ExportPrivateKeyScreen = ({ privateKey, route }: { privateKey: string } & ScreenProps) => (
  <ExportKey
    route={route}
    secret={privateKey}
    name="PrivateKey"
    tabTitle={t('private_key')}
    copyTitle={t('copy_privateKey')}
  />
);
ExportPrivateKeyScreen.navigationOptions = getHeader('export_private_key');
export const ExportPrivateKey = withScreenComponent(ExportPrivateKeyScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  tabs: { flexDirection: 'row', borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  tab: { flex: 1, height: 46, alignItems: 'center', justifyContent: 'center' },
  activeTab: { borderBottomWidth: 2, borderBottomColor: color.main },
  tabText: { color: color.t2, fontSize: 15 },
  activeText: { color: color.main },
  pager: { flex: 1 },
});

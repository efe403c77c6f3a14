/*
 * Warns the user about the risks of an exported secret before the screen that shows it. The secret
 * is already in the route's params when the guide opens; the type picks the warning and tips, and
 * "next" passes the secret on to the screen that getExportScreen chooses. The guide stays in the
 * stack beneath that screen, and the back button of the keystore and private key screens counts on
 * it by popping two.
 */
import { ScrollView, View } from 'react-native';
import { BottomBar } from '@/features/Common/FormPage';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { DottedLine, getPlainHeader, PageTitle } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { NavTarget } from '@/ui/navigation/navTarget';
import { useSecretParams } from '@/ui/navigation/useSecretParams';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ExportedKey } from './exportKey';

interface Params {
  type: 'keystore' | 'privatekey';
  /**
   * Either one string or, for EOS, a set of key pairs; the shape decides the next screen.
   */
  data: ExportedKey;
  wallet: Pick<WalletRecord, 'id' | 'chainType'>;
  /** The screen that exported the key. */
  comeFrom?: 'WalletManage' | 'WalletAddressScan';
}

/**
 * The warnings are functions so that they are translated at render time, in the language then in
 * use. The tips are translation keys and serve as React keys too, so they must differ within a
 * type.
 */
const texts = {
  keystore: {
    getWarning: () => t('obtain_keystore_password_equals_owning_the_wallet_asset'),
    tips: ['guide_backup_keystore_tip1', 'guide_backup_keystore_tip2'],
  },
  privatekey: {
    getWarning: () => t('obtain_$name_equals_owning_the_wallet_asset', { name: t('privatekey') }),
    tips: ['guide_backup_privatekey_tip1', 'guide_backup_privatekey_tip2'],
  },
} as const;

function getExportScreen({ type, data, wallet }: Params): NavTarget {
  // Checked before the type, so key pairs open the EOS screen whatever type says. Once past this,
  // data is known to be a string.
  if (typeof data !== 'string') {
    return { screen: 'EosExportPrivateKeys', passProps: { keyPairs: data, walletId: wallet.id } };
  }
  // The param names must match the props that the two screens read. Type 'keystore' with a string
  // opens ExportKeystore with { keystore: data }; 'privatekey' passes it as privateKey.
  return type === 'keystore'
    ? { screen: 'ExportKeystore', passProps: { keystore: data } }
    : { screen: 'ExportPrivateKey', passProps: { privateKey: data } };
}

function BackupGuideScreen(params: Params & ScreenProps) {
  useSecretParams(params);
  const { getWarning, tips } = texts[params.type];
  return (
    <View style={styles.page}>
      <ScrollView contentContainerStyle={styles.content} style={styles.scroll}>
        <Image source={icon.backup} style={styles.picture} />
        <PageTitle title={t('backup_warning')} text={getWarning()} />
        {tips.map((tip) => (
          <DottedLine key={tip}>{t(tip)}</DottedLine>
        ))}
      </ScrollView>
      <BottomBar style={styles.bar}>
        <PrimaryActionButton
          testID="next"
          title={t('next')}
          onPress={() => NavigationService.navigate(getExportScreen(params))}
        />
      </BottomBar>
    </View>
  );
}

BackupGuideScreen.navigationOptions = () => getPlainHeader(color.white);

/** Warns before a private key or keystore can be seen. */
export const BackupGuide = withScreenComponent(BackupGuideScreen);

/**
 * The scroll area takes all the height that is left, which keeps the button at the bottom while
 * long tips scroll.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  scroll: { flex: 1 },
  content: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 24 },
  picture: { alignSelf: 'center', marginBottom: 20 },
  bar: { paddingTop: 12, borderTopWidth: 0 },
});

import { Text, View } from 'react-native';
import { toMigrate } from '@/features/Wallet/manage/toMigrate';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { Button } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

/** Asks for the upgrade of an EOS account to keys that other wallets know too. */
export const EosKeyUpgradeBanner = ({ currentWallet }: { currentWallet: WalletRecord }) => (
  <View style={styles.panel}>
    <Text style={styles.title}>{t('upgrade_public_keys_to_support_standard')}</Text>
    <Text style={styles.text}>
      {t('upgrade_$account_public_keys_to_support_standard_desc', { account: currentWallet.address })}
    </Text>
    <Button
      type="ghost"
      size="small"
      title={t('upgrade_now')}
      onPress={() => toMigrate(currentWallet)}
      containerStyle={styles.button}
      textStyle={styles.buttonText}
    />
  </View>
);

const styles = StyleSheet.create({
  panel: { paddingHorizontal: 15, paddingVertical: 14, backgroundColor: color.main },
  title: { fontSize: 15, lineHeight: 21, fontWeight: 'bold', color: color.white },
  text: { marginTop: 4, fontSize: 13, lineHeight: 19, color: color.white },
  button: { alignSelf: 'flex-start', marginTop: 10 },
  buttonText: { color: color.main },
});

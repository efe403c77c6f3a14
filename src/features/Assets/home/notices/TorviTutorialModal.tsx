import { Text } from 'react-native';
import { useSelector } from 'react-redux';
import { GuideModal, guideTextStyles } from '@/features/Assets/home/tips/GuideModal';
import { selectAllTips, updateTipStatus } from '@/features/Common/guideTips';
import { t } from '@/i18n/translate';
import { getEnvConfig } from '@/services/http/hosts';
import { toPostView } from '@/services/support/pages';
import { isTorviWallet } from '@/store/wallets/sources';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Button, Image } from '@/ui';
import { icon, StyleSheet } from '@/ui/style';

const DUE = 1;
const DONE = 2;

const finish = () => updateTipStatus({ tip: 'torvi', status: DONE });

function openTutorial() {
  toPostView(`${getEnvConfig().TORVI_URL}/get-started`, t('view_the_tutorial'));
  finish();
}

/** Offers the tutorial once a hardware wallet is paired. */
export function TorviTutorialModal() {
  const { source } = useSelector(selectCurrentWallet);
  const status = useSelector(selectAllTips).torvi || DUE;
  return (
    <GuideModal tipStatus={isTorviWallet(source) ? status : DONE}>
      <Image source={icon.complete} style={styles.picture} />
      <Text accessibilityRole="header" style={guideTextStyles.title}>
        {t('matching_completed')}
      </Text>
      <Text style={guideTextStyles.text}>{t('check_the_tutorial_use_torvi_to_transfer')}</Text>
      <Button
        size="large"
        title={t('view_the_tutorial')}
        onPress={openTutorial}
        containerStyle={styles.button}
      />
      <Button type="ghost" title={t('close')} onPress={finish} containerStyle={styles.close} />
    </GuideModal>
  );
}

const styles = StyleSheet.create({
  picture: { alignSelf: 'center', marginBottom: 12 },
  button: { marginTop: 20 },
  close: { marginTop: 4, marginBottom: -8 },
});

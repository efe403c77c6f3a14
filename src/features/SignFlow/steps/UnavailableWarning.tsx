import { Text } from 'react-native';
import { t } from '@/i18n/translate';
import { toFeedback } from '@/services/support/pages';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { getLeaveControl, StepFrame } from './StepFrame';

/** Tells that this version of the app can't carry out the request. */
export const UnavailableWarning = ({ handleCancel }: { handleCancel: () => void }) => (
  <StepFrame
    header={{
      left: getLeaveControl(0, handleCancel),
      right: {
        content: <Image source={icon.headphone} style={size.icon} />,
        action: () => toFeedback({ currentAddress: selectCurrentWallet().address }),
        accessibilityLabel: t('feedback'),
      },
    }}
    contentStyle={styles.content}
  >
    <Image source={icon.warningTip} style={styles.icon} />
    <Text style={styles.title}>{t('current_version_is_not_available')}</Text>
    <Text style={styles.text}>{t('please_update_the_app')}</Text>
  </StepFrame>
);

const styles = StyleSheet.create({
  content: { alignItems: 'center', justifyContent: 'center', paddingBottom: 60 },
  icon: { width: 72, height: 72 },
  title: { marginTop: 20, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
  text: { marginTop: 8, color: color.t4, fontSize: 15, lineHeight: 22, textAlign: 'center' },
});

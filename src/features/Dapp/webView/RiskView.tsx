import { Pressable, Text, View } from 'react-native';
import { getHostFromUrl } from '@/base/url';
import { type TextKey, t } from '@/i18n/translate';
import { toFeedback } from '@/services/support/pages';
import { useCurrentWallet } from '@/store/storeHooks';
import { Button, Image } from '@/ui';
import { ButtonBar } from '@/ui/buttons/ButtonBar';
import { color, icon, StyleSheet } from '@/ui/style';
import type { RiskLevel } from './risk';

interface Props {
  type: RiskLevel;
  url: string;
  close: () => void;
  /** Shows the site in spite of the risk. */
  skip: () => void;
}

const texts: Record<RiskLevel, [title: TextKey, text: TextKey]> = {
  BLOCK: ['deny_access', 'deny_access_notice'],
  WARNING: ['risk_warning_title', 'risk_warning_desc'],
  NO_HTTPS: ['risk_warning_title', 'none_https_web_url'],
};

/** Stands in place of a site that may harm the user. */
export function RiskView({ type, url, close, skip }: Props) {
  const wallet = useCurrentWallet();
  const [title, text] = texts[type];
  const isBlocked = type === 'BLOCK';
  return (
    <View style={styles.page}>
      <View style={styles.content}>
        <Image source={isBlocked ? icon.siteBlocked : icon.riskWarningModalIcon} style={styles.icon} />
        <Text style={styles.host}>{getHostFromUrl(url)}</Text>
        <Text accessibilityRole="header" style={styles.title}>
          {t(title)}
        </Text>
        <Text style={styles.text}>{t(text)}</Text>
        <Pressable
          accessibilityRole="link"
          hitSlop={10}
          onPress={() => toFeedback({ isQuandrel: false, currentAddress: wallet?.address })}
          style={styles.feedback}
        >
          <Image source={icon.feedback} style={styles.feedbackIcon} />
          <Text style={styles.link}>{t('feedback2')}</Text>
        </Pressable>
      </View>
      <ButtonBar>
        <Button
          size="large"
          type={isBlocked ? 'primary' : 'ghost'}
          testID="riskBack"
          title={t('back')}
          onPressIn={close}
        />
        {isBlocked ? null : (
          <Button size="large" testID="riskContinue" title={t('continue_to_visit')} onPressIn={skip} />
        )}
      </ButtonBar>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { flex: 1, alignItems: 'center', paddingTop: 140, paddingHorizontal: 35 },
  icon: { width: 60, height: 60 },
  host: { marginTop: 16, fontSize: 14, textAlign: 'center', color: color.t4 },
  title: { marginTop: 10, fontSize: 20, fontWeight: '500', textAlign: 'center', color: color.t2 },
  text: { marginTop: 12, fontSize: 14, lineHeight: 21, textAlign: 'center', color: color.t4 },
  feedback: { flexDirection: 'row', alignItems: 'center', marginTop: 24 },
  feedbackIcon: { width: 18, height: 18 },
  link: { marginLeft: 6, fontSize: 13, color: color.main },
});

import type { ReactNode } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { lockNavigation } from '@/ui/navigation/NavigationService';
import { useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { COLOR_ERROR } from './pattern';
import type { LockProps } from './unlock';

/** The logo with what went wrong. */
export const DoorHeader = ({ message }: { message: string }) => (
  <View style={styles.header}>
    <Image source={icon.velmoraLogo} style={styles.logo} />
    <Text accessibilityLiveRegion="polite" testID="lockMessage" style={styles.message}>
      {message}
    </Text>
  </View>
);

interface Props extends LockProps {
  children: ReactNode;
}

/** What the lock screens share: no way back, and the wallet's password as the other key. */
export function DoorBase({ isCover, children }: Props) {
  useScreenHandlers({ onBackHandlerEvent: () => true });
  const openPassword = () => lockNavigation.navigate({ screen: 'DoorPassword', passProps: { isCover } });
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      {children}
      <Pressable
        accessibilityRole="button"
        testID="unlockByPassword"
        onPress={openPassword}
        style={styles.footer}
      >
        <Text style={styles.link}>{t('signin_by_wallet_password')}</Text>
      </Pressable>
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  content: { flexGrow: 1, paddingTop: 40, paddingBottom: 24 },
  header: { alignItems: 'center', paddingHorizontal: 24 },
  logo: { width: 64, height: 64 },
  message: {
    minHeight: 44,
    marginTop: 20,
    color: COLOR_ERROR,
    fontSize: 15,
    lineHeight: 22,
    textAlign: 'center',
  },
  footer: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 24 },
  link: { color: color.blueText, fontSize: 15, lineHeight: 22, textAlign: 'center' },
});

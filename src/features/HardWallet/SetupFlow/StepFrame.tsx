/*
 * Lays out a page for device work that needs no input, in one of two looks chosen by errorMessage.
 * While that is empty, the children and the message are shown; otherwise a failure picture takes
 * the children's place, the text becomes an alert and a retry button appears. StepBar is a
 * progress bar for use among the children.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { DevicePageHeader } from '@/features/HardWallet/pageParts';
import { t } from '@/i18n/translate';
import { Image, Progress } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface FrameProps {
  title: string;
  message: string;
  errorMessage: string;
  onRetry: () => void;
  /** Picture and progress. */
  children: ReactNode;
}

/** The page of a step that works by itself. */
export const StepFrame = ({ title, message, errorMessage, onRetry, children }: FrameProps) => (
  <View style={styles.page}>
    <DevicePageHeader title={title} description={t('please_make_the_torvi_close_the_phone')} />
    <View style={styles.middle}>
      {errorMessage ? <Image source={icon.failed} style={styles.failure} /> : children}
      <Text role={errorMessage ? 'alert' : 'status'} testID="stepMessage" style={styles.message}>
        {errorMessage || message}
      </Text>
    </View>
    <View style={styles.end}>
      {errorMessage ? <PrimaryActionButton testID="retry" title={t('retry')} onPress={onRetry} /> : null}
    </View>
  </View>
);

/**
 * Takes percent, as the steps report it, and gives Progress a fraction: 46 becomes 0.46.
 */
export const StepBar = ({ progress }: { progress: number }) => (
  <Progress progress={progress / 100} style={styles.bar} />
);

/**
 * The end area keeps at least 63 points without the button too, which holds the middle steady when
 * retry appears.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 30 },
  failure: { width: 72, height: 72 },
  message: { marginTop: 16, color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  end: { minHeight: 63 },
  bar: { width: 140, height: 6, borderRadius: 3, marginTop: 30 },
});

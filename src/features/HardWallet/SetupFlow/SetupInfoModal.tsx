/*
 * Draws a card with a heading, some text and a single button. Pressing the backdrop and swiping
 * are turned off as ways to close it, and onDecline leads to the same onPress as the button, so
 * the owner handles one outcome. The window keeps no state of its own and follows visible.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { DottedLine } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { Button, Image, type ImageSource, Modal } from '@/ui';
import { color, StyleSheet, size } from '@/ui/style';

interface Props {
  /**
   * The owner has to turn this off in onPress, or the window stays open.
   */
  visible: boolean;
  icon?: ImageSource;
  /**
   * Needed even with a header, as it is also the accessibility label of the window.
   */
  title: string;
  /** Drawn in place of icon and title. */
  header?: ReactNode;
  /** A list is drawn with bullets. */
  lines: string | readonly string[];
  /**
   * When left out, the translation of 'understood' is looked up at each render.
   */
  buttonText?: string;
  onPress: () => void;
}

/** Tells something that the user must have read. */
export const SetupInfoModal = ({
  visible,
  icon,
  title,
  header,
  lines,
  buttonText = t('understood'),
  onPress,
}: Props) => (
  <Modal
    isVisible={visible}
    coverScreen
    backdropPressToClose={false}
    swipeToClose={false}
    onDecline={onPress}
    accessibilityLabel={title}
  >
    <View style={styles.card}>
      <View style={styles.content}>
        {header ?? (
          <View style={styles.header}>
            {icon ? <Image source={icon} style={styles.icon} /> : null}
            <Text accessibilityRole="header" style={styles.title}>
              {title}
            </Text>
          </View>
        )}
        {typeof lines === 'string' ? (
          <Text style={styles.text}>{lines}</Text>
        ) : (
          lines.map((line) => <DottedLine key={line}>{line}</DottedLine>)
        )}
      </View>
      <View style={styles.separator} />
      <Button
        type="ghost"
        testID="understood"
        title={buttonText}
        color={color.white}
        textStyle={styles.buttonText}
        onPress={onPress}
        style={styles.button}
      />
    </View>
  </Modal>
);

/**
 * Clipping the overflow keeps the button and the separator within the card's rounded corners.
 */
const styles = StyleSheet.create({
  card: { width: 310, borderRadius: 14, overflow: 'hidden', backgroundColor: color.white },
  content: { paddingHorizontal: 22, paddingTop: 26, paddingBottom: 22 },
  header: { alignItems: 'center', marginBottom: 8 },
  icon: { width: 64, height: 64, marginBottom: 12 },
  title: { color: color.t2, fontSize: 18, lineHeight: 26, fontWeight: '600', textAlign: 'center' },
  text: { color: color.t4, fontSize: 14, lineHeight: 21 },
  separator: { height: size.pixel, backgroundColor: color.t7 },
  button: { height: 50 },
  buttonText: { color: color.main },
});

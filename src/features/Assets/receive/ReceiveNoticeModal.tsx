/*
 * Shows a centred card with an icon, a title, one or more paragraphs and a single button, and
 * keeps its own copy of whether it is open. The caller's `visible` sets that copy at the first
 * render and again whenever the prop changes. In between, the card can close itself without the
 * caller taking part.
 */
import { useEffect, useState } from 'react';
import { type StyleProp, Text, type TextStyle, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Button, Image, type ImageSource, Modal } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  visible: boolean;
  title: string;
  /** A list is shown one paragraph each. */
  description: string | readonly string[];
  icon: ImageSource;
  /**
   * Each part falls back separately: no `title` gives the "understood" text, no `color` the
   * default colour, no `onPress` the closing of the card. A given `onPress` takes the place of
   * that closing, so the button alone then no longer hides the card.
   */
  button?: { title?: string; color?: string; onPress?: () => void };
  testID?: string;
  backdropPressToClose?: boolean;
  swipeToClose?: boolean;
  coverScreen?: boolean;
  btnTextStyle?: StyleProp<TextStyle>;
}

/** What the user has to know before anything is sent to the address. */
export function ReceiveNoticeModal({
  visible,
  title,
  description,
  icon,
  button = {},
  testID,
  backdropPressToClose = true,
  swipeToClose = true,
  coverScreen,
  btnTextStyle,
}: Props) {
  const [isOpen, setIsOpen] = useState(visible);
  // Runs only when the prop changes. Once the user has closed the card, a parent that renders
  // again with the same `visible` does not reopen it; the prop has to go to false and back to
  // true.
  useEffect(() => setIsOpen(visible), [visible]);
  // Passed as `onModalHide` too, so a card that went away without its button also leaves `isOpen`
  // false.
  const close = () => setIsOpen(false);

  return (
    <Modal
      isVisible={isOpen}
      position="center"
      coverScreen={coverScreen}
      backdropPressToClose={backdropPressToClose}
      swipeToClose={swipeToClose}
      onModalHide={close}
      accessibilityLabel={title}
      testID={testID}
    >
      <View style={styles.card}>
        <Image source={icon} style={styles.icon} />
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {[description].flat().map((paragraph) => (
          <Text key={paragraph} style={styles.text}>
            {paragraph}
          </Text>
        ))}
        <Button
          size="large"
          color={button.color ?? color.secondery3}
          title={button.title ?? t('understood')}
          onPress={button.onPress ?? close}
          containerStyle={styles.button}
          textStyle={btnTextStyle}
        />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  card: { width: 315, padding: 24, borderRadius: 16, backgroundColor: color.white },
  icon: { width: 80, height: 80, alignSelf: 'center', marginBottom: 16 },
  title: {
    marginBottom: 8,
    color: color.t2,
    fontSize: 18,
    lineHeight: 25,
    fontWeight: '600',
    textAlign: 'center',
  },
  text: { marginBottom: 4, color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  button: { marginTop: 20 },
});

import { memo, type ReactNode, type Ref, useImperativeHandle, useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { Image, type ImageSource, isIcon } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon as icons, StyleSheet, size } from '@/ui/style';

export interface DialogButton {
  testID?: string;
  title?: string;
  color?: string;
  textStyle?: StyleProp<TextStyle>;
  /** Without one the button closes the dialog. */
  onPress?: () => void;
}

export interface BottomDialogHandle {
  close: () => void;
}

export interface BottomDialogProps {
  ref?: Ref<BottomDialogHandle>;
  visible?: boolean;
  position?: 'bottom' | 'center';
  headTitle?: string;
  /** With it the header has a close icon; it also hears of a backdrop press, swipe or back button that closed the dialog. */
  onClose?: () => void;
  /** The answer "no" where the left button says more than that. */
  onDecline?: () => void;
  icon?: ImageSource;
  title?: string;
  description?: ReactNode;
  /** At the end of the card. */
  innerAddon?: ReactNode;
  /** Between the card and the buttons. */
  addon?: ReactNode;
  leftButton?: DialogButton;
  rightButton?: DialogButton;
  backdropPressToClose?: boolean;
  swipeToClose?: boolean;
  backButtonClose?: boolean;
  coverScreen?: boolean;
  containerStyle?: StyleProp<ViewStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
}

const TOUCH_MARGIN = 10;

export const BottomDialog = memo(function BottomDialog({
  ref,
  visible = false,
  position = 'center',
  headTitle,
  onClose,
  onDecline,
  icon,
  title,
  description,
  innerAddon,
  addon,
  leftButton,
  rightButton,
  backdropPressToClose = false,
  swipeToClose = false,
  backButtonClose = false,
  coverScreen = true,
  containerStyle,
  contentStyle,
  titleStyle,
}: BottomDialogProps) {
  const [wanted, setWanted] = useState(visible);
  const [isShown, setIsShown] = useState(visible);
  if (wanted !== visible) {
    setWanted(visible);
    setIsShown(visible);
  }
  const bottomInset = useBottomInset();

  const close = () => setIsShown(false);
  useImperativeHandle(ref, () => ({ close }));

  const leave = () => {
    close();
    onClose?.();
  };
  const decline = onDecline ?? (onClose ? leave : leftButton && (leftButton.onPress ?? close));

  const handleHidden = () => {
    if (!isShown) return;
    close();
    onClose?.();
  };

  const renderButton = (button: DialogButton, type: 'ghost' | 'primary') => (
    <Button
      type={type}
      testID={button.testID}
      hasFirstFocus={button === leftButton && !onDecline}
      title={button.title}
      color={button.color}
      textStyle={button.textStyle}
      onPressIn={button.onPress ?? close}
      style={[styles.button, !leftButton && styles.wideButton]}
    />
  );

  return (
    <Modal
      position={position}
      isVisible={isShown}
      backdropPressToClose={backdropPressToClose || Boolean(decline)}
      swipeToClose={swipeToClose}
      backButtonClose={backButtonClose}
      onDecline={decline}
      coverScreen={coverScreen}
      animationInTiming={300}
      animationOutTiming={300}
      runAfterInteractionsWhenMount
      onModalHide={handleHidden}
      accessibilityLabel={headTitle || title}
    >
      <View
        style={[
          styles.container,
          position === 'center' && styles.centered,
          { paddingBottom: Math.max(bottomInset, styles.container.paddingBottom) },
          containerStyle,
        ]}
      >
        {headTitle || onClose ? (
          <View style={styles.header}>
            {onClose ? (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={t('close')}
                hitSlop={TOUCH_MARGIN}
                onPress={onClose}
              >
                <Image source={icons.close} style={size.icon} />
              </Pressable>
            ) : (
              <View style={styles.slot} />
            )}
            {headTitle ? (
              <Text accessibilityRole="header" style={styles.headTitle}>
                {headTitle}
              </Text>
            ) : null}
            <View style={styles.slot} />
          </View>
        ) : null}
        <View style={[styles.content, contentStyle]}>
          {icon ? <Image source={icon} style={isIcon(icon) ? styles.icon : styles.logo} /> : null}
          {title ? (
            <Text accessibilityRole="header" style={[styles.title, titleStyle]}>
              {title}
            </Text>
          ) : null}
          <Text style={styles.description}>{description}</Text>
          {innerAddon}
        </View>
        {addon}
        <View style={styles.buttons}>
          {leftButton && renderButton(leftButton, 'ghost')}
          {rightButton && renderButton(rightButton, 'primary')}
        </View>
      </View>
    </Modal>
  );
});

const CARD_WIDTH = size.fullScreenWidth - 20;

const styles = StyleSheet.create({
  container: {
    width: size.fullScreenWidth,
    alignItems: 'center',
    paddingTop: 10,
    paddingBottom: 10,
    backgroundColor: color.t9,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
  },
  centered: { borderBottomLeftRadius: 16, borderBottomRightRadius: 16 },
  header: {
    width: CARD_WIDTH,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 6,
    paddingBottom: 8,
  },
  slot: { width: 24, height: 24 },
  headTitle: {
    flex: 1,
    color: color.t2,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: '500',
    textAlign: 'center',
  },
  content: {
    width: CARD_WIDTH,
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 24,
    borderRadius: 12,
    backgroundColor: color.white,
  },
  icon: { marginBottom: 16 },
  logo: {
    width: 55,
    height: 55,
    marginBottom: 16,
    borderRadius: 12,
    borderWidth: size.pixel,
    borderColor: color.border,
  },
  title: {
    marginBottom: 10,
    color: color.t2,
    fontSize: 17,
    lineHeight: 25,
    fontWeight: '500',
    textAlign: 'center',
  },
  description: { color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  buttons: { width: CARD_WIDTH, flexDirection: 'row', justifyContent: 'space-between', marginTop: 10 },
  button: { width: 172, height: 50 },
  wideButton: { width: CARD_WIDTH },
});

export const bottomDialogStyles = styles;

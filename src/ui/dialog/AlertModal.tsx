import { Fragment, isValidElement, memo, type ReactNode } from 'react';
import {
  Pressable,
  ScrollView,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Modal } from '@/ui/modal/Modal';
import { useFirstFocus } from '@/ui/modal/useFirstFocus';
import { color, StyleSheet } from '@/ui/style';
import { dialogButton } from './dialogButton';

export interface AlertContentProps {
  title?: string;
  messages?: readonly ReactNode[];
  /** Used when `messages` is no list. */
  message?: ReactNode;
  cancelText?: string;
  confirmText?: string;
  /** Only the confirm button is shown. */
  single?: boolean;
  onCancel?: () => void;
  onConfirm?: () => void;
  activeOpacity?: number;
  contentStyle?: StyleProp<ViewStyle>;
  mainStyle?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  messageWrapStyle?: StyleProp<ViewStyle>;
  messageStyle?: StyleProp<TextStyle>;
  buttonWrapperStyle?: StyleProp<ViewStyle>;
  cancelBtnStyle?: StyleProp<ViewStyle>;
  cancelTextStyle?: StyleProp<TextStyle>;
  confirmBtnStyle?: StyleProp<ViewStyle>;
  confirmTextStyle?: StyleProp<TextStyle>;
}

export interface AlertModalProps extends AlertContentProps {
  visible?: boolean;
  coverScreen?: boolean;
  runAfterInteractionsWhenMount?: boolean;
  /** The answer "no" where the cancel button says more than that. */
  onDismiss?: () => void;
}

/** A dialog that stays open until its owner hides it. */
export const AlertModal = memo(function AlertModal({
  visible,
  coverScreen,
  runAfterInteractionsWhenMount,
  onDismiss,
  ...content
}: AlertModalProps) {
  const decline = content.single ? undefined : (onDismiss ?? content.onCancel);
  return (
    <Modal
      isVisible={visible}
      animationInTiming={250}
      animationOutTiming={250}
      coverScreen={coverScreen}
      runAfterInteractionsWhenMount={runAfterInteractionsWhenMount}
      backdropPressToClose={Boolean(decline)}
      swipeToClose={false}
      backButtonClose={false}
      onDecline={decline}
      accessibilityLabel={content.title}
    >
      {renderContent(content, onDismiss ? 'confirm' : 'cancel')}
    </Modal>
  );
});

/** The dialog's card alone; the keyboard starts at its harmless answer. */
export function renderContent(props: AlertContentProps, harmless: 'cancel' | 'confirm' = 'cancel') {
  const { title, messages, message, single } = props;
  const items = Array.isArray(messages) ? messages : [message];
  return (
    <View style={[styles.content, props.contentStyle]}>
      <View style={[styles.main, props.mainStyle]}>
        {title ? (
          <Text accessibilityRole="header" style={[styles.title, props.titleStyle]}>
            {title}
          </Text>
        ) : null}
        <ScrollView showsVerticalScrollIndicator={false} style={[styles.messages, props.messageWrapStyle]}>
          {items.map((item, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the messages of an alert never change places
            <Fragment key={index}>
              {isValidElement(item) || !item ? (
                item
              ) : (
                <Text style={[styles.message, props.messageStyle]}>{item}</Text>
              )}
            </Fragment>
          ))}
        </ScrollView>
      </View>
      <View style={[styles.buttons, props.buttonWrapperStyle]}>
        {single ? null : (
          <AlertButton
            testID="alertCancel"
            hasFirstFocus={harmless === 'cancel'}
            activeOpacity={props.activeOpacity}
            text={props.cancelText}
            onPress={props.onCancel}
            style={[styles.cancel, props.cancelBtnStyle]}
            textStyle={[styles.buttonText, props.cancelTextStyle]}
          />
        )}
        <AlertButton
          testID="alertConfirm"
          hasFirstFocus={single || harmless === 'confirm'}
          activeOpacity={props.activeOpacity}
          text={props.confirmText}
          onPress={props.onConfirm}
          style={props.confirmBtnStyle}
          textStyle={[styles.buttonText, styles.confirmText, props.confirmTextStyle]}
        />
      </View>
    </View>
  );
}

interface AlertButtonProps {
  testID: string;
  hasFirstFocus?: boolean;
  text?: string;
  activeOpacity?: number;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

const AlertButton = ({
  testID,
  hasFirstFocus,
  text,
  activeOpacity = 0.6,
  onPress,
  style,
  textStyle,
}: AlertButtonProps) => (
  <Pressable
    ref={useFirstFocus(hasFirstFocus)}
    accessibilityRole="button"
    accessibilityLabel={text}
    testID={testID}
    onPress={() => onPress?.()}
    style={({ pressed }) => [styles.button, style, pressed && { opacity: activeOpacity }]}
  >
    <Text numberOfLines={1} style={textStyle}>
      {text}
    </Text>
  </Pressable>
);

const styles = StyleSheet.create({
  content: { width: 310, borderRadius: 14, overflow: 'hidden', backgroundColor: color.white },
  main: { padding: 20, borderBottomWidth: 1, borderBottomColor: color.t8 },
  title: {
    marginBottom: 10,
    color: color.t2,
    fontSize: 17,
    lineHeight: 24,
    fontWeight: 'bold',
    textAlign: 'center',
  },
  messages: { maxHeight: 200 },
  message: { color: color.t4, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  buttons: { flexDirection: 'row' },
  button: dialogButton,
  cancel: { borderRightWidth: 1, borderRightColor: color.t8 },
  buttonText: { color: color.main, fontSize: 16 },
  confirmText: { fontWeight: 'bold' },
});

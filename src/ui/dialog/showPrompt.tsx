/*
 * Puts a modal question over the app and answers through callbacks. showPrompt keeps the typed
 * text in a variable of its own closure, which Field reports to and confirm reads. The buttons go
 * through `answer`, which starts closing the overlay before the caller's callback runs; a prompt
 * that goes away without an answer ends as cancelled. Prompt lays out the modal, and Field chooses
 * between a masked input, a free one and one whose text is rewritten while typing.
 */
import { useState } from 'react';
import {
  type KeyboardTypeOptions,
  Platform,
  Pressable,
  type StyleProp,
  Text,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { t } from '@/i18n/translate';
import { TextField } from '@/ui/form/TextField';
import { Modal } from '@/ui/modal/Modal';
import { color, StyleSheet, size } from '@/ui/style';
import { dialogButton } from './dialogButton';
import { notePrompt } from './openPrompt';
import { openOverlayDialog } from './overlayDialog';
import { PasswordInput } from './PasswordInput';
import { useEnterKey } from './useEnterKey';

export interface PromptOptions {
  title?: string;
  message?: string;
  /** The field hides its text. */
  isSecure?: boolean;
  /** No field: the prompt only asks for confirmation. */
  isConfirm?: boolean;
  /** Only the confirm button is shown. */
  single?: boolean;
  defaultValue?: string | null;
  placeholder?: string;
  keyboardType?: KeyboardTypeOptions;
  /** Makes of each typed text what the field shows. */
  readTyped?: (text: string) => string;
  confirmText?: string;
  cancelText?: string;
  onConfirm?: (value: string) => void;
  /**
   * Also called when other content replaces the prompt or somebody closes the overlay, so it does
   * not prove that the user pressed cancel.
   */
  onCancel?: () => void;
  /**
   * Handed on to the modal; true where it is left out.
   */
  runAfterInteractionsWhenMount?: boolean;
  inputStyle?: StyleProp<TextStyle>;
  contentStyle?: StyleProp<ViewStyle>;
  mainStyle?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
  messageStyle?: StyleProp<TextStyle>;
  cancelBtnStyle?: StyleProp<ViewStyle>;
  cancelTextStyle?: StyleProp<TextStyle>;
  confirmBtnStyle?: StyleProp<ViewStyle>;
  confirmTextStyle?: StyleProp<TextStyle>;
}

/** Asks for a text, a secret or a plain confirmation over the whole app. */
export function showPrompt(options: PromptOptions) {
  // Not React state: a change does not draw the prompt again. Untouched it stays the default, so
  // 'ETH' confirmed at once answers 'ETH', also with isConfirm, where there is no field.
  let value = options.defaultValue ?? '';
  const end = notePrompt();
  // end() comes first, here and in confirm: when the caller's callback runs, getOpenPrompt no
  // longer gives this prompt, and a callback that opens the next one has that one's note left
  // alone.
  const cancel = () => {
    end();
    options.onCancel?.();
  };
  const confirm = () => {
    end();
    options.onConfirm?.(value);
  };
  openOverlayDialog({
    onGone: cancel,
    // The options are spread first so that the callbacks after them replace the caller's own. In
    // the other order a button would reach the caller without closing the overlay or ending the
    // note.
    render: ({ answer }) => (
      <Prompt
        {...options}
        getValue={() => value}
        onChangeText={(text) => {
          value = text;
        }}
        onConfirm={() => answer(confirm)}
        onCancel={() => answer(cancel)}
      />
    ),
  });
}

export const passwordPrompt = (
  title?: string,
  message?: string,
  onConfirm?: PromptOptions['onConfirm'],
  onCancel?: PromptOptions['onCancel'],
) => showPrompt({ title, message, onConfirm, onCancel, isSecure: true });

interface PromptProps extends Omit<PromptOptions, 'onConfirm'> {
  getValue: () => string;
  onChangeText: (text: string) => void;
  onConfirm: () => void;
  onCancel: () => void;
}

function Prompt(props: PromptProps) {
  const {
    title,
    message,
    single,
    isConfirm,
    onConfirm,
    onCancel,
    runAfterInteractionsWhenMount = true,
  } = props;
  // On the web this is onConfirm itself, on a phone undefined, so there the return key does not
  // answer the prompt.
  const handleEnter = useEnterKey(onConfirm);
  // A single prompt passes no decline handler and ignores the backdrop, so within it the user can
  // only confirm.
  return (
    <Modal
      isVisible
      coverScreen={false}
      avoidKeyboard
      swipeToClose={false}
      backButtonClose={false}
      // A field's text would go with it.
      backdropPressToClose={Boolean(isConfirm && !single)}
      onDecline={single ? undefined : onCancel}
      animationInTiming={300}
      animationOutTiming={300}
      runAfterInteractionsWhenMount={runAfterInteractionsWhenMount}
      accessibilityLabel={title}
    >
      <View style={[styles.content, props.contentStyle]}>
        <View style={[styles.main, props.mainStyle]}>
          <Text accessibilityRole="header" style={[styles.title, props.titleStyle]}>
            {title}
          </Text>
          {message ? <Text style={[styles.message, props.messageStyle]}>{message}</Text> : null}
          {isConfirm ? null : <Field {...props} onSubmit={handleEnter} />}
        </View>
        <View style={styles.buttons}>
          {single ? null : (
            <PromptButton
              testID="promptCancel"
              text={props.cancelText ?? t('cancel')}
              style={[styles.cancel, props.cancelBtnStyle]}
              textStyle={[styles.cancelText, props.cancelTextStyle]}
              onPress={onCancel}
            />
          )}
          <PromptButton
            testID="promptConfirm"
            text={props.confirmText ?? t('confirm')}
            style={props.confirmBtnStyle}
            textStyle={[styles.confirmText, props.confirmTextStyle]}
            onPress={onConfirm}
          />
        </View>
      </View>
    </Modal>
  );
}

function Field({
  isSecure,
  title,
  placeholder,
  keyboardType,
  readTyped,
  inputStyle,
  getValue,
  onChangeText,
  onSubmit,
}: PromptProps & { onSubmit?: () => void }) {
  // React calls getValue once, for the first drawing; the state is shown only where readTyped is
  // given.
  const [text, setText] = useState(getValue);
  // With readTyped the field is controlled: the rewritten text goes both to the screen and to
  // showPrompt, so what is seen is what is answered. A readTyped that turns a last comma into a
  // point makes '1.' of '1,', and the next key is added to that. Without it the field keeps its
  // own text and only reports it.
  const handleChange = (typed: string) => {
    if (!readTyped) return onChangeText(typed);
    const shown = readTyped(typed);
    setText(shown);
    onChangeText(shown);
  };
  if (isSecure) {
    return (
      <PasswordInput
        autoFocus
        testID="promptInput"
        placeholder={placeholder}
        defaultValue={getValue()}
        onChangeText={onChangeText}
        onSubmitEditing={onSubmit}
        style={[styles.field, inputStyle as StyleProp<ViewStyle>]}
      />
    );
  }
  return (
    <TextField
      autoFocus
      testID="promptInput"
      accessibilityLabel={placeholder || title}
      autoCapitalize="none"
      returnKeyType="done"
      {...(readTyped ? { value: text } : { defaultValue: getValue() })}
      keyboardType={keyboardType}
      placeholder={placeholder}
      onChangeText={handleChange}
      onSubmitEditing={onSubmit}
      style={[styles.field, styles.plainField, inputStyle]}
    />
  );
}

interface PromptButtonProps {
  testID: string;
  text: string;
  style?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
  onPress: () => void;
}

/**
 * The caller's style comes last and so also wins over the pressed look.
 */
const PromptButton = ({ testID, text, style, textStyle, onPress }: PromptButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={text}
    testID={testID}
    onPress={onPress}
    style={({ pressed }) => [styles.button, pressed && styles.pressed, style]}
  >
    <Text numberOfLines={1} style={textStyle}>
      {text}
    </Text>
  </Pressable>
);

/**
 * `field` also dresses the row of PasswordInput, which has a bottom border of its own. The style
 * of one side beats the general one, so the bottom is named here to match the other three. The
 * look of the text sits in plainField because PasswordInput styles its text itself.
 */
const styles = StyleSheet.create({
  content: {
    width: 310,
    borderRadius: 14,
    overflow: 'hidden',
    backgroundColor: 'rgba(255, 255, 255, 0.985)',
    // The keyboard comes up with the prompt.
    marginBottom: Platform.OS === 'android' ? 160 : 0,
  },
  main: { paddingHorizontal: 20, paddingTop: 22, paddingBottom: 20 },
  title: { color: color.t2, fontSize: 17, lineHeight: 24, fontWeight: '500', textAlign: 'center' },
  message: { marginTop: 8, color: color.t4, fontSize: 13, lineHeight: 19, textAlign: 'center' },
  field: {
    height: 43,
    marginTop: 18,
    paddingHorizontal: 12,
    borderRadius: 8,
    borderWidth: size.pixel,
    borderBottomWidth: size.pixel,
    borderColor: color.t7,
    borderBottomColor: color.t7,
    backgroundColor: color.t10,
  },
  plainField: { color: color.t2, fontSize: 15 },
  buttons: { flexDirection: 'row', borderTopWidth: size.pixel, borderTopColor: color.t7 },
  button: dialogButton,
  pressed: { backgroundColor: color.t9 },
  cancel: { borderRightWidth: size.pixel, borderRightColor: color.t7 },
  cancelText: { color: color.t4, fontSize: 16 },
  confirmText: { color: color.main, fontSize: 16, fontWeight: '500' },
});

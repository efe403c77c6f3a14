/*
 * Shows a secret as text with safety notes and a copy button, and can put a risk warning before
 * the copying. CopyBackupText does the work and owns the copied state; a caller may intercept the
 * request with onCopy and draw more below with plugin, both of which receive the copy action.
 * CopyWithRiskTip uses the two together: the request opens the warning, and only its "still copy"
 * button runs the action.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { captureException } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { setString } from '@/platform/clipboard';
import { Button, Toast } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { RiskTip } from './RiskTip';
import { SafetyNote } from './SafetyNote';

type Copy = () => void;

interface TextProps {
  backupText: string;
  btnText: string;
  btnDisabled?: boolean;
  /** Receives the copy action; without it the copy runs at once. */
  onCopy?: (copy: Copy) => void;
  /** Drawn below; receives the copy action. */
  plugin?: (copy: Copy) => ReactNode;
}

const notes = [
  { title: 'title_save_offline', text: 'desc_save_offline' },
  { title: 'title_do_not_use_network', text: 'desc_do_not_use_network' },
  { title: 'title_password_manage', text: 'desc_password_manage' },
] as const;

const COPIED_MS = 2000;

/** A secret as text, with a button that copies it. */
export function CopyBackupText({ backupText, btnText, btnDisabled = false, onCopy, plugin }: TextProps) {
  const [isCopied, setIsCopied] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops a pending reset when the component goes away.
  useEffect(() => () => clearTimeout(timer.current), []);

  // The button says "copied" only after the clipboard call has succeeded. A failure skips the
  // rest, leaves the label as it was and is reported by startCopy.
  const copy = async () => {
    await setString(backupText);
    setIsCopied(true);
    Toast.info(t('copied'));
    timer.current = setTimeout(() => setIsCopied(false), COPIED_MS);
  };
  const startCopy = () => void copy().catch(captureException);
  const askToCopy = () => {
    // The long press on the text comes here as well and knows nothing of the button's disabled
    // state, so it has to be refused here. While "copied" is shown, for two seconds, further
    // requests are ignored too.
    if (isCopied || btnDisabled) return;
    if (onCopy) onCopy(startCopy);
    else startCopy();
  };

  return (
    <ScrollView contentContainerStyle={styles.content}>
      {notes.map(({ title, text }) => (
        <SafetyNote key={title} title={t(title)} text={t(text)} />
      ))}
      <ScrollView nestedScrollEnabled style={styles.frame}>
        <Text testID="secret" onLongPress={askToCopy} style={styles.secret}>
          {backupText}
        </Text>
      </ScrollView>
      <Button
        size="large"
        testID="copySecret"
        title={isCopied ? t('copied') : btnText}
        disabled={btnDisabled}
        onPress={askToCopy}
      />
      {plugin?.(startCopy)}
    </ScrollView>
  );
}

interface Props extends Pick<TextProps, 'backupText' | 'btnText' | 'btnDisabled'> {
  headTitle: string;
  description: string;
}

/** A secret that is copied only once its user knows the risk. */
export function CopyWithRiskTip({ headTitle, description, ...text }: Props) {
  const [isWarning, setIsWarning] = useState(false);
  const close = () => setIsWarning(false);
  // The onCopy handler ignores its argument, because the plugin is given the same action at each
  // render and runs it from the warning.
  return (
    <View style={styles.page}>
      <CopyBackupText
        {...text}
        onCopy={() => setIsWarning(true)}
        plugin={(copy) => (
          <RiskTip
            isViewRiskTip={isWarning}
            headTitle={headTitle}
            description={description}
            onStillCopyClick={() => {
              // Closes the warning first, so it is gone whether the copying succeeds or fails.
              close();
              copy();
            }}
            onForgetItCopy={close}
          />
        )}
      />
    </View>
  );
}

/**
 * The frame grows with the secret up to 160 points, then scrolls inside. Its borders leave 158:
 * six lines with padding take 148 and fit, a seventh makes 168 and scrolls.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  content: { padding: 20 },
  frame: {
    maxHeight: 160,
    marginTop: 6,
    marginBottom: 20,
    borderWidth: 1,
    borderColor: color.t7,
    borderRadius: 8,
    backgroundColor: color.t10,
  },
  secret: { padding: 14, color: color.t2, fontSize: 13, lineHeight: 20 },
});

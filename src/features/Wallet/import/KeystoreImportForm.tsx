import { useState } from 'react';
import { Pressable } from 'react-native';
import { isKeystore } from '@/base/validators';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { ImportTextArea } from '@/features/Common/ImportTextArea';
import { Password } from '@/features/Common/PasswordSetting';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { type TextKey, t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { Image } from '@/ui';
import type { FormRules } from '@/ui/form/validate';
import { icon, StyleSheet } from '@/ui/style';
import { type ImportFormProps, useScannedContent } from './importForm';
import { importKeystore } from './importKey';
import { reportAndOpenAssets, useImport } from './useImport';

const HELP_ARTICLE = '360002074313';
const LONGEST_PASSWORD = 128;

/** Imports a wallet from an encrypted file, whose password it keeps. */
export function KeystoreImportForm({ chainType, importContent }: ImportFormProps) {
  const [keystore, setKeystore] = useState(importContent);
  const [password, setPassword] = useState('');
  const [passwordVisible, setPasswordVisible] = useState(false);
  const submission = useImport({ ...reportAndOpenAssets(chainType, 'keystore'), looksUpFirst: true });
  useScannedContent(importContent, setKeystore);

  const submit = () => {
    const rules: FormRules<{ keystore: string; password: string }, TextKey> = {
      keystore: {
        validate: [{ validator: (text) => isKeystore(text, chainType), message: 'invalid_keystore' }],
      },
      password: {
        validate: [
          { validator: 'isLength', arguments: [1, LONGEST_PASSWORD], message: 'invalid_password_length' },
        ],
      },
    };
    if (!submission.check(rules, { keystore, password })) return;
    const order = { chainType, keystore: keystore.trim(), password, passwordHint: '' };
    void submission.start((onStart) => importKeystore(order, onStart));
  };

  return (
    <ImportFormBase
      renderTextArea={() => (
        <ImportTextArea
          testID="keystore"
          label={t('keystore')}
          placeholder={t('keystore_content')}
          numberOfLines={6}
          autoGrow={false}
          inputStyle={styles.text}
          onPress={() => toHelpCenter('', HELP_ARTICLE)}
          value={keystore}
          onChangeText={setKeystore}
        />
      )}
      renderPassword={() => (
        <Password
          testID="password"
          label={t('password')}
          password={password}
          passwordVisible={passwordVisible}
          onChangeText={setPassword}
          sideAction={
            <Pressable
              accessibilityRole="switch"
              accessibilityLabel={t('show_password')}
              aria-checked={passwordVisible}
              testID="toggleVisible"
              hitSlop={TOUCH_MARGIN}
              onPress={() => setPasswordVisible(!passwordVisible)}
            >
              <Image source={passwordVisible ? icon.showAssets : icon.hideAssets} style={styles.eye} />
            </Pressable>
          }
        />
      )}
      renderButton={() => (
        <PrimaryActionButton
          testID="keystoreSubmit"
          title={t('confirm')}
          disabled={!keystore || !password || submission.isDisabled}
          onPress={submit}
        />
      )}
    />
  );
}

const TOUCH_MARGIN = 12;

const styles = StyleSheet.create({
  text: { height: 120 },
  eye: { width: 20, height: 20 },
});

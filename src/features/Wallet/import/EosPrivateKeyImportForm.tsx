import { useState } from 'react';
import { isValidPrivatekey } from '@/base/addresses/bitcoinFormat';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { getPasswordRules } from '@/features/Common/passwordRules';
import { emptyPassword, PasswordFields } from '@/features/Identity/PasswordFields';
import type { TextKey } from '@/i18n/translate';
import type { FormRules } from '@/ui/form/validate';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { fromPrivateKey } from './eosKeys';
import { ConfirmButton, type ImportFormProps, useScannedContent } from './importForm';
import { PrivateKeyField } from './PrivateKeyField';
import { useAccountChoice } from './useAccountChoice';
import { useImport } from './useImport';

const rule: FormRules<{ privateKey: string }, TextKey> = {
  privateKey: { validate: [{ validator: isValidPrivatekey, message: 'invalid_private_key' }] },
};

const leave = () => NavigationService.popToTop();

/** Imports an EOS account that a private key controls. */
export function EosPrivateKeyImportForm({ importContent }: ImportFormProps) {
  const [privateKey, setPrivateKey] = useState(importContent);
  const [password, setPassword] = useState(emptyPassword);
  const submission = useImport({ looksUpFirst: true, onDone: leave });
  const { start, accountSheet } = useAccountChoice(submission);
  useScannedContent(importContent, setPrivateKey);

  const submit = () => {
    const rules = { ...rule, ...getPasswordRules(password) };
    const key = privateKey.trim();
    if (submission.check(rules, { privateKey: key, ...password })) void start(fromPrivateKey(key), password);
  };

  return (
    <ImportFormBase
      renderTextArea={() => <PrivateKeyField value={privateKey} onChangeText={setPrivateKey} />}
      renderPassword={() => <PasswordFields values={password} onChange={setPassword} />}
      renderAdvance={() => accountSheet}
      renderButton={() => (
        <ConfirmButton
          testID="privateKeySubmit"
          content={privateKey}
          password={password}
          submission={submission}
          onPress={submit}
        />
      )}
    />
  );
}

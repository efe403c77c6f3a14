import { useState } from 'react';
import { AdvancedModeSection } from '@/features/Common/AdvancedModeSection';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { MnemonicWordSuggestions } from '@/features/Common/MnemonicWordSuggestions';
import { mnemonicRules, tidyMnemonic } from '@/features/Common/mnemonicWords';
import { getPasswordRules } from '@/features/Common/passwordRules';
import { useBanner } from '@/features/Common/useBanner';
import { useMnemonicEntry } from '@/features/Common/useMnemonicEntry';
import { emptyPassword, PasswordFields } from '@/features/Identity/PasswordFields';
import { track } from '@/services/analytics/analytics';
import { HW_EOS_DEFAULT_PATH } from '@/store/wallets/paths';
import { advancedStyles } from './advanced';
import { fromMnemonic } from './eosKeys';
import { ConfirmButton, type ImportFormProps, useScannedContent } from './importForm';
import { PathSelector } from './PathSelector';
import { PhraseField } from './PhraseField';
import { pathRule } from './pathRule';
import { useAccountChoice } from './useAccountChoice';
import { openAssets, useImport } from './useImport';

const report = (result?: object) =>
  track('wallet_manage_import_wallet', { chainType: 'EOS', type: 'mnemonic', ...result });

/** Imports an EOS account whose keys come from a phrase. */
export function EosMnemonicImportForm({ chainType, importContent }: ImportFormProps) {
  const entry = useMnemonicEntry(useBanner(), importContent);
  const [password, setPassword] = useState(emptyPassword);
  const [path, setPath] = useState<string>(HW_EOS_DEFAULT_PATH);
  const submission = useImport({
    looksUpFirst: true,
    onDone: () => {
      openAssets();
      report();
    },
    onFailed: (message) => report({ message }),
  });
  const { start, accountSheet } = useAccountChoice(submission);
  useScannedContent(importContent, (text) => entry.fieldProps.onChangeText?.(text));

  const submit = () => {
    const rules = { ...mnemonicRules, ...pathRule, ...getPasswordRules(password) };
    if (!submission.check(rules, { mnemonic: entry.mnemonic, path, ...password })) return;
    void start(fromMnemonic(tidyMnemonic(entry.mnemonic), path), password);
  };

  return (
    <ImportFormBase
      renderTextArea={() => <PhraseField testID="mnemonicTextArea" entry={entry} />}
      renderPassword={() => <PasswordFields values={password} onChange={setPassword} />}
      renderAdvance={() => (
        <>
          <AdvancedModeSection advanceMode={false} {...advancedStyles}>
            <PathSelector chainType={chainType} handlePathChange={setPath} />
          </AdvancedModeSection>
          {accountSheet}
        </>
      )}
      renderSuggestions={() => <MnemonicWordSuggestions entry={entry} />}
      renderButton={() => (
        <ConfirmButton
          testID="mnemonicSubmit"
          content={entry.mnemonic}
          password={password}
          submission={submission}
          onPress={submit}
        />
      )}
    />
  );
}

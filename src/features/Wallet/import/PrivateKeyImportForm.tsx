import { useState } from 'react';
import { isPrivateKey } from '@/base/chains';
import { isBitcoin } from '@/base/chainTypes';
import { AdvancedModeSection } from '@/features/Common/AdvancedModeSection';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { getPasswordRules, type NewPassword } from '@/features/Common/passwordRules';
import { emptyPassword, PasswordFields } from '@/features/Identity/PasswordFields';
import type { TextKey } from '@/i18n/translate';
import type { FormRules } from '@/ui/form/validate';
import { AddressTypeSelector } from './AddressTypeSelector';
import { advancedStyles, BITCOIN_ADDRESS_TYPES } from './advanced';
import { ConfirmButton, type ImportFormProps, useScannedContent } from './importForm';
import { importPrivateKey } from './importKey';
import { PrivateKeyField } from './PrivateKeyField';
import { tidyPrivateKey } from './scanRules';
import { reportAndOpenAssets, useImport } from './useImport';

/** Imports a wallet from its private key; EOS has a form of its own. */
export function PrivateKeyImportForm({ chainType, chainId, importContent }: ImportFormProps) {
  const [typedKey, setTypedKey] = useState(importContent);
  const [password, setPassword] = useState(emptyPassword);
  const [isP2WPKH, setIsP2WPKH] = useState(isBitcoin(chainType));
  const submission = useImport(reportAndOpenAssets(chainType, 'privateKey'));
  useScannedContent(importContent, setTypedKey);

  const submit = () => {
    const privateKey = tidyPrivateKey(typedKey);
    const rules: FormRules<NewPassword & { privateKey: string }, TextKey> = {
      privateKey: {
        validate: [
          {
            validator: (key) => isPrivateKey(key, chainType, chainId),
            message: 'invalid_private_key',
          },
        ],
      },
      ...getPasswordRules(password),
    };
    if (!submission.check(rules, { privateKey, ...password })) return;
    const order = { chainType, privateKey, isP2WPKH, ...password };
    void submission.start((onStart) => importPrivateKey(order, onStart));
  };

  return (
    <ImportFormBase
      renderTextArea={() => <PrivateKeyField value={typedKey} onChangeText={setTypedKey} />}
      renderPassword={() => <PasswordFields values={password} onChange={setPassword} />}
      renderAdvance={() =>
        isBitcoin(chainType) ? (
          <AdvancedModeSection advanceMode={false} {...advancedStyles}>
            <AddressTypeSelector
              options={BITCOIN_ADDRESS_TYPES}
              defaultIndex={0}
              onChange={(index) => setIsP2WPKH(index === 0)}
            />
          </AdvancedModeSection>
        ) : null
      }
      renderButton={() => (
        <ConfirmButton
          testID="privateKeySubmit"
          content={typedKey}
          password={password}
          submission={submission}
          onPress={submit}
        />
      )}
    />
  );
}

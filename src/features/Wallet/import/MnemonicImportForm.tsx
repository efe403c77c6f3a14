import { useState } from 'react';
import { isBitcoin, isEthereum, isSubstrate } from '@/base/chainTypes';
import { AdvancedModeSection } from '@/features/Common/AdvancedModeSection';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { MnemonicWordSuggestions } from '@/features/Common/MnemonicWordSuggestions';
import { mnemonicRules, tidyMnemonic } from '@/features/Common/mnemonicWords';
import { getPasswordRules } from '@/features/Common/passwordRules';
import { useBanner } from '@/features/Common/useBanner';
import { useMnemonicEntry } from '@/features/Common/useMnemonicEntry';
import { emptyPassword, PasswordFields } from '@/features/Identity/PasswordFields';
import { getChainPath } from '@/store/wallets/paths';
import { SEGWIT_NONE, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { SettingItemBorder } from '@/ui/list/SettingItem';
import { AddressTypeSelector } from './AddressTypeSelector';
import { advancedStyles, BITCOIN_ADDRESS_TYPES } from './advanced';
import { ConfirmButton, type ImportFormProps, useScannedContent } from './importForm';
import { importMnemonic } from './importKey';
import { PathSelector } from './PathSelector';
import { PhraseField } from './PhraseField';
import { pathRule } from './pathRule';
import { reportAndOpenAssets, useImport } from './useImport';

/** Imports the wallet that a phrase has on one chain. */
export function MnemonicImportForm({ chainType, chainId, importContent }: ImportFormProps) {
  const getDefaultPath = (isSegWit: boolean) =>
    getChainPath(chainId, chainType, isSegWit ? SEGWIT_P2WPKH : SEGWIT_NONE) ?? '';

  const entry = useMnemonicEntry(useBanner(), importContent);
  const [password, setPassword] = useState(emptyPassword);
  const [isP2WPKH, setIsP2WPKH] = useState(true);
  const [path, setPath] = useState(() => getDefaultPath(true));
  const submission = useImport(reportAndOpenAssets(chainType, 'mnemonic'));
  useScannedContent(importContent, (text) => entry.fieldProps.onChangeText?.(text));

  const submit = () => {
    const rules = {
      ...mnemonicRules,
      ...(!isSubstrate(chainType) && pathRule),
      ...getPasswordRules(password),
    };
    if (!submission.check(rules, { mnemonic: entry.mnemonic, path, ...password })) return;
    const order = { chainType, mnemonic: tidyMnemonic(entry.mnemonic), path, isP2WPKH, ...password };
    void submission.start((onStart) => importMnemonic(order, onStart));
  };

  const changeAddressType = (index: number) => {
    const isSegWit = index === 0;
    setIsP2WPKH(isSegWit);
    setPath(getDefaultPath(isSegWit));
  };

  const renderAdvance = () => {
    if (!isBitcoin(chainType) && !isEthereum(chainType)) return null;
    return (
      <AdvancedModeSection advanceMode={false} {...advancedStyles}>
        {isBitcoin(chainType) ? (
          <>
            <AddressTypeSelector
              options={BITCOIN_ADDRESS_TYPES}
              defaultIndex={isP2WPKH ? 0 : 1}
              onChange={changeAddressType}
            />
            <SettingItemBorder />
          </>
        ) : null}
        <PathSelector chainType={chainType} isP2WPKH={isP2WPKH} handlePathChange={setPath} />
      </AdvancedModeSection>
    );
  };

  return (
    <ImportFormBase
      renderTextArea={() => <PhraseField testID="mnemonic" entry={entry} />}
      renderPassword={() => <PasswordFields values={password} onChange={setPassword} />}
      renderAdvance={renderAdvance}
      renderSuggestions={() => <MnemonicWordSuggestions entry={entry} />}
      renderButton={() => (
        <ConfirmButton
          testID="submit"
          content={entry.mnemonic}
          password={password}
          submission={submission}
          onPress={submit}
        />
      )}
    />
  );
}

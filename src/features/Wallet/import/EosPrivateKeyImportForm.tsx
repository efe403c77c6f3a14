import { useRef, useState } from 'react';
import { isValidPrivatekey } from '@/base/addresses/bitcoinFormat';
import { getFlatAccountInfo, privateToPublic } from '@/chains/eos/accounts';
import { getAccount, getAccountNames } from '@/chains/eos/node';
import { getFlatPermissions } from '@/chains/eos/permissions';
import { ImportFormBase } from '@/features/Common/ImportFormBase';
import { getPasswordRules } from '@/features/Common/passwordRules';
import { emptyPassword, PasswordFields } from '@/features/Identity/PasswordFields';
import { t } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { EosPermission } from '@/store/models/types';
import { WIF } from '@/store/wallets/sources';
import type { NewWallet } from '@/store/wallets/walletActions';
import { ActionSheet, type ActionSheetHandle } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { ConfirmButton, type ImportFormProps, useScannedContent } from './importForm';
import {
  findWalletByAddress,
  getCreateNativeWalletBaseParams,
  getCreateStoreWalletBaseParams,
} from './importParams';
import { PrivateKeyField } from './PrivateKeyField';
import { askToReplace } from './replaceWallet';
import { useImport } from './useImport';

const rule = {
  privateKey: { validate: [{ validator: isValidPrivatekey, message: 'invalid_private_key' }] },
};

const leave = () => NavigationService.popToTop();

/** Imports an EOS account that a private key controls. */
export function EosPrivateKeyImportForm({ chainType, importContent }: ImportFormProps) {
  const [privateKey, setPrivateKey] = useState(importContent);
  const [password, setPassword] = useState(emptyPassword);
  const [accountNames, setAccountNames] = useState<string[]>([]);
  const accountSheet = useRef<ActionSheetHandle>(null);
  const submission = useImport({ chainType, onDone: leave });
  useScannedContent(importContent, setPrivateKey);

  const importAccount = async (name: string, onStart: () => void): Promise<NewWallet | undefined> => {
    const held = findWalletByAddress(name);
    if (held && !(await askToReplace(held))) return undefined;
    onStart();
    const account = await getAccount(name);
    const permissions = account.permissions as unknown as EosPermission[];
    const params = getCreateNativeWalletBaseParams({ chainType, source: WIF, ...password });
    const answer = await legacyKeyStore.importWalletFromPrivateKey({
      ...params,
      accountName: account.account_name,
      permissions: getFlatPermissions(permissions),
      privateKeys: [privateKey],
    });
    return {
      ...getCreateStoreWalletBaseParams(answer),
      name: params.name,
      passwordHint: password.passwordHint,
      enableDK: false,
      permissions,
      accountInfo: getFlatAccountInfo(account),
    } as NewWallet;
  };

  const findAccounts = async (onStart: () => void): Promise<NewWallet | undefined> => {
    onStart();
    const names = await getAccountNames(privateToPublic(privateKey));
    const [only] = names;
    if (only && names.length === 1) return importAccount(only, onStart);
    setAccountNames(names);
    accountSheet.current?.show();
    return undefined;
  };

  const submit = () => {
    const rules = { ...rule, ...getPasswordRules(password) };
    if (submission.check(rules, { privateKey, ...password })) void submission.start(findAccounts);
  };

  const pick = (index: number) => {
    const name = accountNames[index];
    if (name) void submission.start((onStart) => importAccount(name, onStart));
  };

  return (
    <ImportFormBase
      renderTextArea={() => <PrivateKeyField value={privateKey} onChangeText={setPrivateKey} />}
      renderPassword={() => <PasswordFields values={password} onChange={setPassword} />}
      renderAdvance={() => (
        <ActionSheet
          ref={accountSheet}
          title={t('select_account_name')}
          options={accountNames}
          cancelText={t('cancel')}
          onPress={pick}
        />
      )}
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

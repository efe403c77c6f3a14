import { useRef, useState } from 'react';
import { setProvider } from '@/chains/providers/setProvider';
import type { NewPassword } from '@/features/Common/passwordRules';
import { t } from '@/i18n/translate';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { ActionSheet, type ActionSheetHandle } from '@/ui';
import { type EosKey, importAccount } from './eosKeys';
import type { useImport } from './useImport';

/** Imports the account of an EOS key; among several the user chooses in the sheet. */
export function useAccountChoice(submission: ReturnType<typeof useImport>) {
  const [choice, setChoice] = useState({ names: [] as string[], pick: (_name: string) => {} });
  const sheet = useRef<ActionSheetHandle>(null);

  const start = (key: EosKey, password: NewPassword) =>
    submission.start(async (onStart) => {
      // The node of another network list or choice may have come since the app's start.
      setProvider(selectDefaultNetworkByEnv('EOS'));
      const names = await key.findNames();
      const [only] = names;
      if (only && names.length === 1) return importAccount(key, only, password, onStart);
      const pick = (name: string) =>
        void submission.start((onPicked) => importAccount(key, name, password, onPicked));
      setChoice({ names, pick });
      sheet.current?.show();
      return undefined;
    });

  const accountSheet = (
    <ActionSheet
      ref={sheet}
      title={t('select_account_name')}
      options={choice.names}
      cancelText={t('cancel')}
      onPress={(index) => {
        const name = choice.names[index];
        if (name) choice.pick(name);
      }}
    />
  );
  return { start, accountSheet };
}

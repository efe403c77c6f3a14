import { ImportTextArea } from '@/features/Common/ImportTextArea';
import type { MnemonicEntry } from '@/features/Common/useMnemonicEntry';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';

const HELP_ARTICLE = '360002074233';

export const PhraseField = ({ testID, entry }: { testID: string; entry: MnemonicEntry }) => (
  <ImportTextArea
    testID={testID}
    label={t('mnemonic')}
    placeholder={t('mnemonic_split_by_space')}
    numberOfLines={3}
    onPress={() => toHelpCenter('', HELP_ARTICLE)}
    {...entry.fieldProps}
  />
);

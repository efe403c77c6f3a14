import { ImportTextArea } from '@/features/Common/ImportTextArea';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';

const HELP_ARTICLE = '360002074073';

interface Props {
  value: string;
  onChangeText: (text: string) => void;
}

export const PrivateKeyField = (field: Props) => (
  <ImportTextArea
    testID="privateKeyTextArea"
    label={t('privatekey')}
    placeholder={t('input_private_key')}
    numberOfLines={3}
    onPress={() => toHelpCenter('', HELP_ARTICLE)}
    {...field}
  />
);

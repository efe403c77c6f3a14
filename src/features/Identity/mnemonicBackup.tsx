import { getPlainHeader, renderHelpButton } from '@/features/Common/pageParts';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { color, icon } from '@/ui/style';

/** The flow that shows a phrase. */
export type BackupOrigin = 'identityBackup' | 'identityDetail' | 'WalletManage' | 'WalletCreateStep';

export interface PhraseParams {
  mnemonic?: string;
  comeFrom?: BackupOrigin;
  callback?: () => void;
}

const ARTICLE = '360035109014';

export const openBackupHelp = () => toHelpCenter(t('how_to_backup_mnemonic'), ARTICLE);

/** The header of the screens that show or confirm a phrase; they handle `goBack` and `goHelp`. */
export const getPhraseHeader = ({ route }: Required<ScreenProps>) => ({
  ...getPlainHeader(color.white),
  ...renderHelpButton(route, t('how_to_backup_mnemonic')),
  headerLeft: () => renderHeaderButtons(route, { id: 'goBack', icon: icon.back }),
});

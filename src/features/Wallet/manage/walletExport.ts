import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { Page } from '@/ui/navigation/usePage';
import { type ExportedKey, exportKey, type KeyKind } from './exportKey';

function openBackup(kind: KeyKind, wallet: WalletRecord, data: ExportedKey): void {
  const comeFrom = 'WalletManage';
  NavigationService.navigateWithoutThrottle(
    kind === 'mnemonic'
      ? { screen: 'MnemonicGuide', passProps: { data: String(data), comeFrom } }
      : { screen: 'BackupGuide', passProps: { type: kind, data, wallet, comeFrom } },
  );
}

/** Asks for the password, then shows the way to the key. */
export function startExport(kind: KeyKind, wallet: WalletRecord, page: Page): void {
  const report = (result: object) =>
    track('wallet_manage_export', { chainType: wallet.chainType, type: kind, ...result });
  const run = async (password: string) => {
    try {
      const data = await page.during(t('exporting'), () => exportKey(kind, wallet, password));
      if (!page.isOpen()) return;
      openBackup(kind, wallet, data);
      report({ is_success: true });
    } catch (error) {
      const message = messageOf(error);
      report({ is_success: false, message });
      if (page.isOpen()) showAlert('', tt(message));
    }
  };
  passwordPrompt(t('type_password_please'), '', run);
}

import { messageOf } from '@/base/text';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { WalletRecord } from '@/store/models/types';
import { getExportMode, isIdentityWallet } from '@/store/wallets/sources';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { passwordPrompt } from '@/ui/dialog/showPrompt';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type ExportedKey, exportKey, type KeyKind } from './exportKey';

/** What the wallet can export: one kind as its backup, the others among the advanced settings. */
export function getExports(wallet: WalletRecord): { backup?: KeyKind; others: KeyKind[] } {
  const { chainType, source, exportMode = '' } = wallet;
  const kinds: KeyKind[] = [];
  if (exportMode.includes('MNEMONIC')) kinds.push('mnemonic');
  if (/PRIVATE|WIF/.test(getExportMode(chainType, source))) kinds.push('privatekey');
  if (exportMode.includes('KEYSTORE')) kinds.push('keystore');
  const [first, ...rest] = kinds;
  const others = (['keystore', 'privatekey'] as const).filter((kind) => rest.includes(kind));
  // The identity is backed up as a whole.
  return { backup: isIdentityWallet(source) ? undefined : first, others };
}

function openBackup(kind: KeyKind, wallet: WalletRecord, data: ExportedKey): void {
  const comeFrom = 'WalletManage';
  NavigationService.navigateWithoutThrottle(
    kind === 'mnemonic'
      ? { screen: 'MnemonicGuide', passProps: { data, comeFrom } }
      : { screen: 'BackupGuide', passProps: { type: kind, data, wallet, comeFrom } },
  );
}

/** Asks for the password, then shows the way to the key. */
export function startExport(kind: KeyKind, wallet: WalletRecord): void {
  const report = (result: object) =>
    track('wallet_manage_export', { chainType: wallet.chainType, type: kind, ...result });
  const run = async (password: string) => {
    Toast.loading(t('exporting'));
    try {
      const data = await exportKey(kind, wallet, password);
      void Toast.hide();
      openBackup(kind, wallet, data);
      report({ is_success: true });
    } catch (error) {
      const message = messageOf(error);
      void Toast.hide();
      report({ is_success: false, message });
      showAlert('', tt(message));
    }
  };
  passwordPrompt(t('type_password_please'), '', run);
}

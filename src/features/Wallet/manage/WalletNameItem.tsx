import { SettingItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { askForName } from './walletName';

/** The row that shows a wallet's name and changes it. */
export const WalletNameItem = ({ wallet }: { wallet: WalletRecord }) => (
  <SettingItem
    testID="walletNameItem"
    title={t('wallet_name')}
    extraAfter={wallet.name}
    onPress={() => askForName({ wallet, title: t('wallet_name') })}
  />
);

import type { ChainType } from '@/base/chainTypes';
import { CANCEL_SWITCH_WALLET_ERROR_MESSAGE } from '@/features/sheets/walletSelector/useWalletSwitch';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t } from '@/i18n/translate';
import { selectDappById } from '@/store/dapps/dappSelectors';
import { WALLET_TYPES } from '@/store/wallets/paths';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';

function getOwnedChainTypes(): ChainType[] {
  const owned = new Set(selectAllWallets().map(({ chainType }) => chainType));
  return WALLET_TYPES.filter(({ type }) => type === 'chain')
    .map(({ chainType }) => chainType as ChainType)
    .filter((chainType) => owned.has(chainType));
}

const confirmReload = () =>
  new Promise<void>((resolve, reject) => {
    const cancel = () => reject(CANCEL_SWITCH_WALLET_ERROR_MESSAGE);
    showAlert(
      null,
      t('switch_wallet_will_reload_dapp'),
      [
        { text: t('cancel'), style: 'cancel', onPress: cancel },
        { text: t('confirm'), onPress: () => resolve() },
      ],
      { cancelable: false },
    );
  });

/** Lets the user show a page another wallet; the page then loads anew. Fails with "user_canceled" without a choice. */
export function switchWallet(
  reload: () => void,
  dappId: number | string | undefined,
  chainType: string | undefined,
  currentAddress: string | undefined,
): Promise<void> {
  const wanted = chainType || selectDappById(dappId)?.chainType;
  return new Promise((resolve, reject) => {
    const cancel = () => reject(new Error('user_canceled'));
    void showWalletSwitcher({
      chainType: wanted ? (wanted as ChainType) : getOwnedChainTypes(),
      isHalfModal: true,
      // Without a wallet to pick there is nothing to ask about.
      beforeSwitch: ({ address }) => (address ? confirmReload() : undefined),
      afterSwitch: ({ address }) => {
        if (!address) return cancel();
        if (address !== currentAddress) reload();
        resolve();
      },
      onCancelSwitch: cancel,
    });
  });
}

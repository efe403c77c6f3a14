import { type ChainType, isEos, isTron } from '@/base/chainTypes';
import { is } from '@/base/is';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { type KnownDapp, selectDappById } from '@/store/dapps/dappSelectors';
import type { Dapp } from '@/store/localData/dappStates';
import { selectCurrentWallet, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';

const REPORT_DELAY = 500;

/** Opens the page of a DApp; `loggerType` names the place of the tap. */
export function openDappView(dapp: KnownDapp, loggerType?: string): void {
  const { id, url, name, logo, chainType } = dapp;
  const { needInjectWeb3, categoryId } = dapp as Partial<Dapp>;
  if (!url) return;
  NavigationService.navigate({
    screen: 'DappView',
    passProps: { id, url, title: name, needInjectWeb3, dappName: name, from: 'DappItem', logo, chainType },
  });
  setTimeout(
    () => track('browser_dapp$click', { dappId: String(id), url, loggerType, categoryId, title: name }),
    REPORT_DELAY,
  );
}

const offerWallet = (chainType: ChainType) =>
  showAlert('', t('$chain_wallet_not_found', { chainType }), [
    { text: t('cancel'), style: 'cancel' },
    { text: t('confirm'), onPress: () => NavigationService.navigate({ screen: 'WalletsManage' }) },
  ]);

/** Opens a DApp that the user has tapped on, once a wallet of its chain is the current one. */
export function beforeOpenDappView(
  given: KnownDapp,
  reopen: (dapp: KnownDapp) => void,
  loggerType?: string,
): void {
  const dapp = (is.number(given.id) && selectDappById(given.id)) || given;
  const chainType = dapp.chainType as ChainType | null | undefined;
  if (!chainType || chainType === selectCurrentWallet()?.chainType) openDappView(dapp, loggerType);
  else if ((isTron(chainType) || isEos(chainType)) && selectWalletsByChain(chainType).length === 0) {
    offerWallet(chainType);
  } else {
    void showWalletSwitcher({
      chainType,
      isHalfModal: true,
      // Without a wallet to choose the address is empty, and the user has been told.
      afterSwitch: ({ address }) => address && reopen(given),
    });
  }
}

/** The usual way: taps that wait for a wallet go through all checks again. */
export const openDapp = (dapp: KnownDapp, loggerType?: string): void =>
  beforeOpenDappView(dapp, (again) => openDapp(again, loggerType), loggerType);

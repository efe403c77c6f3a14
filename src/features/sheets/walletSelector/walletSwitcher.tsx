import { type ChainType, chainTypes, isEthereum } from '@/base/chainTypes';
import { type TextKey, t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { showAlert } from '@/ui/dialog/showAlert';
import { Overlay } from '@/ui/modal/Backdrops';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';

type OnSwitch = (wallet: WalletRecord) => unknown;

export interface WalletSwitcherOptions {
  /** Which wallets are offered; all without it. */
  chainType?: ChainType | ChainType[];
  beforeSwitch?: OnSwitch;
  afterSwitch?: OnSwitch;
  onCancelSwitch?: () => void;
  /** True once nobody waits for the answer any more. */
  isGone?: () => boolean;
  isHalfModal?: boolean;
}

const HALF_HEIGHT = 400;
const PROMPT_DELAY = 50;

/**
 * Opens the wallet switcher. Without `afterSwitch` the promise resolves with the picked wallet, whose
 * address is empty when there was none to pick; it stays open when the user cancels.
 */
export const showWalletSwitcher = ({
  chainType,
  beforeSwitch,
  afterSwitch,
  onCancelSwitch,
  isGone,
  isHalfModal,
}: WalletSwitcherOptions = {}): Promise<WalletRecord> =>
  new Promise((resolve) => {
    NavigationService.navigateWithoutThrottle(
      withModalName('WalletSelectorModal', {
        chainType,
        beforeSwitch,
        afterSwitch: afterSwitch ?? resolve,
        onCancelSwitch,
        ...(isGone && { isGone }),
        ...(isHalfModal && { overrideModalHeight: HALF_HEIGHT, overrideOverlay: <Overlay.Secondary /> }),
      }),
    );
  });

const promptToSwitch = (message: string, chainType: ChainType, afterSwitch: OnSwitch) =>
  showAlert(null, message, [
    { text: t('cancel'), style: 'cancel' },
    { text: t('confirm'), onPress: () => void showWalletSwitcher({ chainType, afterSwitch }) },
  ]);

const SWITCH_TEXTS: Partial<Record<ChainType, TextKey>> = {
  EOS: 'need_to_switch_to_eos_wallet',
  ETHEREUM: 'need_to_switch_to_eth_wallet',
  COSMOS: 'need_to_switch_to_cosmos_wallet',
};

/** Asks the user to switch when the wallet is of another chain type; tells whether it did. */
export function currentWalletNotMatchChainType(
  chainType: ChainType,
  wallet: Pick<WalletRecord, 'chainType'>,
  onSwitch: OnSwitch,
): boolean {
  if (wallet.chainType === chainType) return false;
  const text = SWITCH_TEXTS[chainType];
  promptToSwitch(text ? t(text) : '', chainType, onSwitch);
  return true;
}

const canTrade = ({ chainType, source }: Pick<WalletRecord, 'chainType' | 'source'>) =>
  isEthereum(chainType) && !isWatchingWallet(source);

/** Asks the user to switch when the exchange can't use the wallet: it needs an Ethereum one that can sign. */
export function currentWalletNotMatchForQuandrel(
  onSwitch: OnSwitch | null | undefined,
  wallet: Pick<WalletRecord, 'chainType' | 'source'>,
): boolean {
  if (canTrade(wallet)) return false;
  const text = isEthereum(wallet.chainType)
    ? 'quandrel_not_support_watching_wallet'
    : 'need_to_switch_to_eth_wallet';
  setTimeout(() => {
    promptToSwitch(t(text), chainTypes.ETHEREUM, (picked) => {
      if (canTrade(picked)) onSwitch?.(picked);
    });
  }, PROMPT_DELAY);
  return true;
}

import { t } from '@/i18n/translate';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { StyleSheet } from '@/ui/style';
import { getLeaveControl, StepFrame } from './StepFrame';
import { WalletPickList } from './WalletPickList';

interface Props {
  data: readonly WalletRecord[];
  walletAddress?: string;
  /** The token that is sent, and its network. */
  tokenAddress?: string;
  chainId?: number | string | null;
  handleConfirm: (wallet: WalletRecord, token?: AssetTokenRecord) => void;
  handleCancel: () => void;
}

/** Chooses the wallet that pays. */
export const WalletSwitcher = ({ walletAddress, handleConfirm, handleCancel, ...list }: Props) => (
  <StepFrame
    header={{ title: t('switch_wallet'), left: getLeaveControl(undefined, handleCancel) }}
    contentStyle={styles.content}
  >
    <WalletPickList selectedWalletAddress={walletAddress} onSwitch={handleConfirm} {...list} />
  </StepFrame>
);

const styles = StyleSheet.create({ content: { paddingHorizontal: 0 } });

import type { ReactNode } from 'react';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from '@/features/SignFlow/steps/StepFrame';
import { getHeaderRightBtnForBiometryAuth } from '@/features/Wallet/manage/biometryAuth';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { PopupHeader, type PopupHeaderDescription } from '@/ui/popup/PopupHeader';

interface HeaderProps {
  title: string;
  subTitle?: string;
  leftAction: () => void;
  jumpTo: (step: string) => void;
  walletId: string;
}

const describeHeader = ({
  title,
  subTitle,
  leftAction,
  jumpTo,
  walletId,
}: HeaderProps): PopupHeaderDescription => ({
  title,
  subTitle,
  left: getLeaveControl(0, leftAction),
  right: getHeaderRightBtnForBiometryAuth(walletId, jumpTo),
});

/** The header of a preview, with the way to biometric signing or to the password in its place. */
export const PreviewHeader = (props: HeaderProps) => <PopupHeader header={describeHeader(props)} />;

interface Props {
  title: string;
  /** What the flow has handed to the preview. */
  preview: PreviewProps;
  /** Name the network below the title. */
  hasNetwork?: boolean;
  isConfirmDisabled?: boolean;
  /** In place of the flow's own colour. */
  confirmColor?: string;
  children?: ReactNode;
}

/** The common form of the previews: header, content that scrolls when it must, and the confirm button. */
export function PreviewFrame({
  title,
  preview,
  hasNetwork = true,
  isConfirmDisabled,
  confirmColor,
  children,
}: Props) {
  const { chainType, from, address, handleConfirm, handleCancel, jumpTo, loading } = preview;
  const walletId = genWalletId(chainType, from ?? address ?? '');
  const network =
    preview.currentNetwork ?? selectNetworkByWallet(selectWalletById(walletId) ?? { chainType });
  return (
    <StepFrame
      header={describeHeader({
        title,
        subTitle: hasNetwork ? network.chainName : undefined,
        leftAction: handleCancel,
        jumpTo,
        walletId,
      })}
      footer={
        <SignFlowConfirmButton
          title={preview.confirmText ?? t('next')}
          confirmColor={confirmColor ?? preview.confirmColor}
          disabled={isConfirmDisabled}
          loading={loading}
          onPress={handleConfirm}
        />
      }
    >
      {children}
    </StepFrame>
  );
}

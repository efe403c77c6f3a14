import type { ReactNode } from 'react';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { SignFlowConfirmButton } from '@/features/SignFlow/steps/SignFlowConfirmButton';
import { getLeaveControl, StepFrame } from '@/features/SignFlow/steps/StepFrame';
import { getHeaderRightBtnForBiometryAuth } from '@/features/Wallet/manage/biometryAuth';
import { t } from '@/i18n/translate';
import { genWalletId } from '@/store/models/ids';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';

interface Props {
  title: string;
  /** What the flow has handed to the preview. */
  preview: PreviewProps;
  /** Name the network below the title. */
  hasNetwork?: boolean;
  isConfirmDisabled?: boolean;
  /** In place of the flow's own colour. */
  confirmColor?: string;
  /** What says again, below everything else, what the preview has told. */
  appendix?: ReactNode;
  children?: ReactNode;
}

/** The common form of the previews: header, content that scrolls when it must, and the confirm button. */
export function PreviewFrame({
  title,
  preview,
  hasNetwork = true,
  isConfirmDisabled,
  confirmColor,
  appendix,
  children,
}: Props) {
  const { chainType, from, address, handleConfirm, handleCancel, jumpTo, loading } = preview;
  const walletId = genWalletId(chainType, from ?? address ?? '');
  const network =
    preview.currentNetwork ?? selectNetworkByWallet(selectWalletById(walletId) ?? { chainType });
  return (
    <StepFrame
      header={{
        title,
        subTitle: hasNetwork ? network.chainName : undefined,
        left: getLeaveControl(0, handleCancel),
        // It leads to the password past the confirm button.
        right: isConfirmDisabled ? undefined : getHeaderRightBtnForBiometryAuth(walletId, jumpTo),
      }}
      deeds={JSON.stringify(preview.facts?.deeds ?? [])}
      appendix={appendix}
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

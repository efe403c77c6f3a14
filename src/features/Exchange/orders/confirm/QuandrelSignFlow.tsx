import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isFromOtherChain } from '@/features/Exchange/rules/validateOrder';
import { SignSheet } from '@/features/SignFlow/SignSheet';
import { SafetyMode } from '@/features/SignFlow/safetyMode';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { StepLayout } from '@/features/SignFlow/steps/StepFrame';
import { useHideScreen } from '@/features/SignFlow/useHideScreen';
import { isSupportBiometryAuth } from '@/features/Wallet/manage/biometryAuth';
import { t } from '@/i18n/translate';
import { selectBiometricMode } from '@/store/deviceSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { ApproveDetail, ApprovePreview } from './approveScenes';
import { ConfirmArea } from './ConfirmArea';
import { askPassword } from './confirmTrade';
import { SignHeader } from './headers';
import { OrderPreview } from './OrderPreview';
import { OrderStateModal } from './OrderStateModal';
import { TextButton } from './TextButton';
import type { QuandrelSignFlowParams } from './types';
import { type OrderSheet, OrderSignRouteKey, useOrderSheet } from './useOrderSheet';

const { orderPreview, approvePreview, approveDetail, orderStatus } = OrderSignRouteKey;

/** Leads from one way of confirming to another, where the wallet has several. */
function getRightAction(sheet: OrderSheet): (() => void) | undefined {
  const { safetyMode, wallet } = sheet;
  if (safetyMode === SafetyMode.derivedKey) return () => askPassword(sheet);
  if (!selectBiometricMode() || !isSupportBiometryAuth(wallet.id)) return undefined;
  return () => NavigationService.push({ screen: 'WalletBiometryAuth', passProps: { walletId: wallet.id } });
}

/** Whom the user has named to get what is bought: another account, or one on the token's own chain. */
function findReceivers({ params, wallet }: OrderSheet): string[] {
  const { takerToken, xChainReceiver = '', payeeAddress = '' } = params;
  const payee = isUpperCaseEqual(payeeAddress, wallet.address) ? '' : payeeAddress;
  return [isFromOtherChain(takerToken) ? xChainReceiver : '', payee].filter((address) => address !== '');
}

function Scene({ sheet }: { sheet: OrderSheet }) {
  const { params, offer, routeKey, executeTxHash, safetyMode, close } = sheet;
  if (!offer) return <PreviewLoading handleCancel={close} />;

  const onRightPress = getRightAction(sheet);
  const { order, rate, needApprove, makerToken, takerToken } = offer;
  const trade = { ...params, order, rate, makerToken, takerToken };
  if (routeKey === orderStatus) {
    return (
      <OrderStateModal {...trade} executeTxHash={executeTxHash} requestInterval={3000} handleClose={close} />
    );
  }
  if (routeKey === approvePreview) return <ApprovePreview sheet={sheet} onRightPress={onRightPress} />;
  if (routeKey === approveDetail) return <ApproveDetail sheet={sheet} />;
  return (
    <StepLayout
      header={
        <SignHeader
          safetyMode={safetyMode}
          title={t(safetyMode === SafetyMode.torvi ? 'confirm_by_torvi' : 'tx_preview')}
          leftAction={close}
          rightAction={onRightPress}
        />
      }
      deeds="order"
      footer={
        needApprove ? (
          <TextButton
            title={t('next')}
            disabled={sheet.isOrderExpired}
            onPress={() => sheet.jumpTo(approvePreview)}
          />
        ) : (
          <ConfirmArea sheet={sheet} />
        )
      }
    >
      <OrderPreview
        {...trade}
        {...sheet.minerFee}
        lacksEther={offer.lacksEther}
        receivers={findReceivers(sheet)}
        cutdownSeconds={sheet.secondsLeft}
        isExpire={sheet.isOrderExpired}
        onExpired={sheet.expire}
      />
    </StepLayout>
  );
}

/** Has the user confirm an order of the exchange, signs and places it, and shows what becomes of it. */
function QuandrelSignFlowScreen({ navigation, route, ...params }: QuandrelSignFlowParams & ScreenProps) {
  const sheet = useOrderSheet(params, useHideScreen({ navigation, route }));
  const { routeKey, jumpTo, close } = sheet;
  const goBack = () => {
    if (routeKey === approvePreview) jumpTo(orderPreview);
    else if (routeKey === approveDetail) jumpTo(approvePreview);
    else close();
  };
  useScreenHandlers({
    onBackHandlerEvent: () => {
      goBack();
      return true;
    },
  });
  return (
    <SignSheet mask={sheet.mask} onEscape={goBack}>
      <Scene sheet={sheet} />
    </SignSheet>
  );
}
QuandrelSignFlowScreen.navigationOptions = { headerShown: false };

export const QuandrelSignFlow = withScreenComponent(QuandrelSignFlowScreen);

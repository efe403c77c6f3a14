/*
 * Gives the fee-setting screens their shared frame, header and analytics event. The header button,
 * the system back button and the swipe are all bound to one rule: with an unconfirmed fee the
 * alert is shown first, otherwise the screen is popped at once. The screens pass `hasUnsaved`, and
 * the frame keeps no copy of the fee.
 */
import { NavigationContext } from '@react-navigation/native';
import { type ReactNode, useContext, useLayoutEffect, useRef } from 'react';
import { FormPage } from '@/features/Common/FormPage';
import { FeeAlert, type FeeAlertHandle } from '@/features/Transfer/fee/FeeAlert';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { AssetTokenRecord } from '@/store/models/types';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { defaultScreenOptions } from '@/ui/navigation/options';
import { type ScreenProps, useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /** What was set has not been handed back yet. */
  hasUnsaved: boolean;
  children: ReactNode;
}

/** The frame of the fee-setting screens: leaving asks about a fee that was set and not confirmed. */
export function FeeSettingBase({ hasUnsaved, children }: Props) {
  const alert = useRef<FeeAlertHandle>(null);
  // Serves both as the plain way out and as the alert's confirmation. It only pops the screen, so
  // the unconfirmed fee is dropped and not handed to the opener.
  const undo = () => NavigationService.pop();
  const goBack = () => (hasUnsaved ? alert.current?.show() : undo());

  // Read from the context and not with useNavigation, which throws outside a navigator; here a
  // missing navigation just skips the gesture option.
  const navigation = useContext(NavigationContext);
  // A swipe would leave without asking.
  useLayoutEffect(() => navigation?.setOptions({ gestureEnabled: !hasUnsaved }), [navigation, hasUnsaved]);

  useScreenHandlers({
    goBack,
    // Returning true marks the press as handled. Otherwise the default back action would follow
    // and leave while the alert is still asking.
    onBackHandlerEvent: () => {
      goBack();
      return true;
    },
  });
  return (
    <>
      <FormPage contentStyle={styles.content}>{children}</FormPage>
      <FeeAlert ref={alert} onConfirm={undo} />
    </>
  );
}

export const getFeeSettingHeader = ({ route }: Required<ScreenProps>) => ({
  title: t('set_fee'),
  // Above a signing sheet, headers would else lie over their page.
  headerTransparent: false,
  headerShadowVisible: false,
  headerStyle: [
    defaultScreenOptions.headerStyle,
    { backgroundColor: color.t9, borderBottomWidth: 0, elevation: 0 },
  ],
  // The id equals the key of the goBack handler that FeeSettingBase registers, so rename both
  // together.
  headerLeft: () => renderHeaderButtons(route, { id: 'goBack', icon: icon.back, testID: 'navBack' }),
});

type TrackedToken = Partial<Pick<AssetTokenRecord, 'chainType' | 'symbol' | 'address'>> | null | undefined;

/**
 * The chain is that of the coin that pays the fee, while symbol and address are those of the token
 * being sent. `type` is left out only when undefined, so a type of 0 is still reported.
 */
export const trackFee = (speed: string, feeToken: TrackedToken, token: TrackedToken, type?: number) =>
  track('transfer_send_gasfee$confirm', {
    chainType: feeToken?.chainType,
    symbol: token?.symbol,
    contractAddress: token?.address,
    ...(type !== undefined && { type }),
    speed,
  });

const styles = StyleSheet.create({ content: { paddingHorizontal: 20, paddingVertical: 16 } });

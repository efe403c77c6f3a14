import { type ComponentType, useLayoutEffect, useState } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import {
  type ScreenNavigation,
  type ScreenProps,
  type ScreenRoute,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { NavTitle } from '@/ui/popup/NavTitle';
import { icon } from '@/ui/style';
import type { TransferFormProps } from './useTransferForm';

/** What a transfer's header says. */
export interface TransferHeader {
  title?: string;
  subTitle?: string;
  subTitleColor?: StyleProp<TextStyle>;
  titleLines?: number;
  subTitleLines?: number;
}

interface Params extends TransferFormProps, TransferHeader {
  /** The request says so, too. */
  chainType?: ChainType;
  symbol?: string;
}

/** Title and network of the transfer, and the way to the scanner. */
export function getTransferHeader(route: ScreenRoute): Parameters<ScreenNavigation['setOptions']>[0] {
  const { title, subTitle, payParams, ...look } = route.params as Params;
  const shownTitle = title ?? t('transfer_$symbol', { symbol: payParams.selectedAssetToken.symbol });
  return {
    title: shownTitle,
    headerTitleAlign: 'center',
    ...(subTitle && { headerTitle: () => <NavTitle title={shownTitle} subTitle={subTitle} {...look} /> }),
    headerRight: () =>
      renderHeaderButtons(route, { id: 'toScannerScreen', icon: icon.scan, label: t('scan') }),
  };
}

/** Makes a route's screen of a transfer form; another request for the open route starts the form anew. */
export function transferScreen(name: string, Form: ComponentType<TransferFormProps>) {
  function TransferScreen({ payParams, opReturn, navigation, route }: Params & ScreenProps) {
    const [shown, setShown] = useState({ payParams, key: 0 });
    if (shown.payParams !== payParams) setShown({ payParams, key: shown.key + 1 });

    useLayoutEffect(() => {
      if (route) navigation?.setOptions(getTransferHeader(route));
    }, [navigation, route]);

    return <Form key={shown.key} payParams={shown.payParams} opReturn={opReturn} />;
  }
  TransferScreen.displayName = name;
  return withScreenComponent(TransferScreen);
}

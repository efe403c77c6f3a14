import { Text, View } from 'react-native';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import { t } from '@/i18n/translate';

export interface ExchangeViewProps {
  /** Of the Market tab: whether it shows. */
  screenIsVisible?: boolean;
  /** Present where the view is the body of a screen of its own. */
  route?: object;
  makerToken?: TradableToken;
  takerToken?: TradableToken;
  makerSymbol?: string;
  takerSymbol?: string;
  /** Who receives a token that is delivered on another chain. */
  xChainReceiver?: string;
  /** Where the user came from. */
  source?: string;
}

/** Where the user trades one token for another. */
export function ExchangeView(_props: ExchangeViewProps) {
  return (
    <View>
      <Text>{t('flash_trade')}</Text>
    </View>
  );
}

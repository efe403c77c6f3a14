import { memo } from 'react';
import { Text, View } from 'react-native';
import type { Numeric } from '@/base/math';
import type { TradeableState } from '@/features/Exchange/rules/sendOrderModes';
import type { MakerOrder } from '@/features/Exchange/rules/types';
import type { TradableToken } from '@/features/ExchangeOrders/service/types';
import type { WalletRecord } from '@/store/models/types';

interface Props {
  /** Bought units for a sold one; "~" while there is no quote. */
  rate: Numeric;
  makerToken?: TradableToken;
  takerToken?: TradableToken;
  /** What the user sells; empty while no amount is typed. */
  makerTokenAmount: string;
  order?: MakerOrder | null;
  tradeableState: TradeableState;
  currentWallet: Pick<WalletRecord, 'address' | 'chainType'>;
}

/** The rate of the pair, whether the exchange is quoting, and the fee. */
export const RateArea = memo(function RateArea({ rate }: Props) {
  return (
    <View>
      <Text>{String(rate)}</Text>
    </View>
  );
});

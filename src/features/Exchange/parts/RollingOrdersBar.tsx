import { memo, type Ref, useImperativeHandle } from 'react';
import { Pressable, Text, View } from 'react-native';
import { formatNumHelper } from '@/base/format/numbers';
import { TOKEN_AMOUNT_PRECISION } from '@/features/Exchange/rules/orderMath';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { Amount, OrderRecord } from '@/services/exchange/types';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { Image } from '@/ui';
import { MovingView } from '@/ui/MovingView';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { RollingItems } from './RollingItems';
import { useRecentOrders } from './useRecentOrders';
import { hashOf, updateQuandrelVisitedRecords } from './visitedOrders';

export interface RollingOrdersHandle {
  /** Loads the orders now; the screen calls it when a trade has been placed. */
  getRecords: () => void;
}

interface Props {
  ref?: Ref<RollingOrdersHandle>;
  currentWallet: WalletRecord;
  screenIsVisible: boolean;
  /** Milliseconds between two looks at an order that is still under way. */
  requestInterval?: number;
}

const HEIGHT = 55;

interface Status {
  key: TextKey;
  color: string;
  source?: keyof typeof icon;
}

const FAILURE = { color: color.red, source: 'txFail' } as const;
const PENDING: Status = { key: 'quandrel_exchange_pending', color: color.t4, source: 'changeWaiting' };
const STATUSES = new Map<string, Status>([
  ['SUCCESS', { key: 'exchange_success', color: '#53C884', source: 'txSuccessNew' }],
  ['INVALID', { key: 'exchange_failed', color: color.red }],
  ['FAILED', { key: 'exchange_failed', ...FAILURE }],
  ['TIMEOUT', { key: 'quandrel_exchange_timeout', ...FAILURE }],
  ['UNBROADCAST', { ...PENDING, key: 'quandrel_exchange_broadcast' }],
  ['CANCELED', { key: 'exchange_cancel', color: color.t4, source: 'txCanceled' }],
]);

function openRecords(): void {
  NavigationService.navigate({ screen: 'QuandrelRecords' });
  track('quandrel_iex$tradecircle', { to: 'quandrel_iex_records' });
}

const formatAmount = formatNumHelper(TOKEN_AMOUNT_PRECISION);
const formatSide = (amount?: Amount, symbol = '') => `${formatAmount(amount)} ${symbol.toUpperCase()}`;

const OrderRow = memo(function OrderRow({ order }: { order: OrderRecord }) {
  const status = STATUSES.get(order.status.toUpperCase()) ?? PENDING;
  return (
    <Pressable accessibilityRole="button" testID="recentOrder" onPress={openRecords} style={styles.row}>
      {status.source ? <Image source={icon[status.source]} style={styles.icon} /> : null}
      <Text style={[styles.status, { color: status.color }]}>{t(status.key)}</Text>
      <View style={styles.trade}>
        <Text style={styles.amount}>{formatSide(order.fromTokenAmountUnit, order.fromToken.symbol)}</Text>
        <View style={styles.received}>
          <Image source={icon.exchangeRight} style={styles.arrow} />
          <Text style={styles.amount}>{formatSide(order.actualTokenUnit, order.actualTokenSymbol)}</Text>
        </View>
      </View>
    </Pressable>
  );
});

const keyOfOrder = ({ executeTxHash, txHash, timestamp }: OrderRecord) =>
  executeTxHash || txHash || String(timestamp);
const renderOrder = (order: OrderRecord) => <OrderRow order={order} />;

/** The latest orders that the user hasn't seen yet, one at a time. */
export const RollingOrdersBar = memo(function RollingOrdersBar(props: Props) {
  const { ref, currentWallet, screenIsVisible, requestInterval = 10_000 } = props;
  const { orders, visitedRecords, load } = useRecentOrders({
    wallet: currentWallet,
    screenIsVisible,
    interval: requestInterval,
  });
  useImperativeHandle(ref, () => ({ getRecords: () => void load().catch(() => {}) }), [load]);

  const isShown = orders.length > 0;
  const close = () => dispatch(updateQuandrelVisitedRecords([...visitedRecords, ...orders.map(hashOf)]));
  return (
    <MovingView movement={growth} style={[styles.bar, { height: isShown ? HEIGHT * StyleSheet.ratio : 0 }]}>
      {isShown ? (
        <>
          <RollingItems
            items={orders}
            keyOf={keyOfOrder}
            renderItem={renderOrder}
            isPlaying={screenIsVisible}
            direction="down"
            length={HEIGHT * StyleSheet.ratio}
            style={styles.orders}
          />
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            testID="closeRecentOrders"
            hitSlop={8}
            onPress={close}
            style={styles.close}
          >
            <Image source={icon.closeGray} style={styles.closeIcon} />
          </Pressable>
        </>
      ) : null}
    </MovingView>
  );
});

const growth = { transitionProperty: 'height', transitionDuration: '300ms' } as const;

const styles = StyleSheet.create({
  bar: {
    width: 351,
    alignSelf: 'center',
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  orders: { height: HEIGHT },
  row: {
    height: HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 12,
    paddingRight: 28,
  },
  icon: { width: 16, height: 16, marginRight: 5 },
  status: { maxWidth: 116, marginRight: 8, fontSize: 12, lineHeight: 16 },
  trade: {
    flex: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'flex-end',
  },
  amount: { color: color.t2, fontSize: 12, lineHeight: 17 },
  received: { flexDirection: 'row', alignItems: 'center' },
  arrow: { width: 12, height: 12, marginHorizontal: 4 },
  close: { position: 'absolute', top: 4, right: 4, padding: 2 },
  closeIcon: { width: 14, height: 14 },
});

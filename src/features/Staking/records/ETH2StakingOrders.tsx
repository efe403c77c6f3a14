/*
 * Shows the user's staking orders as a list that can be pulled to reload. The list starts with the
 * orders handed to the screen; a pull asks the provider again and also writes the answer to the
 * shared staking data. Pressing an order first loads its validators and then opens OrderDetail
 * with both.
 */
import { FlatList, Text, View } from 'react-native';
import { dateLib } from '@/base/date';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { type TextKey, t } from '@/i18n/translate';
import { showAlert } from '@/ui/dialog/showAlert';
import { Placeholder } from '@/ui/elements/Placeholder';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { type Page, usePage } from '@/ui/navigation/usePage';
import { color, StyleSheet } from '@/ui/style';
import { screen } from '../kit/screens';
import { pageStyles } from '../pageStyles';
import { updateOrders } from '../stakingInfo';
import { stakingProviderClient } from '../stakingProviderClient';
import { getValidatorUnit, OrderType, type StakingOrder } from '../stakingTypes';
import { usePulledList } from './usePulledList';

const types: Record<number, { textKey: TextKey; tint: string }> = {
  [OrderType.BUY]: { textKey: 'order_status_buy', tint: '#479FF4' },
  [OrderType.RENEW]: { textKey: 'order_status_renew', tint: '#6BC7A1' },
};

function TypeChip({ type }: Pick<StakingOrder, 'type'>) {
  // A type that the table lacks yields no textKey and falls back to "Unknown" in color.t13. The
  // tint has to be a six-digit hex colour, because the mark appends two alpha digits to it:
  // '#479FF4' becomes '#479FF422', about 13% opaque.
  const { textKey, tint = color.t13 } = types[type] ?? {};
  return (
    <View style={styles.line}>
      <View style={[styles.mark, { backgroundColor: `${tint}22`, borderColor: `${tint}33` }]} />
      <Text style={[styles.type, { color: tint }]}>{textKey ? t(textKey) : 'Unknown'}</Text>
    </View>
  );
}

type ItemProps = StakingOrder & { onPress: () => void };

export const OrderItem = ({ createAt, type, validatorCount, amount, onPress }: ItemProps) => (
  <PlatformTouchable testID="stakingOrder" onPress={onPress} style={styles.item}>
    <View style={styles.spread}>
      <Text style={styles.date}>{dateLib(createAt).format('ll HH:mm ZZ')}</Text>
      <TypeChip type={type} />
    </View>
    <View style={styles.spread}>
      <Text style={styles.count}>{`${validatorCount} ${getValidatorUnit(validatorCount)}`}</Text>
      <Text style={styles.amount}>{`${amount} ETH`}</Text>
    </View>
  </PlatformTouchable>
);

/**
 * Errors are left to the caller: the press handler catches them and shows an alert, if the page is
 * still open by then.
 */
async function openOrder(order: StakingOrder, page: Page): Promise<void> {
  const load = () => stakingProviderClient.getValidatorsByOrderId(order.id);
  const validators = await page.during(t('loading'), load);
  // The user may have left while the validators were loading; navigating then would pull them away
  // from where they went.
  if (!page.isOpen()) return;
  // Without a list OrderDetail gets an empty one and counts by the order's own validatorCount.
  NavigationService.navigate({
    screen: 'OrderDetail',
    passProps: { order, validators: validators ?? [] },
  });
}

async function loadOrders(): Promise<StakingOrder[]> {
  const orders = await stakingProviderClient.getOrders();
  // Runs after the request has succeeded, so a failed pull leaves the stored orders as they were.
  updateOrders(orders);
  return orders;
}

function OrdersPage({ orders = [] }: { orders: StakingOrder[] }) {
  // The given orders are just the initial state; a later change of the prop doesn't reach the
  // list. What remains in pull is refreshing and onRefresh, which FlatList takes as they are.
  const { items, ...pull } = usePulledList(orders, loadOrders);
  const page = usePage();
  // Has to stay below both hooks, since React needs the same hooks in the same order on each
  // render.
  if (items.length === 0) return <Placeholder containerStyle={pageStyles.page} />;
  return (
    <FlatList
      {...pull}
      data={items}
      keyExtractor={({ id }) => id}
      renderItem={({ item }) => (
        <OrderItem
          {...item}
          onPress={() =>
            void openOrder(item, page).catch(
              () => page.isOpen() && showAlert('', t('network_request_failed')),
            )
          }
        />
      )}
      style={pageStyles.page}
      contentContainerStyle={[pageStyles.content, styles.list]}
    />
  );
}

/** What the user has ordered from the staking provider. */
export const ETH2StakingOrders = screen(OrdersPage, () => ({ title: t('order') }));

const styles = StyleSheet.create({
  list: { gap: 15 },
  item: { gap: 12, padding: 18, borderRadius: 12, overflow: 'hidden', backgroundColor: color.white },
  spread: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  line: { flexDirection: 'row', alignItems: 'center' },
  mark: { width: 10, height: 10, marginRight: 5, borderWidth: 1, borderRadius: 5 },
  type: { fontSize: 13, lineHeight: 19 },
  date: { flexShrink: 1, color: color.t13, fontSize: 13, lineHeight: 19 },
  count: { flexShrink: 1, color: color.t2, fontSize: 15, lineHeight: 21 },
  amount: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
});

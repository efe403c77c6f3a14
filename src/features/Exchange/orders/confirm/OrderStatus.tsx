import { type StyleProp, Text, type TextStyle, View } from 'react-native';
import { dateLib } from '@/base/date';
import { type TextKey, t } from '@/i18n/translate';
import { useAnnouncement } from '@/ui/announce';
import { Image } from '@/ui/icon/Image';
import { MovingView } from '@/ui/MovingView';
import { color, icon, StyleSheet } from '@/ui/style';
import { Countdown } from './Countdown';
import { isCanceled, isFailed, isInProgress, isSuccess } from './orderStatuses';
import { Row } from './rows';

interface StatusProps {
  status: string;
}

interface TimeProps extends StatusProps {
  /** In seconds. */
  finishedTimestamp?: number;
  expectedTimeForDeal?: number;
}

/** The steps of an order, and the place of the one that it has reached. */
function getSteps(status: string): { steps: string[]; current: number } {
  if (isCanceled(status)) return { steps: ['unbroadcast', 'canceled', 'success'], current: 1 };
  if (isFailed(status)) return { steps: ['unbroadcast', 'failed', 'success'], current: 1 };
  return { steps: ['unbroadcast', 'pending', 'success'], current: isSuccess(status) ? 2 : 0 };
}

/** How far an order has come. */
export function OrderStatus({ status, finishedTimestamp }: TimeProps) {
  const { steps, current } = getSteps(status);
  useAnnouncement(nameOf(steps[current]));
  return (
    <View style={styles.block}>
      <StatusTime status={status} finishedTimestamp={finishedTimestamp} />
      <StatusBar status={status} />
      <View aria-live="polite" style={styles.steps}>
        {steps.map((step, place) => (
          <StatusItem
            key={step}
            status={step}
            isAhead={place > current}
            textStyles={[
              place === 0 && styles.first,
              place === steps.length - 1 && styles.last,
              place <= current && !isCanceled(step) && styles.reached,
            ]}
          />
        ))}
      </View>
    </View>
  );
}

export function StatusTime({ status, finishedTimestamp, expectedTimeForDeal = 60 }: TimeProps) {
  if (isInProgress(status)) {
    return (
      <Row label={t('expected_deal_time')}>
        <Countdown fromNum={expectedTimeForDeal} />
      </Row>
    );
  }
  const time =
    isSuccess(status) && finishedTimestamp
      ? dateLib(finishedTimestamp * 1000).format('YYYY-MM-DD HH:mm:ss')
      : '~';
  return (
    <Row label={t('deal_time')}>
      <Text testID="orderDealTime" style={styles.time}>
        {time}
      </Text>
    </Row>
  );
}

type Progress = 'empty' | 'loading' | 'full';

/** The way from one step to the next, twice. */
export function StatusBar({ status }: StatusProps) {
  const isOver = !isInProgress(status);
  const isOnChain = isOver || status === 'pending';
  const isDone = isSuccess(status);
  const end = isDone ? 'full' : 'empty';
  return (
    <View style={styles.bar}>
      <View style={[styles.point, styles.reachedPoint]} />
      <Way progress={isOnChain ? 'full' : 'loading'} />
      {isOver && !isDone ? (
        <Image source={icon.txFailedNew} style={styles.end} />
      ) : (
        <View style={[styles.point, isOnChain && styles.reachedPoint]} />
      )}
      <Way progress={isOver ? end : isOnChain ? 'loading' : 'empty'} />
      {isDone ? <Image source={icon.txSuccessNew} style={styles.end} /> : <View style={styles.point} />}
    </View>
  );
}

const Way = ({ progress }: { progress: Progress }) => (
  <View style={styles.way}>
    {progress === 'full' && <View style={styles.passed} />}
    {progress === 'loading' && <MovingView movement={running} style={styles.passed} />}
  </View>
);

const ITEM_KEYS = new Map<string, TextKey>([
  ['pending', 'quandrel_exchange_pending'],
  ['success', 'exchange_success'],
  ['failed', 'packing_failed'],
  ['canceled', 'exchange_cancel'],
]);

const nameOf = (step = '') => t(ITEM_KEYS.get(step) ?? 'quandrel_exchange_broadcast');

interface ItemProps extends StatusProps {
  /** Not reached yet: only its colour would tell. */
  isAhead?: boolean;
  textStyles?: StyleProp<TextStyle>;
}

export const StatusItem = ({ status, isAhead = false, textStyles }: ItemProps) => (
  <Text aria-hidden={isAhead} style={[styles.item, textStyles]}>
    {nameOf(status)}
  </Text>
);

const running = {
  animationName: {
    from: { transform: 'translateX(-100%)' },
    to: { transform: 'translateX(100%)' },
  },
  animationDuration: '2000ms',
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-in-out',
} as const;

const styles = StyleSheet.create({
  block: { marginTop: 8 },
  time: { color: color.t2, fontSize: 14, lineHeight: 20 },
  bar: { height: 32, flexDirection: 'row', alignItems: 'center' },
  point: { width: 8, height: 8, borderRadius: 4, backgroundColor: color.t7 },
  reachedPoint: { backgroundColor: color.main },
  end: { width: 20, height: 20 },
  way: {
    flex: 1,
    height: 3,
    marginHorizontal: 4,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: color.t8,
  },
  passed: { width: '100%', height: '100%', borderRadius: 2, backgroundColor: color.main },
  steps: { flexDirection: 'row' },
  item: { flex: 1, color: color.t4, fontSize: 12, lineHeight: 17, textAlign: 'center' },
  first: { textAlign: 'left' },
  last: { textAlign: 'right' },
  reached: { color: color.main },
});

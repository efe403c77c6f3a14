/*
 * Shows the rate of a pair, a lamp for the state of quoting, and the fee. The fee row has two
 * faces: the user's general rate while no amount is typed, then the fee of the actual order, with
 * a spinner until a matching one arrives. The general rate starts from the store and is replaced
 * by the answer of the exchange for the wallet and pair. Pressing the rate or the order's fee
 * opens a modal, and one shared state decides which of the two is visible.
 */
import { memo, useCallback, useEffect, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { type Numeric, toBN } from '@/base/math';
import { getQuandrelHelpHost } from '@/base/supportHosts';
import { isNetworkSupported } from '@/features/Exchange/rules/marketRules';
import {
  calcFeeInTakerToken,
  FEE_RATE_DIVIDEND,
  formatQuandrelFee,
} from '@/features/Exchange/rules/orderMath';
import type { TradeableState } from '@/features/Exchange/rules/sendOrderModes';
import type { MakerOrder } from '@/features/Exchange/rules/types';
import { isOrderMatchTokens } from '@/features/Exchange/rules/validateOrder';
import { type TextKey, t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { quandrelApi } from '@/services/exchange/quandrelApi';
import { quandrelSelector } from '@/services/exchange/quandrelStore';
import type { TradableToken } from '@/services/exchange/types';
import { selectLocale } from '@/store/deviceSelectors';
import { selectEnv } from '@/store/localData/globalSelectors';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { Image } from '@/ui';
import { Spin } from '@/ui/buttons/Spin';
import { MovingView } from '@/ui/MovingView';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { FeeDetailModal } from './FeeDetailModal';
import { formatRate } from './formatRate';
import { RateChartModal } from './RateChartModal';
import { Tooltips } from './Tooltips';

interface Props {
  /** Bought units for a sold one; "~" while there is no quote. */
  rate: Numeric;
  /**
   * The token that the user sells; the taker token is the one bought, and the fee is expressed in
   * it.
   */
  makerToken?: TradableToken;
  takerToken?: TradableToken;
  /** What the user sells; empty while no amount is typed. */
  makerTokenAmount: string;
  /**
   * May still belong to the pair chosen before, so it is compared with the tokens before its fee
   * is shown.
   */
  order?: MakerOrder | null;
  tradeableState: TradeableState;
  currentWallet: Pick<WalletRecord, 'address' | 'chainType' | 'networkConfig'>;
}

const FEE_ARTICLES = {
  chinese: 'zh-cn/articles/360037260272-Quandrel-%E8%B4%B9%E7%8E%87%E4%BB%8B%E7%BB%8D',
  english: 'en-us/articles/360037260272-Quandrel-Fees',
};
/**
 * Stands for both the rate and the fee rate on a network that the exchange doesn't support.
 */
const UNSUPPORTED = '-';

interface Lamp {
  dot: string;
  tip: TextKey;
}

const QUOTE_ERROR: Lamp = { dot: '#F1705B', tip: 'quandrel_tooltip_quote_error' };
/**
 * The record type demands an entry for each state, so a new state doesn't compile until it has a
 * lamp. Three of the states look the same to the user and share one entry.
 */
const LAMPS: Record<TradeableState, Lamp> = {
  ok: { dot: '#53C884', tip: 'quandrel_tooltip_ok' },
  quoteReason: QUOTE_ERROR,
  nonEthNetworkReason: QUOTE_ERROR,
  userIDLEReason: QUOTE_ERROR,
  networkReason: { dot: '#F5B923', tip: 'quandrel_tooltip_network_error' },
};

/** The exchange names it in percent. */
const selectFeeFactor = quandrelSelector(({ feeFactor }) =>
  toBN(feeFactor ?? 0)
    .times(100)
    .toNumber(),
);
/**
 * Anything but a plain true, including a value that is not there yet, keeps the fee row hidden.
 */
const selectShowFeeFactor = quandrelSelector(({ showFeeFactor }) => showFeeFactor === true);

/**
 * Only the locale zh-CN leads to the Chinese article; every other locale gets the English one.
 */
function openFeeArticle(): void {
  const article = selectLocale() === 'zh-CN' ? FEE_ARTICLES.chinese : FEE_ARTICLES.english;
  NavigationService.push({
    screen: 'DappView',
    passProps: { url: `${getQuandrelHelpHost()}/hc/${article}` },
  });
}

/** The user's own fee for the pair in 1/10000; until it is known, the one that the exchange began with. */
function useFeeFactor(
  { address: userAddr, chainType }: Props['currentWallet'],
  baseSymbol?: string,
  quoteSymbol?: string,
): number {
  // Read from the store once, when the component mounts; later changes there don't arrive here.
  // The selector turns percent into 1/10000, so 0.3 becomes 30, the same unit as the answer below.
  const [feeFactor, setFeeFactor] = useState(() => selectFeeFactor());
  const isTrader = isEthereum(chainType);
  useEffect(() => {
    // The exchange has no business with the addresses of other chains.
    if (!isTrader) return;
    // Belongs to one run of the effect. If the pair changes from ETH/DAI to ETH/USDC while the
    // first request is open, its late answer is dropped and can't overwrite the fee of the new
    // pair.
    let isGone = false;
    // A failed request is ignored on purpose by the empty handler, and the fee shown so far stays.
    // The same holds while a request is under way.
    quandrelApi.getReferralPool({ userAddr, baseSymbol, quoteSymbol }).then(
      ({ feeFactor: own }) => {
        if (!isGone) setFeeFactor(own);
      },
      () => {},
    );
    // React calls this before the next run of the effect and when the component is removed.
    return () => {
      isGone = true;
    };
  }, [isTrader, userAddr, baseSymbol, quoteSymbol]);
  return feeFactor;
}

/** Tells by its colour whether the exchange is quoting; a touch explains it. */
const StateLamp = memo(function StateLamp({ state }: { state: TradeableState }) {
  const [isExplained, setIsExplained] = useState(false);
  // A state that the type doesn't know, which can still turn up at run time, is shown as a network
  // error instead of breaking the render. The pulsing halo is reserved for the state "ok".
  const { dot, tip } = LAMPS[state] ?? LAMPS.networkReason;
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t(tip)}
        testID={`lamp-${state}`}
        hitSlop={10}
        onPress={() => setIsExplained(true)}
        style={styles.lamp}
      >
        {state === 'ok' ? <MovingView movement={breath} style={styles.halo} /> : null}
        <View style={[styles.dot, { backgroundColor: dot }]} />
      </Pressable>
      <Tooltips tips={t(tip)} toolTipVisible={isExplained} setToolTipVisible={setIsExplained} />
    </View>
  );
});

/** The user's share while nothing is typed; then the fee of the order, once there is one. */
function FeeRow({
  feeRate,
  fee,
  isTyped,
  onPress,
}: {
  feeRate: string;
  /** With its symbol; nothing while there is no order for the pair. */
  fee?: string;
  /**
   * Tells whether there is any text in the amount field, not whether it is above zero.
   */
  isTyped: boolean;
  onPress: () => void;
}) {
  // Without an amount there is no order to price, so the row shows the general rate and leads to
  // the help article.
  if (!isTyped) {
    return (
      <Pressable accessibilityRole="link" testID="feeRate" onPress={openFeeArticle} style={styles.row}>
        <Text style={styles.label}>{t('charge')}</Text>
        <Text style={styles.value}>{feeRate}</Text>
        <Image source={icon.infoGray} style={styles.sign} />
      </Pressable>
    );
  }
  // From here on an amount is typed. A missing fee means that the order is still awaited, so a
  // spinner takes its place and there is nothing to press.
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{t('charge')}</Text>
      {fee ? (
        <Pressable accessibilityRole="button" testID="fee" hitSlop={6} onPress={onPress} style={styles.fee}>
          <Text style={styles.value}>{fee}</Text>
          <Image source={icon.arrowRightGray} style={styles.sign} />
        </Pressable>
      ) : (
        <Spin>
          <Image source={icon.rpcLoading} accessibilityLabel={t('loading')} style={styles.sign} />
        </Spin>
      )}
    </View>
  );
}

/** The rate of the pair, whether the exchange is quoting, and the fee. */
export const RateArea = memo(function RateArea(props: Props) {
  const { rate, makerToken, takerToken, makerTokenAmount, order, tradeableState, currentWallet } = props;
  // A single value for both modals, so they can't be open together; undefined means that both are
  // closed.
  const [opened, setOpened] = useState<'chart' | 'fee'>();
  // Keeps its identity between renders, so that it doesn't count as a changed prop for the modals.
  const hideModal = useCallback(() => setOpened(undefined), []);
  const feeFactor = useFeeFactor(currentWallet, makerToken?.symbol, takerToken?.symbol);
  const showFeeFactor = useSelector(selectShowFeeFactor);
  // The inline selector is a new function on each render, so react-redux runs it again and a
  // change of wallet takes effect at once, not just a change in the store.
  const isSupportedNetwork = useSelector(() =>
    isNetworkSupported(selectEnv(), selectNetworkByWallet(currentWallet).chainId, currentWallet.chainType),
  );

  // The order of the checks matters: an unsupported network shows the dash even when both tokens
  // are chosen. Otherwise a missing token leaves the text empty, and a complete pair reads like "1
  // ETH = 200 DAI" for a rate that formatRate writes as 200.
  const renderRateDetail = () => {
    if (!isSupportedNetwork) return UNSUPPORTED;
    if (!makerToken?.symbol || !takerToken?.symbol) return '';
    return `1 ${makerToken.symbol} = ${formatRate(rate)} ${takerToken.symbol}`;
  };
  // Undefined is what makes the fee row show its spinner, so each case without a usable order has
  // to end there and not in an empty or zero amount.
  const getFee = () => {
    // The same condition under which the fee modal renders nothing, so a fee that can be pressed
    // has a card to open.
    if (!order || !makerToken || !takerToken || toBN(rate).isNaN()) return undefined;
    // After a change of tokens the previous order may still be here. Its fee would be scaled with
    // the decimals of the new token and carry the wrong symbol.
    if (!isOrderMatchTokens(order, makerToken, takerToken)) return undefined;
    return `${formatQuandrelFee(calcFeeInTakerToken(order, takerToken.decimal))} ${takerToken.symbol}`;
  };
  const openChart = () => {
    setOpened('chart');
    track('quandrel_iex$ratedetail');
  };
  // Reached from the fee row alone, and there only once a fee is shown.
  const openFee = () => {
    setOpened('fee');
    track('quandrel_iex$feedetail');
  };

  // A fee factor of 30 shows as "0.3%". The typed amount is compared with the empty text, so "0"
  // already counts as typed and the row waits for an order. Both modals are mounted all the time
  // and are told by a flag whether to show.
  return (
    <View style={styles.area}>
      <View style={styles.rateLine}>
        <Pressable accessibilityRole="button" testID="rate" onPress={openChart} style={styles.rate}>
          <Text style={styles.label}>{t('rate')}</Text>
          <Text style={styles.value}>{renderRateDetail()}</Text>
          <Image source={icon.arrowRightGray} style={styles.sign} />
        </Pressable>
        <StateLamp state={tradeableState} />
      </View>
      {showFeeFactor ? (
        <FeeRow
          feeRate={
            isSupportedNetwork
              ? `${toBN(feeFactor).div(FEE_RATE_DIVIDEND).times(100).toFixed()}%`
              : UNSUPPORTED
          }
          isTyped={makerTokenAmount !== ''}
          fee={getFee()}
          onPress={openFee}
        />
      ) : null}
      <RateChartModal
        makerTokenSymbol={makerToken?.symbol ?? ''}
        takerTokenSymbol={takerToken?.symbol ?? ''}
        rate={rate}
        modalVisible={opened === 'chart'}
        handleModalVisible={hideModal}
      />
      <FeeDetailModal
        modalVisible={opened === 'fee'}
        handleModalVisible={hideModal}
        order={order}
        rate={rate}
        takerToken={takerToken}
      />
    </View>
  );
});

/**
 * Alternating directions make the halo grow for 800 ms and shrink for another 800 ms, without a
 * jump back to the start. As a constant outside the component it is the same object on each
 * render.
 */
const breath = {
  animationName: { from: { transform: 'scale(0.7)' }, to: { transform: 'scale(1.2)' } },
  animationDuration: '800ms',
  animationDirection: 'alternate',
  animationIterationCount: 'infinite',
  animationTimingFunction: 'linear',
} as const;

/**
 * The halo repeats the green of the "ok" lamp, #53C884, as 83, 200, 132 with an opacity of 0.3, so
 * the two have to change together. It is positioned absolutely so that the dot stays centred in
 * the lamp while the halo pulses behind it.
 */
const styles = StyleSheet.create({
  area: { paddingVertical: 4 },
  // The bubble of the lamp lies over what follows.
  rateLine: { flexDirection: 'row', alignItems: 'center', zIndex: 1 },
  rate: { flex: 1, flexDirection: 'row', alignItems: 'center', marginRight: 8, paddingVertical: 5 },
  row: { flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start', paddingVertical: 5 },
  label: { marginRight: 8, color: color.t4, fontSize: 12, lineHeight: 18 },
  value: { flexShrink: 1, color: color.t4, fontSize: 12, lineHeight: 18 },
  sign: { width: 14, height: 14, marginLeft: 3 },
  fee: { flexShrink: 1, flexDirection: 'row', alignItems: 'center' },
  lamp: { width: 16, height: 16, alignItems: 'center', justifyContent: 'center' },
  halo: {
    position: 'absolute',
    width: 14,
    height: 14,
    borderRadius: 7,
    backgroundColor: 'rgba(83, 200, 132, 0.3)',
  },
  dot: { width: 7, height: 7, borderRadius: 4 },
});

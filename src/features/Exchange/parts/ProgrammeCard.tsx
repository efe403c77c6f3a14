/*
 * Shows a wallet's standing in the QDX programme on a gradient card: its address, its balance and
 * its fee rate. The upper part is a link that calls the parent, while the two figures below
 * explain themselves in a bubble when their titles are pressed. Each figure keeps its own bubble
 * state and timer, so both can be open at once. Without a standing, dashes take the place of the
 * address and the figures.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useEffect, useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { type Numeric, toBN } from '@/base/math';
import { ellipsis } from '@/base/text';
import { FEE_RATE_DIVIDEND } from '@/features/Exchange/rules/orderMath';
import { t } from '@/i18n/translate';
import { Image, Triangle } from '@/ui';
import { LiveText } from '@/ui/LiveText';
import { color, icon, StyleSheet } from '@/ui/style';

export interface ProgrammeStanding {
  /** In 1/10000. */
  feeFactor: Numeric;
  /**
   * Added to the equivalent holdings below, so the card shows the sum and not this amount alone.
   */
  qdxBalance: Numeric;
  /** Holdings that count as so many QDX. */
  totalEqualQdx: Numeric;
}

interface Props {
  /**
   * Shown in shortened form, and only together with a standing.
   */
  address: string;
  /** Nothing for a wallet that the exchange doesn't know. */
  standing?: ProgrammeStanding;
  onPress: () => void;
}

const ADDRESS_LENGTH = 18;
/**
 * In milliseconds.
 */
const TIP_DURATION = 3000;
/**
 * The constant tuple satisfies the gradient's type, which asks for at least two colours; a plain
 * string array would not.
 */
const GRADIENT = ['#2E2A5B', '#4A3F87'] as const;

/**
 * Balances of 120.5 and 30 show as "150.5". toFixed without an argument neither rounds nor
 * switches to exponent notation, so large and tiny sums stay readable as plain digits.
 */
const formatBalance = ({ qdxBalance, totalEqualQdx }: ProgrammeStanding): string =>
  toBN(qdxBalance).plus(toBN(totalEqualQdx)).toFixed();

/**
 * A factor of 30 is 30 / 10000 * 100, shown as "0.3%".
 */
const formatFeeRate = ({ feeFactor }: ProgrammeStanding): string =>
  `${toBN(feeFactor).div(FEE_RATE_DIVIDEND).times(100).toFixed()}%`;

interface FigureProps {
  title: string;
  value: string;
  tip: string;
  /**
   * Anchors the bubble to the right edge of the figure. It is wider than the figure, and from the
   * left edge it would run towards the outside of the card.
   */
  isAtRight?: boolean;
  testID: string;
}

/** A figure whose title explains it for a while when it is pressed. */
function Figure({ title, value, tip, isAtRight = false, testID }: FigureProps) {
  const [isTipVisible, setIsTipVisible] = useState(false);
  // A ref, because changing the timer needs no render and the handlers need the current one.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Stops the countdown when the figure is removed, so that it doesn't set state afterwards. The
  // ref is read at that moment and not when the effect runs.
  useEffect(() => () => clearTimeout(timer.current), []);

  const explain = () => {
    setIsTipVisible(true);
    // A new press starts the time over: pressed at 0 and again at 2000, the bubble closes at 5000
    // and not at 3000.
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setIsTipVisible(false), TIP_DURATION);
  };
  return (
    <View style={styles.figure}>
      {isTipVisible && (
        <View pointerEvents="none" style={[styles.tip, isAtRight ? styles.tipAtRight : styles.tipAtLeft]}>
          <LiveText style={styles.tipText}>{tip.trim()}</LiveText>
          <Triangle
            direction="down"
            width={10}
            height={6}
            color={color.t1}
            style={[styles.tipPoint, isAtRight && styles.tipPointAtRight]}
          />
        </View>
      )}
      <Pressable
        accessibilityRole="button"
        testID={testID}
        hitSlop={8}
        onPress={explain}
        style={styles.titleRow}
      >
        <Text style={styles.title}>{title}</Text>
        <Image source={icon.questionMark} tintColor={PALE} style={styles.help} />
      </Pressable>
      <Text numberOfLines={1} adjustsFontSizeToFit style={styles.value}>
        {value}
      </Text>
    </View>
  );
}

/** What the exchange's token programme grants the wallet; a press opens the programme's own page. */
export const ProgrammeCard = ({ address, standing, onPress }: Props) => (
  <LinearGradient colors={GRADIENT} start={{ x: 0, y: 0 }} end={{ x: 1, y: 0 }} style={styles.card}>
    <Pressable
      accessibilityRole="link"
      accessibilityLabel="QDX"
      testID="programme"
      onPress={onPress}
      style={styles.owner}
    >
      <View style={styles.account}>
        <Text style={styles.chain}>ETH</Text>
        <Text style={styles.address}>{standing ? ellipsis(address, ADDRESS_LENGTH) : '-'}</Text>
      </View>
      <Image source={icon.quandrelMark} style={styles.mark} />
      <Image source={icon.arrowRightWhite} style={styles.arrow} />
    </Pressable>
    <View style={styles.figures}>
      <Figure
        testID="qdxBalance"
        title={t('$name_$noun', { name: 'QDX', noun: t('balance') })}
        value={standing ? formatBalance(standing) : '-'}
        tip={t('quandrel_tooltip_balance')}
      />
      <Figure
        testID="qdxFeeRate"
        title={t('handlingFeeRate')}
        value={standing ? formatFeeRate(standing) : '-'}
        tip={t('quandrel_tooltip_feerate')}
        isAtRight
      />
    </View>
  </LinearGradient>
);

/**
 * The components above may use this although it is declared below them, since they read it when
 * they render, after the module has loaded. The style sheet reads it at once, so this line has to
 * stay before it.
 */
const PALE = 'rgba(255, 255, 255, 0.7)';

/**
 * The bubble sits on top of its figure through the bottom offset of 100 percent and takes no room
 * in the layout. Its background and the triangle share one colour to look like a single shape. At
 * the right, the margin of 121 replaces that of 20, as the later style wins, and moves the
 * triangle along the bubble towards the title.
 */
const styles = StyleSheet.create({
  card: { marginHorizontal: 15, padding: 16, borderRadius: 14 },
  owner: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  account: { flex: 1 },
  chain: { color: color.white, fontSize: 17, lineHeight: 24, fontWeight: '600' },
  address: { color: PALE, fontSize: 13, lineHeight: 19 },
  mark: { width: 24, height: 24 },
  arrow: { width: 16, height: 16 },
  figures: { flexDirection: 'row', gap: 16, marginTop: 20 },
  figure: { flex: 1, justifyContent: 'flex-end' },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { flexShrink: 1, color: PALE, fontSize: 12, lineHeight: 17 },
  help: { width: 14, height: 14 },
  value: { marginTop: 3, color: color.white, fontSize: 19, lineHeight: 26, fontWeight: '600' },
  // Longer texts need more than the width of a figure.
  tip: { position: 'absolute', width: 250, bottom: '100%', zIndex: 1 },
  tipAtLeft: { left: 0 },
  tipAtRight: { right: 0 },
  tipText: {
    padding: 8,
    borderRadius: 6,
    overflow: 'hidden',
    color: color.white,
    fontSize: 12,
    lineHeight: 17,
    backgroundColor: color.t1,
  },
  tipPoint: { marginLeft: 20 },
  tipPointAtRight: { marginLeft: 121 },
});

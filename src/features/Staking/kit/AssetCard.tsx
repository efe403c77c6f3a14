/*
 * Draws a coloured card with a staked balance, its income and a staking button, in a full and a
 * thumb form. The data arrives entirely through props, and a loading card shows grey bars in place
 * of all its content, the button included. There are two separate ways to react to a press: the
 * card as a whole through onPress, and the inner button through onActionButtonPress, which passes
 * a gate first.
 */
import { Platform, Pressable, Text, View } from 'react-native';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { Skeleton } from '@/features/Common/Skeleton';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

export const ETH2_SYMBOL_UNIT = 'BETH';

const GATE = 'AssetsTab.Ethereum2.AssetCard.StakingButton';

/**
 * Shared by the card and its button; the card hands its props on unchanged, so the button sees
 * them without the card's defaults.
 */
interface Props {
  /** Leads to another page, with less to read. */
  isThumb?: boolean;
  unit?: string;
  currentAsset: number;
  income: number;
  /** In percent. */
  targetIncomeRate: number;
  background?: string;
  isLoading?: boolean;
  /**
   * Greys the full button and stops its action. The thumb form ignores it.
   */
  isDisableStaking?: boolean;
  onPress?: () => void;
  /**
   * Without it the full button is disabled, and the thumb form draws a plain arrow that takes no
   * press.
   */
  onActionButtonPress?: () => void;
}

/**
 * Stands in for the amount, the unit, a figure and its caption, in that order. Sizes are
 * multiplied by StyleSheet.ratio: at a ratio of 1.1 the first bar is 176 wide.
 */
const Placeholders = () => (
  <>
    <Skeleton width={160 * StyleSheet.ratio} height={32} />
    <Skeleton width={42 * StyleSheet.ratio} height={18} style={{ marginTop: 5 }} />
    <Skeleton width={130 * StyleSheet.ratio} height={32} style={{ marginTop: 21 }} />
    <Skeleton width={65 * StyleSheet.ratio} height={18} style={{ marginTop: 5 }} />
  </>
);

interface FigureProps {
  value: string;
  caption: string;
  isRight?: boolean;
}

const Figure = ({ value, caption, isRight }: FigureProps) => (
  <View style={[styles.figure, isRight && styles.right]}>
    <Text style={styles.value}>{value}</Text>
    <Text style={[styles.caption, isRight && styles.rightText]}>{caption}</Text>
  </View>
);

/**
 * An undefined flag counts as false here, since the defaults of the card are not applied to these
 * props.
 */
function ActionButton({ isThumb, isLoading, isDisableStaking, onActionButtonPress }: Props) {
  // The press goes to the gate first, and the action is run by the gate's callback.
  const press = () =>
    GrayScalesGate.InterceptAction(GATE, () => {
      // The check sits inside the callback, so a press on a greyed button still reaches the gate
      // but goes no further. For example, isDisableStaking stops the full form, while a thumb card
      // with the same flag calls its action.
      const isOff = isLoading || (!isThumb && isDisableStaking);
      if (!isOff) onActionButtonPress?.();
    });
  if (isThumb) {
    const arrow = <Image source={icon.arrowRightWhite} />;
    // The card itself leads on.
    if (!onActionButtonPress) return <View style={styles.round}>{arrow}</View>;
    return (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('staking')}
        onPress={press}
        style={styles.round}
      >
        {arrow}
      </Pressable>
    );
  }
  // The look and aria-disabled follow isDisableStaking, but disabled depends on the handler alone.
  return (
    <Pressable
      accessibilityRole="button"
      testID="stake"
      aria-disabled={isDisableStaking}
      disabled={!onActionButtonPress}
      onPress={press}
      style={[styles.pill, isDisableStaking && styles.pillOff]}
    >
      <Text style={[styles.pillText, isDisableStaking && styles.pillTextOff]}>{t('staking')}</Text>
    </Pressable>
  );
}

/** What the user has staked, and what it has earned. */
export function AssetCard(props: Props) {
  const { isThumb = false, unit = ETH2_SYMBOL_UNIT, currentAsset, income, targetIncomeRate } = props;
  const { background = color.stakingETH2, isLoading = false, onPress } = props;
  const style = [styles.card, { backgroundColor: background }];
  // While loading, the button is not mounted at all, so it cannot be pressed until the figures are
  // back.
  const content = isLoading ? (
    <Placeholders />
  ) : (
    <>
      <Image source={icon.node} tintColor={color.white} style={styles.logo} />
      <View style={styles.top}>
        <View style={styles.balance}>
          <Text numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
            {currentAsset}
          </Text>
          <Text style={styles.unit}>{unit}</Text>
        </View>
        <ActionButton {...props} />
      </View>
      <View style={styles.figures}>
        {!isThumb && <Figure value={`${targetIncomeRate}%`} caption={t('target_rate_accumulated_income')} />}
        <Figure value={`${income} ${unit}`} caption={t('accumulated_income')} isRight={!isThumb} />
      </View>
    </>
  );
  // A card without onPress stays a plain view, so that it is not announced as a button and leaves
  // presses to the one inside it.
  if (!onPress) return <View style={style}>{content}</View>;
  // With both handlers given, a press on the inner button is taken by that button and not by the
  // card. The card itself takes no press while it is loading.
  return (
    <Pressable
      accessibilityRole="button"
      testID="stakingCard"
      disabled={isLoading}
      onPress={onPress}
      style={({ pressed }) => [style, pressed && styles.pressed]}
    >
      {content}
    </Pressable>
  );
}

/**
 * The thumb form has just the income figure, set to the left; the full form has two, the second
 * aligned right. The large picture overhangs the corner and is clipped by the card.
 */
const styles = StyleSheet.create({
  card: { minHeight: 185, padding: 20, borderRadius: 16, overflow: 'hidden' },
  pressed: { opacity: 0.85 },
  logo: { position: 'absolute', right: -20, bottom: -34, width: 160, height: 160, opacity: 0.12 },
  top: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'flex-start' },
  balance: { flex: 1, marginRight: 12 },
  amount: { color: color.white, fontSize: 32, lineHeight: 40, fontWeight: '700' },
  unit: { color: color.white, fontSize: 13, lineHeight: 18 },
  round: {
    width: 42,
    height: 42,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'rgba(255, 255, 255, 0.25)',
  },
  pill: {
    minWidth: 72,
    height: 42,
    paddingHorizontal: 14,
    borderRadius: 21,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: color.t2,
  },
  pillOff: { backgroundColor: color.line },
  pillText: { color: color.white, fontSize: 15, fontWeight: '500' },
  pillTextOff: { color: color.t13 },
  figures: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 24 },
  figure: { flexShrink: 1 },
  right: { alignItems: 'flex-end', marginLeft: 12 },
  rightText: { textAlign: 'right' },
  value: { color: color.white, fontSize: 17, lineHeight: 24, fontWeight: '500' },
  caption: {
    marginTop: Platform.OS === 'android' ? 4 : 8,
    color: '#FAFBFC',
    fontSize: 13,
    lineHeight: 18,
    opacity: 0.85,
  },
});

/*
 * Draws a titled board of DApp cards in rows of two, cut to a maximum number. A tap on a card
 * opens its DApp, and the link in the title calls back to the owner of the board. An empty board
 * may show a tip in place of that link, which opens the help about stars.
 */
import { memo } from 'react';
import { Pressable, Text, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { t } from '@/i18n/translate';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { openStarHelp } from './DappPanels';
import { openDapp } from './openDapp';

interface TitleProps {
  title: string;
  onPress: () => void;
  hideIcon: boolean;
}

/**
 * The title takes the free width, so the link stays at the right edge. With `hideIcon` the link
 * isn't drawn at all, and so can't be pressed either.
 */
const DappBoardTitle = ({ title, onPress, hideIcon }: TitleProps) => (
  <View style={styles.header}>
    <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
      {title}
    </Text>
    {!hideIcon && (
      <Pressable
        accessibilityRole="button"
        testID="allDapps"
        hitSlop={10}
        onPress={onPress}
        style={styles.all}
      >
        <Text style={styles.allText}>{t('all')}</Text>
        <Image source={icon.dappShadowArrow} style={size.iconMini} />
      </Pressable>
    )}
  </View>
);

/**
 * Takes `loggerType` off the props, so that `openDapp` gets the DApp alone and the place of the
 * tap as a separate argument. A DApp without a name shows its address instead, in smaller type.
 */
const DappCard = ({ loggerType, ...dapp }: KnownDapp & { loggerType: string }) => (
  <Pressable
    accessibilityRole="button"
    testID="dapp"
    onPress={() => openDapp(dapp, loggerType)}
    style={({ pressed }) => [styles.card, styles.half, pressed && styles.pressed]}
  >
    {dapp.logo ? (
      <CacheImage source={{ uri: dapp.logo }} defaultSource={icon.dappIcon} style={styles.logo} />
    ) : (
      <Image source={icon.dappIcon} style={styles.logo} />
    )}
    <Text numberOfLines={1} style={[styles.name, !dapp.name && styles.address]}>
      {dapp.name || dapp.url}
    </Text>
  </Pressable>
);

const StarDappTip = () => (
  <Pressable accessibilityRole="link" onPress={openStarHelp} style={[styles.card, styles.tip]}>
    <Image source={icon.dappYellowStar} />
    <Text numberOfLines={2} style={styles.name}>
      {t('how_star_page')}
    </Text>
    <Image source={icon.shevron} style={size.iconMini} />
  </Pressable>
);

interface Props {
  title: string;
  /**
   * Compared by identity, as is `onRightPress`, because the board is memoized: a new array or
   * function on each render of the parent draws it anew, and an array changed in place doesn't.
   */
  dapps: KnownDapp[];
  maxDisplayLength?: number;
  /** An empty board tells how to fill it. */
  displayTips?: boolean;
  loggerType: string;
  onRightPress: () => void;
}

/** DApps as cards, two in a row. */
export const DappBoard = memo(function DappBoard({
  title,
  dapps,
  maxDisplayLength = 6,
  displayTips = false,
  loggerType,
  onRightPress,
}: Props) {
  // Only an empty board that asks for tips has one; an empty board without `displayTips` keeps its
  // link.
  const hasTip = dapps.length === 0 && displayTips;
  const shown = dapps.slice(0, maxDisplayLength);
  // Five DApps give ceil(5 / 2) = 3 rows of 2, 2 and 1. The least is one row, so an empty board
  // still keeps the height of a row; having no DApp to take a key from, that row uses its index.
  const rows = Array.from({ length: Math.max(Math.ceil(shown.length / 2), 1) }, (_, row) =>
    shown.slice(2 * row, 2 * row + 2),
  );
  // A row with a single card gets an invisible second one. Both have `flex: 1`, so without it the
  // lone card would stretch over the full width.
  return (
    <View testID="dappBoard" style={styles.board}>
      <DappBoardTitle title={title} onPress={onRightPress} hideIcon={hasTip} />
      {hasTip && <StarDappTip />}
      {rows.map((row, index) => (
        <View key={row[0]?.id ?? index} style={styles.row}>
          {row.map((dapp) => (
            <DappCard key={dapp.id} {...dapp} loggerType={loggerType} />
          ))}
          {row.length === 1 && <View style={[styles.card, styles.half, styles.invisible]} />}
        </View>
      ))}
    </View>
  );
});

const styles = StyleSheet.create({
  board: { marginTop: 20, paddingHorizontal: 15 },
  header: { flexDirection: 'row', alignItems: 'center', marginBottom: 12 },
  title: { flex: 1, color: color.t4, fontSize: 13, lineHeight: 18, fontWeight: '500' },
  all: { flexDirection: 'row', alignItems: 'center' },
  allText: { color: color.t4, fontSize: 13, lineHeight: 18 },
  row: { height: 56, flexDirection: 'row', gap: 17 * StyleSheet.ratio, marginBottom: 12 },
  half: { flex: 1 },
  invisible: { opacity: 0 },
  card: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  pressed: { opacity: 0.8 },
  tip: { marginBottom: 12 },
  logo: { width: 26, height: 26, borderRadius: 6, borderWidth: size.pixel, borderColor: color.t8 },
  name: { flex: 1, marginHorizontal: 10, color: color.t2, fontSize: 15, lineHeight: 20 },
  address: { fontSize: 13 },
});

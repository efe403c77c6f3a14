/*
 * Shows a slim bar under a pair of tokens with one of two contents. While the form is idle it
 * shows the pair's 24 hour volume and latest deal; once a field has the focus or an amount is
 * present, it rolls through the prices of other venues. One hook supplies the data for both, and
 * the bar picks between them on each render. Both contents are memoized, so they render again only
 * when their own props change.
 */
import { memo } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { formatLogo } from '@/ui/icon/logos';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { RollingItems } from './RollingItems';
import { useMarketPrices, type Venue } from './useMarketPrices';

interface Props {
  /** Of the sold token; empty when there is none. */
  baseSymbol: string;
  quoteSymbol: string;
  /** What is sold and bought; 0 when nothing is typed. */
  baseAmount: number;
  quoteAmount: number;
  screenIsVisible: boolean;
  /** Whether a field of the form has the focus. */
  inputFocus: boolean;
}

/** Between what was given and what was taken. */
const DEAL_SEPARATOR = ' \u2911 ';
/**
 * The ratio is applied by hand because this goes to RollingItems as a plain length and not through
 * StyleSheet.create. A ratio of 1.2 makes it 132.
 */
const VENUE_WIDTH = 110 * StyleSheet.ratio;

/**
 * The market name identifies a venue in the rolling list, so it has to be unique among the venues.
 * This function and the next stand outside the component to keep the same identity on each render.
 */
const keyOfVenue = ({ market }: Venue) => market;
const renderVenue = ({ market, logo, price }: Venue) => (
  <View style={styles.venue}>
    <Image source={formatLogo(logo)} accessibilityLabel={market} style={styles.logo} />
    <Text numberOfLines={1} style={styles.price}>
      {price}
    </Text>
  </View>
);

/** Where a line is too narrow, it doesn't break between an amount and its symbol. */
const keepTogether = (text: string) => text.replaceAll(' ', '\u00a0');

/**
 * Derived from the hook, so that the type follows whatever the hook returns.
 */
type Snapshot = ReturnType<typeof useMarketPrices>['snapshot'];

const LastDeals = memo(function LastDeals({ snapshot }: { snapshot: Snapshot }) {
  // The empty object lets the fields be read as undefined while there is no snapshot yet.
  const { symbol, volumeOf24h, lastTrade } = snapshot ?? {};
  // All three fields are needed for the texts below; when one is missing, empty or 0, the user
  // reads that there is no data.
  if (!symbol || !volumeOf24h || !lastTrade) return <Text style={styles.text}>{t('no_data')}</Text>;
  // A deal of "1 ETH", the separator and "200 DAI" gives the two halves, each with its inner space
  // made unbreakable. The separator has to match exactly, including the spaces around it; without
  // a match the whole text lands in the first half and the second stays undefined.
  const [given, taken] = String(lastTrade).split(DEAL_SEPARATOR).map(keepTogether);
  return (
    <>
      <Text numberOfLines={2} style={[styles.text, styles.volume]}>
        {`24H ${t('quandrel_volume')} ${symbol}${volumeOf24h}`}
      </Text>
      <Text numberOfLines={2} style={[styles.text, styles.given]}>
        {`${t('quandrel_latest_deal')} ${given}`}
      </Text>
      <Image source={icon.tokenExchange} style={styles.arrow} />
      <Text style={[styles.text, styles.taken]}>{taken}</Text>
    </>
  );
});

interface VenuesProps extends Pick<Props, 'baseSymbol' | 'quoteSymbol' | 'screenIsVisible'> {
  venues: Venue[];
}

/**
 * Looping starts at three venues; with one or two, RollingItems is told not to loop. It plays only
 * while the screen is visible.
 */
const Venues = memo(function Venues({ baseSymbol, quoteSymbol, venues, screenIsVisible }: VenuesProps) {
  return (
    <>
      <Image source={icon.exchangeEllipse} style={styles.pairMark} />
      <View>
        <Text style={styles.symbol}>{baseSymbol}</Text>
        <Text style={styles.symbol}>{quoteSymbol}</Text>
      </View>
      <View style={styles.divider} />
      <RollingItems
        items={venues}
        keyOf={keyOfVenue}
        renderItem={renderVenue}
        isPlaying={screenIsVisible}
        isLooping={venues.length > 2}
        direction="left"
        length={VENUE_WIDTH}
        style={styles.venues}
      />
    </>
  );
});

/** Volume and latest deal of the pair; while the user enters a trade, what other venues would give for it. */
export const MarketSnapshotBar = memo(function MarketSnapshotBar(props: Props) {
  const { baseSymbol, quoteSymbol, baseAmount, quoteAmount, screenIsVisible, inputFocus } = props;
  // Called before the early return below, since React needs the same hooks in the same order on
  // every render, with or without a pair.
  const { snapshot, venues } = useMarketPrices(props);
  if (!baseSymbol || !quoteSymbol) return null;

  // One sign of a trade is enough to leave the volume: with the focus in no field, a sold amount
  // of 0 and a bought amount of 5 still switch to the venues. If no venue has a price then, the
  // bar stays but is empty, which keeps the layout below from jumping.
  const display24hVolume = !inputFocus && baseAmount <= 0 && quoteAmount <= 0;
  return (
    <View testID="marketSnapshot" style={styles.bar}>
      {display24hVolume ? <LastDeals snapshot={snapshot} /> : null}
      {!display24hVolume && venues.length > 0 ? (
        <Venues
          baseSymbol={baseSymbol}
          quoteSymbol={quoteSymbol}
          venues={venues}
          screenIsVisible={screenIsVisible}
        />
      ) : null}
    </View>
  );
});

/**
 * The bar, the list of venues and a single venue share the height of 40, so they have to change
 * together.
 */
const styles = StyleSheet.create({
  bar: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 10,
    marginHorizontal: 12,
    paddingHorizontal: 12,
    borderRadius: 20,
    backgroundColor: color.white,
    boxShadow: '0 2px 8px rgba(25, 28, 30, 0.06)',
  },
  text: { flexShrink: 1, color: color.t4, fontSize: 11, lineHeight: 15 },
  volume: { flexGrow: 1, marginRight: 8 },
  given: { textAlign: 'right' },
  taken: { flexShrink: 0 },
  arrow: { width: 12, height: 12, marginHorizontal: 3 },
  pairMark: { width: 14, height: 14, marginRight: 4 },
  symbol: { color: color.t4, fontSize: 9, lineHeight: 12 },
  divider: { width: size.pixel, height: 16, marginHorizontal: 10, backgroundColor: color.t6 },
  venues: { width: 100, height: 40 },
  venue: { height: 40, flexDirection: 'row', alignItems: 'center' },
  logo: { width: 12, height: 12, marginRight: 4, borderRadius: 6 },
  price: { flexShrink: 1, color: color.t4, fontSize: 12, lineHeight: 16 },
});

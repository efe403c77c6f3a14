/*
 * Shows the newest headline of the exchange as a strip, its picture as a banner until the user has
 * seen it, and a sheet with the whole list. The first entry of the list is taken as the latest.
 * Which picture was seen last is kept in storage and mirrored in state by useSeenPicture. Pressing
 * the banner or closing the sheet records the picture, so it stays hidden on later visits until
 * the first entry has a different one.
 */
import { useEffect, useState } from 'react';
import { FlatList, Pressable, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { dateLib } from '@/base/date';
import { storage } from '@/base/storage';
import { SheetClose, SheetHeader, SheetTitle } from '@/features/sheets/shared/SheetHeader';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectMarketQuandrelNews } from '@/services/exchange/marketScreenData';
import type { QuandrelNews } from '@/services/exchange/types';
import { toDappView } from '@/services/support/pages';
import type { RootState } from '@/store/state';
import { Image, Modal } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';

const { FIRST_BANNER_KEY } = storage.KEYS;

/** The picture that the user has seen last; undefined until it is known. */
function useSeenPicture() {
  // Three cases: undefined while storage has not answered, '' when nothing is stored, otherwise
  // the address of the picture.
  const [picture, setPicture] = useState<string>();
  useEffect(() => {
    // If the user saw a picture before the read finished, that value wins over the stored one. A
    // failed read counts as nothing seen, so the banner can still appear.
    storage.getItem(FIRST_BANNER_KEY).then(
      (stored) => setPicture((seen) => seen ?? stored ?? ''),
      () => setPicture((seen) => seen ?? ''),
    );
  }, []);
  const see = (next: string | undefined) => {
    // News without a picture must not wipe the stored one, and a picture already recorded needs no
    // second write.
    if (!next || next === picture) return;
    setPicture(next);
    // Not awaited: the state has already hidden the banner, and the write matters only for the
    // next mount.
    void storage.setItem(FIRST_BANNER_KEY, next);
  };
  return [picture, see] as const;
}

/**
 * Opens the page and records the press. The type tells whether the item has a picture, not where
 * it was pressed; the index tells that.
 */
function open(item: QuandrelNews, entryIndex: number) {
  const { title, url, image } = item;
  toDappView(url, '');
  const type = image ? 'banner' : 'text';
  track('quandrel_iex$message', { type, title, url, entryIndex: String(entryIndex) });
}

/** Of numbers this small, only seconds lie in our time. */
const MOST_SECONDS = 1e11;

/**
 * A number such as 1,777,000,000 is below 1e11 and is taken as seconds, so it is multiplied by
 * 1000. The same moment in milliseconds, 1,777,000,000,000, is above it and passes unchanged, as
 * does any value that isn't a number. The pattern hh gives twelve hours without a.m. or p.m., so
 * 15:05 reads 03:05.
 */
const formatTime = (time: NonNullable<QuandrelNews['published_on']>): string => {
  const isSeconds = typeof time === 'number' && time < MOST_SECONDS;
  return dateLib(isSeconds ? time * 1000 : time).format('YYYY-MM-DD hh:mm');
};

const Banner = ({ image }: { image: string }) => (
  <Image source={{ uri: image }} resizeMode="cover" style={styles.banner} />
);

const NewsRow = ({ item, onPress }: { item: QuandrelNews; onPress: () => void }) => (
  <Pressable accessibilityRole="link" onPress={onPress} style={styles.item}>
    <Text numberOfLines={1} style={styles.title}>
      {item.title}
    </Text>
    {item.image && <Banner image={item.image} />}
    {item.published_on ? <Text style={styles.date}>{formatTime(item.published_on)}</Text> : null}
  </Pressable>
);

const Line = () => <View style={styles.line} />;

/** The title of the exchange's latest news; a press opens all of them. */
export function ExchangeNewsBanner() {
  const list = useSelector((state: RootState) => selectMarketQuandrelNews(state));
  const [isExpand, setIsExpand] = useState(false);
  const [seenPicture, see] = useSeenPicture();
  const bottomInset = useBottomInset();
  const [first] = list;
  // No news, no strip. The check comes after the hooks so that their order holds when news arrives
  // later.
  if (!first) return null;

  // Serves both the headline and the sheet's close button. isExpand still has its old value when
  // the event is chosen, so true there means that the sheet is closing.
  const toggle = () => {
    setIsExpand(!isExpand);
    track(isExpand ? 'quandrel_iex$messageclose' : 'quandrel_iex$messageopen');
  };
  // Closes the sheet before the page opens, so the sheet doesn't stay over it. From the banner it
  // is closed already and nothing changes.
  const openItem = (item: QuandrelNews, entryIndex: number) => {
    setIsExpand(false);
    open(item, entryIndex);
  };
  const openBanner = () => {
    // Recorded on the press itself, because the sheet was never open and its closing can't do it.
    see(first.image);
    // Rows count from 0, so -1 marks a press on the banner in the tracked event.
    openItem(first, -1);
  };

  // The banner waits for seenPicture to be known. Without that check, a picture already seen would
  // flash up on each mount until storage had answered.
  return (
    <View style={styles.strip}>
      <Pressable accessibilityRole="button" testID="exchangeNews" onPress={toggle} style={styles.header}>
        <View style={styles.dot} />
        <Text numberOfLines={1} style={styles.headline}>
          {first.title}
        </Text>
      </Pressable>
      {first.image && seenPicture !== undefined && first.image !== seenPicture && (
        <Pressable
          accessibilityRole="link"
          accessibilityLabel={first.title}
          testID="newsBanner"
          onPress={openBanner}
        >
          <Banner image={first.image} />
        </Pressable>
      )}
      <Modal
        isVisible={isExpand}
        position="bottom"
        coverScreen
        onModalWillHide={() => {
          // Runs as the sheet goes away. Only the first item's picture is recorded, since no other
          // is used for the banner.
          see(first.image);
          setIsExpand(false);
        }}
        accessibilityLabel={t('quandrel_news')}
      >
        <View style={styles.sheet}>
          <SheetHeader left={<SheetClose source={icon.modalClose} onPress={toggle} />}>
            <SheetTitle text={t('quandrel_news')} />
          </SheetHeader>
          <FlatList
            data={list}
            keyExtractor={(_, index) => String(index)}
            initialNumToRender={10}
            renderItem={({ item, index }) => <NewsRow item={item} onPress={() => openItem(item, index)} />}
            ItemSeparatorComponent={Line}
            contentContainerStyle={{ paddingBottom: bottomInset + MARGIN }}
          />
        </View>
      </Modal>
    </View>
  );
}

/**
 * Added to the bottom inset so that the last row clears the screen's edge.
 */
const MARGIN = StyleSheet.getScaledValue('height', 10);

/**
 * The sheet stops at 80% of the window's height, and longer lists scroll inside it.
 */
const styles = StyleSheet.create({
  strip: { paddingHorizontal: 15, paddingBottom: 8, backgroundColor: color.white },
  header: { minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 8 },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: color.main },
  headline: { flex: 1, color: color.t4, fontSize: 13, lineHeight: 19 },
  banner: { width: '100%', height: 70, borderRadius: 8 },
  sheet: {
    width: size.fullScreenWidth,
    maxHeight: size.windowHeight * 0.8,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  item: { gap: 8, paddingHorizontal: 20, paddingVertical: 14 },
  title: { color: color.t2, fontSize: 15, lineHeight: 21 },
  date: { color: color.t4, fontSize: 12, lineHeight: 17 },
  line: { height: size.pixel, marginLeft: 20, backgroundColor: color.t8 },
});

/*
 * Draws the list of entries that both function bar sheets share and starts what a pressed entry
 * names. The body turns each item into a row, and the container puts the rows on a card with
 * separating lines. A press hands the item to three handlers in turn, each of which does nothing
 * when its part of the item is missing. The network passes unchanged from level to level.
 */
import { Children, Fragment, memo, type ReactNode } from 'react';
import { Text, View } from 'react-native';
import { CacheImage } from '@/features/Common/CacheImage';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { tt } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import type { FunctionBarItem } from '@/store/remoteConfig/types';
import { Image, type ImageSource } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';
import {
  handleFunctionBarModal,
  handleFunctionBarURL,
  navigateWhenHandleFunctionBarExtra,
} from './functionBarActions';

export interface FunctionBarParams {
  /** The network that the home page showed. */
  network: NetworkRecord;
  /**
   * A text key or plain text. The body does not show it, but passes it on as the origin when an
   * entry's link is opened.
   */
  title: string;
  /**
   * The body renders again only when this array is another one. A change inside the same array, or
   * of title or network alone, does not show, so pass a new array for an update.
   */
  subFunctionBars: FunctionBarItem[];
}

/** A white card with a line between its rows. */
export const FunctionBarModalContainer = ({ children }: { children: ReactNode }) => (
  <View style={styles.card}>
    {Children.toArray(children).map((row, index) => (
      <Fragment key={(row as { key: string }).key}>
        {index > 0 && <View style={styles.line} />}
        {row}
      </Fragment>
    ))}
  </View>
);

interface RowProps {
  /**
   * Final text, as the row does not translate; it is cut to one line, while the text below it may
   * wrap.
   */
  title: string;
  text: string;
  startIcon?: ImageSource;
  onPress: () => void;
}

/**
 * The placeholder icon stands in as the default source, which also covers items that come without
 * an icon.
 */
export const FunctionBarModalItem = ({ title, text, startIcon, onPress }: RowProps) => (
  <PlatformTouchable underlayColor={color.t10} style={styles.row} onPress={onPress}>
    <CacheImage source={startIcon} defaultSource={icon.functionBarPlaceholder} style={styles.icon} />
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      <Text style={styles.text}>{text}</Text>
    </View>
    <Image source={icon.forward} />
  </PlatformTouchable>
);

/** The entries of one level below the function bar. */
export const FunctionBarModalBody = memo(
  function FunctionBarModalBody({ title, network, subFunctionBars }: FunctionBarParams) {
    // The handlers do not exclude each other: an item with a sublist, a link and a modal opens all
    // three in this order.
    const open = (item: FunctionBarItem) => {
      // The next level is always the sub sheet, whichever sheet shows this body. The const
      // assertion keeps the screen name a literal, as the handler's parameter type demands.
      const target = { screen: 'SubFunctionBarModal', props: { network } } as const;
      navigateWhenHandleFunctionBarExtra(item.extra, item, target);
      handleFunctionBarURL(item, { title });
      handleFunctionBarModal(item.modal);
    };
    // The text is the key of a row, so it must be unique within a level. The container draws a
    // line before each row but the first: three rows get two lines. A missing description repeats
    // the text.
    return (
      <FunctionBarModalContainer>
        {subFunctionBars.map((item) => (
          <FunctionBarModalItem
            key={item.text}
            title={tt(item.text)}
            text={tt(item.desc || item.text)}
            startIcon={item.icon ? { uri: item.icon } : null}
            onPress={() => open(item)}
          />
        ))}
      </FunctionBarModalContainer>
    );
  },
  (before, now) => before.subFunctionBars === now.subFunctionBars,
);

const styles = StyleSheet.create({
  card: { marginHorizontal: 10, borderRadius: 16, overflow: 'hidden', backgroundColor: color.white },
  line: { height: 0.5, marginLeft: 55, backgroundColor: color.line },
  row: {
    minHeight: 80,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    paddingVertical: 14,
  },
  icon: { width: 24, height: 24 },
  texts: { flex: 1, marginHorizontal: 16, gap: 3 },
  title: { fontSize: 16, lineHeight: 22, fontWeight: '500', color: color.t2 },
  text: { fontSize: 13, lineHeight: 18, color: color.t13 },
});

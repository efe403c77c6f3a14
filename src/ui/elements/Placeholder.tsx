/*
 * Shows a picture, lines of text and a link below them, centred on the page. The type picks the
 * picture and, where no titles are given, the one default line.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, TouchableOpacity, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { findIcon } from '@/ui/icon/icon';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /** "Default", "NoData", "NoResult", "NoConnection", "NoAssets" or "InvalidPlatform". */
  type?: string;
  titles?: readonly string[];
  linkTitle?: string;
  onPress?: () => void;
  /** Shown in place of the link. */
  linkElement?: ReactNode;
  containerStyle?: StyleProp<ViewStyle>;
}

/** Fills a page that has nothing to show. */
export function Placeholder({
  type = 'Default',
  titles,
  linkTitle,
  onPress,
  linkElement,
  containerStyle,
}: Props) {
  // NoAssets has a picture under another name. The other types build theirs, so 'NoData' looks up
  // 'placeholderNoData'; where nothing is found, the text stands alone.
  const hasNoAssets = type === 'NoAssets';
  const picture = hasNoAssets ? icon.placeholderSafety : findIcon(`placeholder${type}`);
  // Only missing titles bring the default line; an empty list shows no line at all.
  const lines = titles ?? [t(hasNoAssets ? 'no_assets' : 'no_data')];
  // A linkElement of null or undefined falls back to the link, which in turn needs a linkTitle to
  // be drawn.
  return (
    <View style={[styles.page, containerStyle]}>
      {picture ? <Image source={picture} style={styles.picture} /> : null}
      {lines.map((line, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two lines may read alike
        <Text key={index} style={styles.line}>
          {line}
        </Text>
      ))}
      {linkElement ??
        (linkTitle ? (
          <TouchableOpacity accessibilityRole="link" onPress={onPress}>
            <Text style={styles.link}>{linkTitle}</Text>
          </TouchableOpacity>
        ) : null)}
    </View>
  );
}

/**
 * The bottom padding lifts the centred content above the middle of the page, by half of that
 * padding.
 */
const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingBottom: '40%',
    backgroundColor: color.white,
  },
  picture: { width: 75, height: 75, marginBottom: 10 },
  line: { color: color.t4, fontSize: 13, lineHeight: 22, textAlign: 'center' },
  link: { color: color.blueText, fontSize: 13, lineHeight: 22 },
});

/*
 * Draws one DApp, as a row with its description or as a narrow cell for grids, and opens it on a
 * tap. The props that only steer the drawing are split off, and what remains is the DApp itself,
 * which goes to `openDapp` with the name of the place. The logo in its frame can also be used
 * alone.
 */
import { memo } from 'react';
import { Pressable, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { is } from '@/base/is';
import { CacheImage } from '@/features/Common/CacheImage';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { openDapp } from './openDapp';

interface LogoProps {
  logo?: string | null;
  /** The logo of a web page, which is no more than its small icon. */
  isSmall?: boolean;
}

/**
 * The frame keeps its 52 points whatever it holds, so names line up beside small and large logos
 * alike. `isSmall` affects only a logo that is loaded; the default icon fills the frame, and
 * differs on iOS.
 */
export const DappLogo = ({ logo, isSmall }: LogoProps) => (
  <View style={styles.frame}>
    {logo ? (
      <CacheImage
        source={{ uri: logo }}
        defaultSource={icon.defaultDappIcon}
        style={isSmall ? styles.smallLogo : styles.logo}
      />
    ) : (
      <Image source={is.iOS() ? icon.defaultDappiOSIcon : icon.defaultDappIcon} style={styles.logo} />
    )}
  </View>
);

type Props = KnownDapp & {
  /** Names the place of the tap. */
  loggerType: string;
  /** The logo above the name, for grids. */
  vertical?: boolean;
  /**
   * Leaves out the line under a row. It has no effect on a cell, which draws none.
   */
  isLast?: boolean;
  style?: StyleProp<ViewStyle>;
  /**
   * Goes to the block of texts in a row, not to the texts themselves; a cell ignores it.
   */
  textStyle?: StyleProp<ViewStyle>;
};

/** A DApp that opens with a tap. */
export const DappItem = memo(function DappItem({
  loggerType,
  vertical = false,
  isLast = false,
  style,
  textStyle,
  ...dapp
}: Props) {
  const { id, name, logo } = dapp;
  // Not every kind of `KnownDapp` declares a description, hence the check with `in`. Where it is
  // absent or empty, the row repeats the name in its place.
  const desc = 'desc' in dapp ? dapp.desc : undefined;
  // A cell whose id isn't a number draws its logo at 31 points instead of 52; a row draws it large
  // whatever the id. The caller's `style` comes after the base style and so wins over it, and the
  // pressed opacity comes last.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name ?? undefined}
      testID="dapp"
      onPress={() => openDapp(dapp, loggerType)}
      style={({ pressed }) => [vertical ? styles.cell : styles.row, style, pressed && styles.pressed]}
    >
      <DappLogo logo={logo} isSmall={vertical && !is.number(id)} />
      {vertical ? (
        <Text numberOfLines={1} style={styles.cellName}>
          {name}
        </Text>
      ) : (
        <View style={[styles.texts, !isLast && styles.rule, textStyle]}>
          <Text numberOfLines={1} style={styles.name}>
            {name}
          </Text>
          <Text numberOfLines={2} style={styles.desc}>
            {desc || name}
          </Text>
        </View>
      )}
    </Pressable>
  );
});

const styles = StyleSheet.create({
  pressed: { opacity: 0.8 },
  frame: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: 12,
    borderWidth: size.pixel,
    borderColor: color.t8,
    backgroundColor: color.white,
  },
  logo: { width: 52, height: 52 },
  smallLogo: { width: 31, height: 31 },
  row: { height: 85, flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  texts: { flex: 1, height: 85, justifyContent: 'center', marginLeft: 12, paddingRight: 15 },
  rule: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  name: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  desc: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 16 },
  cell: { width: 90, alignItems: 'center' },
  cellName: {
    maxWidth: 82,
    marginTop: 8,
    color: color.t2,
    fontSize: 12,
    lineHeight: 17,
    textAlign: 'center',
  },
});

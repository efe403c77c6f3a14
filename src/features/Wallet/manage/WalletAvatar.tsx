/*
 * Turns an avatar value into an image source and draws it in a scaled, clipped square; without a
 * picture the bare frame remains.
 */
import { memo } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { WalletRecord } from '@/store/models/types';
import { Image } from '@/ui';
import { defaultAvatars } from '@/ui/icon/avatars';
import { color, StyleSheet, size as sizes } from '@/ui/style';

interface Props {
  /**
   * One field is enough, so a picker can preview a key without a whole wallet.
   */
  wallet: Pick<WalletRecord, 'avatar'>;
  /** In design points. */
  size?: number;
  borderRadius?: number;
  borderWidth?: number;
  style?: StyleProp<ViewStyle>;
}

/**
 * Digits alone are a key: '7' gives defaultAvatars[7]. Other text becomes a uri. An empty string
 * comes back as it is and an unknown key gives undefined, so both leave the frame empty.
 */
const findPicture = (avatar: string) =>
  /^\d+$/.test(avatar) ? defaultAvatars[Number(avatar)] : avatar && { uri: avatar };

/** A wallet's picture: one of the app's own by its key, or one from an address. */
export const WalletAvatar = memo(function WalletAvatar({
  wallet: { avatar = '' },
  size = 36,
  borderRadius = 6,
  borderWidth = sizes.pixel,
  style,
}: Props) {
  // Only the side is scaled, not the radius or the border: 36 at a ratio of 1.5 gives 54.
  const side = size * StyleSheet.ratio;
  const picture = findPicture(String(avatar));
  return (
    <View style={[styles.frame, { width: side, height: side, borderRadius, borderWidth }, style]}>
      {picture ? <Image source={picture} style={styles.picture} /> : null}
    </View>
  );
});

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', borderColor: color.t8 },
  picture: { width: '100%', height: '100%' },
});

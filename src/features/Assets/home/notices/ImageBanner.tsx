import type { ReactNode } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { ImageBackground, type ImageProps } from '@/ui';
import { StyleSheet } from '@/ui/style';
import { CloseButton } from './CloseButton';

interface Props extends Pick<ImageProps, 'source' | 'resizeMode'> {
  /** What a screen reader says for the picture. */
  label: string;
  onPress: () => void;
  onClose: () => void;
  /** Gives the height. */
  bannerStyle: StyleProp<ViewStyle>;
  /** Laid over the picture. */
  children?: ReactNode;
}

/** A picture across the screen that leads somewhere, until the user takes it away. */
export const ImageBanner = ({
  source,
  resizeMode = 'stretch',
  label,
  onPress,
  onClose,
  bannerStyle,
  children,
}: Props) => (
  <View style={[styles.banner, bannerStyle]}>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={onPress}
      style={({ pressed }) => [styles.picture, pressed && styles.pressed]}
    >
      <ImageBackground source={source} resizeMode={resizeMode} style={styles.picture}>
        {children}
      </ImageBackground>
    </Pressable>
    <CloseButton onPress={onClose} style={styles.close} />
  </View>
);

const styles = StyleSheet.create({
  banner: { marginHorizontal: 15, marginBottom: 10 },
  picture: { width: '100%', height: '100%', justifyContent: 'center', borderRadius: 12, overflow: 'hidden' },
  pressed: { opacity: 0.8 },
  close: { top: -8, right: -8 },
});

/*
 * Draws a picture with a default one laid over it until the picture has loaded. What is remembered
 * is the address that loaded, not a plain flag, so a changed source brings the default back
 * without an effect to reset it.
 */
import type { ImageErrorEventData, ImageLoadEventData } from 'expo-image';
import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Image, type ImageProps, type ImageSource } from '@/ui';
import { size } from '@/ui/style';

export interface CacheImageProps extends Omit<ImageProps, 'defaultSource'> {
  /** Shown until the picture has loaded, and when it can't be. */
  defaultSource: ImageSource;
  containerStyle?: StyleProp<ViewStyle>;
}

/**
 * Object sources are compared by uri, because a new object with the same uri is still the same
 * picture.
 */
const addressOf = (source: ImageSource) =>
  typeof source === 'object' && source !== null ? source.uri : source;

export function CacheImage({
  source,
  defaultSource,
  style,
  containerStyle,
  onLoad,
  onError,
  ...rest
}: CacheImageProps) {
  // Rows of long lists are used again for other pictures.
  const [loaded, setLoaded] = useState<ReturnType<typeof addressOf>>();
  const address = addressOf(source);
  // With a.png loaded and the source changed to b.png, the two differ and the default shows until
  // b.png loads. A source without an address never counts as loaded.
  const isLoaded = address !== undefined && loaded === address;

  const handleLoad = (event: ImageLoadEventData) => {
    onLoad?.(event);
    setLoaded(address);
  };
  const handleError = (event: ImageErrorEventData) => {
    onError?.(event);
    // Forgetting the address puts the default back over the failed picture.
    setLoaded(undefined);
  };

  return (
    <View style={containerStyle}>
      <Image {...rest} source={source} style={style} onLoad={handleLoad} onError={handleError} />
      {isLoaded ? null : <Image source={defaultSource} style={[style, size.absoluteFillObject]} />}
    </View>
  );
}

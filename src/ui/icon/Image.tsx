import {
  type ImageContentFit,
  Image as PlatformImage,
  type ImageProps as PlatformImageProps,
} from 'expo-image';
import { type ReactNode, useEffect, useState } from 'react';
import { type ImageStyle, type StyleProp, View, type ViewStyle } from 'react-native';
import { onReconnect } from '@/platform/connectivity';
import { StyleSheet } from '@/ui/styleSheet';
import type { IconSource } from './draw';

/** An entry of `icon`, a web address or a picture packaged with the app. */
export type ImageSource = IconSource | { uri?: string } | number | string | null | undefined;

export interface ImageProps extends Omit<PlatformImageProps, 'source' | 'style' | 'resizeMode'> {
  source: ImageSource;
  style?: StyleProp<ImageStyle>;
  resizeMode?: 'cover' | 'contain' | 'stretch' | 'center' | 'repeat';
}

const FITS: Record<string, ImageContentFit> = { stretch: 'fill', center: 'none', repeat: 'cover' };

export const isIcon = (source: unknown): source is IconSource =>
  typeof source === 'object' && source !== null && 'uri' in source && 'width' in source && 'height' in source;

/** Icons and packaged pictures have none. */
function getWebAddress(source: ImageSource): string | undefined {
  const address = typeof source === 'object' && !isIcon(source) ? source?.uri : source;
  return typeof address === 'string' && /^https?:/i.test(address) ? address : undefined;
}

/** Counts how often a picture that could not be fetched is asked for again: whenever the device is back online. */
function useTries(address?: string) {
  const [failed, setFailed] = useState<string>();
  const [tries, setTries] = useState(0);
  const hasFailed = address !== undefined && failed === address;
  useEffect(() => {
    if (!hasFailed) return;
    return onReconnect(() => {
      setFailed(undefined);
      setTries((count) => count + 1);
    });
  }, [hasFailed]);
  return { tries, noteFailure: () => setFailed(address) };
}

/** Draws a picture as the platform's image does; an icon without a size of its own style keeps its own. */
export function Image({
  source,
  style,
  resizeMode,
  tintColor,
  contentFit,
  accessibilityLabel,
  onError,
  ...rest
}: ImageProps) {
  const address = getWebAddress(source);
  const { tries, noteFailure } = useTries(address);
  const {
    tintColor: styleTint,
    resizeMode: styleMode,
    ...box
  } = StyleSheet.originStyleSheet.flatten(style) ?? {};
  const mode = resizeMode ?? styleMode;
  const ownSize = isIcon(source) && {
    width: source.width * StyleSheet.ratio,
    height: source.height * StyleSheet.ratio,
  };
  return (
    <PlatformImage
      key={tries}
      accessible={Boolean(accessibilityLabel)}
      accessibilityLabel={accessibilityLabel ?? ''}
      draggable={false}
      {...rest}
      source={source}
      onError={(event) => {
        noteFailure();
        onError?.(event);
      }}
      // Else the picture before would stay until the next one has come, and when it fails.
      recyclingKey={address}
      style={[ownSize, box]}
      tintColor={tintColor ?? (styleTint as string | undefined)}
      contentFit={
        contentFit ??
        (mode && (FITS[mode] ?? (mode as ImageContentFit))) ??
        (isIcon(source) ? 'contain' : 'cover')
      }
    />
  );
}

interface ImageBackgroundProps extends Omit<ImageProps, 'style'> {
  style?: StyleProp<ViewStyle>;
  imageStyle?: StyleProp<ImageStyle>;
  children?: ReactNode;
}

export function ImageBackground({ style, imageStyle, children, ...image }: ImageBackgroundProps) {
  return (
    <View style={style}>
      <Image resizeMode="cover" {...image} style={[fill, imageStyle]} />
      {children}
    </View>
  );
}

// An icon would keep its own size.
const fill = { ...StyleSheet.originStyleSheet.absoluteFill, width: '100%', height: '100%' } as const;

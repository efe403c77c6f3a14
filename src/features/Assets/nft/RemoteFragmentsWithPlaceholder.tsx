/*
 * Lays a placeholder over a remote page until the page's onSourceLoaded fires. The placeholder
 * lets touches through, and both boxes can be styled by the caller.
 */
import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { RemoteFragments, type RemoteFragmentsProps } from '@/ui/fragment/RemoteFragments';
import { StyleSheet, size } from '@/ui/style';

/**
 * The inherited props go on to the page, except that startInLoadingState and onSourceLoaded are
 * set here and override the caller's.
 */
interface Props extends RemoteFragmentsProps {
  placeholder: ReactNode;
  containerStyle?: StyleProp<ViewStyle>;
  placeholderBoxStyle?: StyleProp<ViewStyle>;
  fragmentBoxStyle?: StyleProp<ViewStyle>;
}

/** A page that stays invisible behind the placeholder until it says that its content is there. */
export function RemoteFragmentsWithPlaceholder({
  placeholder,
  containerStyle,
  placeholderBoxStyle,
  fragmentBoxStyle,
  ...fragment
}: Props) {
  // Goes from false to true only; covering the page again takes a new mount.
  const [isLoaded, setIsLoaded] = useState(false);
  return (
    <View style={containerStyle}>
      <View style={[styles.fragment, fragmentBoxStyle, !isLoaded && styles.invisible]}>
        <RemoteFragments {...fragment} startInLoadingState={false} onSourceLoaded={() => setIsLoaded(true)} />
      </View>
      {isLoaded ? null : (
        <View pointerEvents="none" testID="nftPlaceholder" style={[styles.placeholder, placeholderBoxStyle]}>
          {placeholder}
        </View>
      )}
    </View>
  );
}

/**
 * Opacity hides the page but keeps its layout, so it can load at full size.
 */
const styles = StyleSheet.create({
  fragment: { flex: 1 },
  invisible: { opacity: 0 },
  placeholder: { ...size.absoluteFillObject, alignItems: 'center', justifyContent: 'center' },
});

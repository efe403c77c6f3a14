/*
 * Plays the video at a given url on a black page without a header, and asks for landscape for as
 * long as the page is mounted. A back button lies over the player, moved in by the safe-area
 * insets so that a notch does not cover it.
 */
import { useEffect } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { doNothing } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { lockLandscape, lockPortrait } from '@/platform/orientation';
import { VideoPlayer } from '@/platform/videoPlayer';
import { Image } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';

function FullScreenVideoScreen({ url }: { url: string }) {
  const { top, left } = useSafeAreaInsets();
  useEffect(() => {
    // A rejected lock goes to doNothing, so the video still plays in whatever orientation the
    // device has.
    lockLandscape().catch(doNothing);
    // The cleanup runs on unmount, so portrait is asked for however the page is left, by the
    // button or by a system gesture. The void keeps the promise out of the cleanup's return value.
    return () => void lockPortrait().catch(doNothing);
  }, []);
  return (
    <View style={page}>
      <VideoPlayer url={url} style={fill} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('back')}
        testID="leaveVideo"
        hitSlop={10}
        onPress={() => NavigationService.back()}
        style={{ position: 'absolute', top: top + 12, left: left + 12 }}
      >
        <Image source={icon.backWhite} />
      </Pressable>
    </View>
  );
}

FullScreenVideoScreen.displayName = 'FullScreenVideo';
FullScreenVideoScreen.navigationOptions = () => ({ headerShown: false });

/** A film in landscape. */
export const FullScreenVideo = withScreenComponent(FullScreenVideoScreen);

const fill = { flex: 1 } as const;
const page = { flex: 1, backgroundColor: '#000' } as const;

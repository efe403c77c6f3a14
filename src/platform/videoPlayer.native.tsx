import { useVideoPlayer, VideoView } from 'expo-video';
import type { ComponentProps } from 'react';
import type { VideoPlayerProps } from './videoPlayerTypes';

/** The compiler sees the browser's half of the view. */
type Player = ComponentProps<typeof VideoView>['player'];

export function VideoPlayer({ url, style }: VideoPlayerProps) {
  const player = useVideoPlayer(url, (created) => {
    created.staysActiveInBackground = true;
    created.play();
  });
  return <VideoView player={player as Player} contentFit="contain" nativeControls style={style} />;
}

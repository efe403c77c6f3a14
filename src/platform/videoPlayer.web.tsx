import { View } from 'react-native';
import type { VideoPlayerProps } from './videoPlayerTypes';

export const VideoPlayer = ({ url, style }: VideoPlayerProps) => (
  <View style={style}>
    {/* biome-ignore lint/a11y/useMediaCaption: the films are other people's */}
    <video src={url} controls autoPlay playsInline style={{ width: '100%', height: '100%' }} />
  </View>
);

import type { StyleProp, ViewStyle } from 'react-native';

export interface CodeReaderProps {
  /** Called with the text of each QR code the camera sees, again and again while it sees it. */
  onRead: (text: string) => void;
  torch?: boolean;
  style?: StyleProp<ViewStyle>;
}

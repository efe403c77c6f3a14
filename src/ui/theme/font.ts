import type { TextStyle } from 'react-native';
import { color } from '@/ui/theme/color';

const titleStyle: TextStyle = { fontSize: 17, lineHeight: 25, color: '#3A3942', fontWeight: '500' };
const subTitleStyle: TextStyle = { fontSize: 13, color: color.t13, lineHeight: 19 };
const linkStyle: TextStyle = { fontSize: 13, color: color.main, lineHeight: 19 };

/** Design points: they are scaled when a style sheet takes them up. */
export const font = {
  header: 24,
  caption: 18,
  title: 18,
  subTitle: 16,
  body: 14,
  small: 12,
  mini: 10,
  titleStyle,
  subTitleStyle,
  linkStyle,
};

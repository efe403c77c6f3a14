import { type StyleProp, View, type ViewStyle } from 'react-native';
import { color, size } from '@/ui/style';

const line = { height: Math.max(size.pixel, 0.5), backgroundColor: color.t8 };

export const Separator = ({ style }: { style?: StyleProp<ViewStyle> }) => <View style={[line, style]} />;

/** What lists take as the separator between their items. */
export const getStyledSeparator = (style: StyleProp<ViewStyle>) => () => <Separator style={style} />;

import { ActivityIndicator, type ActivityIndicatorProps } from 'react-native';
import { color as colors } from '@/ui/theme/color';

export function Loading({ color = colors.main, size = 'small', ...rest }: ActivityIndicatorProps) {
  return <ActivityIndicator color={color} size={size} {...rest} />;
}

import type { ReactNode } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { size } from '@/ui/theme/size';

interface Props {
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** Dims its parent; a press beside the children calls back. */
export function Blur({ onPress, style, children }: Props) {
  return (
    <View style={[size.absoluteFillObject, { backgroundColor: 'rgba(0, 0, 0, 0.6)' }, style]}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        onPress={onPress}
        style={size.absoluteFillObject}
      />
      {children}
    </View>
  );
}

import { Pressable, type StyleProp, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { icon } from '@/ui/style';

interface Props {
  onPress: () => void;
  style?: StyleProp<ViewStyle>;
}

/** Takes a notice away; its touch area reaches beyond the picture. */
export const CloseButton = ({ onPress, style }: Props) => (
  <Pressable
    testID="closeNotice"
    accessibilityRole="button"
    accessibilityLabel={t('close')}
    hitSlop={20}
    onPress={onPress}
    style={[{ position: 'absolute', zIndex: 1 }, style]}
  >
    <Image source={icon.closeRound} />
  </Pressable>
);

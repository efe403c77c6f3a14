import { Button } from '@/ui/buttons/Button';
import { color } from '@/ui/style';

interface Props {
  onPress: () => void;
  title?: string;
  disabled?: boolean;
  confirmColor?: string;
  loading?: boolean;
  testID?: string;
}

/** The large button at the foot of a step. It acts as soon as it is touched. */
export const SignFlowConfirmButton = ({ onPress, confirmColor = color.main, ...button }: Props) => (
  <Button size="large" color={button.disabled ? undefined : confirmColor} onPressIn={onPress} {...button} />
);

import { Button } from '@/ui/buttons/Button';
import { color } from '@/ui/style';
import { useReadFirst } from './reading';

interface Props {
  onPress: () => void;
  title?: string;
  disabled?: boolean;
  confirmColor?: string;
  loading?: boolean;
  testID?: string;
}

/** The large button at the foot of a step. It acts as soon as it is touched. */
export function SignFlowConfirmButton({ onPress, confirmColor = color.main, ...button }: Props) {
  const readFirst = useReadFirst();
  return (
    <Button
      size="large"
      color={button.disabled ? undefined : confirmColor}
      onPressIn={() => readFirst(onPress)}
      {...button}
    />
  );
}

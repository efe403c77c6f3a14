import { useReadFirst } from '@/features/SignFlow/steps/reading';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { color } from '@/ui/style';

interface Props {
  onPress: () => void;
  disabled?: boolean;
  loading?: boolean;
  title?: string;
}

export function TextButton({ title = t('signature'), disabled, onPress, ...button }: Props) {
  const readFirst = useReadFirst();
  return (
    <Button
      size="large"
      testID="orderConfirm"
      title={title}
      color={disabled ? undefined : color.main}
      disabled={disabled}
      onPress={() => readFirst(onPress)}
      {...button}
    />
  );
}

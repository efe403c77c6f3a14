import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { color } from '@/ui/style';

interface Props {
  onPress: () => void;
  disabled?: boolean;
  loading?: boolean;
  title?: string;
}

export const TextButton = ({ title = t('signature'), disabled, ...button }: Props) => (
  <Button
    size="large"
    testID="orderConfirm"
    title={title}
    color={disabled ? undefined : color.main}
    disabled={disabled}
    {...button}
  />
);

import { t } from '@/i18n/translate';
import { Button, color } from '@/ui';

export const DisconnectButton = ({ isEnding, onPress }: { isEnding: boolean; onPress: () => void }) => (
  <Button
    size="large"
    color={color.red}
    testID="disconnect"
    title={t('disconnect')}
    loading={isEnding}
    disabled={isEnding}
    onPress={onPress}
  />
);

import { t } from '@/i18n/translate';
import { Button } from '@/ui';

export const DisconnectButton = ({ isEnding, onPress }: { isEnding: boolean; onPress: () => void }) => (
  <Button
    size="large"
    type="warning"
    testID="disconnect"
    title={t('disconnect')}
    loading={isEnding}
    disabled={isEnding}
    onPress={onPress}
  />
);

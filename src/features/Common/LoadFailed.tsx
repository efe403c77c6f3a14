import { t } from '@/i18n/translate';
import { Placeholder } from '@/ui/elements/Placeholder';

/** In the place of what could not be loaded. */
export const LoadFailed = ({ onRetry }: { onRetry: () => void }) => (
  <Placeholder
    type="NoConnection"
    titles={[t('failed_to_load_please_refresh_again')]}
    linkTitle={t('reload')}
    onPress={onRetry}
  />
);

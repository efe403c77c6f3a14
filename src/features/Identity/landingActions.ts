/*
 * Maps each landing page choice to its action: opening a screen or a help article.
 */
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { toHelpCenter } from '@/services/support/pages';
import { NavigationService } from '@/ui/navigation/NavigationService';
import type { LandingChoice } from './LandingPage';

const MIGRATION_ARTICLE = '360035597513';

/**
 * The `Record` type makes a new `LandingChoice` without an action here fail to compile.
 */
export const landingActions: Record<LandingChoice, () => void> = {
  create: () => NavigationService.navigate({ screen: 'IdentityNew' }),
  recover: () => {
    track('identity_landing$recover', { to: 'identity_recover' });
    NavigationService.navigate({ screen: 'IdentityRecover' });
  },
  help: () => toHelpCenter(t('migrate_wallet_from_velmorav1'), MIGRATION_ARTICLE),
};

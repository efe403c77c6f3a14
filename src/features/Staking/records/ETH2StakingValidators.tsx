/*
 * Lists the user's validators that are past the waiting states and opens a pressed one in the
 * beacon explorer. A pull loads them by the withdrawal credentials of the user's keys and replaces
 * the stored validators. The waiting ones are hidden while rendering, so they remain in the list's
 * state and in the store.
 */
import { FlatList } from 'react-native';
import { BEACON_EXPLORER_URL } from '@/base/buildConfig';
import { t } from '@/i18n/translate';
import { toPostView } from '@/services/support/pages';
import { Placeholder } from '@/ui/elements/Placeholder';
import { StyleSheet } from '@/ui/style';
import { screenWithHelper } from '../kit/screens';
import { ValidatorCard } from '../kit/ValidatorCard';
import { pageStyles } from '../pageStyles';
import { updateValidators } from '../stakingInfo';
import { getWithdrawalCredentials, stakingProviderClient } from '../stakingProviderClient';
import { type StakingValidator, ValidatorStatus } from '../stakingTypes';
import { usePulledList } from './usePulledList';

const VALIDATOR_ARTICLE = '900006196323';

/**
 * Typed as string[] so that includes accepts any status text. A status that this app doesn't know
 * isn't in here and is therefore shown.
 */
const WAITING: string[] = [ValidatorStatus.DEPOSITED, ValidatorStatus.RESERVED];
const isKnownToNetwork = ({ status }: StakingValidator) => !WAITING.includes(status);

const openExplorer = (key: string) => toPostView(`${BEACON_EXPLORER_URL}/validator/${key}`, key);

async function loadValidators(): Promise<StakingValidator[]> {
  // Names no status, unlike the request in getStakingInfo, which asks for the reserved ones alone.
  const filter = { withdrawalIds: getWithdrawalCredentials() };
  const validators = await stakingProviderClient.getValidatorsByWithdrawalCredential(filter);
  updateValidators(validators);
  return validators;
}

function ValidatorsPage({ validators = [] }: { validators: StakingValidator[] }) {
  const { items, ...pull } = usePulledList(validators, loadValidators);
  // The check for an empty page uses the filtered list: two validators that are both reserved give
  // the placeholder.
  const shown = items.filter(isKnownToNetwork);
  if (shown.length === 0) return <Placeholder containerStyle={pageStyles.page} />;
  return (
    <FlatList
      {...pull}
      data={shown}
      keyExtractor={({ validator }) => validator}
      renderItem={({ item: { validator, balance, expired_at: period, uptime, ...item } }) => (
        <ValidatorCard
          {...item}
          hash={validator}
          remainSum={balance}
          period={period}
          onlineRate={uptime}
          onPress={() => openExplorer(validator)}
        />
      )}
      style={pageStyles.page}
      contentContainerStyle={[pageStyles.content, styles.list]}
    />
  );
}

/** The user's validators whose deposits have been made. */
export const ETH2StakingValidators = screenWithHelper({ addr: VALIDATOR_ARTICLE })(ValidatorsPage, () => ({
  title: t('validator'),
}));

// The cards keep half the distance themselves.
const styles = StyleSheet.create({ list: { gap: 15 } });

import { Platform } from 'react-native';
import { getReadableVersion } from '@/base/device';
import { featureToggleState } from '@/store/localData/configStates';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

/** Whether the list names the running build, as in "android:2.9.5.13480". */
export const isCurrentVersionInReview = (hidden?: string[]): boolean =>
  hidden?.includes(`${Platform.OS}:${getReadableVersion()}`) ?? false;

export const selectFeatureToggleConfig = newSelector(
  (state: RootState) => featureToggleState.get(state),
  (featureToggle) => featureToggle,
);

export const selectIsInReview = newSelector(selectFeatureToggleConfig, ({ hidden }) =>
  isCurrentVersionInReview(hidden),
);

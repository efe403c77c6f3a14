/*
 * Tells whether the running build is listed as being in store review, by matching platform and
 * readable version against the feature toggle configuration.
 */
import { Platform } from 'react-native';
import { getReadableVersion } from '@/base/device';
import { featureToggleState } from '@/store/localData/configStates';
import { selectValue } from '@/store/localData/selectValue';
import { newSelector } from '@/store/selectors';

/** Whether the list names the running build, as in "android:2.9.5.13480". */
export const isCurrentVersionInReview = (hidden?: string[]): boolean =>
  hidden?.includes(`${Platform.OS}:${getReadableVersion()}`) ?? false;

export const selectFeatureToggleConfig = selectValue(() => featureToggleState);

/**
 * Without a hidden list the answer is false.
 */
export const selectIsInReview = newSelector(selectFeatureToggleConfig, ({ hidden }) =>
  isCurrentVersionInReview(hidden),
);

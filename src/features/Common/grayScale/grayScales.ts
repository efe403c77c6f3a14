/*
 * Finds the backend's rule for a feature by its dotted path, and derives from it whether the
 * feature is on and which reason to show. The lookup walks down the nested rules by name, and the
 * other functions take its result, null included. A name that isn't found leads to the default
 * rule, so the feature is off.
 */
import { type TextKey, t } from '@/i18n/translate';
import { grayScalesState } from '@/store/localData/configStates';
import type { GrayScale, GrayScaleReason, GrayScalesRule } from '@/store/remoteConfig/types';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';

/** Features are off unless the backend names them. */
export const DEFAULT_GRAY_SCALES: GrayScale = { disabled: true, reason: 'networks' };

export const GRAY_SCALES_LABELS: Record<GrayScaleReason, TextKey> = {
  policy: 'gray_scales_policy',
  maintain: 'gray_scales_maintain',
  comingsoon: 'gray_scales_comingsoon',
  networks: 'gray_scales_networks',
};

export const GRAY_SCALES_ALERT_TYPES: Record<GrayScaleReason, 'info' | 'warning'> = {
  policy: 'warning',
  maintain: 'info',
  comingsoon: 'warning',
  networks: 'info',
};

export const selectAllGrayScalesRules = newSelector(
  (state: RootState) => grayScalesState.get(state),
  (rules): GrayScalesRule => rules ?? {},
);

/** The rule under a dotted path. It counts for that path alone, not for those below it. */
export function getGrayScalesFromPath(path: unknown): GrayScale | null {
  // Null counts as off as well, with the reason "networks".
  if (typeof path !== 'string') return null;
  let node: object = selectAllGrayScalesRules();
  // Empty names are dropped, so ".Market..Quotation." is read as "Market.Quotation".
  for (const name of path.split('.').filter(Boolean)) {
    // Own fields only, or else "constructor" would find what each object inherits.
    const next = Object.hasOwn(node, name) ? (node as Record<string, unknown>)[name] : undefined;
    // Also met when a path runs into a plain value, as "Market.Quotation.disabled" does.
    if (typeof next !== 'object' || next === null) return DEFAULT_GRAY_SCALES;
    node = next;
  }
  return node as GrayScale;
}

/**
 * Just the boolean false turns a feature on; a missing field or the text "false" doesn't.
 */
export const isFeatureOn = (rule: GrayScale | null): boolean => rule?.disabled === false;

/** The backend may name reasons that this version doesn't know. */
export const getReason = (rule: GrayScale | null): GrayScaleReason =>
  rule?.reason && Object.hasOwn(GRAY_SCALES_LABELS, rule.reason) ? rule.reason : 'networks';

export const getGrayScalesLabel = (rule: GrayScale | null): string => t(GRAY_SCALES_LABELS[getReason(rule)]);

import { selectCurrency } from '@/store/deviceSelectors';
import { zksyncTokenPriceMapState } from '@/store/localData/featureRecords';
import { dispatch } from '@/store/storeAccessor';

export const FORGET_FIAT_VALUES = 'FORGET_FIAT_VALUES';

/** What was counted in one currency must not show under the sign of another. */
export function forgetFiatValues(): void {
  dispatch({ type: FORGET_FIAT_VALUES });
  zksyncTokenPriceMapState.set({});
}

/** To be called with a question: tells afterwards whether its answer still counts in the user's currency. */
export function watchCurrency(): () => boolean {
  const currency = selectCurrency();
  return () => selectCurrency() === currency;
}

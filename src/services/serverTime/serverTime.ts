import { selectDiffTime } from '@/app/localData/globalSelectors';

export { dateLib, fromNow, getEosRefundTime, updateMomentLocal } from '@/services/serverTime/date';

/** The current time in whole seconds as the backend sees it. */
export const getTimestamp = (): number => selectDiffTime() + Math.round(Date.now() / 1000);

export const serverTime = { getTimestamp };

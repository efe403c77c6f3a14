import { selectDiffTime } from '@/store/localData/globalSelectors';

/** The current time in whole seconds as the backend sees it. */
export const getTimestamp = (): number => selectDiffTime() + Math.round(Date.now() / 1000);

export const serverTime = { getTimestamp };

import { otcConfigDb } from '@/store/localData/featureRecords';
import { makeSyncRedux } from '@/store/localData/localData';
import { newSelector } from '@/store/selectors';
import type { RootState } from '@/store/state';
import { toOtcConfig } from './answers';
import type { OtcConfig } from './types';

export const otcConfigState = makeSyncRedux(otcConfigDb);

export const selectOtcConfig = newSelector((state: RootState) => otcConfigState.get(state), toOtcConfig);

export const updateOtcConfig = (config: Partial<OtcConfig>) =>
  otcConfigState.set((current) => ({ ...current, ...config }));

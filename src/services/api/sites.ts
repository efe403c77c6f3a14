import { get } from '@/services/http/client';
import { getSitesHost } from '@/services/http/hosts';
import type { GrayScalesRule } from '@/store/remoteConfig/types';

export const sitesApi = {
  getGrayScales: () => get<GrayScalesRule>(`${getSitesHost()}/v1/wallet/feature_toggles`),
};

import { get } from '@/services/http/client';
import { getSitesHost } from '@/services/http/hosts';

/** Features switched off by place, as a tree of screen and control names. */
export interface GrayScalesRules {
  [path: string]: unknown;
}

export const sitesApi = {
  getGrayScales: () => get<GrayScalesRules>(`${getSitesHost()}/v1/wallet/feature_toggles`),
};

import { getUserAgent } from '@/base/device';

export const getNodeHeaders = (): Record<string, string> => ({
  'Content-Type': 'application/json',
  'X-CLIENT-VERSION': getUserAgent(),
});

import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

export interface GlobalConfiguration {
  /** The server's clock in seconds. */
  timestamp: number;
  locales: unknown[];
}

export const globalApi = {
  /** Rejects with a plain text when the record can't be complete. */
  async getGlobal(): Promise<GlobalConfiguration> {
    const record = await jsonrpc.get<GlobalConfiguration | null>(
      getRailsHost(),
      'configuration.getGlobal',
      [],
    );
    if (!record?.locales || Object.keys(record.locales).length === 0) throw 'api is abnormal';
    return record;
  },
};

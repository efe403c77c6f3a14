import { jsonrpc } from '@/services/http/client';
import { getRailsHost } from '@/services/http/hosts';

/** What an EOS account costs that is paid from an Ethereum address. */
export interface EosCreation {
  address: string;
  receiverAddress: string;
  needEth: number | string;
  gas: number | string;
  quota: number;
  freeCreation: boolean;
}

export const eosApi = {
  getCreationByEth: (address: string) =>
    jsonrpc.get<EosCreation>(getRailsHost(), 'eos.getCreationByEth', [{ address }]),
  canFreeStake: (accountName: string) =>
    jsonrpc.get<boolean | null>(getRailsHost(), 'eos.canFreeStake', [{ account_name: accountName }]),
  /** "ok" when the stake was granted. */
  freeStake: (accountName: string) =>
    jsonrpc.get<string | null>(getRailsHost(), 'eos.freeStake', [{ account_name: accountName }]),
};

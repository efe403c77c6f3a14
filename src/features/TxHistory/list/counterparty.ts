import { toChecksumAddress } from '@/base/addresses/addresses';
import { formatAddress } from '@/services/api/walletApi';
import { selectNetworksByCaip2 } from '@/store/networks/networkSelectors';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { lookupAddressInfo } from '../detail/tokenFlows';

/** Who is at the other end: the service's name for it, or its address in short. */
export function getCounterparty(tx: HistoryTx): { name: string; logoUrl: string } {
  const { name, address, logoUrl } = lookupAddressInfo(tx.target, tx);
  const { chainType } = selectNetworksByCaip2(tx.caip2) ?? {};
  return { name: name || formatAddress(toChecksumAddress(address, chainType)), logoUrl };
}

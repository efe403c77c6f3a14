import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import type { NotificationRecord } from '@/services/notifications/records';
import type { MetaInfo } from '@/store/database/schemas';
import { genTxId, genWalletId } from '@/store/models/ids';
import type { NetworkRecord } from '@/store/models/types';
import {
  selectDefaultNetworkByChain,
  selectDefaultNetworkByEnv,
  selectNetworksByCaip2,
} from '@/store/networks/networkSelectors';
import { Network } from '@/store/networks/types';
import { selectTxById } from '@/store/transactions/txSelectors';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';

type Direction = 'SEND' | 'RECEIVE';

const toChainType = ({ chainType }: MetaInfo) => (chainType ?? undefined) as ChainType | undefined;

export const isOutgoing = ({ mode }: MetaInfo): boolean => /^(send|approve)/.test(mode ?? '');

/** The network that a notice speaks of; of an older notice the chain's usual one. */
export const findNoticeNetwork = (meta: MetaInfo): NetworkRecord | undefined =>
  selectNetworksByCaip2(meta.caip2) ?? selectDefaultNetworkByEnv(toChainType(meta));

function getChainId(meta: MetaInfo, chainType: ChainType) {
  const network =
    selectNetworksByCaip2(meta.caip2) ?? selectDefaultNetworkByChain(chainType, Network.mainnet);
  return network?.chainId;
}

/** Opens the transaction of a wallet notification, also when its wallet has gone. */
export function openNoticeTx({ metaInfo, timestamp }: NotificationRecord): void {
  const meta = metaInfo ?? {};
  const chainType = toChainType(meta);
  const { txid: txHash, caip2 } = meta;
  const address = (isOutgoing(meta) ? meta.sender : meta.receiver) ?? '';
  if (!chainType || !txHash) return;

  const wallet = selectWalletById(genWalletId(chainType, address));
  const direction: Direction = isOutgoing(meta) ? 'SEND' : 'RECEIVE';
  const contractAddress = meta.contractAddress ?? undefined;
  const chainId = getChainId(meta, chainType);
  const record = {
    chainType,
    chainId,
    address,
    txHash,
    direction,
    timestamp,
    eventIndex: meta.eventIndex ?? undefined,
    globalActionSeq: meta.globalActionSeq ?? undefined,
    sender: meta.sender ?? undefined,
    receiver: meta.receiver ?? undefined,
    symbol: meta.symbol ?? undefined,
    amount: meta.amount ?? undefined,
    contractAddress,
    encXPub: wallet?.encXPub ?? null,
    segWit: wallet?.segWit ?? null,
  };

  if (caip2 && isEthereumTransactionNeedUpgrade(caip2)) {
    const txParams = { caip2, account: meta.account ?? address, txHash };
    NavigationService.navigate({ screen: 'TransactionDetail', passProps: { tx: record, txParams } });
    return;
  }
  const txId = genTxId({ chainType, txHash, contractAddress, direction, chainId, actionIndex: -1 });
  const tx = meta.mode === 'send_timeout' ? (selectTxById(txId) ?? undefined) : undefined;
  NavigationService.navigate({
    screen: 'TxDetailScreen',
    passProps: { txParams: record, tx, from: 'Notifications' },
  });
}

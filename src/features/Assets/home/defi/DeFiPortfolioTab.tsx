import { useState } from 'react';
import { FlatList } from 'react-native';
import { useSelector } from 'react-redux';
import { getDeFiPortfolio } from '@/features/Assets/home/list/defiPortfolio';
import { RefreshControl } from '@/features/Common/RefreshControl';
import { track } from '@/services/analytics/analytics';
import { selectCurrencyWithUnit } from '@/store/deviceSelectors';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { watchCurrency } from '@/store/tokens/fiatValues';
import { updateWalletDeFiAssets } from '@/store/tokens/tokenRecords';
import type { DeFiAssets } from '@/store/tokens/types';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { DeFiProtocolRow } from './DeFiProtocolRow';
import { TabEmpty, TabError, TabLoading, usePullToRefresh } from './TabStates';

interface ProtocolRecord {
  protocol: string;
  logo_url?: string;
  total_value: number;
}

interface Props {
  address: string;
  network: NetworkRecord;
  privacyMode: boolean;
  defiAssets: DeFiAssets;
}

/** Keeps what is on the screen until the answer is there. */
async function refreshPortfolio(
  address: string,
  chainId: NetworkRecord['chainId'],
  known: DeFiAssets,
): Promise<void> {
  const isInCurrency = watchCurrency();
  const store = (assets: DeFiAssets) =>
    isInCurrency() && dispatch(updateWalletDeFiAssets(address, chainId, assets));
  try {
    const { status, data } = await getDeFiPortfolio(address, chainId);
    if (status === 200) store(data);
  } catch {
    store({ ...known, hasError: true });
  }
}

/** The DeFi protocols that hold something of the address. */
export function DeFiPortfolioTab({ address, network, privacyMode, defiAssets }: Props) {
  const { chainId, caip2 } = network;
  const { symbol } = useSelector(selectCurrencyWithUnit);
  const [isRetrying, setIsRetrying] = useState(false);
  const refresh = () => refreshPortfolio(address, chainId, defiAssets);
  const pull = usePullToRefresh(refresh);

  const retry = async () => {
    setIsRetrying(true);
    await refresh();
    setIsRetrying(false);
  };
  const openProtocol = (item: ProtocolRecord) => {
    track('portfolio_defi_protocol', { name: item.protocol, caip2 });
    NavigationService.navigate(withModalName('ProtocolModal', { item }));
  };

  const protocols = (defiAssets.protocol_list ?? []) as ProtocolRecord[];
  if (defiAssets.loading || isRetrying) return <TabLoading />;
  if (defiAssets.hasError) return <TabError onRetry={() => void retry()} />;
  if (protocols.length === 0) return <TabEmpty type="NoAssets" {...pull} />;
  return (
    <FlatList
      testID="defiList"
      data={protocols}
      initialNumToRender={10}
      // Two protocols may bear the same name.
      keyExtractor={(_, index) => String(index)}
      refreshControl={<RefreshControl {...pull} />}
      renderItem={({ item }) => (
        <DeFiProtocolRow
          protocol={item.protocol}
          logoUrl={item.logo_url}
          totalValue={item.total_value}
          currencySymbol={symbol || '$'}
          privacyMode={privacyMode}
          onPress={() => openProtocol(item)}
        />
      )}
    />
  );
}

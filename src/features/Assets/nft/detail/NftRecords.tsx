import { Text, View } from 'react-native';
import { dateLib, formatDuration } from '@/base/date';
import { LoadMoreFooter } from '@/features/Common/pagedList/LoadMoreFooter';
import { MAX_SHOWN, PAGE_SIZE } from '@/features/TxHistory/list/historyRecords';
import { formatMonth, groupByMonth } from '@/features/TxHistory/list/historyRows';
import { TokenTxItem } from '@/features/TxHistory/list/TokenTxItem';
import { TxLine } from '@/features/TxHistory/list/TxRowFrame';
import { ViewAllTxFooter } from '@/features/TxHistory/list/ViewAllTxFooter';
import { hasTranslation, t } from '@/i18n/translate';
import { formatAddress, type NftOwner } from '@/services/api/walletApi';
import { Placeholder } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, StyleSheet, size } from '@/ui/style';
import type { NftContract, NftItem } from '../NftService';
import { getNftName } from '../nftTexts';
import type { useNftDetail } from './useNftDetail';

const Empty = () => (
  <Placeholder type="NoData" titles={[t('tx_history_no_records')]} containerStyle={styles.empty} />
);

interface RecordsProps {
  nft: NftItem;
  contract: NftContract;
  walletAddress: string;
  records: ReturnType<typeof useNftDetail>['records'];
}

/** The wallet's own dealings with the NFT. */
export function MyRecords({ nft, contract, walletAddress, records }: RecordsProps) {
  const { items, hasNext, loading } = records;
  const { contractAddress: address } = contract;
  const isCapped = items.length >= MAX_SHOWN;
  if (items.length === 0) return <Empty />;

  const openAll = () => {
    const assetToken = { address, walletAddress, symbol: getNftName(nft, contract) };
    const passProps = { assetToken, tokenId: nft.tokenId };
    NavigationService.navigate({ screen: 'TokenTxHistoryAll', passProps });
  };

  return (
    <View>
      {groupByMonth(items.slice(0, MAX_SHOWN)).map((row) => {
        if (row.type === 'tx') {
          return <TokenTxItem key={row.key} rawTx={row.tx} tokenAddress={address} tokenId={nft.tokenId} />;
        }
        if (row.type !== 'month' || row.isFirst) return null;
        return (
          <Text key={row.key} accessibilityRole="header" style={styles.month}>
            {formatMonth(row.month)}
          </Text>
        );
      })}
      <LoadMoreFooter
        visible={hasNext && !isCapped && items.length >= PAGE_SIZE}
        isLoading={loading === 'more'}
      />
      <ViewAllTxFooter visible={!isCapped} onPress={openAll} />
    </View>
  );
}

/** The server may tell of events that the app doesn't know yet. */
function formatEvent(eventType: string): string {
  const key = `nft_detail_owned_event_${eventType.toLowerCase()}`;
  return hasTranslation(key) ? t(key) : eventType;
}

/** Who has held the NFT, since when and for how long. */
export function Holders({ owners }: { owners: NftOwner[] }) {
  if (owners.length === 0) return <Empty />;
  return (
    <View>
      {owners.map(({ accountAddress, holdBeginTs, holdDuration, eventType }) => (
        <View key={`${accountAddress} ${holdBeginTs} ${eventType}`} testID="holder" style={styles.holder}>
          <TxLine
            left={formatAddress(accountAddress)}
            right={t('nft_detail_owned_duration', { duration: formatDuration(Number(holdDuration)) })}
          />
          <TxLine
            isMinor
            left={formatEvent(String(eventType))}
            right={dateLib(Number(holdBeginTs) * 1000).format('MM-DD HH:mm')}
          />
        </View>
      ))}
      {owners.length >= MAX_SHOWN ? <Text style={styles.end}>{t('show_100_tx_item')}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { paddingTop: 40, paddingBottom: 40 },
  month: { paddingVertical: 12, paddingHorizontal: 15, color: color.t2, fontSize: 15, fontWeight: '500' },
  holder: {
    marginHorizontal: 15,
    paddingVertical: 12,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  end: { paddingVertical: 14, color: color.t4, fontSize: 12, textAlign: 'center' },
});

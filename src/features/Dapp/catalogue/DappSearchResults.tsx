/*
 * Shows how a DApp search stands: a loading sign while it runs, a notice when it found nothing,
 * and otherwise a list of the DApps.
 */
import { memo } from 'react';
import { FlatList, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import type { Dapp } from '@/store/localData/dappStates';
import { Loading, Placeholder } from '@/ui';
import { color, StyleSheet } from '@/ui/style';
import { DappItem } from './DappItem';

interface Props {
  data: Dapp[];
  searching: boolean;
}

/**
 * Defined outside the component so that the list gets the same header type at each render and need
 * not mount it anew.
 */
const Title = () => <Text style={styles.title}>{t('related_search')}</Text>;

export const DappSearchResults = memo(function DappSearchResults({ data, searching }: Props) {
  // Comes before the check for an empty list, or a search still running would be reported as
  // fruitless.
  if (searching) {
    return (
      <View style={styles.loading}>
        <Loading />
      </View>
    );
  }
  if (data.length === 0) return <Placeholder type="NoResult" titles={[t('no_dapp_data')]} />;
  return (
    <FlatList
      data={data}
      keyExtractor={({ id }) => String(id)}
      renderItem={({ item }) => <DappItem {...item} loggerType="dapp_search_result" />}
      initialNumToRender={10}
      keyboardShouldPersistTaps="handled"
      ListHeaderComponent={Title}
      style={styles.list}
    />
  );
});

const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', paddingTop: 60 },
  list: { flex: 1 },
  title: { height: 42, paddingHorizontal: 15, color: color.t4, fontSize: 13, lineHeight: 42 },
});

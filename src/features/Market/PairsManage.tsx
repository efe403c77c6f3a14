import { useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { type DragHandle, DragList } from '@/features/Common/DragList';
import { t } from '@/i18n/translate';
import type { TradingPair } from '@/services/api/market';
import { selectEnv } from '@/store/localData/globalSelectors';
import { dispatch } from '@/store/storeAccessor';
import { Image, Placeholder } from '@/ui';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { removeFromOptional, selectAdded, updateAddedOptional } from './exchangePairStore';
import { getPairsFromMemory } from './pairMemory';
import { getOptionalPairs } from './pairQueries';

const getKey = ({ id }: TradingPair) => String(id);

/** The user's pairs; each change is stored at once. */
function usePairs() {
  const [pairs, setPairs] = useState(() =>
    getOptionalPairs(getPairsFromMemory(), selectAdded()[selectEnv()]),
  );
  const removedIds = useRef<TradingPair['id'][]>([]);

  const save = (next: TradingPair[]) => {
    setPairs(next);
    for (const id of removedIds.current) dispatch(removeFromOptional(id));
    dispatch(updateAddedOptional(next.map(({ id }) => id)));
  };
  const remove = ({ id: removed }: TradingPair) => {
    removedIds.current.push(removed);
    save(pairs.filter(({ id }) => id !== removed));
  };
  return { pairs, save, remove };
}

interface RowProps {
  pair: TradingPair;
  Handle: DragHandle;
  onRemove: (pair: TradingPair) => void;
}

const Row = ({ pair, Handle, onRemove }: RowProps) => {
  const name = `${pair.base.symbol}/${pair.quote.symbol}`;
  return (
    <View testID="optionalPair" style={styles.row}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t('delete')} ${name}`}
        testID="removePair"
        onPress={() => onRemove(pair)}
        style={styles.button}
      >
        <Image source={icon.remove} />
      </Pressable>
      <View style={styles.texts}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.market}>
          {pair.market}
        </Text>
      </View>
      <Handle>
        <View aria-hidden style={styles.button}>
          <Image testID="dragPair" source={icon.dragBars} />
        </View>
      </Handle>
    </View>
  );
};

function PairsManageScreen() {
  const { pairs, save, remove } = usePairs();
  if (pairs.length === 0) return <Placeholder type="NoData" />;
  return (
    <DragList
      style={styles.page}
      header={
        <Text accessibilityRole="header" style={styles.title}>
          {t('all')}
        </Text>
      }
      data={pairs}
      getKey={getKey}
      renderItem={(pair, Handle) => <Row pair={pair} Handle={Handle} onRemove={remove} />}
      onMove={({ data }) => save(data)}
    />
  );
}

PairsManageScreen.navigationOptions = () => ({ title: t('manage_optional_pairs') });

/** The pairs that the user keeps, in the order that the user gives them. */
export const PairsManage = withScreenComponent(PairsManageScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  title: {
    paddingHorizontal: 15,
    paddingVertical: 8,
    backgroundColor: color.t9,
    color: color.t4,
    fontSize: 13,
    lineHeight: 18,
  },
  row: {
    height: 64,
    flexDirection: 'row',
    alignItems: 'center',
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
    backgroundColor: color.white,
  },
  button: { width: 54, height: 64, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1 },
  name: { color: color.t2, fontSize: 16, lineHeight: 22 },
  market: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
});

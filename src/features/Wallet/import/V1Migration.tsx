import { FlatList, Text, View } from 'react-native';
import { PrimaryActionButton } from '@/features/Common/PrimaryActionButton';
import { t } from '@/i18n/translate';
import { Image } from '@/ui';
import { type HeaderRoute, renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { useV1Migration, type V1WalletRow } from './useV1Migration';
import { V1MigrationErrorModal } from './V1MigrationErrorModal';
import { V1MigrationWalletItem } from './V1MigrationWalletItem';

const isDone = ({ state }: V1WalletRow) => state === 'existed' || state === 'imported';

const Introduction = ({ isSingle }: { isSingle: boolean }) => (
  <View style={styles.head}>
    <Text accessibilityRole="header" style={styles.title}>
      {t('v1_migration_intro')}
    </Text>
    <Text style={styles.text}>{t(isSingle ? 'v1_migration_desc_only_1_wallet' : 'v1_migration_desc_1')}</Text>
    {isSingle ? null : <Text style={styles.text}>{t('v1_migration_desc_2')}</Text>}
  </View>
);

const Success = ({ num }: { num: number }) => (
  <View style={[styles.head, styles.success]}>
    <Image source={icon.coneitti} style={styles.party} />
    <Text accessibilityRole="header" style={styles.title}>
      {t('v1_migration_ok_$num', { num })}
    </Text>
  </View>
);

const Line = () => <View style={styles.line} />;

/** Takes over the wallets that the app's previous major version hands on. */
function V1MigrationScreen({ scheme }: { scheme: string }) {
  const { rows, importedCount, failures, toggle, importChecked, isBusy } = useV1Migration(scheme);
  useScreenHandlers({ done: () => NavigationService.popToTop() });
  if (rows.length === 0) return <View style={styles.page} />;
  const isAllDone = rows.every(isDone);

  return (
    <View style={styles.page}>
      <FlatList
        data={rows}
        initialNumToRender={10}
        keyExtractor={({ address }, index) => `${index} ${address}`}
        renderItem={({ item }) => <V1MigrationWalletItem {...item} onPress={toggle} />}
        ItemSeparatorComponent={Line}
        ListHeaderComponent={
          isAllDone ? <Success num={importedCount} /> : <Introduction isSingle={rows.length === 1} />
        }
        ListFooterComponent={
          isAllDone ? null : (
            <PrimaryActionButton
              testID="importV1Wallets"
              title={t('import')}
              disabled={isBusy || !rows.some(({ state }) => state === 'selected')}
              onPress={importChecked}
              style={styles.button}
            />
          )
        }
      />
      <V1MigrationErrorModal failures={failures} />
    </View>
  );
}

V1MigrationScreen.navigationOptions = ({ route }: { route: HeaderRoute }) => ({
  title: t('v1_migration'),
  headerRight: () => renderHeaderButtons(route, { id: 'done', title: t('done'), tintColor: color.main }),
});

export const V1Migration = withScreenComponent(V1MigrationScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  head: { paddingHorizontal: 20, paddingVertical: 24 },
  success: { alignItems: 'center' },
  party: { width: 48, height: 48, marginBottom: 12 },
  title: { color: color.t2, fontSize: 20, lineHeight: 28, fontWeight: '600' },
  text: { marginTop: 8, color: color.t4, fontSize: 14, lineHeight: 21 },
  line: { height: size.pixel, backgroundColor: color.t8 },
  button: { marginTop: 24 },
});

/*
 * Lists a fixed set of example names as plain rows without arrows, reading nothing from the store
 * or the route; each name is also the React key of its row, so no two may be the same.
 */
import { ScrollView } from 'react-native';
import { t } from '@/i18n/translate';
import { List } from '@/ui';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

const names = ['alice.eth', 'savings.eth', 'coffee.eth'];

const ENSInfoScreen = () => (
  <ScrollView style={styles.page}>
    <List>
      {names.map((name) => (
        <List.Item key={name} title={name} hasArrow={false} />
      ))}
    </List>
  </ScrollView>
);

ENSInfoScreen.navigationOptions = () => ({ title: t('ens_info') });

/** Shows what names can stand for an address. */
export const ENSInfo = withScreenComponent(ENSInfoScreen);

const styles = StyleSheet.create({ page: { flex: 1, backgroundColor: color.t9 } });

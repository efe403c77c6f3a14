/*
 * Renders a page with one card whose switch turns zkSync on or off for the app. The switch keeps
 * no state of its own: it shows what `selectZksyncEnabled` reads from the store, a flip goes
 * through `change` into `updateZksyncEnabled`, and the new value comes back by the selector.
 * Opening the page also records the visit.
 */
import { useEffect } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { selectExploreVisited } from '@/store/localData/globalSelectors';
import { updateExploreVisited } from '@/store/localData/globalSetters';
import { Image } from '@/ui/icon/Image';
import { Switch } from '@/ui/list/Switch';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { selectZksyncEnabled, updateZksyncEnabled } from './zksyncState';

/** Where users try new functions early. */
function ExplorePage() {
  const isEnabled = useSelector(selectZksyncEnabled);
  // The empty dependency list ties this to the mount, so that re-rendering after a flip of the
  // switch isn't tracked as another visit.
  useEffect(() => {
    track('profile$explore');
    // Reads the flag once without subscribing to it, and writes it only while it is unset, so that
    // later visits cause no needless store update.
    if (!selectExploreVisited()) updateExploreVisited(true);
  }, []);
  const change = (value: boolean) => {
    // The result goes out as text, 'true' or 'false', and names the state the switch is going to,
    // not the one it leaves.
    track('profile_explore$switch', { type: 'zkSync', result: String(value) });
    updateZksyncEnabled(value);
  };
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('explore')}
      </Text>
      <Text style={styles.description}>{t('explore_desc')}</Text>
      <View style={styles.card}>
        <Image source={icon.zksyncLogo} style={styles.logo} />
        <View style={styles.row}>
          <View style={styles.texts}>
            <Text style={styles.name}>Layer2</Text>
            <Text style={styles.description}>{t('zksync_switch_desc')}</Text>
          </View>
          <Switch
            testID="zksyncSwitch"
            accessibilityLabel={t('zksync_switch_desc')}
            value={isEnabled}
            onValueChange={change}
          />
        </View>
      </View>
    </ScrollView>
  );
}

ExplorePage.navigationOptions = { title: '' };

export const Explore = withScreenComponent(ExplorePage);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  content: { padding: 20 },
  title: { color: color.t2, fontSize: 28, lineHeight: 38, fontWeight: '700' },
  description: { marginTop: 4, color: color.t4, fontSize: 14, lineHeight: 20 },
  card: { marginTop: 24, paddingHorizontal: 16, borderRadius: 10, backgroundColor: color.white },
  logo: { width: 40, height: 40, marginVertical: 16 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingVertical: 16,
    borderTopWidth: size.pixel,
    borderTopColor: color.t8,
  },
  texts: { flex: 1, marginRight: 16 },
  name: { color: color.t2, fontSize: 16, lineHeight: 22 },
});

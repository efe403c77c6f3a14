/*
 * Shows a fixed explanation of layer-2 networks, followed by one row for each entry of a constant
 * list. Tapping a row hands that entry's name to networkOnboard, which takes over from there; the
 * modal keeps no state of its own.
 */
import { Text, View } from 'react-native';
import { networkOnboard } from '@/chains/networks/networkOnboard';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { Layer2Network } from '@/store/networks/types';
import { Image } from '@/ui';
import { GestureLayout } from '@/ui/modal/Layout';
import { withModal } from '@/ui/modal/withModal';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * The order here is the order on screen. Each name serves as React key, test ID, visible label and
 * argument of showOnce, so it has to be unique, and changing an enum value also changes the text
 * the user reads.
 */
const networks = [
  { name: Layer2Network.Arbitrum, logo: icon.arbitrumNetworkLogo },
  { name: Layer2Network.Optimism, logo: icon.optimismNetworkLogo },
  { name: Layer2Network.zkSync, logo: icon.zksyncNetworkLogo },
];

/**
 * A divider is drawn above every row but the first, so three networks give two lines and none at
 * the outer edges.
 */
const Content = () => (
  <GestureLayout title={t('layer2_onboard_title')}>
    <View style={styles.body}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('what_is_layer2')}
      </Text>
      <Text style={styles.text}>{t('layer2_onboard_desc_p1')}</Text>
      <Text style={styles.text}>{t('layer2_onboard_desc_p2')}</Text>
      <Text style={styles.text}>{t('layer2_onboard_desc_p3')}</Text>
      <Text style={styles.lead}>{t('learn_the_differences_between_layer2_solutions')}</Text>
      <View style={styles.rows}>
        {networks.map(({ name, logo }, index) => (
          <View key={name}>
            {index > 0 && <View style={styles.divider} />}
            <PlatformTouchable
              testID={`layer2-${name}`}
              onPress={() => networkOnboard.showOnce(name, false)}
              style={styles.row}
            >
              <Image source={logo} style={styles.logo} />
              <Text style={styles.name}>{name}</Text>
              <Image source={icon.forward} style={styles.arrow} />
            </PlatformTouchable>
          </View>
        ))}
      </View>
    </View>
  </GestureLayout>
);

/** Explains what a layer-2 network is. */
export const Layer2OnboardModal = withModal(Content);

/**
 * The divider's left margin of 60 is the row's padding of 16, the logo's 32 and the name's margin
 * of 12, so the line starts under the text; change them together. The rows have no rounded corners
 * themselves: overflow hidden on their container cuts them to its radius of 16.
 */
const styles = StyleSheet.create({
  body: { padding: 20, paddingBottom: 30 },
  title: { color: color.t2, fontSize: 21, lineHeight: 29, fontWeight: '600' },
  text: { marginTop: 12, color: color.t4, fontSize: 15, lineHeight: 23 },
  lead: { marginTop: 28, marginBottom: 12, color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '500' },
  rows: { borderRadius: 16, overflow: 'hidden', backgroundColor: color.t9 },
  divider: { height: size.pixel, marginLeft: 60, backgroundColor: color.t7 },
  row: { height: 60, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 16 },
  logo: { width: 32, height: 32 },
  name: { flex: 1, marginLeft: 12, color: color.t2, fontSize: 15, fontWeight: '500' },
  arrow: { width: 16, height: 16 },
});

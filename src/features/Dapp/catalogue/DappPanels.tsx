/*
 * Draws the recent and the starred DApps as a row of small tiles in a panel of fixed height. Both
 * exported panels hand their list and a placeholder to the same inner panel, which chooses between
 * the two by the length of the list. The starred one first fills an empty row with a link to a
 * help article, and falls back to the plain empty picture once the user has closed that tip.
 */
import { memo, type ReactNode, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { toHelpCenter } from '@/services/support/pages';
import type { KnownDapp } from '@/store/dapps/dappSelectors';
import { Image } from '@/ui';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { DappItem } from './DappItem';

/**
 * A longer list is cut at its end: of six DApps the first four are drawn, in the order given.
 */
const SHOWN = 4;
const STAR_ARTICLE = '360039684214';

export const openStarHelp = () => toHelpCenter(t('how_star_dapp'), STAR_ARTICLE);

interface Props {
  dapps: KnownDapp[];
}

const Nothing = () => (
  <View style={styles.empty}>
    <Image source={icon.noDapps} style={styles.picture} />
    <Text style={styles.emptyText}>{t('no_content')}</Text>
  </View>
);

const Panel = ({ dapps, placeholder }: Props & { placeholder: ReactNode }) => (
  <View style={styles.panel}>
    {dapps.length > 0
      ? dapps
          .slice(0, SHOWN)
          .map((dapp) => <DappItem key={dapp.id} {...dapp} vertical loggerType="dapp_recent_used" />)
      : placeholder}
  </View>
);

export const RecentDappsPanel = memo(function RecentDappsPanel({ dapps }: Props) {
  return <Panel dapps={dapps} placeholder={<Nothing />} />;
});

/**
 * The card and the cross are siblings, not nested, so a touch on the cross closes the tip without
 * opening the article as well.
 */
const StarTip = ({ onClose }: { onClose: () => void }) => (
  <View style={styles.tip}>
    <Pressable accessibilityRole="link" onPress={openStarHelp} style={styles.card}>
      <Image source={icon.starred} />
      <Text numberOfLines={2} style={styles.tipText}>
        {t('how_star_dapp')}
      </Text>
      <Image source={icon.shevron} style={size.iconMini} />
    </Pressable>
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t('close')}
      hitSlop={10}
      onPress={onClose}
      style={styles.close}
    >
      <Image source={icon.closeRound} style={size.iconMini} />
    </Pressable>
  </View>
);

export const StarDappsPanel = memo(function StarDappsPanel({ dapps }: Props) {
  // Held here and not in the tip, which is unmounted as soon as there are DApps: a closed tip
  // stays closed when the list fills and empties again. Mounting the panel anew brings it back.
  const [showTip, setShowTip] = useState(true);
  const placeholder = showTip ? <StarTip onClose={() => setShowTip(false)} /> : <Nothing />;
  return <Panel dapps={dapps} placeholder={placeholder} />;
});

const styles = StyleSheet.create({
  // The same for both, so that the sections below stay in their place.
  panel: { height: 110, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 7 },
  empty: { flex: 1, alignItems: 'center' },
  picture: { width: 56, height: 56 },
  emptyText: { marginTop: 4, color: color.t4, fontSize: 12, lineHeight: 17 },
  tip: { flex: 1, marginHorizontal: 8 },
  card: {
    height: 62,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 15,
    borderRadius: 8,
    borderWidth: size.pixel,
    borderColor: color.t7,
  },
  tipText: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 14, lineHeight: 19 },
  close: { position: 'absolute', top: -8, right: -6 },
});

/*
 * Lists networks in sections and switches to the one that is tapped. Each section is drawn as a
 * header, its rows and a footer, with the rows forming one rounded card. The layer-2 main networks
 * get an extra zkSync row that is not in the data but comes from the footer, so dividers and
 * rounded corners have to take it into account. The migration tip stands above the list while the
 * store still holds moved networks.
 */
import { Pressable, SectionList, Text, View } from 'react-native';
import { isEthereum } from '@/base/chainTypes';
import { loggerSwitch, switchChain } from '@/chains/networks/dappNetworks';
import type { NetworkSection } from '@/chains/networks/networkLists';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { track } from '@/services/analytics/analytics';
import { getTokenOfficialUrl } from '@/services/support/pages';
import type { NetworkRecord } from '@/store/models/types';
import { Network, NetworkCategory } from '@/store/networks/types';
import { WEBSITE } from '@/store/remoteConfig/website';
import { useMigratedData } from '@/store/storeHooks';
import { Image } from '@/ui';
import { useModalContext } from '@/ui/modal/context';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { withModalName } from '@/ui/modal/withModal';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { NetworkIcon } from './NetworkIcon';
import { NetworkMigrationTip } from './NetworkMigrationTip';

/**
 * Milliseconds between the tap on the layer-2 help and the opening of its modal; the click is
 * tracked without waiting.
 */
const SHEET_DELAY = 200;

/** What the help icon of a section opens. */
const explanations: Partial<Record<NetworkSection['category'], () => void>> = {
  Layer2() {
    track('node_switch_layer2detail', { actionType: 'click' });
    setTimeout(() => NavigationService.navigate(withModalName('Layer2OnboardModal')), SHEET_DELAY);
  },
  EVM() {
    track('node_switch_evmdetail', { actionType: 'click' });
    openUrl(getTokenOfficialUrl(`${WEBSITE}/evm-chain-wallet`)).catch(() => {});
  },
};

/**
 * A section without a title still takes 10 points of space. With a title, the header is a button
 * only if its category has an entry in explanations; otherwise the Pressable is disabled and keeps
 * the role of a header.
 */
function SectionHeader({ category, title }: NetworkSection) {
  if (!title) return <View style={styles.gap} />;
  const explain = explanations[category];
  return (
    <Pressable
      testID={`section-${category}`}
      accessibilityRole={explain ? 'button' : 'header'}
      disabled={!explain}
      onPress={explain}
      style={styles.title}
    >
      <Text style={styles.titleText}>{t(title)}</Text>
      {explain && <Image source={icon.helpGrayMin} style={styles.help} />}
    </Pressable>
  );
}

/** The main networks of layer 2 end with the one that has no network record. */
const hasZksync = ({ category, data }: NetworkSection) =>
  category === NetworkCategory.Layer2 && data[0]?.network === Network.mainnet;

/**
 * Has neither a press handler nor a network record, so it can't be chosen. It carries the rounded
 * bottom corners in place of the last real row.
 */
const ZksyncItem = () => (
  <View style={[styles.item, styles.last]}>
    <Image source={icon.zksyncNetworkGrayLogo} style={styles.logo} />
    <Text style={[styles.name, styles.grey]}>zkSync</Text>
    <Text style={[styles.soon, styles.grey]}>{t('switch_zksync_coming_soon')}</Text>
  </View>
);

/**
 * The white ground fills the space left of the line, where the list's background would show
 * through. The line's margin of 60 is 16 of padding, 32 of icon and 12 of margin, so it starts
 * under the name.
 */
const Divider = () => (
  <View style={styles.dividerGround}>
    <View style={styles.divider} />
  </View>
);

/**
 * SectionList puts separators only between items, so the divider above the zkSync row is added
 * here. hasZksync judges a section by its first record, which requires that main and test networks
 * don't share one; an empty section gets no zkSync row.
 */
const SectionFooter = ({ section }: { section: NetworkSection }) => (
  <>
    {hasZksync(section) && (
      <>
        <Divider />
        <ZksyncItem />
        <Text style={styles.hint}>{t('how_to_enable_zksync')}</Text>
      </>
    )}
    <View style={styles.gap} />
  </>
);

interface ItemProps {
  item: NetworkRecord;
  onSelect: (network: NetworkRecord) => void;
  isFirst: boolean;
  isLast: boolean;
  activated: boolean;
}

/**
 * The only row of a section is both first and last and gets all four corners rounded.
 */
const NetworkSwitcherItem = ({ item, onSelect, isFirst, isLast, activated }: ItemProps) => (
  <PlatformTouchable
    testID={item.id}
    isChosen={activated}
    onPress={() => onSelect(item)}
    style={[styles.item, isFirst && styles.first, isLast && styles.last]}
  >
    <NetworkIcon iconUrls={item.iconUrls} />
    <Text numberOfLines={1} style={styles.name}>
      {item.chainName}
    </Text>
    {activated && <Image source={icon.checkedBlue} style={styles.check} />}
  </PlatformTouchable>
);

interface Props {
  networkSections: NetworkSection[];
  currentNetwork: NetworkRecord;
}

/** The networks that the current wallet can use. */
export function NetworkSwitcherList({ networkSections, currentNetwork }: Props) {
  const hasMigrated = useMigratedData().length > 0;
  const { offset = 0 } = useModalContext();
  // The modal's offset may be missing and then counts as 0; the sum lets the last row scroll clear
  // of the bottom edge.
  const paddingBottom = useBottomInset() + offset;

  // The logged origin comes from the props of this render, so it is the network before the switch.
  // Tapping the active row takes the same path.
  const select = ({ id, chainType, chainId }: NetworkRecord) => {
    loggerSwitch({ chainType, source: 'quickly list', from: currentNetwork.chainId, to: chainId });
    switchChain(id);
  };

  // With three networks, index 2 gets the bottom corners unless the zkSync row follows it. Sticky
  // headers are turned off because iOS has them on by default.
  return (
    <SectionList
      sections={networkSections}
      keyExtractor={({ id }) => id}
      stickySectionHeadersEnabled={false}
      ListHeaderComponent={
        hasMigrated && isEthereum(currentNetwork.chainType) ? (
          <NetworkMigrationTip chainType={currentNetwork.chainType} />
        ) : null
      }
      renderSectionHeader={({ section }) => <SectionHeader {...section} />}
      renderItem={({ item, index, section }) => (
        <NetworkSwitcherItem
          item={item}
          onSelect={select}
          isFirst={index === 0}
          isLast={index === section.data.length - 1 && !hasZksync(section)}
          activated={item.id === currentNetwork.id}
        />
      )}
      ItemSeparatorComponent={Divider}
      renderSectionFooter={({ section }) => <SectionFooter section={section} />}
      style={styles.list}
      contentContainerStyle={{ paddingBottom }}
    />
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, paddingHorizontal: 15 },
  gap: { height: 10 },
  title: { flexDirection: 'row', alignItems: 'center', paddingTop: 12, paddingBottom: 10, paddingLeft: 5 },
  titleText: { color: color.t4, fontSize: 13, lineHeight: 18 },
  help: { width: 16, height: 16, marginLeft: 4 },
  item: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    backgroundColor: color.white,
  },
  first: { borderTopLeftRadius: 16, borderTopRightRadius: 16 },
  last: { borderBottomLeftRadius: 16, borderBottomRightRadius: 16 },
  logo: { width: 32, height: 32 },
  name: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 15, fontWeight: '500' },
  check: { width: 20, height: 20 },
  grey: { color: color.t6 },
  soon: { fontSize: 13 },
  hint: { marginTop: 8, paddingHorizontal: 5, color: color.t4, fontSize: 12, lineHeight: 17 },
  dividerGround: { backgroundColor: color.white },
  divider: { height: size.pixel, marginLeft: 60, backgroundColor: color.t8 },
});

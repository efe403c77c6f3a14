/*
 * Lists the chains a wallet can be added for and, below them, the hardware wallets. A press on a
 * chain selects it and shows a sheet with one row to create a wallet and one for each import mode
 * of that chain, while a hardware row goes straight to the device search. A choice in the sheet
 * closes it first, and a moment later opens the next screen with the chain in its params and
 * reports the choice to analytics.
 */
import { useEffect, useRef, useState } from 'react';
import { ScrollView, Text } from 'react-native';
import type { ImportMode } from '@/base/chains';
import { getChainNameByChainType } from '@/base/chains';
import { type ChainType, isOldTcChain } from '@/base/chainTypes';
import { BottomSheetModal } from '@/features/Wallet/import/BottomSheetModal';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { WALLET_TYPES, type WalletType } from '@/store/wallets/paths';
import { getImportMode } from '@/store/wallets/sources';
import { findIcon, List } from '@/ui';
import { SettingItem } from '@/ui/list/SettingItem';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';

/**
 * Both lists are filtered once, when the module loads, and not on each draw.
 */
const chains = WALLET_TYPES.filter(({ type }) => type === 'chain');
const hardware = WALLET_TYPES.filter(({ type }) => type === 'hardware');

/**
 * The satisfies clause makes the compiler ask for an entry for each ImportMode, so the lookups in
 * the sheet can't miss. A new mode needs a row here before the code compiles.
 */
const modes = {
  MNEMONIC: { thumb: icon.mnemonic, title: 'mnemonic', description: 'mnemonic_desc' },
  PRIVATE: { thumb: icon.passwordHint, title: 'privatekey', description: 'privatekey_desc' },
  KEYSTORE: { thumb: icon.keystore, title: 'keystore', description: 'keystore_desc' },
  WATCHING: { thumb: icon.watch, title: 'watching', description: 'watching_desc' },
} as const satisfies Record<ImportMode, object>;

const report = (chainType: ChainType, action: 'create' | 'import') =>
  track('wallet_manage_create_import', { to_chainType: chainType, action });

/**
 * The older chains and the others have separate create screens, because their keys are made in
 * different key stores. Both screens get just the chain.
 */
function toCreate(chainType: ChainType): void {
  const screen = isOldTcChain(chainType) ? 'WalletCreateStep' : 'WalletCreateStepKpx';
  NavigationService.navigate({ screen, passProps: { chainType } });
  report(chainType, 'create');
}

/**
 * All import modes share one screen, which is told the mode through its params.
 */
function toImport(chainType: ChainType, mode: ImportMode): void {
  NavigationService.navigate({ screen: 'WalletImport', passProps: { chainType, mode } });
  report(chainType, 'import');
}

interface SheetProps {
  chainType: ChainType;
  visible: boolean;
  onClosed: () => void;
}

/** The ways to get a wallet of one chain. */
function WalletCreateModeSheet({ chainType, visible, onClosed }: SheetProps) {
  // Kept in a ref because a change of the timer must not draw the sheet anew.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Runs on unmount only: if the whole screen goes away during the delay, the waiting navigation
  // is dropped. Closing the sheet doesn't trigger it, as the sheet stays mounted with visible set
  // to false.
  useEffect(() => () => clearTimeout(timer.current), []);
  // Wraps an action into a press handler that closes the sheet and runs the action later. Clearing
  // the earlier timer lets the last press win: with create pressed at 0 ms and an import at 30 ms,
  // only the import opens, at about 80 ms.
  const choose = (open: () => void) => () => {
    onClosed();
    clearTimeout(timer.current);
    // LEAVE_DELAY is declared further down, which works because it is read on a press, long after
    // the module has loaded.
    timer.current = setTimeout(open, LEAVE_DELAY);
  };

  const content = (
    <ScrollView bounces={false} style={styles.sheet}>
      <List style={styles.group}>
        <SettingItem
          testID="createWallet"
          thumb={icon.walletSelector}
          title={t('create_wallet')}
          description={t('create_wallet_now')}
          onPress={choose(() => toCreate(chainType))}
        />
      </List>
      <Heading text={t('import_wallet')} />
      <List style={styles.group}>
        {getImportMode(chainType).map((mode) => (
          <SettingItem
            key={mode}
            testID={`import${mode}`}
            thumb={modes[mode].thumb}
            title={t(modes[mode].title)}
            description={t(modes[mode].description)}
            onPress={choose(() => toImport(chainType, mode))}
          />
        ))}
      </List>
    </ScrollView>
  );
  return (
    <BottomSheetModal
      visible={visible}
      title={getChainNameByChainType(chainType)}
      Content={content}
      onClosed={onClosed}
    />
  );
}

/** The next screen opens when the sheet has begun to leave. */
const LEAVE_DELAY = 50;

const Heading = ({ text }: { text: string }) => (
  <Text accessibilityRole="header" style={styles.heading}>
    {text}
  </Text>
);

function WalletCreateScreen() {
  // Stays set after the sheet closes. Were it cleared together with visible, the sheet would
  // unmount at once and its cleanup would cancel the navigation just chosen.
  const [selected, setSelected] = useState<ChainType>();
  const [visible, setVisible] = useState(false);

  // The name serves as key and as testID, so it has to be unique within its list.
  const renderRow = ({ name, desc, active }: WalletType, onPress: () => void) => (
    <SettingItem
      key={name}
      testID={name}
      thumb={findIcon(active)}
      title={name}
      description={desc}
      onPress={onPress}
    />
  );
  const select = (chainType: ChainType) => {
    setSelected(chainType);
    setVisible(true);
  };

  return (
    <>
      <ScrollView style={styles.page}>
        <List style={styles.group}>
          {chains.map((chain) => renderRow(chain, () => select(chain.chainType as ChainType)))}
        </List>
        <Heading text={t('hardware_wallet')} />
        <List style={[styles.group, styles.last]}>
          {hardware.map((device) =>
            renderRow(device, () => NavigationService.navigate({ screen: 'HardWalletSearchDevice' })),
          )}
        </List>
      </ScrollView>
      {selected ? (
        <WalletCreateModeSheet chainType={selected} visible={visible} onClosed={() => setVisible(false)} />
      ) : null}
    </>
  );
}

// A function, so the title is translated when it is asked for and not when the module loads.
WalletCreateScreen.navigationOptions = () => ({ title: t('add_wallet') });

/** The chains of which a wallet can be made or imported. */
export const WalletCreate = withScreenComponent(WalletCreateScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.t9 },
  sheet: { flexGrow: 0, maxHeight: 480 },
  heading: { paddingHorizontal: 20, paddingTop: 20, paddingBottom: 10, color: color.t4, fontSize: 13 },
  group: { marginTop: 0, borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  last: { marginBottom: 30 },
});

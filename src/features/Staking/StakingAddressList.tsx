/*
 * Lists the Ethereum addresses of wallets from two accepted sources and hands the pressed one to a
 * callback. The page does not navigate after a press; what follows is left to the callback. With
 * no matching wallet a placeholder takes the place of the rows.
 */
import { useState } from 'react';
import { FlatList, Text } from 'react-native';
import { chainTypes } from '@/base/chainTypes';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { MNEMONIC, RECOVERED_IDENTITY } from '@/store/wallets/sources';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { Placeholder } from '@/ui/elements/Placeholder';
import { withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

/**
 * Typed as unknown[] so that includes accepts a source of whatever type the wallet record gives
 * it.
 */
const SOURCES: unknown[] = [MNEMONIC, RECOVERED_IDENTITY];

const readAddresses = () =>
  selectWalletsByChain(chainTypes.ETHEREUM)
    .filter(({ source }) => SOURCES.includes(source))
    .map(({ address }) => address);

function AddressesPage({ onAddressSelected }: { onAddressSelected?: (address: string) => void }) {
  // The function itself is passed, not its result, so the wallets are read once, on the first
  // render. A wallet added while the page is open does not show up until it is mounted again.
  const [addresses] = useState(readAddresses);
  return (
    <FlatList
      data={addresses}
      keyExtractor={(address) => address}
      renderItem={({ item }) => (
        <PlatformTouchable
          disabled={!onAddressSelected}
          onPress={() => onAddressSelected?.(item)}
          style={styles.row}
        >
          <Text style={styles.address}>{item}</Text>
        </PlatformTouchable>
      )}
      ListEmptyComponent={<Placeholder />}
      style={styles.page}
      contentContainerStyle={styles.list}
    />
  );
}

// A function, so the title is translated when the options are asked for and not when the module
// loads.
AddressesPage.navigationOptions = () => ({ title: t('address_list') });

/** The addresses that can pay for staking. */
export const StakingAddressList = withScreenComponent<{ onAddressSelected: (address: string) => void }>(
  AddressesPage,
);

/**
 * flexGrow lets the content fill the page even when the list is empty, which gives the placeholder
 * the full height.
 */
const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.ground },
  list: { flexGrow: 1, gap: 2 },
  row: {
    minHeight: 60,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 15,
    backgroundColor: color.white,
  },
  address: { color: color.t2, fontSize: 13, lineHeight: 19, textAlign: 'center' },
});

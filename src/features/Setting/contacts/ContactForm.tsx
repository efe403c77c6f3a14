import { useCallback, useRef } from 'react';
import { Pressable, Text, View } from 'react-native';
import { MAINNET_CHAIN_ID } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { AddressTipsInput } from '@/features/Transfer/receiver/AddressTipsInput';
import type { ReceiverTips } from '@/features/Transfer/receiver/receiverTips';
import { t } from '@/i18n/translate';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { findIcon, Image, NewFormInput } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { toScanner } from '@/ui/navigation/toScanner';
import { color, icon, StyleSheet } from '@/ui/style';
import { findContactChain } from './contactChains';
import { type ContactDraft, changeDraft, readScannedAddress } from './contactDraft';

const LONGEST_NAME = 20;
const LONGEST_NOTE = 30;

interface Props {
  contact: ContactDraft;
  handleEdit: (contact: ContactDraft) => void;
}

/** The fields of a contact; its owner keeps what they hold. */
export function ContactForm({ contact, handleEdit }: Props) {
  const { chainType } = contact;
  const chain = findContactChain(chainType);

  const latest = useRef({ contact, handleEdit });
  latest.current = { contact, handleEdit };
  const change = useCallback((fields: Partial<ContactDraft>) => {
    const draft = changeDraft(latest.current.contact, fields);
    latest.current.contact = draft;
    latest.current.handleEdit(draft);
  }, []);
  const takeTips = useCallback(
    ({ nameService }: ReceiverTips, text: string) => {
      if (text !== latest.current.contact.address) return;
      change({ mappingAddress: nameService?.address ?? text.trim() });
    },
    [change],
  );

  const selectChain = () =>
    NavigationService.navigate({
      screen: 'ContactSelectChain',
      passProps: { chainType, handleSelect: (selected: ChainType) => change({ chainType: selected }) },
    });

  const scan = () =>
    toScanner({
      type: 'callback',
      from: 'Transfer',
      selectedWallet: selectCurrentWallet(),
      scanCallback: (text) => {
        const address = readScannedAddress(text, latest.current.contact.chainType);
        change({ address, mappingAddress: address });
        NavigationService.pop();
      },
    });

  return (
    <View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${t('select_address_type')}: ${chain?.name ?? ''}`}
        testID="contactChain"
        onPress={selectChain}
        style={({ pressed }) => [styles.box, pressed && styles.pressed]}
      >
        <Image source={findIcon(chain?.active ?? '')} style={styles.logo} />
        <Text style={styles.chain}>{chain?.name}</Text>
        <Image source={icon.arrowRightGray} style={styles.arrow} />
      </Pressable>

      <Text style={styles.label}>{t('address_info')}</Text>
      <View style={[styles.box, styles.address]}>
        <AddressTipsInput
          testID="contactAddress"
          onlyENS
          chainType={chainType}
          // Names stand for addresses of the mainnet, whatever network the wallet is on.
          chainId={MAINNET_CHAIN_ID}
          value={contact.address}
          multiline
          numberOfLines={2}
          blurOnSubmit
          onChangeText={(address) => change({ address })}
          handleAddressChange={takeTips}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('scan')}
          testID="scanContact"
          hitSlop={10}
          onPress={scan}
          style={styles.scan}
        >
          <Image source={icon.scan} style={styles.scanIcon} />
        </Pressable>
      </View>
      <NewFormInput
        testID="contactName"
        placeholder={t('name')}
        maxLength={LONGEST_NAME}
        value={contact.name}
        onChangeText={(name) => change({ name })}
        wrapperStyle={styles.field}
      />
      <NewFormInput
        testID="contactNote"
        placeholder={t('mark_optional')}
        maxLength={LONGEST_NOTE}
        value={contact.description}
        onChangeText={(description) => change({ description })}
        wrapperStyle={styles.field}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    minHeight: 55,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  pressed: { backgroundColor: color.highlightColor },
  logo: { width: 28, height: 28, marginRight: 12 },
  chain: { flex: 1, color: color.label, fontSize: 15, fontWeight: '500' },
  arrow: { width: 16, height: 16, marginLeft: 8 },
  label: {
    marginTop: 20,
    marginBottom: 10,
    paddingLeft: 10,
    color: color.label,
    fontSize: 13,
    fontWeight: '500',
  },
  address: { marginBottom: 12, paddingVertical: 14 },
  scan: { marginLeft: 12 },
  scanIcon: { width: 24, height: 24 },
  field: { marginBottom: 12 },
});

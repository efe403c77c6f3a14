import { memo, type Ref, useCallback, useRef } from 'react';
import { Pressable, Text, type TextInput, type TextInputProps, View } from 'react-native';
import { type ChainId, isEthereumMainnet } from '@/base/caip2';
import { getChainNameByChainType } from '@/base/chains';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import type { ContactRecord, NetworkRecord } from '@/store/models/types';
import { Image } from '@/ui/icon/Image';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { color, icon, StyleSheet } from '@/ui/style';
import { AddressTipsInput } from './AddressTipsInput';
import { type ReceiverTips, toFullAddress } from './receiverTips';

export interface NewFormReceiverProps {
  ref?: Ref<TextInput>;
  chainType: ChainType;
  chainId?: ChainId;
  /** The network that the sending wallet stands on. */
  network?: NetworkRecord;
  chainName?: string;
  /** The receiver as the form shows it: an address or a name. */
  address?: string;
  placeholder?: string;
  editable?: boolean;
  testID?: string;
  onSubmitEditing?: TextInputProps['onSubmitEditing'];
  /** Hears the raw text of every keystroke. */
  onChangeText?: (text: string) => void;
  /** Hears after every check which address to send to. */
  handleAddressChange: (address: string) => void;
  /** Hears just before that how risky the receiver is. */
  onMappingCategory?: (riskType: string | undefined) => void;
  /** Takes a contact from the address book. */
  handleContactCallback?: (contact: ContactRecord) => void;
}

function getPlaceholder({ chainType, chainName, network }: NewFormReceiverProps): string {
  const isOtherNetwork = isEthereum(chainType) && network && !isEthereumMainnet(network.caip2);
  const chain = isOtherNetwork ? network.chainName : chainName || getChainNameByChainType(chainType);
  return t('$chain_address', { chain });
}

function Receiver(props: NewFormReceiverProps & { cornerRadius: number }) {
  const { chainType, chainId, network, address = '', editable = true, cornerRadius } = props;
  const latest = useRef(props);
  latest.current = props;

  // The checks start anew with every other function.
  const takeTips = useCallback(({ risk, nameService }: ReceiverTips, text: string) => {
    const { chainType: ownChain, onMappingCategory, handleAddressChange } = latest.current;
    onMappingCategory?.(risk?.type);
    handleAddressChange(toFullAddress((nameService?.address ?? text).trim(), ownChain));
  }, []);

  const openContacts = () =>
    NavigationService.navigate({
      screen: 'ContactList',
      passProps: { chainType, handleContactSelect: props.handleContactCallback },
    });

  return (
    <View>
      <Text style={styles.label}>{t('payee_address')}</Text>
      <View style={[styles.box, { borderRadius: StyleSheet.getScaledValue('borderRadius', cornerRadius) }]}>
        <AddressTipsInput
          ref={props.ref}
          testID={props.testID}
          network={network}
          chainId={chainId}
          chainType={chainType}
          value={address}
          editable={editable}
          placeholder={props.placeholder ?? getPlaceholder(props)}
          multiline
          numberOfLines={2}
          blurOnSubmit
          returnKeyType="next"
          onSubmitEditing={props.onSubmitEditing}
          onChangeText={props.onChangeText}
          handleAddressChange={takeTips}
        />
        {editable ? (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('contacts')}
            testID="contacts"
            hitSlop={10}
            onPress={openContacts}
            style={({ pressed }) => [styles.contacts, pressed && styles.pressed]}
          >
            <Image source={icon.addressBook} style={styles.book} />
          </Pressable>
        ) : null}
      </View>
    </View>
  );
}

/** Who is paid: typed, pasted, scanned or taken from the contacts. */
export const NewFormReceiver = memo(function NewFormReceiver(props: NewFormReceiverProps) {
  return <Receiver cornerRadius={8} {...props} />;
});

/** The field for the receiver, in a rounder box. */
export const NewFormReceiverNext = memo(function NewFormReceiverNext(props: NewFormReceiverProps) {
  return <Receiver cornerRadius={12} {...props} />;
});

const styles = StyleSheet.create({
  label: { marginBottom: 10, paddingLeft: 10, color: color.label, fontSize: 13, fontWeight: '500' },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 20,
    paddingRight: 16,
    paddingVertical: 14,
    backgroundColor: color.white,
  },
  contacts: { marginLeft: 12 },
  pressed: { opacity: 0.5 },
  book: { width: 24, height: 24 },
});

/*
 * Lets the user type, paste or pick the address that receives the bought tokens, and tells the
 * screen whom to pay. Typing empties the payee at once; the tips input then checks the text and
 * reports what it means. A commit follows when the field loses the focus, when a contact is
 * chosen, or when an answer arrives after typing has ended. What was found is stored with the text
 * it belongs to, and a commit uses it only while that text is still in the field.
 */
import { type Ref, useCallback, useEffect, useRef, useState } from 'react';
import { Pressable, type TextInput, View } from 'react-native';
import { isETHAddress } from '@/base/addresses/addresses';
import type { ChainId } from '@/base/caip2';
import { AddressTipsInput } from '@/features/Transfer/receiver/AddressTipsInput';
import type { ReceiverTips } from '@/features/Transfer/receiver/receiverTips';
import { t } from '@/i18n/translate';
import type { NetworkRecord } from '@/store/models/types';
import { Image, Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { icon, StyleSheet, size } from '@/ui/style';

/** Committed in place of an address that the backend has blocked. */
export const BLOCKED_ADDRESS = 'BLOCKED_ADDRESS';

export interface PayeeAddressInputProps {
  /** The text field, to focus it. */
  ref?: Ref<TextInput>;
  /** Gets an address, `BLOCKED_ADDRESS`, or the empty text while what is typed means no address yet. */
  handleSetPayeeAddress: (address: string) => void;
  handleAddressFocus: () => void;
  handleAddressBlur?: () => void;
  /** Gets once, at the start, the function that fills the field with an address. */
  setShortcutFn: (fillIn: (address: string) => void) => void;
  chainId?: ChainId;
  network?: NetworkRecord;
}

/** What a text was found to mean. */
interface Meaning {
  text: string;
  address: string;
  risk?: string;
}

const NOTHING: Meaning = { text: '', address: '' };
/**
 * Hex digits of an Ethereum address, without the prefix.
 */
const ADDRESS_LENGTH = 40;

/**
 * Forty digits without a prefix get one; a shorter text such as "alice" stays as it is and fails
 * the address test in commit.
 */
const toPrefixed = (address: string) =>
  address.length >= ADDRESS_LENGTH && !address.startsWith('0x') ? `0x${address}` : address;

/** Who else than the wallet itself receives the bought tokens. */
export function PayeeAddressInput(props: PayeeAddressInputProps) {
  const { ref, handleAddressFocus, setShortcutFn, chainId, network } = props;
  const [text, setText] = useState('');
  // Holds the props of the latest render, so that commit and type reach the current callbacks
  // while commit itself keeps its identity.
  const latest = useRef(props);
  latest.current = props;
  // A mutable record that outlives renders. Blur and check answers read it immediately, where
  // state would still show them the values of their own render. It starts with matching empty
  // texts, so an early commit yields the empty address.
  const memory = useRef({ text: '', isTyping: false, meaning: NOTHING }).current;

  const commit = useCallback(() => {
    const { handleSetPayeeAddress, handleAddressBlur } = latest.current;
    // What an earlier text meant must not receive anything.
    const { address: found, risk } = memory.meaning.text === memory.text ? memory.meaning : NOTHING;
    const address = toPrefixed(found);
    // From now on an answer that is still under way commits by itself, see takeTips.
    memory.isTyping = false;
    handleSetPayeeAddress(risk === 'block' ? BLOCKED_ADDRESS : address);
    // The warning doesn't hold the address back: it was already passed on above. An empty address
    // gives no warning.
    if (address && !isETHAddress(address)) Toast.warning(t('quandrel_check_address_tips'));
    handleAddressBlur?.();
  }, [memory]);

  const type = (input: string) => {
    // The return key ends the editing, and leaves a line break in some browsers.
    const typed = input.replace(/[\r\n]/g, '');
    // When the return key only added a line break, the text is unchanged, and the payee must not
    // be emptied.
    if (typed === memory.text) return;
    memory.text = typed;
    memory.isTyping = true;
    setText(typed);
    // Withdraws the previous payee with the first change, so that it can't be paid while the new
    // text is unchecked.
    latest.current.handleSetPayeeAddress('');
  };

  const fillIn = useCallback(
    (address: string) => {
      // If this very text was already checked, its meaning stays, along with any risk found.
      // Otherwise the address stands for itself until its check answers.
      if (memory.meaning.text !== address) memory.meaning = { text: address, address: address.trim() };
      memory.text = address;
      setText(address);
    },
    [memory],
  );
  // Keeps the function of the first render, so a parent that passes a new one each time doesn't
  // run the effect again.
  const giveShortcut = useRef(setShortcutFn);
  useEffect(() => giveShortcut.current(fillIn), [fillIn]);

  const takeTips = useCallback(
    ({ risk, nameService }: ReceiverTips, checked: string) => {
      // An address found for a name such as "bob.eth" takes precedence over the text itself.
      memory.meaning = { text: checked, address: nameService?.address ?? checked.trim(), risk: risk?.type };
      // During typing the answer is just remembered, and the blur commits it.
      if (!memory.isTyping) commit();
    },
    [memory, commit],
  );

  const handleContactSelect = (contact?: { address?: string }) => {
    if (!contact?.address) {
      showAlert('', t('invalid_contact_address'));
      return;
    }
    fillIn(contact.address);
    NavigationService.back();
    // Has to come after fillIn, which puts the new text and its meaning in place. The check of the
    // contact's address answers later and commits again, for example with the blocked mark.
    commit();
  };
  const openContacts = () =>
    NavigationService.navigate({
      screen: 'ContactList',
      passProps: { chainType: 'ETHEREUM', handleContactSelect },
    });

  return (
    <View style={styles.row}>
      <AddressTipsInput
        ref={ref}
        testID="payee"
        chainType="ETHEREUM"
        chainId={chainId}
        network={network}
        value={text}
        multiline
        numberOfLines={2}
        maxLength={84}
        returnKeyType="done"
        blurOnSubmit
        placeholder={t('quandrel_add_payee_placeholder')}
        onFocus={handleAddressFocus}
        onBlur={commit}
        onChangeText={type}
        handleAddressChange={takeTips}
      />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('contacts')}
        testID="payeeContacts"
        hitSlop={10}
        onPress={openContacts}
      >
        <Image source={icon.quandrelAddressBook} style={size.icon} />
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 10 },
});

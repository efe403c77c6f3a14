import { useEffect, useRef } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { useSelector } from 'react-redux';
import type { ChainType } from '@/base/chainTypes';
import { copyText } from '@/features/Common/copyText';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import type { ContactRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { selectAllContacts, selectContactsByChain } from '@/store/wallets/walletSelectors';
import { ActionSheet, type ActionSheetHandle, findIcon, Image, Placeholder } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { icon } from '@/ui/style';
import { findFormerAddress, settleChangedContact } from './changedContacts';
import { findContactChain } from './contactChains';
import { contactRow } from './contactRow';
import { syncContactsOnline } from './syncContacts';

interface Params {
  chainType?: ChainType;
  /** Makes the list a picker, which its caller closes. */
  handleContactSelect?: (contact: ContactRecord) => void;
  /** The list has left the screen, whether a contact was chosen or not. */
  onClosed?: () => void;
}

interface ItemProps {
  contact: ContactRecord;
  onPress: () => void;
}

function ContactItem({ contact, onPress }: ItemProps) {
  const { chainType, name, address, description } = contact;
  const chain = findContactChain(chainType);
  // A newer version of the app may know more chains.
  if (!chain) return null;
  return (
    <PlatformTouchable testID="contact" onPress={onPress} style={contactRow.row}>
      <Image source={findIcon(chain.active)} style={contactRow.logo} />
      <View style={contactRow.texts}>
        <Text style={contactRow.name}>{name}</Text>
        <Text style={contactRow.line}>{address}</Text>
        {description ? <Text style={contactRow.line}>{description}</Text> : null}
      </View>
    </PlatformTouchable>
  );
}

/** Whoever gets at another device of the user's could have put an address of his own into the book. */
function confirmAddress(contact: ContactRecord, use: () => void): void {
  const from = findFormerAddress(contact);
  if (!from) {
    use();
    return;
  }
  const { name, address: to } = contact;
  const accept = () => {
    settleChangedContact(contact);
    use();
  };
  showAlert(null, t('contact_$name_changed_elsewhere', { name, from, to }), [
    { text: t('cancel') },
    { text: t('continue'), onPress: accept },
  ]);
}

function ContactListScreen({ chainType, handleContactSelect, onClosed }: Params & ScreenProps) {
  const contacts = useSelector((state: RootState) =>
    chainType ? selectContactsByChain(state, chainType) : selectAllContacts(state),
  );
  const sheet = useRef<ActionSheetHandle>(null);
  const chosen = useRef<ContactRecord>(undefined);

  const closed = useRef(onClosed);

  useEffect(syncContactsOnline, []);
  useEffect(() => () => closed.current?.(), []);
  useScreenHandlers({
    add: () => NavigationService.navigate({ screen: 'ContactNew', passProps: { chainType } }),
  });

  const press = (contact: ContactRecord) => {
    if (handleContactSelect) return confirmAddress(contact, () => handleContactSelect(contact));
    chosen.current = contact;
    sheet.current?.show();
  };

  const actions = [
    () => {
      const contact = chosen.current;
      if (contact) confirmAddress(contact, () => void copyText(contact.address, t('copy_success')));
    },
    () =>
      NavigationService.navigate({ screen: 'ContactDetail', passProps: { id: chosen.current?.id ?? '' } }),
  ];

  if (contacts.length === 0) return <Placeholder />;
  return (
    <View style={contactRow.page}>
      <ScrollView>
        {contacts.map((contact) => (
          <ContactItem key={contact.id} contact={contact} onPress={() => press(contact)} />
        ))}
      </ScrollView>
      <ActionSheet
        ref={sheet}
        options={[t('copy_address'), t('edit')]}
        cancelText={t('cancel')}
        onPress={(index) => actions[index]?.()}
      />
    </View>
  );
}

ContactListScreen.displayName = 'ContactList';
ContactListScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('contacts'),
  headerRight: () =>
    renderHeaderButtons(route, {
      id: 'add',
      testID: 'addContact',
      icon: icon.addBlack,
      label: t('new_contact'),
    }),
});

export const ContactList = withScreenComponent(ContactListScreen);

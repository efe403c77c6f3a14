import { useLayoutEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import { FormPage } from '@/features/Common/FormPage';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { dispatch } from '@/store/storeAccessor';
import { selectAllContacts } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { ContactForm } from './ContactForm';
import { createContact } from './contactActions';
import { hasOtherWithAddress, makeContactId, toDraft, validateContact } from './contactDraft';
import { syncContactsOnline } from './syncContacts';

interface Params {
  chainType?: ChainType;
  address?: string;
}

function ContactNewScreen({ navigation, route, chainType, address }: Params & ScreenProps) {
  const [contact, setContact] = useState(() => toDraft({ chainType, address }));
  const isSaved = useRef(false);

  const canSave = contact.address !== '';
  useLayoutEffect(() => {
    const button = { id: 'save', testID: 'saveContact', title: t('save'), tintColor: color.main };
    navigation?.setOptions({
      headerRight: () => route && renderHeaderButtons(route, { ...button, disabled: !canSave }),
    });
  }, [navigation, route, canSave]);

  const save = () => {
    if (isSaved.current) return;
    const contacts = selectAllContacts();
    const problem = hasOtherWithAddress(contacts, contact)
      ? t('address_already_exists')
      : validateContact(contact);
    if (problem) {
      Toast.info(problem);
      return;
    }
    isSaved.current = true;
    Keyboard.dismiss();
    dispatch(
      createContact({
        id: makeContactId(contacts, contact),
        chainType: contact.chainType,
        name: contact.name.trim(),
        description: contact.description.trim(),
        address: contact.address.trim(),
      }),
    );
    syncContactsOnline();
    track('transfer_address_book$addsuccess', { chainType: contact.chainType });
    NavigationService.pop();
  };
  useScreenHandlers({ save });

  return (
    <FormPage contentStyle={styles.content}>
      <ContactForm contact={contact} handleEdit={setContact} />
    </FormPage>
  );
}

ContactNewScreen.displayName = 'ContactNew';
ContactNewScreen.navigationOptions = () => ({ title: t('new_contact') });

export const ContactNew = withScreenComponent(ContactNewScreen);

const styles = StyleSheet.create({ content: { paddingHorizontal: 15, paddingVertical: 20 } });

import { useRef, useState } from 'react';
import { Keyboard, View } from 'react-native';
import { FormPage } from '@/features/Common/FormPage';
import { SettingButtonItem } from '@/features/Common/SettingItem';
import { t } from '@/i18n/translate';
import { getTimestamp } from '@/store/serverTime';
import { dispatch } from '@/store/storeAccessor';
import { selectAllContacts, selectContactById } from '@/store/wallets/walletSelectors';
import { Toast } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useClose } from '@/ui/navigation/useClose';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';
import { showInfo } from '@/ui/toast/successToast';
import { ContactForm } from './ContactForm';
import { createContact, deleteContact, updateContact } from './contactActions';
import { hasOtherWithAddress, toDraft, validateContact } from './contactDraft';
import { keepDeletedContacts } from './deletedContacts';
import { syncContactsOnline } from './syncContacts';

function ContactDetailScreen({ id = '' }: { id?: string } & ScreenProps) {
  const opened = useRef(selectContactById(id)).current;
  const [contact, setContact] = useState(() => toDraft(opened ?? {}));
  const isDone = useRef(false);
  const close = useClose();

  const save = () => {
    if (isDone.current) return;
    const problem = hasOtherWithAddress(selectAllContacts(), contact)
      ? t('address_already_exists')
      : validateContact(contact);
    if (problem) {
      Toast.info(problem);
      return;
    }
    isDone.current = true;
    Keyboard.dismiss();
    const changed = {
      chainType: contact.chainType,
      timestamp: getTimestamp(),
      name: contact.name.trim(),
      description: contact.description.trim(),
      address: contact.address.trim(),
    };
    // Another phone may have deleted it while it was open here.
    const isStored = opened && selectContactById(opened.id);
    dispatch(
      isStored ? updateContact({ id: opened.id, ...changed }) : createContact({ id: opened?.id, ...changed }),
    );
    syncContactsOnline();
    NavigationService.pop();
  };

  const remove = () => {
    const stored = opened && (selectContactById(opened.id) ?? opened);
    if (!stored || isDone.current) return;
    isDone.current = true;
    keepDeletedContacts([stored]);
    dispatch(deleteContact(stored));
    showInfo(t('delete_success'), () => {
      close();
      syncContactsOnline();
    });
  };

  const confirmDeletion = () =>
    showAlert(null, t('sure_to_delete_contact'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: remove },
    ]);

  useScreenHandlers({ save, cancel: () => NavigationService.pop() });

  return (
    <FormPage contentStyle={styles.content}>
      <ContactForm contact={contact} handleEdit={setContact} />
      {opened ? (
        <View style={styles.deleteBox}>
          <SettingButtonItem
            testID="deleteContact"
            title={t('delete')}
            border={false}
            style={styles.delete}
            onPress={confirmDeletion}
          />
        </View>
      ) : null}
    </FormPage>
  );
}

ContactDetailScreen.displayName = 'ContactDetail';
ContactDetailScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: t('edit_address'),
  headerLeft: () => renderHeaderButtons(route, { id: 'cancel', title: t('cancel'), tintColor: color.main }),
  headerRight: () =>
    renderHeaderButtons(route, {
      id: 'save',
      testID: 'saveContact',
      title: t('save'),
      tintColor: color.main,
    }),
});

export const ContactDetail = withScreenComponent<{ id: string }>(ContactDetailScreen);

const styles = StyleSheet.create({
  content: { paddingHorizontal: 15, paddingVertical: 20 },
  deleteBox: { marginTop: 12, borderRadius: 8, overflow: 'hidden' },
  delete: { color: color.red },
});

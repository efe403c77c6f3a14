import { useRef, useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import type { ImportMode } from '@/base/chains';
import { messageOf } from '@/base/text';
import { isStrongPassword } from '@/base/validators';
import { FormPage } from '@/features/Common/FormPage';
import { type TextKey, t, tt } from '@/i18n/translate';
import { legacyKeyStore } from '@/native/bridges/legacy';
import type { WalletRecord } from '@/store/models/types';
import { getImportMode, hasOwnPassword, isIdentityWallet, MNEMONIC, PRIVATE } from '@/store/wallets/sources';
import { selectAllWallets } from '@/store/wallets/walletSelectors';
import { Image } from '@/ui';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useClose } from '@/ui/navigation/useClose';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet, size } from '@/ui/style';
import { showSuccess } from '@/ui/toast/successToast';
import { useDoneButton } from './doneButton';
import { SecretInput } from './SecretInput';

interface Passwords {
  oldPassword: string;
  newPassword: string;
  repeatNewPassword: string;
}

const fields = [
  { name: 'oldPassword', placeholder: 'old_password' },
  { name: 'newPassword', placeholder: 'new_password' },
  { name: 'repeatNewPassword', placeholder: 'input_new_password_again' },
] as const;

/** The text of the first rule that is broken. */
function findFault({ oldPassword, newPassword, repeatNewPassword }: Passwords): TextKey | undefined {
  if (!isStrongPassword(newPassword)) return 'at_least_8_characters';
  if (repeatNewPassword !== newPassword) return 'password_dont_match';
  return newPassword === oldPassword && !isCut(oldPassword) ? 'same_as_old_password' : undefined;
}

/** An earlier version kept no more of a changed password. */
const KEPT_LENGTH = 42;

const isCut = (password: string) => password.length > KEPT_LENGTH;

/** By what an import sets a new password: it refuses the phrases of the identity and of staking wallets. */
function findImportMode({ source, chainType, fileId }: WalletRecord): ImportMode | undefined {
  const sharing = selectAllWallets().filter((wallet) => wallet.fileId === fileId);
  if (isIdentityWallet(source) || !sharing.every(hasOwnPassword)) return undefined;
  return source !== MNEMONIC && getImportMode(chainType).includes(PRIVATE) ? PRIVATE : MNEMONIC;
}

async function changePassword(id: string, { oldPassword, newPassword }: Passwords): Promise<void> {
  const isSame = newPassword === oldPassword;
  const change = (present: string) =>
    legacyKeyStore.changePassword({ id, oldPassword: present, newPassword });
  try {
    if (isSame) await legacyKeyStore.verifyPassword({ id, password: oldPassword });
    else await change(oldPassword);
  } catch (error) {
    if (messageOf(error) !== 'password_incorrect' || !isCut(oldPassword)) throw error;
    return change(oldPassword.slice(0, KEPT_LENGTH));
  }
  if (isSame) throw new Error('same_as_old_password');
}

interface FieldProps {
  name: string;
  placeholder: string;
  value: string;
  isReadOnly: boolean;
  onChange: (text: string) => void;
}

const SecretField = ({ name, placeholder, value, isReadOnly, onChange }: FieldProps) => (
  <SecretInput
    testID={name}
    placeholder={placeholder}
    editable={!isReadOnly}
    value={value}
    onChangeText={onChange}
    rowStyle={styles.row}
    before={<Image source={icon.password} style={size.icon} />}
    after={
      value && !isReadOnly ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('delete')}
          testID={`clear-${name}`}
          hitSlop={12}
          onPress={() => onChange('')}
        >
          <Image source={icon.clearText} />
        </Pressable>
      ) : null
    }
  />
);

interface Props extends ScreenProps {
  wallet: WalletRecord;
}

function WalletPasswordChangeScreen({ wallet, ...place }: Props) {
  const [passwords, setPasswords] = useState<Passwords>({
    oldPassword: '',
    newPassword: '',
    repeatNewPassword: '',
  });
  const [isSubmitting, setIsSubmitting] = useState(false);
  const isBusy = useRef(false);
  const close = useClose();
  const isFilled = Object.values(passwords).every(Boolean);
  useDoneButton(place, 'submit', isFilled);

  const setBusy = (busy: boolean) => {
    isBusy.current = busy;
    setIsSubmitting(busy);
  };

  const submit = async () => {
    if (isBusy.current || !isFilled) return;
    const fault = findFault(passwords);
    if (fault) return showAlert('', t(fault));
    setBusy(true);
    try {
      await changePassword(wallet.fileId ?? '', passwords);
      showSuccess(t('change_success'), close);
    } catch (error) {
      showAlert('', tt((error as Error).message));
      setBusy(false);
    }
  };
  useScreenHandlers({ submit });

  const mode = findImportMode(wallet);
  const openImport = () =>
    NavigationService.navigate({ screen: 'WalletImport', passProps: { chainType: wallet.chainType, mode } });

  return (
    <FormPage contentStyle={styles.content}>
      {fields.map(({ name, placeholder }) => (
        <View key={name}>
          <SecretField
            name={name}
            placeholder={t(placeholder)}
            value={passwords[name]}
            isReadOnly={isSubmitting}
            onChange={(text) => setPasswords((before) => ({ ...before, [name]: text }))}
          />
          {name === 'oldPassword' && (
            <View style={styles.note}>
              <Text style={styles.noteText}>
                {t(mode ? 'forgot_password_can_use_import' : 'forgot_password_needs_phrase')}
              </Text>
              {mode && (
                <Pressable
                  accessibilityRole="link"
                  testID="import"
                  hitSlop={8}
                  disabled={isSubmitting}
                  onPress={openImport}
                >
                  <Text style={styles.link}>{t('import_right_now')}</Text>
                </Pressable>
              )}
            </View>
          )}
        </View>
      ))}
    </FormPage>
  );
}

WalletPasswordChangeScreen.navigationOptions = () => ({ title: t('change_password') });

/** Protects a wallet's keys with another password. */
export const WalletPasswordChange = withScreenComponent(WalletPasswordChangeScreen);

const styles = StyleSheet.create({
  content: { paddingVertical: 20 },
  row: { borderBottomWidth: size.pixel, borderBottomColor: color.t8 },
  note: { paddingHorizontal: 20, paddingTop: 8, paddingBottom: 20 },
  noteText: { color: color.t4, fontSize: 12, lineHeight: 18 },
  link: { color: color.blueText, fontSize: 13, lineHeight: 22 },
});

import type { TextInputProps } from 'react-native';
import { PasswordInput } from '@/ui/dialog/PasswordInput';

/** The field for the password of a wallet. */
export const SignPasswordField = (
  props: Pick<
    TextInputProps,
    'onChangeText' | 'onSubmitEditing' | 'placeholder' | 'testID' | 'value' | 'autoFocus'
  >,
) => <PasswordInput returnKeyType="done" {...props} />;

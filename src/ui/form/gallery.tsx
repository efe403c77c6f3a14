import { useRef, useState } from 'react';
import { Pressable, Text, type TextInput, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import type { GallerySection } from '@/ui/Gallery';
import { Image } from '@/ui/icon/Image';
import { color, icon, size } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import { Form } from './Form';
import { FormAnimated } from './FormAnimated';
import { FormCheckbox } from './FormCheckbox';
import { FormInput } from './FormInput';
import { FormPasswordStrengthChecker } from './FormPasswordStrengthChecker';
import { FormTextArea } from './FormTextArea';
import { NewFormInput } from './NewFormInput';

function WalletForm() {
  const [name, setName] = useState('');
  const [password, setPassword] = useState('');
  const [repeated, setRepeated] = useState('');
  const passwordInput = useRef<TextInput>(null);
  const repeatInput = useRef<TextInput>(null);

  const submit = () =>
    Form.submit(() =>
      Form.validate(
        {
          name: { validate: [{ validator: 'isLength', arguments: [1, 12], message: 'Up to 12 letters' }] },
          password: { validate: [{ validator: 'isLength', arguments: [8], message: 'At least 8 letters' }] },
          repeated: {
            validate: [{ validator: 'equals', arguments: [password], message: 'The passwords differ' }],
          },
        },
        { name, password, repeated },
        (valid, { messages }) => Toast.info(valid ? 'All good' : (Object.values(messages)[0]?.[0] ?? '')),
      ),
    );

  return (
    <Form containerStyle={{ backgroundColor: color.t9 }}>
      <NewFormInput
        label="Wallet name"
        placeholder="1 to 12 letters"
        value={name}
        onChangeText={setName}
        returnKeyType="next"
        onSubmitEditing={() => passwordInput.current?.focus()}
      />
      <NewFormInput
        ref={passwordInput}
        label="Password"
        placeholder="At least 8 letters"
        secureTextEntry
        value={password}
        onChangeText={setPassword}
        sideAction={FormPasswordStrengthChecker(password, t)}
        returnKeyType="next"
        onSubmitEditing={() => repeatInput.current?.focus()}
      />
      <NewFormInput
        ref={repeatInput}
        label="Repeat the password"
        secureTextEntry
        value={repeated}
        onChangeText={setRepeated}
        prompt={repeated && repeated !== password ? 'The passwords differ' : ''}
        onSubmitEditing={submit}
      />
      <Button title="Create" size="large" onPress={submit} />
    </Form>
  );
}

const ScanButton = () => (
  <Pressable accessibilityRole="button" accessibilityLabel="Scan">
    <Image source={icon.scan} style={size.icon} />
  </Pressable>
);

const CHECKBOXES = {
  'I have written the words down': {},
  Checked: { defaultChecked: true },
  Disabled: { disabled: true },
  'Disabled and checked': { disabled: true, checked: true },
};

export const formGallery: GallerySection = {
  title: 'Forms',
  items: {
    'A form, by keyboard too': () => <WalletForm />,
    FormInput: () => (
      <View>
        <FormInput placeholder="Address" sideAction={<ScanButton />} />
        <FormInput
          defaultValue="0x12"
          accessibilityLabel="Recipient"
          prompt={{ display: true, text: 'This is no address', containerStyle: { marginTop: 6 } }}
        />
      </View>
    ),
    FormAnimated: () => (
      <View>
        <FormAnimated placeholder="Name" />
        <FormAnimated placeholder="Address" defaultValue="0x5b38Da6a701c568545dCfcB03FcB875f56beddC4" />
      </View>
    ),
    'FormTextArea, fixed and growing': () => (
      <View style={{ gap: 10 }}>
        <FormTextArea placeholder="Private key" />
        <FormTextArea autoGrow placeholder="The words of your mnemonic, separated by blanks" />
      </View>
    ),
    FormCheckbox: () => (
      <View style={{ alignItems: 'flex-start', gap: 12 }}>
        {Object.entries(CHECKBOXES).map(([text, props]) => (
          <FormCheckbox key={text} {...props}>
            {text}
          </FormCheckbox>
        ))}
      </View>
    ),
    'Password strength': () => (
      <View style={{ gap: 6 }}>
        {['password', 'velmora7', 'kitten 41 river', 'v9#Lq2!mTz8w'].map((password) => (
          <View key={password} style={{ flexDirection: 'row', justifyContent: 'space-between' }}>
            <Text>{password}</Text>
            {FormPasswordStrengthChecker(password, t)}
          </View>
        ))}
      </View>
    ),
  },
};

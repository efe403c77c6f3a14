import { Children, memo, type ReactNode } from 'react';
import { Keyboard, type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet } from '@/ui/style';
import type { PasswordStrength } from './passwordStrength';
import { validate } from './validate';

interface Props {
  containerStyle?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const FormBox = memo(function Form({ containerStyle, children }: Props) {
  const boxes = Children.map(children, (child) => <View>{child}</View>);
  return <View style={[styles.form, containerStyle]}>{boxes}</View>;
});

function submit(action: () => void): void {
  Keyboard.dismiss();
  action();
}

/** The estimator's word lists are large, so they are loaded when the first password is rated. */
async function getPasswordStrength(password: string): Promise<PasswordStrength> {
  const estimator = await import('./passwordStrength');
  return estimator.getPasswordStrength(password);
}

/** Holds the fields of a form; with it come the functions that every form uses. */
export const Form = Object.assign(FormBox, { validate, getPasswordStrength, submit });

const styles = StyleSheet.create({ form: { padding: 20 } });

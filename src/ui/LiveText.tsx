import { Text, type TextProps } from 'react-native';
import { useAnnouncement } from './announce';

interface Props extends Omit<TextProps, 'children'> {
  children?: string;
}

/** A text that is read out when it comes or changes. */
export function LiveText({ children, ...rest }: Props) {
  useAnnouncement(children);
  return (
    <Text aria-live="polite" {...rest}>
      {children}
    </Text>
  );
}

import { type ComponentType, createElement } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { isRedmi, isXiaomi } from '@/base/device';

interface TextProps {
  style?: StyleProp<TextStyle>;
}

// The system font of these phones cuts off the ends of texts.
const systemStyle: TextStyle | undefined = isXiaomi || isRedmi ? { fontFamily: '' } : undefined;

/** Layouts are made for the design's text sizes, so the system's font scale doesn't count. */
function withDefaults<Props extends TextProps>(Component: ComponentType<Props>): ComponentType<Props> {
  const WithDefaults = (props: Props) =>
    createElement(Component, {
      allowFontScaling: false,
      ...props,
      style: systemStyle ? [systemStyle, props.style] : props.style,
    });
  return Object.assign(WithDefaults, Component);
}

// The toolkit has no defaults for all texts. Its members are getters, read after this module has run.
const toolkit = require('react-native');
for (const name of ['Text', 'TextInput']) {
  Object.defineProperty(toolkit, name, { value: withDefaults(toolkit[name]), enumerable: true });
}

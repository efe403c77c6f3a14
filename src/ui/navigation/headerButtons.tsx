import type { ReactNode } from 'react';
import { type ImageStyle, Pressable, type StyleProp, Text, View } from 'react-native';
import { openEventBus } from '@/base/eventBus';
import { t } from '@/i18n/translate';
import { color, Image, type ImageSource, StyleSheet } from '@/ui';

export interface HeaderButton {
  /** Names the screen's handler that a press calls. */
  id: string;
  title?: string;
  icon?: ImageSource;
  /** Drawn in place of icon and title. */
  content?: ReactNode;
  tintColor?: string;
  iconStyle?: StyleProp<ImageStyle>;
  fontSize?: number;
  disabled?: boolean;
  testID?: string;
  /** What a screen reader says for a button without title. */
  label?: string;
}

export interface HeaderRoute {
  key: string;
  params?: object;
}

const TOUCH_AREA = { left: 10, right: 5, top: 5, bottom: 10 };
const LEAVING = /^(back|goBack|handleBack|handleCancel)$/;

function labelOf({ id, title, label }: HeaderButton): string | undefined {
  if (label || title) return label || title;
  if (LEAVING.test(id)) return t('back');
  return id === 'toScanner' ? t('scan') : undefined;
}

function ButtonContent({
  title = '',
  icon,
  content,
  tintColor,
  iconStyle,
  fontSize = 15,
  disabled,
}: HeaderButton) {
  if (content) return content;
  const tint = disabled ? color.t5 : tintColor;
  if (icon) return <Image source={icon} tintColor={tint} style={iconStyle} />;
  const isOneWord = !title.includes(' ');
  return (
    <Text
      allowFontScaling={false}
      numberOfLines={isOneWord ? 1 : 2}
      // Beside a long title phones leave less room than the word needs, and would break it.
      adjustsFontSizeToFit={isOneWord}
      style={[
        styles.title,
        !isOneWord && styles.words,
        { fontSize: StyleSheet.getScaledValue('fontSize', fontSize) },
        tint ? { color: tint } : null,
      ]}
    >
      {title}
    </Text>
  );
}

/** The buttons at one side of a screen's header; a press calls the screen's handler of the button's id. */
export function renderHeaderButtons(
  route: HeaderRoute,
  items?: HeaderButton | readonly HeaderButton[] | null,
) {
  if (!items) return undefined;
  const buttons = Array.isArray(items) ? (items as readonly HeaderButton[]) : [items as HeaderButton];
  return (
    <View style={styles.row}>
      {buttons.map((item) => (
        <Pressable
          key={item.id}
          accessibilityRole="button"
          accessibilityLabel={labelOf(item)}
          aria-disabled={Boolean(item.disabled)}
          disabled={item.disabled}
          hitSlop={TOUCH_AREA}
          testID={item.testID}
          onPress={() => openEventBus.emit(route.key, item.id, route.params)}
          style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        >
          <ButtonContent {...item} />
        </Pressable>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  button: { marginHorizontal: 10 },
  pressed: { opacity: 0.5 },
  title: { color: color.t2, textAlign: 'right' },
  // Beside the screen's title several words may need two lines.
  words: { maxWidth: 90 },
});

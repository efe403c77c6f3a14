import type { ReactNode } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, Modal } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  visible: boolean;
  title: string;
  Content: ReactNode;
  /** Called by the close button, and when the sheet has gone. */
  onClosed: () => void;
  style?: StyleProp<ViewStyle>;
  titleStyle?: StyleProp<TextStyle>;
}

/** A sheet with a title bar that belongs to the screen below it. */
export function BottomSheetModal({ visible, title, Content, onClosed, style, titleStyle }: Props) {
  const inset = useBottomInset();
  return (
    <Modal
      isVisible={visible}
      position="bottom"
      coverScreen
      animationInTiming={DURATION}
      animationOutTiming={DURATION}
      onModalHide={onClosed}
      accessibilityLabel={title}
    >
      <View style={[styles.panel, { paddingBottom: Math.max(inset, MARGIN) }, style]}>
        <View style={styles.bar}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t('close')}
            testID="sheetClose"
            hitSlop={20}
            onPress={onClosed}
          >
            <Image source={icon.close} style={size.icon} />
          </Pressable>
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, titleStyle]}>
            {title}
          </Text>
          <View style={size.icon} />
        </View>
        {Content}
      </View>
    </Modal>
  );
}

const DURATION = 250;
const MARGIN = 20;

const styles = StyleSheet.create({
  panel: {
    backgroundColor: color.t9,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
  },
  bar: { height: 56, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 15 },
  title: { flex: 1, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
});

import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, Text, TouchableHighlight, View } from 'react-native';
import { Modal } from '@/ui/modal/Modal';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, StyleSheet, size } from '@/ui/style';
import { innerFocusRing } from '@/ui/theme/focusRing';

type Option = string | { text: string; color?: string };

export interface ActionSheetHandle {
  show: () => void;
  hide: () => void;
}

interface Props {
  ref?: Ref<ActionSheetHandle>;
  options?: readonly Option[];
  title?: string;
  cancelText?: string;
  /** Called with the index of the chosen option once the sheet has gone. */
  onPress?: (index: number) => void;
  /** The option drawn in red. */
  activeIndex?: number;
  disabledItems?: readonly number[];
  redDotIndex?: number;
}

const ANSWER_DELAY = 500;
const MOST_WITHOUT_SCROLLING = 7;

/** A list of choices at the bottom of the screen, opened by its reference. */
export function ActionSheet({
  ref,
  options = [],
  title,
  cancelText = 'cancel',
  onPress,
  activeIndex,
  disabledItems = [],
  redDotIndex,
}: Props) {
  const [visible, setVisible] = useState(false);
  const bottomInset = useBottomInset();
  const isAnswered = useRef(false);
  const latestOnPress = useRef(onPress);
  latestOnPress.current = onPress;

  const hide = () => setVisible(false);
  const show = () => {
    isAnswered.current = false;
    setVisible(true);
  };
  useImperativeHandle(ref, () => ({ show, hide }));

  const choose = (index: number) => {
    if (isAnswered.current) return;
    isAnswered.current = true;
    hide();
    setTimeout(() => latestOnPress.current?.(index), ANSWER_DELAY);
  };

  const colorOf = (option: Option, index: number) => {
    if (disabledItems.includes(index)) return color.coolGrey;
    if (index === activeIndex) return color.red;
    return (typeof option === 'object' && option.color) || color.main;
  };

  const rows = options.map((option, index) => {
    const text = typeof option === 'object' ? option.text : option;
    const disabled = disabledItems.includes(index);
    return (
      // biome-ignore lint/suspicious/noArrayIndexKey: two options may read alike
      <View key={index}>
        <TouchableHighlight
          accessibilityRole="button"
          accessibilityLabel={text}
          aria-disabled={disabled}
          aria-selected={index === activeIndex}
          disabled={disabled}
          underlayColor={color.underlayColor}
          style={innerFocusRing}
          onPress={() => choose(index)}
        >
          <View style={styles.option}>
            <Text style={[styles.optionText, { color: colorOf(option, index) }]}>{text}</Text>
            {index === redDotIndex && <View style={styles.redDot} />}
          </View>
        </TouchableHighlight>
        <View style={styles.divider} />
      </View>
    );
  });

  return (
    <Modal isVisible={visible} position="bottom" coverScreen onModalHide={hide} accessibilityLabel={title}>
      <View style={[styles.panel, { paddingBottom: bottomInset || styles.panel.padding }]}>
        {title ? <Text style={styles.title}>{title}</Text> : null}
        <View style={styles.block}>
          {options.length > MOST_WITHOUT_SCROLLING ? (
            <ScrollView style={styles.scroll}>{rows}</ScrollView>
          ) : (
            rows
          )}
        </View>
        <TouchableHighlight
          accessibilityRole="button"
          accessibilityLabel={cancelText}
          underlayColor={color.underlayColor}
          style={styles.cancel}
          onPress={hide}
        >
          <Text style={styles.cancelText}>{cancelText}</Text>
        </TouchableHighlight>
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({
  panel: {
    width: size.fullScreenWidth,
    padding: 10,
    paddingTop: 15,
    backgroundColor: color.t9,
    borderTopLeftRadius: 16,
    borderTopRightRadius: 16,
  },
  title: { marginBottom: 10, color: color.t4, fontSize: 13, lineHeight: 22, textAlign: 'center' },
  block: { borderRadius: 16, backgroundColor: color.white, overflow: 'hidden' },
  scroll: { height: 350 },
  option: { padding: 17 },
  optionText: { fontSize: 17, lineHeight: 24, fontWeight: '500', textAlign: 'center' },
  redDot: {
    position: 'absolute',
    right: 17,
    top: 26,
    width: 6,
    height: 6,
    borderRadius: 3,
    backgroundColor: color.alarm,
  },
  divider: { height: size.pixel, backgroundColor: 'rgb(231, 231, 234)' },
  cancel: { marginTop: 10, padding: 15, borderRadius: 16, backgroundColor: color.white },
  cancelText: { color: 'rgb(25, 28, 30)', fontSize: 18, lineHeight: 25, textAlign: 'center' },
});

/*
 * Sets a header and any children on a panel at the bottom of a `Modal`, which does the opening,
 * closing and gestures. The popup keeps no state: the owner's `visible` goes down, and `onClosed`
 * comes back once the modal has hidden.
 */
import { memo, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Modal } from '@/ui/modal/Modal';
import { color, StyleSheet, size } from '@/ui/style';
import { PopupHeader, type PopupHeaderProps } from './PopupHeader';

interface Props extends PopupHeaderProps {
  visible?: boolean;
  coverScreen?: boolean;
  /** Called after every close; the owner then sets `visible` to false. */
  onClosed?: () => void;
  /**
   * Left unset, this and the next one reach `Modal` as undefined, so the choice is made there.
   */
  swipeToClose?: boolean;
  backdropPressToClose?: boolean;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A white panel that rises from the bottom edge. */
export const Popup = memo(function Popup({
  visible = false,
  coverScreen = true,
  onClosed,
  swipeToClose,
  backdropPressToClose,
  header,
  titleStyle,
  headerStyle,
  style,
  children,
}: Props) {
  // The header's title also names the modal for screen readers; a popup without one passes no
  // name.
  return (
    <Modal
      isVisible={visible}
      coverScreen={coverScreen}
      position="bottom"
      onModalHide={onClosed}
      swipeToClose={swipeToClose}
      backdropPressToClose={backdropPressToClose}
      accessibilityLabel={header?.title}
    >
      <View style={[styles.panel, style]}>
        <PopupHeader header={header} titleStyle={titleStyle} headerStyle={headerStyle} />
        {children}
      </View>
    </Modal>
  );
});

const styles = StyleSheet.create({
  panel: {
    width: size.fullScreenWidth,
    borderTopLeftRadius: 6,
    borderTopRightRadius: 6,
    backgroundColor: color.white,
  },
});

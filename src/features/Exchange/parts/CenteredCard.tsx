import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image, Modal } from '@/ui';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  isVisible: boolean;
  /** Names the card for screen readers. */
  label: string;
  onClose: () => void;
  children: ReactNode;
}

interface Visibility {
  modalVisible: boolean;
}

/** For `memo`: quotes change what a card tells several times a second, but a hidden one tells nothing. */
export const isStillHidden = (before: Visibility, after: Visibility): boolean =>
  !before.modalVisible && !after.modalVisible;

/** A card over the whole screen that only its own button closes, or the back key. */
export const CenteredCard = ({ isVisible, label, onClose, children }: Props) => (
  <Modal
    isVisible={isVisible}
    position="center"
    backdropPressToClose={false}
    swipeToClose={false}
    runAfterInteractionsWhenMount={false}
    onBackButtonPress={onClose}
    accessibilityLabel={label}
  >
    <View style={styles.card}>
      {children}
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t('close')}
        testID="closeCard"
        hitSlop={10}
        onPress={onClose}
        style={styles.close}
      >
        <Image source={icon.closeRound} style={styles.closeIcon} />
      </Pressable>
    </View>
  </Modal>
);

const styles = StyleSheet.create({
  card: { width: 322, padding: 16, borderRadius: 12, backgroundColor: color.white },
  close: { position: 'absolute', top: 14, right: 14 },
  closeIcon: { width: 22, height: 22 },
});

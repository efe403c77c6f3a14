/*
 * Shows a bottom sheet with two sources of money, a deposit from Ethereum or a transfer to be
 * received, and a row to cancel. It holds no state: the parent decides through `visible` whether
 * it is shown and learns of each choice through a callback. Choosing a source calls just that
 * row's callback, so the parent has to hide the sheet itself.
 */
import { Pressable, Text, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translate';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { Modal } from '@/ui/modal/Modal';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { color, icon, StyleSheet, size } from '@/ui/style';

interface Props {
  visible: boolean;
  /**
   * Serves the declined modal, the cancel row and the end of hiding alike. One closing may
   * therefore call it more than once, also after a source was chosen, so it must be harmless to
   * repeat.
   */
  onHide: () => void;
  onDeposit: () => void;
  onReceive: () => void;
}

/** Asks where the money for the zkSync account comes from. */
export function PreDepositModal({ visible, onHide, onDeposit, onReceive }: Props) {
  const paddingBottom = useBottomInset();
  // `name` is the text key, the React key and the end of the test ID at once: 'deposit' gives
  // `preDeposit-deposit`. Names must therefore differ, and changing one changes all three.
  const rows: { name: TextKey; source: ImageSource; description: TextKey; onPress: () => void }[] = [
    { name: 'deposit', source: icon.ethDeposit, description: 'use_ethereum_deposit', onPress: onDeposit },
    {
      name: 'receive',
      source: icon.qRcode,
      description: 'use_wallet_support_zksync_transfer',
      onPress: onReceive,
    },
  ];
  return (
    <Modal
      isVisible={visible}
      position="bottom"
      backdropPressToClose
      onDecline={onHide}
      onModalHide={onHide}
      accessibilityLabel={t('deposit')}
    >
      <View style={[styles.sheet, { paddingBottom }]}>
        {rows.map(({ name, source, description, onPress }) => (
          <Pressable
            key={name}
            accessibilityRole="button"
            testID={`preDeposit-${name}`}
            onPress={onPress}
            style={({ pressed }) => [styles.row, pressed && styles.pressed]}
          >
            <Image source={source} style={styles.icon} />
            <View style={styles.texts}>
              <Text style={styles.title}>{t(name)}</Text>
              <Text style={styles.description}>{t(description)}</Text>
            </View>
          </Pressable>
        ))}
        <Pressable
          accessibilityRole="button"
          onPress={onHide}
          style={({ pressed }) => [styles.cancel, pressed && styles.pressed]}
        >
          <Text style={styles.title}>{t('cancel')}</Text>
        </Pressable>
      </View>
    </Modal>
  );
}

/**
 * `overflow: 'hidden'` on the sheet clips the rows to its rounded corners; without it the
 * background of the pressed first row would fill them.
 */
const styles = StyleSheet.create({
  sheet: {
    borderTopLeftRadius: 12,
    borderTopRightRadius: 12,
    overflow: 'hidden',
    backgroundColor: color.white,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    paddingVertical: 16,
    borderBottomWidth: size.pixel,
    borderBottomColor: color.t8,
  },
  pressed: { backgroundColor: color.t9 },
  icon: { width: 32, height: 32, marginRight: 14 },
  texts: { flex: 1 },
  title: { color: color.t2, fontSize: 16, lineHeight: 23 },
  description: { marginTop: 2, color: color.t4, fontSize: 13, lineHeight: 18 },
  cancel: { alignItems: 'center', paddingVertical: 15 },
});

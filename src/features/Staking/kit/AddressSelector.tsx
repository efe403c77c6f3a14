/*
 * Draws one pressable row with the given address, or an invitation to choose one. It keeps no
 * state: a press is reported to the parent, which passes the new address back in.
 */
import { Text } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';

interface Props {
  /**
   * Undefined and an empty string are treated alike: both show the invitation, and the
   * accessibility label follows the visible text.
   */
  address?: string;
  onContactPress?: () => void;
}

/** The address that pays; a press chooses another. */
export const AddressSelector = ({ address = '', onContactPress }: Props) => (
  <PlatformTouchable
    testID="payingAddress"
    accessibilityLabel={address || t('select_eth1_addr')}
    onPress={onContactPress}
    style={styles.row}
  >
    <Text style={styles.address}>{address || t('select_eth1_addr')}</Text>
    <Image source={icon.walletSelector} style={styles.icon} />
  </PlatformTouchable>
);

/**
 * The text takes the space that the fixed-size icon leaves, so a long address wraps instead of
 * pushing the icon out.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 65,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 20,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  // A browser breaks a long address only when the text may be narrower.
  address: { flex: 1, minWidth: 0, marginRight: 12, color: color.t13, fontSize: 13, lineHeight: 19 },
  icon: { width: 20, height: 20 },
});

/*
 * Shows a tinted row with an icon and a message, and opens the linked page on a press. The press
 * is tracked with address and text before the page opens.
 */
import { Text } from 'react-native';
import { PlatformTouchable } from '@/features/Common/PlatformTouchable';
import { track } from '@/services/analytics/analytics';
import { toPostView } from '@/services/support/pages';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  /** As in "#72C8DC". */
  theme: string;
  text: string;
  icon: ImageSource;
  /** The page that tells more. */
  addr: string;
}

/** What the staking provider has to say. */
export function Notification({ theme, text, icon, addr }: Props) {
  const open = () => {
    track('infstones$notice', { url: addr, title: text });
    toPostView(addr, '');
  };
  // Appending 33 to the theme adds an alpha of 51 / 255, or 20 percent: "#72C8DC" becomes
  // "#72C8DC33". This works for six-digit hex colours, not for names or rgb(). An empty addr
  // leaves the message readable but disables the press.
  return (
    <PlatformTouchable
      accessibilityRole="link"
      disabled={!addr}
      underlayColor="#F4F5F8"
      onPress={open}
      style={[styles.row, { backgroundColor: `${theme}33` }]}
    >
      <Image source={icon} tintColor={theme} style={styles.icon} />
      <Text style={styles.text}>{text}</Text>
    </PlatformTouchable>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 55,
    flexDirection: 'row',
    alignItems: 'center',
    marginTop: 15,
    paddingHorizontal: 16,
    paddingVertical: 8,
    borderRadius: 8,
  },
  icon: { width: 24, height: 24, marginRight: 12 },
  text: { flex: 1, color: color.label, fontSize: 13, lineHeight: 19 },
});

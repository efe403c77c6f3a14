import { Pressable } from 'react-native';
import { useSelector } from 'react-redux';
import { selectWalletConnectSessions } from '@/store/dapps/dappSelectors';
import { Image, icon, StyleSheet } from '@/ui';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useSessions } from './useSessions';

/** Floats above the tabs while a DApp elsewhere is connected. */
export function WCEntry() {
  const hasSession = useSessions().length > 0;
  const hasV1Session = useSelector(selectWalletConnectSessions).length > 0;
  if (!hasSession && !hasV1Session) return null;
  // A new session ends the others, those of version 1 without fail: one of these that is there is the newer one.
  const screen = hasV1Session ? 'WalletConnectSessionDetail' : 'WCSessionDetailScreen';
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="WalletConnect"
      testID="walletConnectEntry"
      onPress={() => NavigationService.navigate({ screen })}
      style={({ pressed }) => [styles.button, pressed && styles.pressed]}
    >
      <Image source={icon.walletConnectEntry} style={styles.picture} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 15,
    bottom: 20,
    borderRadius: 28,
    shadowColor: '#000000',
    shadowOpacity: 0.15,
    shadowRadius: 8,
    shadowOffset: { width: 0, height: 2 },
    elevation: 4,
  },
  pressed: { opacity: 0.7 },
  picture: { width: 56, height: 56 },
});

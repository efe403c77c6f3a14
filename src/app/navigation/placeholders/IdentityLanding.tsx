/*
 * Shows a single heading in the middle of an otherwise blank white page, and wraps that component
 * with `withScreenComponent` so that it can serve as a screen.
 */
import { Text, View } from 'react-native';
import { color, StyleSheet } from '@/libs/eui/style';
import { withScreenComponent } from '../withScreenComponent';

function LandingScreen() {
  return (
    <View style={styles.page}>
      <Text accessibilityRole="header" style={styles.name}>
        Velmora
      </Text>
    </View>
  );
}

// Set before the wrapping below, so that `withScreenComponent` receives a component which already
// carries the option.
LandingScreen.navigationOptions = { headerShown: false };

export const IdentityLanding = withScreenComponent(LandingScreen);

/**
 * Standing below its use is fine: `LandingScreen` reads it while rendering, not while the module
 * is being set up.
 */
const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', backgroundColor: color.white },
  name: { fontSize: 32, fontWeight: '600', color: color.main },
});

import { type ReactNode, useContext, useMemo } from 'react';
import { View } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { SystemButtonsContext } from './SystemButtonsContext';

/** Home indicators and gesture bars are lower, and leave presses to the app. */
const LOWEST_BUTTONS = 40;

/** Ends the app above Android's buttons for back and home: they cover what lies below them, and take its presses. */
export function AboveSystemButtons({ children }: { children: ReactNode }) {
  const insets = useContext(SafeAreaInsetsContext);
  const buttons = insets && insets.bottom >= LOWEST_BUTTONS ? insets.bottom : 0;
  const remaining = useMemo(() => (insets && buttons ? { ...insets, bottom: 0 } : insets), [insets, buttons]);
  return (
    <SystemButtonsContext.Provider value={buttons}>
      <SafeAreaInsetsContext.Provider value={remaining}>
        <View style={{ flex: 1, marginBottom: buttons }}>{children}</View>
      </SafeAreaInsetsContext.Provider>
    </SystemButtonsContext.Provider>
  );
}

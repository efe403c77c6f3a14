import { ThemeProvider, useTheme } from '@react-navigation/native';
import { type ReactNode, useMemo } from 'react';

/** Goes round the navigator of the sheets: it would paint its whole area and hide the screen behind. */
export function SheetStackFrame({ children }: { children: ReactNode }) {
  const theme = useTheme();
  const clear = useMemo(
    () => ({ ...theme, colors: { ...theme.colors, background: 'transparent' } }),
    [theme],
  );
  return <ThemeProvider value={clear}>{children}</ThemeProvider>;
}

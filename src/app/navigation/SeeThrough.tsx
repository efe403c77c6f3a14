import { ThemeProvider, useTheme } from '@react-navigation/native';
import type { ReactNode } from 'react';

/** Takes away the ground that the toolkit paints below a stack, for stacks of transparent cards. */
export function SeeThrough({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return (
    <ThemeProvider value={{ ...theme, colors: { ...theme.colors, background: 'transparent' } }}>
      {children}
    </ThemeProvider>
  );
}

import type { ComponentProps } from 'react';
import { Button } from '@/ui';
import { useBottomInset } from '@/ui/modal/useBottomInset';
import { StyleSheet } from '@/ui/style';

type Props = Pick<
  ComponentProps<typeof Button>,
  'title' | 'onPress' | 'disabled' | 'loading' | 'style' | 'testID'
>;

/** The main button at the end of a page. */
export function PrimaryActionButton({ style, ...button }: Props) {
  const hasInset = useBottomInset() > 0;
  return <Button size="large" {...button} style={[styles.button, !hasInset && styles.raised, style]} />;
}

const styles = StyleSheet.create({
  button: { height: 48, marginHorizontal: 20, borderRadius: 8 },
  raised: { marginBottom: 15 },
});

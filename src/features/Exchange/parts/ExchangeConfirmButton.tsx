/*
 * Draws the button that starts a trade, with a spinner beside the title while the trade is under
 * way. It is memoised on its props, so it renders again only when one of them changes.
 */
import { memo } from 'react';
import { Text, TouchableOpacity } from 'react-native';
import { Loading } from '@/ui';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  title: string;
  /**
   * Pass a stable function: a new one on each render of the parent defeats the memo.
   */
  onPress: () => void;
  disabled?: boolean;
  loading?: boolean;
  testID?: string;
}

/** Starts a trade. */
export const ExchangeConfirmButton = memo(function ExchangeConfirmButton({
  title,
  onPress,
  disabled = false,
  loading = false,
  testID,
}: Props) {
  // Loading also blocks presses, so a second tap can't start the trade again while the first is
  // pending. Screen readers are told of loading separately, through the busy state.
  const isOff = disabled || loading;
  return (
    <TouchableOpacity
      accessibilityRole="button"
      accessibilityState={{ busy: loading }}
      disabled={isOff}
      onPress={onPress}
      testID={testID}
      style={[styles.bar, isOff && styles.off]}
    >
      {loading ? <Loading color={color.t5} style={styles.loading} /> : null}
      <Text numberOfLines={1} style={[styles.title, isOff && styles.titleOff]}>
        {title}
      </Text>
    </TouchableOpacity>
  );
});

/**
 * flexShrink lets a long title give way to the spinner, and it is then cut to one line.
 */
const styles = StyleSheet.create({
  bar: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: 8,
    backgroundColor: color.main,
  },
  off: { backgroundColor: color.line },
  loading: { marginRight: 8 },
  // Some widths would cut the last letter.
  title: { flexShrink: 1, paddingHorizontal: 2, color: color.white, fontSize: 15, fontWeight: 'bold' },
  titleOff: { color: color.t5 },
});

import { memo, type ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { cashPrefix } from '@/base/addresses/cashAddress';
import { type ChainType, isBitcoinCash } from '@/base/chainTypes';
import { ellipsis } from '@/base/text';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  address: string;
  chainType: ChainType;
  ellipsisLength?: number;
  doNotEllipsis?: boolean;
  /** On a white ground. */
  isMinor?: boolean;
  style?: StyleProp<ViewStyle>;
  /** Stands behind the text. */
  icon?: ReactNode;
}

/** An address as the user knows it. */
export const AddressText = memo(function AddressText({
  address,
  chainType,
  ellipsisLength,
  doNotEllipsis = false,
  isMinor = false,
  style,
  icon,
}: Props) {
  const full = isBitcoinCash(chainType) ? cashPrefix(address) : toChecksumAddress(address, chainType);
  return (
    <View style={[styles.line, style]}>
      <Text numberOfLines={doNotEllipsis ? undefined : 1} style={[styles.text, isMinor && styles.minor]}>
        {doNotEllipsis ? full : ellipsis(full, ellipsisLength)}
      </Text>
      {icon}
    </View>
  );
});

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center' },
  text: { flexShrink: 1, fontSize: 12, lineHeight: 17, color: color.white },
  minor: { color: color.t4 },
});

/*
 * Draws a pressable row with a protocol's logo, name and total value. It keeps no state: the props
 * decide what is shown, and a press goes straight to the caller's handler.
 */
import { Text, View } from 'react-native';
import { HIDDEN_AMOUNT } from '@/app/base/constants';
import { formatValuePrecision } from '@/chains/format/formatHub';
import { CacheImage } from '@/components/Common/CacheImage';
import { PlatformTouchable } from '@/components/Common/PlatformTouchable';
import { color, icon, StyleSheet, size } from '@/libs/eui/style';
import { formatLogo } from '@/wallet/tokens/tokenSelectors';

interface Props {
  protocol: string;
  logoUrl?: string;
  /**
   * Printed right after currencySymbol with no space between, once formatValuePrecision has turned
   * it into text.
   */
  totalValue: number;
  currencySymbol: string;
  /**
   * Replaces the whole value, currency symbol included, with HIDDEN_AMOUNT; the protocol's name
   * and logo stay visible.
   */
  privacyMode: boolean;
  onPress: () => void;
}

/** What the user has in one DeFi protocol. */
export const DeFiProtocolRow = ({
  protocol,
  logoUrl,
  totalValue,
  currencySymbol,
  privacyMode,
  onPress,
}: Props) => (
  <PlatformTouchable
    testID="defiRow"
    underlayColor={color.highlightColor}
    style={styles.row}
    onPress={onPress}
  >
    <CacheImage
      source={formatLogo(logoUrl)}
      defaultSource={icon.tokenPlaceholder}
      style={styles.logo}
      containerStyle={styles.logoBox}
    />
    <View style={styles.texts}>
      <Text numberOfLines={1} style={styles.name}>
        {protocol}
      </Text>
      <Text numberOfLines={1} style={styles.value}>
        {privacyMode ? HIDDEN_AMOUNT : `${currencySymbol}${formatValuePrecision(totalValue)}`}
      </Text>
    </View>
  </PlatformTouchable>
);

/**
 * The name may shrink and the value may not, so a long name is cut first, while the value can take
 * up to 60% of the text area. The bottom line belongs to the text box, so it starts after the
 * logo, at 15 + 40 + 12 = 67.
 */
const styles = StyleSheet.create({
  row: { height: 75, flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  logoBox: { width: 40, height: 40, marginRight: 12 },
  texts: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 12,
    paddingRight: 15,
    borderBottomWidth: size.pixel,
    borderBottomColor: '#EAECF6',
  },
  name: { flexShrink: 1, fontSize: 17, lineHeight: 23, color: color.t2 },
  value: { flexShrink: 0, maxWidth: '60%', fontSize: 17, lineHeight: 23, color: color.t5 },
});

/*
 * Draws one token of a position: logo, symbol and, at the right, the amount above its value. It
 * reads nothing from the store; the currency symbol is handed down from the sheet.
 */
import { Text, View } from 'react-native';
import { formatValuePrecision } from '@/base/format/numbers';
import { CacheImage } from '@/features/Common/CacheImage';
import { formatLogo } from '@/ui/icon/logos';
import { color, icon, StyleSheet } from '@/ui/style';
import type { ProtocolToken } from './protocol';

interface Props {
  token: ProtocolToken;
  currencySymbol: string;
}

export const ProtocolTokenRow = ({ token, currencySymbol }: Props) => {
  // Without a logo_url the default logo becomes the source itself; with one it is only the
  // defaultSource.
  const { symbol, logo_url, amount, value } = token;
  return (
    <View style={styles.row}>
      <CacheImage
        source={logo_url ? formatLogo(logo_url) : icon.ethDefaultTokenLogo}
        defaultSource={icon.ethDefaultTokenLogo}
        style={styles.logo}
      />
      <Text numberOfLines={1} style={styles.symbol}>
        {symbol}
      </Text>
      <View style={styles.amounts}>
        <Text style={styles.amount}>{formatValuePrecision(amount)}</Text>
        <Text style={styles.value}>{`${currencySymbol}${formatValuePrecision(value)}`}</Text>
      </View>
    </View>
  );
};

/**
 * The symbol takes the width that logo and amounts leave, so a long one is cut and the figures
 * stay whole.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingVertical: 10, paddingHorizontal: 15 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  symbol: { flex: 1, marginHorizontal: 12, color: color.t2, fontSize: 16, lineHeight: 22 },
  amounts: { alignItems: 'flex-end' },
  amount: { color: color.t2, fontSize: 15, lineHeight: 21 },
  value: { color: color.t4, fontSize: 12, lineHeight: 18 },
});

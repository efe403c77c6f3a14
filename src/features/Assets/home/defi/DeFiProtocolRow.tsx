import { Text } from 'react-native';
import { HIDDEN_AMOUNT } from '@/base/constants';
import { formatValuePrecision } from '@/base/format/numbers';
import { LogoRow } from '@/features/Common/LogoRow';
import { formatLogo } from '@/ui/icon/logos';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  protocol: string;
  logoUrl?: string;
  totalValue: number;
  currencySymbol: string;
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
  <LogoRow
    testID="defiRow"
    logo={formatLogo(logoUrl)}
    style={styles.row}
    contentStyle={styles.texts}
    onPress={onPress}
  >
    <Text numberOfLines={1} style={styles.name}>
      {protocol}
    </Text>
    <Text numberOfLines={1} style={styles.value}>
      {privacyMode ? HIDDEN_AMOUNT : `${currencySymbol}${formatValuePrecision(totalValue)}`}
    </Text>
  </LogoRow>
);

const styles = StyleSheet.create({
  row: { height: 75 },
  texts: { gap: 12 },
  name: { flexShrink: 1, fontSize: 17, lineHeight: 23, color: color.t2 },
  value: { flexShrink: 0, maxWidth: '60%', fontSize: 17, lineHeight: 23, color: color.t4 },
});

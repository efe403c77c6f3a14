import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { fitFontSize } from '@/base/format/fitText';
import { LogoRow } from '@/features/Common/LogoRow';
import { ContractLabel } from '@/features/Common/tokens/ContractLabel';
import type { AssetTokenRecord, WalletRecord } from '@/store/models/types';
import { formatTokenLogo } from '@/ui/icon/logos';
import { color, StyleSheet } from '@/ui/style';

export interface AssetRowProps {
  assetToken: AssetTokenRecord;
  currencySymbol?: string;
  privacyMode?: boolean;
  currentWallet?: WalletRecord;
  onPress: (assetToken: AssetTokenRecord) => void;
}

interface FrameProps extends Pick<AssetRowProps, 'assetToken' | 'onPress'> {
  balance: string;
  fiatValue: string;
  /** Stands under the symbol. */
  label?: ReactNode;
  underlayColor?: string;
  hasLine?: boolean;
}

const AMOUNT_WIDTH = 150;
const AMOUNT_SIZE = 20;

/** The main line of every asset row. */
export function AssetRowFrame({
  assetToken,
  balance,
  fiatValue,
  label,
  underlayColor,
  hasLine,
  onPress,
}: FrameProps) {
  const fontSize = fitFontSize(balance, AMOUNT_SIZE, AMOUNT_WIDTH) * StyleSheet.ratio;
  return (
    <LogoRow
      testID="assetRow"
      logo={formatTokenLogo(assetToken)}
      underlayColor={underlayColor}
      hasLine={hasLine}
      style={styles.row}
      onPress={() => onPress(assetToken)}
    >
      <View style={styles.name}>
        <Text numberOfLines={1} style={styles.symbol}>
          {assetToken.symbol}
        </Text>
        <ContractLabel {...assetToken} />
        {label}
      </View>
      <View style={styles.amounts}>
        <Text testID="assetBalance" numberOfLines={1} style={[styles.balance, { fontSize }]}>
          {balance}
        </Text>
        <Text testID="assetValue" numberOfLines={1} style={styles.value}>
          {fiatValue}
        </Text>
      </View>
    </LogoRow>
  );
}

const styles = StyleSheet.create({
  row: { height: 76 },
  name: { maxWidth: 130, gap: 3 },
  symbol: { fontSize: 18, lineHeight: 24, color: color.t2 },
  amounts: { alignItems: 'flex-end' },
  balance: { lineHeight: 26, color: color.t2 },
  value: { marginTop: 2, fontSize: 13, lineHeight: 18, color: color.t13 },
});

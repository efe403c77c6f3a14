/*
 * Lays out an asset row: logo, symbol and optional label on the left, balance over fiat value on
 * the right. The texts arrive finished, so the rows built on this frame do their own formatting
 * and hiding, and the frame only fits the balance's font size to its width.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import type { AssetTokenRecord, WalletRecord } from '@/app/models/types';
import { CacheImage } from '@/components/Common/CacheImage';
import { PlatformTouchable } from '@/components/Common/PlatformTouchable';
import { color, icon, StyleSheet, size } from '@/libs/eui/style';
import { formatTokenLogo } from '@/wallet/tokens/tokenSelectors';
import { fitFontSize } from './fitText';

/**
 * What a row receives from its list. The frame takes over just the token and the press handler;
 * the currency symbol, privacy mode and wallet are for the row to use while it prepares the texts.
 */
export interface AssetRowProps {
  assetToken: AssetTokenRecord;
  currencySymbol?: string;
  privacyMode?: boolean;
  currentWallet?: WalletRecord;
  onPress: (assetToken: AssetTokenRecord) => void;
}

interface FrameProps extends Pick<AssetRowProps, 'assetToken' | 'onPress'> {
  /**
   * Printed as it comes, so a hidden balance must already be replaced here.
   */
  balance: string;
  fiatValue: string;
  /** Stands under the symbol. */
  label?: ReactNode;
  underlayColor?: string;
  /**
   * When false, the style array holds a plain false, which React Native skips.
   */
  hasLine?: boolean;
}

/**
 * The width and the starting font size that the balance is fitted to.
 */
const AMOUNT_WIDTH = 150;
const AMOUNT_SIZE = 20;

/** The main line of every asset row. */
export function AssetRowFrame({
  assetToken,
  balance,
  fiatValue,
  label,
  underlayColor = color.highlightColor,
  hasLine = true,
  onPress,
}: FrameProps) {
  // Depends on the balance's text, so it is computed on each render and set inline beside the
  // sheet's style. The ratio is applied by hand to this number.
  const fontSize = fitFontSize(balance, AMOUNT_SIZE, AMOUNT_WIDTH) * StyleSheet.ratio;
  return (
    <PlatformTouchable
      testID="assetRow"
      underlayColor={underlayColor}
      style={styles.row}
      onPress={() => onPress(assetToken)}
    >
      <CacheImage
        source={formatTokenLogo(assetToken)}
        defaultSource={icon.tokenPlaceholder}
        style={styles.logo}
        containerStyle={styles.logoBox}
      />
      <View style={[styles.texts, hasLine && styles.line]}>
        <View style={styles.name}>
          <Text numberOfLines={1} style={styles.symbol}>
            {assetToken.symbol}
          </Text>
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
      </View>
    </PlatformTouchable>
  );
}

/**
 * The name column stops at 130, which keeps a long symbol or label from pushing into the amounts.
 */
const styles = StyleSheet.create({
  row: { height: 76, flexDirection: 'row', alignItems: 'center', paddingLeft: 15 },
  logo: { width: 40, height: 40, borderRadius: 20 },
  logoBox: { width: 40, height: 40, marginRight: 12 },
  texts: {
    flex: 1,
    height: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingRight: 15,
  },
  line: { borderBottomWidth: size.pixel, borderBottomColor: '#EAECF6' },
  name: { maxWidth: 130, gap: 3 },
  symbol: { fontSize: 18, lineHeight: 24, color: color.t2 },
  amounts: { alignItems: 'flex-end' },
  balance: { lineHeight: 26, color: color.t2 },
  value: { marginTop: 2, fontSize: 13, lineHeight: 18, color: color.t12 },
});

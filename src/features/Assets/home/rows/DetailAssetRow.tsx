import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { formatTokenBalance, formatTokenValue } from '@/base/format/tokens';
import { color, StyleSheet, size } from '@/ui/style';
import { AssetRowFrame, type AssetRowProps } from './AssetRowFrame';

export interface DetailBlock {
  label: string;
  /** In base units. */
  amount: string | undefined;
  /** Drawn in place of the plain label. */
  element?: ReactNode;
}

interface Props extends AssetRowProps {
  /** In base units; nothing while it is unknown. */
  total: string | undefined;
  isRisk?: boolean;
  blocks: DetailBlock[];
}

/** A token of which a part can't be spent now: its total, and below it where the money is. */
export function DetailAssetRow({
  assetToken,
  currencySymbol,
  privacyMode,
  onPress,
  total,
  isRisk,
  blocks,
}: Props) {
  const { decimal, price, chainType } = assetToken;
  const format = (balance: string | undefined) =>
    formatTokenBalance({ balance, decimal, chainType, isPrivacyMode: privacyMode });
  return (
    <View style={styles.row}>
      <AssetRowFrame
        assetToken={assetToken}
        balance={format(total)}
        fiatValue={formatTokenValue({
          balance: total,
          decimal,
          price,
          fiatSymbol: currencySymbol,
          isPrivacyMode: privacyMode,
          isRisk,
        })}
        underlayColor={color.white}
        hasLine={false}
        onPress={onPress}
      />
      <View style={styles.panel}>
        <View style={styles.arrow} />
        {blocks.map(({ label, amount, element }) => (
          <View key={label} style={styles.block}>
            {element ?? (
              <Text numberOfLines={1} style={detailStyles.label}>
                {label}
              </Text>
            )}
            <Text numberOfLines={1} adjustsFontSizeToFit style={styles.value}>
              {format(amount)}
            </Text>
          </View>
        ))}
      </View>
    </View>
  );
}

export const detailStyles = StyleSheet.create({
  label: { fontSize: 11, lineHeight: 16, color: color.t13 },
});

const styles = StyleSheet.create({
  row: { paddingBottom: 12, borderBottomWidth: size.pixel, borderBottomColor: color.line },
  panel: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: 10,
    marginHorizontal: 15,
    paddingHorizontal: 15,
    paddingVertical: 10,
    borderRadius: 8,
    backgroundColor: color.ground,
  },
  arrow: {
    position: 'absolute',
    top: -5,
    left: 14,
    width: 12,
    height: 12,
    backgroundColor: color.ground,
    transform: [{ rotate: '45deg' }],
  },
  block: { width: '50%', paddingRight: 8 },
  value: { marginTop: 2, fontSize: 13, lineHeight: 18, fontWeight: 'bold', color: color.t2 },
});

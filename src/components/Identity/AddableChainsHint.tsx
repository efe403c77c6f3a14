/*
 * Shows one small line naming the chains that can still be added to an identity, worked out from
 * the wallets it is given.
 */
import { type StyleProp, Text, type TextStyle } from 'react-native';
import type { WalletRecord } from '@/app/models/types';
import { t } from '@/i18n/translate';
import { color, StyleSheet } from '@/libs/eui/style';
import { getCreateAbleChainCoinNames } from '@/sheets/walletSelector/walletRows';

interface Props {
  wallets: WalletRecord[];
  textStyle?: StyleProp<TextStyle>;
}

/** The chains that the identity has no wallet of. */
export function AddableChainsHint({ wallets, textStyle }: Props) {
  const names = getCreateAbleChainCoinNames(wallets);
  // With no names left, the line disappears instead of showing the "support" word alone.
  if (!names) return null;
  return (
    <Text numberOfLines={1} style={[styles.text, textStyle]}>
      {`${t('support')} ${names}`}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: { marginTop: 2, color: color.t5, fontSize: 12, lineHeight: 17 },
});

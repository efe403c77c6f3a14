/*
 * Draws a hint of at most two lines that names the chains worked out from the wallets passed in.
 */
import { type StyleProp, Text, type TextStyle } from 'react-native';
import { getCreateAbleChainCoinNames } from '@/features/Common/walletList/walletRows';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  wallets: WalletRecord[];
  textStyle?: StyleProp<TextStyle>;
}

/** The chains that the identity has no wallet of. */
export function AddableChainsHint({ wallets, textStyle }: Props) {
  const names = getCreateAbleChainCoinNames(wallets);
  // Without names the hint goes away entirely, since the word in front of them would otherwise
  // stand alone.
  if (!names) return null;
  return (
    <Text numberOfLines={2} style={[styles.text, textStyle]}>
      {`${t('support')} ${names}`}
    </Text>
  );
}

const styles = StyleSheet.create({
  text: { marginTop: 2, color: color.t4, fontSize: 12, lineHeight: 17 },
});

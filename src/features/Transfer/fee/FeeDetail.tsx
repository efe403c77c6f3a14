import { useState } from 'react';
import { Pressable, type StyleProp, Text, type TextStyle, View } from 'react-native';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { FeeAnimatedText } from './FeeAnimatedText';

interface FormulaProps {
  tokenFee: string;
  /** How the fee comes about; unfolds on a press. */
  formula?: string;
  align?: 'left' | 'right';
  formulaStyle?: StyleProp<TextStyle>;
}

export function Formula({ tokenFee, formula, align = 'left', formulaStyle }: FormulaProps) {
  const [isOpen, setIsOpen] = useState(false);
  const row = [styles.formulaRow, align === 'right' && styles.toRight];
  const fee = <FeeAnimatedText style={styles.tokenFee} text={tokenFee} />;
  if (!formula) return <View style={row}>{fee}</View>;
  return (
    <View>
      <Pressable
        accessibilityRole="button"
        aria-expanded={isOpen}
        testID="formula"
        hitSlop={8}
        onPress={() => setIsOpen(!isOpen)}
        style={row}
      >
        {fee}
        <Image source={isOpen ? icon.arrowTopGray : icon.arrowDownGray} style={styles.arrow} />
      </Pressable>
      {isOpen ? (
        <View style={styles.formulaBox}>
          <Text style={[styles.formula, align === 'right' && styles.textRight, formulaStyle]}>{formula}</Text>
        </View>
      ) : null}
    </View>
  );
}

interface Props {
  fiatFee?: string;
  tokenFee: string;
  formula?: string;
  /** Explains the fee. */
  onPress?: () => void;
}

/** The card at the top of a fee-setting screen. */
export function FeeDetail({ fiatFee, tokenFee, formula, onPress }: Props) {
  return (
    <Pressable testID="feeDetail" onPress={onPress} style={styles.card}>
      <View style={styles.line}>
        <Text style={styles.label}>{t('miner_fee')}</Text>
        <Image source={icon.helpGrayMin} style={styles.help} />
        <FeeAnimatedText style={styles.fiatFee} text={fiatFee ?? '~'} />
      </View>
      <Formula align="right" tokenFee={tokenFee} formula={formula} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: 20, paddingVertical: 16, borderRadius: 8, backgroundColor: color.white },
  line: { flexDirection: 'row', alignItems: 'center' },
  label: { color: color.t2, fontSize: 15, fontWeight: '500' },
  help: { width: 14, height: 14, marginLeft: 4 },
  fiatFee: { flex: 1, marginLeft: 12, color: color.t2, fontSize: 16, fontWeight: '500', textAlign: 'right' },
  formulaRow: { flexDirection: 'row', alignItems: 'center', marginTop: 2 },
  toRight: { justifyContent: 'flex-end' },
  tokenFee: { color: color.t13, fontSize: 12, lineHeight: 18 },
  arrow: { width: 16, height: 16, marginLeft: 2 },
  formulaBox: {
    marginTop: 8,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: 6,
    backgroundColor: color.t9,
  },
  formula: { color: color.t13, fontSize: 12, lineHeight: 18 },
  textRight: { textAlign: 'right' },
});

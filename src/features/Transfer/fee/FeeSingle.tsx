import { Text, View } from 'react-native';
import { PLACEHOLDER_VALUE } from '@/base/format/numbers';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { FeeAnimatedText } from './FeeAnimatedText';

export interface FeeTexts {
  /** The fee in the coin that pays it. */
  tokenFee: string;
  /** Its value in the user's currency. */
  fiatFee?: string;
}

export const RangeItem = ({ name, text }: { name: 'fiat' | 'token'; text: string }) => (
  <FeeAnimatedText style={rangeStyles[name]} text={text} />
);

/** Without a known value in the user's currency the fee in the coin takes its place. */
export function FeeContent({ fiatFee, tokenFee }: FeeTexts) {
  const hasValue = Boolean(fiatFee) && fiatFee !== PLACEHOLDER_VALUE;
  return (
    <View>
      {hasValue ? <RangeItem name="fiat" text={fiatFee as string} /> : null}
      <RangeItem name={hasValue ? 'token' : 'fiat'} text={tokenFee} />
    </View>
  );
}

export const FeeSpeed = ({ speed, editable }: { speed?: string; editable?: boolean }) => (
  <View style={styles.speed}>
    {speed ? <Text style={styles.speedText}>{speed}</Text> : null}
    {editable ? <Image source={icon.arrowRightGray} style={styles.arrow} /> : null}
  </View>
);

interface Props extends FeeTexts {
  speed?: string;
  /** The fee can be changed. */
  editable?: boolean;
}

/** One fee with the speed that it buys. */
export const FeeSingle = ({ fiatFee, tokenFee, speed, editable = true }: Props) => (
  <>
    <View style={styles.content}>
      <FeeContent fiatFee={fiatFee} tokenFee={tokenFee} />
    </View>
    <FeeSpeed speed={speed} editable={editable} />
  </>
);

const rangeStyles = StyleSheet.create({
  fiat: { color: color.t2, fontSize: 15, lineHeight: 22, fontWeight: '500' },
  token: { color: color.t13, fontSize: 12, lineHeight: 18 },
});

const styles = StyleSheet.create({
  content: { flex: 1 },
  speed: { flexDirection: 'row', alignItems: 'center', marginLeft: 12 },
  speedText: { color: color.t4, fontSize: 13 },
  arrow: { width: 20, height: 20, marginLeft: 2, marginRight: -6 },
});

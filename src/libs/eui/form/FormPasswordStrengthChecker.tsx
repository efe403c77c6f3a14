/*
 * Draws a label and four stacked bars from the score of the password, which is worked out again on
 * each call. The caller passes the translating function in.
 */
import { Text, View } from 'react-native';
import { color, StyleSheet } from '../style';
import { getPasswordStrength } from './passwordStrength';

/**
 * Indexed by the score from 0 to 4; 0 and 1 share a label.
 */
const LABELS = ['password_bad', 'password_bad', 'password_soso', 'password_good', 'password_great'];
/**
 * Drawn from the top down, so the bars light up from the bottom: a score of 2 lights the lower
 * two.
 */
const BARS = [4, 3, 2, 1];

/** The row that tells how strong a password is; a function, not a component. */
export function FormPasswordStrengthChecker(password: string, translate: (key: string) => string) {
  const { score } = getPasswordStrength(password);
  return (
    <View aria-live="polite" style={styles.row}>
      <Text style={styles.label}>{translate(LABELS[score] ?? 'password_bad')}</Text>
      <View>
        {BARS.map((bar) => (
          <View key={bar} style={[styles.bar, score >= bar && styles.lit]} />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { marginRight: 6, color: color.main, fontSize: 14 },
  bar: { width: 10, height: 3, marginVertical: 2, backgroundColor: color.t8 },
  lit: { backgroundColor: color.main },
});

/*
 * Rates a password after each change and shows the result as a word and four bars. The rating
 * arrives asynchronously, so the row keeps its former score until the next one is in.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { captureException } from '@/base/errorReporter';
import type { TextKey } from '@/i18n/translate';
import { LiveText } from '@/ui/LiveText';
import { color, StyleSheet } from '@/ui/style';
import { Form } from './Form';

/**
 * Indexed by score, from 0 to 4; the two lowest share one text.
 */
const LABELS: TextKey[] = [
  'password_bad',
  'password_bad',
  'password_soso',
  'password_good',
  'password_great',
];
/**
 * Listed from the top down, so the bars fill from below: a score of 2 lights the lower two.
 */
const BARS = [4, 3, 2, 1];

interface Props {
  password: string;
  translate: (key: TextKey) => string;
}

function StrengthRow({ password, translate }: Props) {
  const [score, setScore] = useState<number>();

  useEffect(() => {
    // Cleared when the password changes or the row goes away, so that a late answer for an older
    // password cannot replace a newer score.
    let isCurrent = true;
    Form.getPasswordStrength(password)
      .then((strength) => isCurrent && setScore(strength.score))
      .catch(captureException);
    return () => {
      isCurrent = false;
    };
  }, [password]);

  if (score === undefined) return null;
  return (
    <View style={styles.row}>
      <LiveText style={styles.label}>{translate(LABELS[score] ?? 'password_bad')}</LiveText>
      <View>
        {BARS.map((bar) => (
          <View key={bar} style={[styles.bar, score >= bar && styles.lit]} />
        ))}
      </View>
    </View>
  );
}

/** The row that tells how strong a password is; a function, not a component. */
export const FormPasswordStrengthChecker = (password: string, translate: Props['translate']) => (
  <StrengthRow password={password} translate={translate} />
);

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  label: { marginRight: 6, color: color.main, fontSize: 14 },
  bar: { width: 10, height: 3, marginVertical: 2, backgroundColor: color.t8 },
  lit: { backgroundColor: color.main },
});

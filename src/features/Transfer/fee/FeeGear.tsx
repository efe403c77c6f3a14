import { Pressable, Text, View } from 'react-native';
import { t, tt } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { color, icon, StyleSheet } from '@/ui/style';
import { FeeAnimatedText } from './FeeAnimatedText';

interface Props {
  selected?: boolean;
  /** As the level names it, for instance "FASTEST". */
  speed?: string;
  /** The expected time to confirmation, in minutes. */
  wait?: number;
  fee: string;
  onPress?: () => void;
}

/** How long a level takes; nothing when that is not known. */
export function describeWait(wait: number | undefined, selected: boolean): string {
  const total = Math.round((wait ?? 0) * 60);
  if (!(total > 0)) return '';
  const minutes = Math.floor(total / 60);
  const seconds = total % 60;
  const keys = selected
    ? ([
        'estimated_transaction_$minutes_$seconds',
        'estimated_transaction_$minutes',
        'estimated_transaction_$seconds',
      ] as const)
    : (['few_$minutes_$seconds', 'few_$minutes', 'few_$seconds'] as const);
  if (minutes && seconds) return t(keys[0], { minutes, seconds });
  return minutes ? t(keys[1], { minutes }) : t(keys[2], { seconds });
}

/** One fee level to choose. */
export function FeeGear({ selected = false, speed, wait, fee, onPress }: Props) {
  const time = describeWait(wait, selected);
  return (
    <Pressable
      accessibilityRole="radio"
      aria-checked={selected}
      testID={`gear${speed}`}
      onPress={onPress}
      style={({ pressed }) => [styles.card, selected && styles.selected, pressed && styles.pressed]}
    >
      <Image source={selected ? icon.checkedBlue : icon.uncheck} style={styles.mark} />
      <View style={styles.words}>
        <Text style={[styles.speed, selected && styles.accent]}>{tt((speed ?? '').toLowerCase())}</Text>
        {time ? <Text style={[styles.time, selected && styles.accent]}>{time}</Text> : null}
      </View>
      <FeeAnimatedText style={styles.fee} text={fee} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 64,
    marginBottom: 10,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderWidth: 1,
    borderColor: color.white,
    borderRadius: 8,
    backgroundColor: color.white,
  },
  selected: { borderColor: color.main },
  pressed: { backgroundColor: color.t10 },
  mark: { width: 20, height: 20, marginRight: 12 },
  words: { flex: 1, marginRight: 12 },
  speed: { color: color.t2, fontSize: 15, lineHeight: 21, fontWeight: '500' },
  time: { marginTop: 2, color: color.t13, fontSize: 12, lineHeight: 17 },
  accent: { color: color.main },
  fee: { flexShrink: 1, color: color.t2, fontSize: 13, textAlign: 'right' },
});

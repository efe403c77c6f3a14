import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { TimeRing } from '@/ui/elements/TimeRing';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  fromNum: number;
  /** Milliseconds between two numbers. */
  intervalDelay?: number;
  /** Called at the end; without it the count begins anew. */
  onFinish?: () => void;
}

/** Shows how many seconds are left. */
export function Countdown({ fromNum, intervalDelay = 1000, onFinish }: Props) {
  const [shown, setShown] = useState(() => Math.max(fromNum - 1, 0));
  const finish = useRef(onFinish);
  finish.current = onFinish;

  useEffect(() => {
    let count = fromNum - 1;
    const timer = setInterval(() => {
      count = Math.max(count - 1, 0);
      setShown(count);
      if (count > 0) return;
      if (!finish.current) {
        count = fromNum;
        return;
      }
      clearInterval(timer);
      finish.current();
    }, intervalDelay);
    return () => clearInterval(timer);
  }, [fromNum, intervalDelay]);

  if (!onFinish) return <Text style={styles.text}>{`${shown}s`}</Text>;
  if (shown === 0 || fromNum <= 0) return <View testID="countdownOver" style={styles.light} />;
  return (
    <View role="timer" style={styles.row}>
      <TimeRing share={Math.min(shown / fromNum, 1)} size={16} tint={color.green} />
      <Text style={styles.text}>{`${shown}s`}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  text: { color: color.t2, fontSize: 14, lineHeight: 20, fontVariant: ['tabular-nums'] },
  light: { width: 10, height: 10, margin: 3, borderRadius: 5, backgroundColor: color.red },
});

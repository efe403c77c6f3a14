import { useEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { t } from '@/i18n/translate';
import { TimeRing } from '@/ui/elements/TimeRing';
import { color, StyleSheet } from '@/ui/style';

interface Props {
  seconds: number;
  size?: 'default' | 'small';
  paused?: boolean;
  /** The next fee comes with the connection. */
  isOffline?: boolean;
  /** Called at 0; the count starts anew when what it returns has settled. */
  onRefresh?: () => unknown;
}

const fontSizes = { default: 13, small: 11 };

export function FeeCountdown({
  seconds,
  size = 'default',
  paused = false,
  isOffline = false,
  onRefresh,
}: Props) {
  const [remaining, setRemaining] = useState(seconds);
  const latest = useRef({ seconds, onRefresh });
  latest.current = { seconds, onRefresh };
  const isRefreshing = useRef(false);

  useEffect(() => {
    if (isOffline) setRemaining(0);
  }, [isOffline]);

  useEffect(() => {
    if (paused || isOffline) return;
    if (remaining > 0) {
      const timer = setTimeout(() => setRemaining(remaining - 1), 1000);
      return () => clearTimeout(timer);
    }
    // A pause and its end may come while a refresh is running.
    if (isRefreshing.current) return;
    isRefreshing.current = true;
    const restart = () => {
      isRefreshing.current = false;
      setRemaining(latest.current.seconds);
    };
    Promise.resolve()
      .then(() => latest.current.onRefresh?.())
      .then(restart, restart);
  }, [remaining, paused, isOffline]);

  const tint = remaining > 0 ? color.green : color.t5;
  const fontSize = fontSizes[size];
  const textSize = StyleSheet.getScaledValue('fontSize', fontSize);
  return (
    <View style={styles.row}>
      <TimeRing share={seconds > 0 ? remaining / seconds : 0} size={fontSize} tint={tint} />
      <View style={styles.words}>
        <Text style={[styles.text, { color: tint, fontSize: textSize }]}>
          {remaining > 0 ? t('update_after_$seconds', { seconds: remaining }) : t('updating')}
        </Text>
        {/* The words take the width of the longer text all the time: else what stands beside them would move. */}
        {[t('update_after_$seconds', { seconds }), t('updating')].map((text) => (
          <Text key={text} aria-hidden style={[styles.text, styles.measure, { fontSize: textSize }]}>
            {text}
          </Text>
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  words: { flexShrink: 1 },
  measure: { height: 0, overflow: 'hidden', opacity: 0 },
  text: { marginLeft: 4, fontVariant: ['tabular-nums'] },
});

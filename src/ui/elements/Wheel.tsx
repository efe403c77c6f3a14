/*
 * Shows a scrolling column of texts and reports the row in its middle. Scrolling turns the offset
 * into a row, tells the owner of each change, and after a pause hands over the row at rest.
 * Presses, keys and accessibility actions skip the scrolling and ask the owner directly; the wheel
 * then turns when the owner passes the new index. The owner's index thus decides where the wheel
 * ends up.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import { color, StyleSheet } from '@/ui/style';
import { keyHandlers } from './keyHandlers';

interface Props {
  name: string;
  texts: string[];
  index: number;
  /** Called with each row that passes the middle. */
  onScroll?: (index: number) => void;
  /** Called with the row on which the wheel comes to rest. */
  onChoose: (index: number) => void;
}

/**
 * Rounded once, so that offsets, snapping, padding and height are all multiples of the same whole
 * number.
 */
const ROW = Math.round(36 * StyleSheet.ratio);
const ROWS_BESIDE = 2;
const REST_DELAY = 120;

export const WHEEL_HEIGHT = ROW * (2 * ROWS_BESIDE + 1);
export const WHEEL_ROW = ROW;

/** A column that turns until one of its texts stands in the middle. */
export function Wheel({ name, texts, index, onScroll, onChoose }: Props) {
  const scroller = useRef<ScrollView>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const middle = useRef(index);
  const [rests, setRests] = useState(0);
  // The timer and the size handler may run after later renders, so they read the index and the
  // callbacks from here.
  const latest = useRef({ index, onScroll, onChoose });
  latest.current = { index, onScroll, onChoose };

  const turnTo = (row: number, animated: boolean) => scroller.current?.scrollTo({ y: row * ROW, animated });
  const choose = (row: number) => {
    // A step past either end, such as -1, is not a key of the array and is dropped, as is the row
    // already chosen.
    if (row !== latest.current.index && row in texts) latest.current.onChoose(row);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: the wheel returns when its owner keeps the old date
  useEffect(() => {
    // Counting rests makes this run even when the index stays the same, which brings the wheel
    // back after a refused choice. On mount nothing is animated, since the first position is set
    // when the content gets its size.
    if (rests > 0 || middle.current !== index) turnTo(index, true);
  }, [index, rests]);
  useEffect(() => () => clearTimeout(timer.current), []);

  const rest = () => {
    choose(middle.current);
    setRests((count) => count + 1);
  };
  const handleScroll = (offset: number) => {
    // The limits hold when a bounce carries the offset past an end. With rows of 36, an offset of
    // 80 is 2.2 rows and gives row 2.
    const row = Math.min(Math.max(Math.round(offset / ROW), 0), texts.length - 1);
    if (row !== middle.current) {
      middle.current = row;
      latest.current.onScroll?.(row);
    }
    // Each scroll event starts the wait anew, so rest runs only once no event has come for 120 ms.
    clearTimeout(timer.current);
    timer.current = setTimeout(rest, REST_DELAY);
  };

  return (
    <View
      accessible
      accessibilityRole="adjustable"
      aria-label={name}
      aria-valuemin={0}
      aria-valuemax={texts.length - 1}
      aria-valuenow={index}
      aria-valuetext={texts[index]}
      tabIndex={0}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        choose(index + (nativeEvent.actionName === 'increment' ? 1 : -1))
      }
      {...keyHandlers({ ArrowDown: () => choose(index + 1), ArrowUp: () => choose(index - 1) })}
      style={styles.wheel}
    >
      <ScrollView
        ref={scroller}
        nestedScrollEnabled
        showsVerticalScrollIndicator={false}
        snapToInterval={ROW}
        decelerationRate="fast"
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => handleScroll(nativeEvent.contentOffset.y)}
        onContentSizeChange={() => turnTo(latest.current.index, false)}
        contentContainerStyle={styles.rows}
      >
        {texts.map((text, row) => (
          <Pressable
            key={text}
            accessible={false}
            tabIndex={-1}
            onPress={() => choose(row)}
            style={styles.row}
          >
            <Text style={[styles.text, row === index && styles.chosen]}>{text}</Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

/**
 * Two rows of padding let the first and the last text reach the middle of the five visible rows.
 */
const styles = {
  wheel: { flex: 1, height: WHEEL_HEIGHT },
  rows: { paddingVertical: ROW * ROWS_BESIDE },
  row: { height: ROW, alignItems: 'center', justifyContent: 'center' },
  text: { color: color.t4, fontSize: 16 * StyleSheet.ratio },
  chosen: { color: color.t2, fontWeight: '500' },
} as const;

/*
 * Lets the user choose a gesture pattern by drawing it twice, and hands it to handleSuccess once
 * both drawings agree. GesturePad reports each finished drawing to onFinish, which either holds it
 * as the first one or compares it with the one held. The pad's onReset then brings back the
 * request that fits the present step. The message's tint also decides whether the pad shows the
 * drawing as wrong. Both ways out, success and cancel, call the owner first and then pop the
 * screen.
 */
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { LiveText } from '@/ui/LiveText';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { useScreenHandlers, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { color, icon, StyleSheet } from '@/ui/style';
import { GesturePad } from './GesturePad';
import { COLOR_ERROR, COLOR_NORMAL, COLOR_SUCCESS, MIN_POINTS, POINTS } from './pattern';

interface Props {
  handleSuccess: (pattern: string) => void;
  handleCancel: () => void;
}

/**
 * It shows the last finished drawing and doesn't follow the finger, since the pad reports nothing
 * before the end.
 */
const Thumbnail = ({ pattern }: { pattern: string }) => (
  <View aria-hidden style={styles.thumbnail}>
    {POINTS.map((point) => (
      <View key={point} style={[styles.point, pattern.includes(String(point)) && styles.touched]} />
    ))}
  </View>
);

interface Message {
  text: string;
  tint: string;
}

const askFor = (key: 'draw_gesture' | 'draw_gesture_again'): Message => ({
  text: t(key),
  tint: COLOR_NORMAL,
});

function GesturePasswordScreen({ handleSuccess, handleCancel }: Props) {
  // The first accepted drawing; while it is empty, the next one counts as the first.
  const [held, setHeld] = useState('');
  const [pattern, setPattern] = useState('');
  const [message, setMessage] = useState(() => askFor('draw_gesture'));

  // The back button on the screen and the back handler both come here, so the owner hears of
  // either.
  const cancel = () => {
    handleCancel();
    NavigationService.pop();
    return true;
  };
  useScreenHandlers({ onBackHandlerEvent: cancel });

  const onFinish = (drawn: string) => {
    setPattern(drawn);
    // Each point is one character, so the length counts points: '012' is refused, '0124' is
    // enough.
    if (drawn.length < MIN_POINTS) {
      setMessage({ text: t('connect_$num_point_at_least', { num: MIN_POINTS }), tint: COLOR_ERROR });
    } else if (!held) {
      // Only a drawing that is long enough gets here, so what is held can always be repeated.
      setHeld(drawn);
      setMessage({ text: t('draw_gesture_again'), tint: COLOR_SUCCESS });
    } else if (drawn === held) {
      // The text stays and just the colour changes; being no error tint, it also keeps the pad
      // from showing a warning.
      setMessage({ ...message, tint: COLOR_SUCCESS });
      handleSuccess(drawn);
      NavigationService.pop();
    } else {
      // The held pattern stays, so only the second drawing has to be repeated. Order counts: after
      // '0124', '4210' doesn't match.
      setMessage({ text: t('gesture_not_match'), tint: COLOR_ERROR });
    }
  };

  const onReset = () => {
    setPattern('');
    // A drawing that was too short in the second round also leads back to the second request,
    // because held is still set.
    setMessage(askFor(held ? 'draw_gesture_again' : 'draw_gesture'));
  };

  // The pad keeps its own lines until its timer or the next touch clears them; onReset then finds
  // held empty and asks for a first drawing again.
  const startAgain = () => {
    setHeld('');
    setPattern('');
    setMessage(askFor('draw_gesture'));
  };

  const header = (
    <View style={styles.header}>
      <Thumbnail pattern={pattern} />
      <LiveText style={[styles.message, { color: message.tint }]}>{message.text}</LiveText>
    </View>
  );
  // The view stays without the link and keeps its minimum height, so the pad above hardly moves
  // when the link appears.
  const footer = (
    <View style={styles.footer}>
      {held ? (
        <Pressable accessibilityRole="button" testID="resetGesture" hitSlop={10} onPress={startAgain}>
          <Text style={styles.link}>{t('reset_gesture')}</Text>
        </Pressable>
      ) : null}
    </View>
  );

  return (
    <View style={[styles.page, { paddingTop: useSafeAreaInsets().top }]}>
      <View style={styles.bar}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t('back')}
          testID="cancelGesture"
          onPress={cancel}
          style={styles.side}
        >
          <Image source={icon.back} />
        </Pressable>
        <Text accessibilityRole="header" style={styles.title}>
          {t('enable_gesture')}
        </Text>
        <View style={styles.side} />
      </View>
      <GesturePad
        header={header}
        footer={footer}
        isWarning={message.tint === COLOR_ERROR}
        onFinish={onFinish}
        onReset={onReset}
      />
    </View>
  );
}

GesturePasswordScreen.navigationOptions = { headerShown: false, gestureEnabled: false };

/** Here the pattern of the gesture lock is drawn, twice. */
export const GesturePassword = withScreenComponent(GesturePasswordScreen);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  bar: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
  },
  side: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  title: { flex: 1, color: color.t2, fontSize: 17, fontWeight: '500', textAlign: 'center' },
  header: { alignItems: 'center', paddingHorizontal: 24 },
  // A little more than three dots take: phones round, and would break the row.
  thumbnail: { width: 55, flexDirection: 'row', flexWrap: 'wrap' },
  point: {
    width: 12,
    height: 12,
    margin: 3,
    borderWidth: 1,
    borderColor: COLOR_NORMAL,
    borderRadius: 6,
  },
  touched: { borderColor: color.main, backgroundColor: color.main },
  message: { minHeight: 44, marginTop: 20, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  footer: { minHeight: 44, justifyContent: 'center' },
  link: { color: color.blueText, fontSize: 15 },
});

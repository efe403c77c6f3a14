/*
 * Shows a stage as a picture on a coloured disc inside a ring, with its text beside it. The status
 * decides the looks: a running stage has a spinning ring, a waiting one is faint as a whole, a
 * failed one has a red disc with a closing mark and a faint ring, and a finished one has the plain
 * ring at full strength. No state is kept here, so the parent moves a stage on by passing another
 * status.
 */
import { Text, View } from 'react-native';
import { Spin } from '@/ui/buttons/Spin';
import { Image, type ImageSource } from '@/ui/icon/Image';
import { LiveText } from '@/ui/LiveText';
import { color, icon as icons, StyleSheet } from '@/ui/style';

/**
 * The numbers start at 0, so IN_PROGRESS is falsy; compare with ===, not by truthiness.
 */
export enum StageStatus {
  IN_PROGRESS,
  SUCCESS,
  WAIT_FOR_EXEC,
  ERROR,
}

interface Props {
  text: string;
  status: StageStatus;
  icon: ImageSource;
  /** What went wrong. */
  additionText?: string;
}

const TURN_MS = 800;

/** One stage of a longer run, and how it stands. */
export function StageItem({ text, status, icon, additionText }: Props) {
  const isRunning = status === StageStatus.IN_PROGRESS;
  const hasFailed = status === StageStatus.ERROR;
  // The extra text appears under whatever status is given, not just ERROR, and an empty one leaves
  // no line behind.
  return (
    <View aria-busy={isRunning} style={[styles.item, status === StageStatus.WAIT_FOR_EXEC && styles.waiting]}>
      <View style={styles.sign}>
        {isRunning ? (
          <Spin duration={TURN_MS} style={styles.ring}>
            <Image source={icons.progressRing} style={styles.fullRing} />
          </Spin>
        ) : (
          <Image source={icons.progressRingPlain} style={[styles.ring, hasFailed && styles.waiting]} />
        )}
        <View style={[styles.disc, hasFailed && styles.failed]}>
          <Image source={hasFailed ? icons.close : icon} tintColor={color.white} style={styles.icon} />
        </View>
      </View>
      <View style={styles.texts}>
        <Text style={styles.text}>{text}</Text>
        {additionText ? <LiveText style={styles.problem}>{additionText}</LiveText> : null}
      </View>
    </View>
  );
}

/**
 * The ring is 64 wide around a sign of 48, so an offset of (48 - 64) / 2 = -8 centres it; change
 * these sizes together. Being absolute, the ring takes no room from the disc, which the sign
 * centres.
 */
const styles = StyleSheet.create({
  item: { flexDirection: 'row', alignItems: 'center' },
  waiting: { opacity: 0.35 },
  sign: { width: 48, height: 48, alignItems: 'center', justifyContent: 'center' },
  // The pictures leave a margin around their rings.
  ring: { position: 'absolute', left: -8, top: -8, width: 64, height: 64 },
  fullRing: { width: 64, height: 64 },
  disc: {
    width: 37,
    height: 37,
    borderRadius: 19,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#8ED3E3',
  },
  failed: { backgroundColor: '#F45D5D' },
  icon: { width: 21, height: 21 },
  texts: { flex: 1, marginLeft: 14 },
  text: { color: color.label, fontSize: 15, lineHeight: 21 },
  problem: { marginTop: 2, color: '#F45D5D', fontSize: 13, lineHeight: 18 },
});

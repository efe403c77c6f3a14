/*
 * Draws a small looping picture for one of three guide steps: coins crossing between two tiles,
 * three offers with the middle one pulsing, or a fee pulsing between two tiles. The step number
 * picks a scene, and the scene hands its keyframes to one shared wrapper that sets the pace. The
 * sizes at the top tie the coins' start, their path and the tiles together, so change them as a
 * set.
 */
import type { ReactNode } from 'react';
import { Text, View, type ViewStyle } from 'react-native';
import { Image, type ImageSource } from '@/ui';
import { MovingView } from '@/ui/MovingView';
import type { Movement } from '@/ui/movingViewProps';
import { color, icon, StyleSheet } from '@/ui/style';

const WIDTH = 240;
const TILE = 64;
const COIN = 30;
/**
 * A coin goes from the centre of one outer tile to the centre of the other: 240 - 64 = 176 before
 * scaling. It is scaled here because the keyframes put it into a plain pixel string.
 */
const WAY = StyleSheet.getScaledValue('width', WIDTH - TILE);

/**
 * A positive way moves right, a negative one left. The coin stands still while it fades in and
 * out, and it is already invisible from 90% on, so the jump back to the start of the loop is not
 * seen. Of 2600 ms, the move takes 15% to 75%, which is 1560 ms.
 */
const travel = (way: number) => ({
  '0%': { opacity: 0, transform: 'translateX(0)' },
  '15%': { opacity: 1, transform: 'translateX(0)' },
  '75%': { opacity: 1, transform: `translateX(${way}px)` },
  '90%': { opacity: 0, transform: `translateX(${way}px)` },
  '100%': { opacity: 0, transform: `translateX(${way}px)` },
});
/**
 * The first and last frames are equal, so the loop has no visible jump.
 */
const standOut = {
  '0%': { opacity: 0.4, transform: 'scale(0.85)' },
  '25%': { opacity: 1, transform: 'scale(1)' },
  '75%': { opacity: 1, transform: 'scale(1)' },
  '100%': { opacity: 0.4, transform: 'scale(0.85)' },
};

interface MovingProps {
  by: Movement['animationName'];
  style?: ViewStyle[];
  children: ReactNode;
}

const Moving = ({ by, style, children }: MovingProps) => (
  <MovingView
    movement={{
      animationName: by,
      animationDuration: '2600ms',
      animationIterationCount: 'infinite',
      animationTimingFunction: 'ease-in-out',
    }}
    style={style}
  >
    {children}
  </MovingView>
);

const Tile = ({ picture }: { picture: ImageSource }) => (
  <View style={styles.tile}>
    <Image source={picture} style={styles.glyph} />
  </View>
);

const Offer = ({ rate, isBest = false }: { rate: string; isBest?: boolean }) => (
  <View style={[styles.tile, styles.offer, isBest && styles.best]}>
    <Text style={[styles.rate, isBest && styles.bestRate]}>{rate}</Text>
  </View>
);

/** What is sold leaves the wallet while what is bought arrives. */
const Trade = () => (
  <>
    <Tile picture={icon.walletSelector} />
    <Tile picture={icon.quandrelMark} />
    <Moving by={travel(WAY)} style={[styles.coin, styles.sold]}>
      <Image source={icon.ethLogo} style={styles.coinPicture} />
    </Moving>
    <Moving by={travel(-WAY)} style={[styles.coin, styles.bought]}>
      <Image source={icon.btcLogo} style={styles.coinPicture} />
    </Moving>
  </>
);

/** One offer of three stands out. */
const Offers = () => (
  <>
    <Offer rate="1.02" />
    <Moving by={standOut}>
      <Offer rate="1.08" isBest />
    </Moving>
    <Offer rate="1.05" />
  </>
);

const Fee = ({ fee }: { fee: string }) => (
  <>
    <Tile picture={icon.quandrelMark} />
    <Moving by={standOut}>
      <Text style={styles.fee}>{fee}</Text>
    </Moving>
    <Tile picture={icon.txFee} />
  </>
);

/** Shows in pictures what a step of the guide tells. */
export function GuideAnimation({ step, fee }: { step: number; fee: string }) {
  // Only the element picked by step is mounted. A step outside 0 to 2 picks undefined and leaves
  // the stage empty at its full size.
  const scenes = [<Trade key="trade" />, <Offers key="offers" />, <Fee key="fee" fee={fee} />];
  return (
    <View aria-hidden style={styles.stage}>
      {scenes[step]}
    </View>
  );
}

/**
 * The coins are absolute and start (64 - 30) / 2 = 17 from their side, which centres them on a
 * tile. One hangs from the top and the other from the bottom, so they pass without touching.
 */
const styles = StyleSheet.create({
  stage: {
    width: WIDTH,
    height: 150,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    alignSelf: 'center',
  },
  tile: {
    width: TILE,
    height: TILE,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: '#F4F8FB',
  },
  glyph: { width: 32, height: 32 },
  offer: { width: 68, height: 84 },
  rate: { color: color.t4, fontSize: 17, fontWeight: '600' },
  best: { backgroundColor: color.main },
  bestRate: { color: color.white },
  coin: { position: 'absolute' },
  sold: { left: (TILE - COIN) / 2, top: 25 },
  bought: { right: (TILE - COIN) / 2, bottom: 25 },
  coinPicture: { width: COIN, height: COIN },
  fee: { color: color.main, fontSize: 26, fontWeight: '600' },
});

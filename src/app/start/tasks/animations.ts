/** One end of an animation; offsets in points. */
export interface Pose {
  opacity?: number;
  translateY?: number;
  scale?: number;
}

export interface Animation {
  from: Pose;
  to: Pose;
}

const definitions = {
  fadeInDown: { from: { opacity: 0, translateY: -2 }, to: { opacity: 1, translateY: 0 } },
  fadeOutUp: { from: { opacity: 1, translateY: 0 }, to: { opacity: 0, translateY: -2 } },
  scannerSlideInDown: { from: { translateY: 0 }, to: { translateY: 198 } },
  zoomIn: { from: { opacity: 0, scale: 0.8 }, to: { opacity: 1, scale: 1 } },
  zoomOut: { from: { opacity: 1, scale: 1 }, to: { opacity: 0, scale: 0.8 } },
} satisfies Record<string, Animation>;

const registered = new Map<string, Animation>();

/** Animations that views ask for by name. */
export const animationRegistry = {
  init(): void {
    for (const [name, animation] of Object.entries(definitions)) registered.set(name, animation);
  },
  get: (name: keyof typeof definitions | (string & {})): Animation | undefined => registered.get(name),
};

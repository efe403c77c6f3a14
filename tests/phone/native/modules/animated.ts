/** Animated values move at once; only the ends of animations and the listeners' events are real. */
import { call } from '../host';
import { later, startTimer, stopTimer } from '../loop';
import { emit, provide } from './registry';

interface Animation {
  type: string;
  frames?: number[];
  toValue?: number;
  iterations?: number;
}
type Done = (result: { finished: boolean; value: number }) => void;

const FRAME_MS = 16.7;
const SPRING_MS = 300;

const values = new Map<number, number>();
const heard = new Set<number>();
const running = new Map<number, { timer: number; done: Done }>();

function setValue(tag: number, value: number): void {
  values.set(tag, value);
  if (heard.has(tag)) later(() => emit('onAnimatedValueUpdate', { tag, value, offset: 0 }));
}

const methods = {
  createAnimatedNode: (tag: number, { value }: { value?: number }) => void values.set(tag, value ?? 0),
  connectAnimatedNodeToView: (_tag: number, view: number) => call('animated', view),
  getValue: (tag: number, done: (value: number) => void) => done(values.get(tag) ?? 0),
  setAnimatedNodeValue: setValue,
  startListeningToAnimatedNodeValue: (tag: number) => void heard.add(tag),
  stopListeningToAnimatedNodeValue: (tag: number) => void heard.delete(tag),
  startAnimatingNode(id: number, tag: number, { frames, toValue = 0, iterations }: Animation, done: Done) {
    if (iterations === -1) return;
    const end = () => {
      running.delete(id);
      setValue(tag, toValue);
      done({ finished: true, value: toValue });
    };
    running.set(id, { timer: startTimer(end, frames ? frames.length * FRAME_MS : SPRING_MS), done });
  },
  stopAnimation(id: number) {
    const animation = running.get(id);
    running.delete(id);
    stopTimer(animation?.timer);
    animation?.done({ finished: false, value: 0 });
  },
};

provide({ NativeAnimatedModule: methods, NativeAnimatedTurboModule: methods });

import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { eventBus } from '@/app/base/eventBus';

// A full-screen modal opens a window above the app's root layers, so each such window carries the
// layers again. What is shown stays in the window that was on top then, and moves down when that closes.

const ROOT = Symbol('root');

export const LayerContext = createContext<symbol>(ROOT);

let openLayers: readonly symbol[] = [ROOT];
const listeners = new Set<() => void>();

function setOpenLayers(layers: readonly symbol[]) {
  openLayers = layers;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

const getOpenLayers = () => openLayers;

/** Puts a window on top for as long as it is open. */
export function useOwnLayer(isOpen: boolean): symbol {
  const [layer] = useState(() => Symbol('window'));
  useLayoutEffect(() => {
    if (!isOpen) return;
    setOpenLayers([...openLayers, layer]);
    return () => setOpenLayers(openLayers.filter((other) => other !== layer));
  }, [isOpen, layer]);
  return layer;
}

interface Shown {
  content: ReactNode;
  layers: readonly symbol[];
}

/** The element of the last show event, as long as no hide event came and this layer is to draw it. */
export function useLayerContent(showEvent: string, hideEvent: string): ReactNode {
  const ownLayer = useContext(LayerContext);
  const open = useSyncExternalStore(subscribe, getOpenLayers, getOpenLayers);
  const [shown, setShown] = useState<Shown>();

  useEffect(() => {
    const show = (payload?: { content?: ReactNode }) =>
      setShown({ content: payload?.content, layers: openLayers });
    const hide = () => setShown(undefined);
    eventBus.on(showEvent, show);
    eventBus.on(hideEvent, hide);
    return () => {
      eventBus.removeListener(showEvent, show);
      eventBus.removeListener(hideEvent, hide);
    };
  }, [showEvent, hideEvent]);

  const home = shown?.layers.findLast((layer) => open.includes(layer));
  return home === ownLayer ? shown?.content : null;
}

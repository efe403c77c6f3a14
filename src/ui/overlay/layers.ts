import {
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
  useSyncExternalStore,
} from 'react';
import { eventBus } from '@/base/eventBus';

/** The events of the layers over the whole app. */
type ShowEvent = 'OverlayShow' | 'TipShow' | 'ToastShow';
type HideEvent = 'OverlayClose' | 'TipHide' | 'ToastHide';

declare module '@/base/eventBus' {
  interface AppEvents extends Record<ShowEvent, [shown: { content: ReactNode }]>, Record<HideEvent, []> {}
}

// A full-screen modal opens a window above the app's root layers, so each such window carries the
// layers again. What is shown stays in the window that was on top then, and moves down when that closes.
// The app's lock is such a window too. As long as it is open, nothing below it is drawn; then all comes back.

const ROOT = Symbol('root');

export const LayerContext = createContext<symbol>(ROOT);

export const useIsRootLayer = () => useContext(LayerContext) === ROOT;

let openLayers: readonly symbol[] = [ROOT];
let lockLayer: symbol | undefined;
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

/** True for the layers below the open lock. */
const isCovered = (layer: symbol) =>
  lockLayer !== undefined && openLayers.indexOf(layer) < openLayers.indexOf(lockLayer);

export const isLockOpen = () => lockLayer !== undefined;

/** True while the lock hides the window that holds the component. */
export function useIsCovered(): boolean {
  const layer = useContext(LayerContext);
  return useSyncExternalStore(
    subscribe,
    () => isCovered(layer),
    () => false,
  );
}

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

/** Puts the app's lock on top for as long as the component is there. */
export function useLockLayer(): symbol {
  const [layer] = useState(() => Symbol('lock'));
  useLayoutEffect(() => {
    lockLayer = layer;
    setOpenLayers([...openLayers, layer]);
    return () => {
      lockLayer = undefined;
      setOpenLayers(openLayers.filter((other) => other !== layer));
    };
  }, [layer]);
  return layer;
}

interface Shown {
  content: ReactNode;
  layers: readonly symbol[];
}

/** What the root's layers hold, by show event: a window that opens or comes back draws its part of it. */
const current = new Map<string, Shown>();

/** Whether a window or a dialog lies over the screens. */
export const isOverlaid = (): boolean => openLayers.length > 1 || current.has('OverlayShow');

/** The element of the last show event, as long as no hide event came and this layer is to draw it. */
export function useLayerContent(showEvent: ShowEvent, hideEvent: HideEvent): ReactNode {
  const ownLayer = useContext(LayerContext);
  const open = useSyncExternalStore(subscribe, getOpenLayers, getOpenLayers);
  const [shown, setShown] = useState(() => current.get(showEvent));

  useEffect(() => {
    const isRoot = ownLayer === ROOT;
    const show = ({ content }: { content: ReactNode }) => {
      const next = { content, layers: openLayers };
      if (isRoot) current.set(showEvent, next);
      setShown(next);
    };
    const hide = () => {
      if (isRoot) current.delete(showEvent);
      setShown(undefined);
    };
    eventBus.on(showEvent, show);
    eventBus.on(hideEvent, hide);
    return () => {
      eventBus.removeListener(showEvent, show);
      eventBus.removeListener(hideEvent, hide);
      if (isRoot) current.delete(showEvent);
    };
  }, [showEvent, hideEvent, ownLayer]);

  const home = shown?.layers.findLast((layer) => open.includes(layer));
  return home === ownLayer && !isCovered(ownLayer) ? shown?.content : null;
}

import { useEffect, useState } from 'react';
import { Dimensions, StatusBar } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { lazyScreen } from '@/app/navigation/lazyScreen';
import { RootNavigator } from '@/app/navigation/RootNavigator';
import { loadPart } from '@/base/loadPart';
import { NetworkStateContext } from '@/features/Network/NetworkStateContext';
import type { AppStore } from '@/store/configureStore';
import { OverlayContainer, ToastContainer } from '@/ui';
import { AboveSystemButtons } from '@/ui/AboveSystemButtons';
import { GestureRoot } from '@/ui/GestureRoot';

/**
 * A development build shows the kit's components at the address "#gallery", in place of the screens. The
 * variable itself is compared: so the bundler leaves them out of all other builds.
 */
const Main =
  process.env.EXPO_PUBLIC_BUILD_ENV === 'DEVELOPMENT' && globalThis.location?.hash === '#gallery'
    ? lazyScreen(() => import('@/ui/Gallery'), 'Gallery')
    : RootNavigator;

/** A browser tells its metrics only after the first drawing, which would then be an empty one. */
const WITHOUT_INSETS = {
  insets: { top: 0, right: 0, bottom: 0, left: 0 },
  frame: { x: 0, y: 0, ...Dimensions.get('window') },
};

/** In milliseconds: enough for the first screen to be drawn. */
const SERVICES_DELAY = 20;

/** The services show nothing: the first screen doesn't wait for them. */
function Services() {
  const [services, setServices] = useState<typeof import('@/app/start/AppServices')>();
  useEffect(() => {
    const load = () => loadPart(() => import('@/app/start/AppServices')).then(setServices);
    const timer = setTimeout(load, SERVICES_DELAY);
    return () => clearTimeout(timer);
  }, []);
  if (!services) return null;
  return (
    <>
      <services.AppServices />
      <services.TableSyncListeners />
    </>
  );
}

interface Props {
  store: AppStore;
  isStartApp: boolean;
}

/** Everything that lives as long as the tree: a soft restart builds it anew over the same store. */
export function AppTree({ store, isStartApp }: Props) {
  return (
    <GestureRoot style={fill}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics ?? WITHOUT_INSETS}>
        <Provider store={store}>
          <NetworkStateContext>
            <AboveSystemButtons>
              <StatusBar barStyle="dark-content" backgroundColor="rgba(0, 0, 0, 0)" translucent />
              <Main isStartApp={isStartApp} />
              <OverlayContainer />
              <ToastContainer />
              <Services />
            </AboveSystemButtons>
          </NetworkStateContext>
        </Provider>
      </SafeAreaProvider>
    </GestureRoot>
  );
}

const fill = { flex: 1 };

import { useEffect, useState } from 'react';
import { StatusBar, View } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { Provider } from 'react-redux';
import { lazyScreen } from '@/app/navigation/lazyScreen';
import { RootNavigator } from '@/app/navigation/RootNavigator';
import { loadPart } from '@/base/loadPart';
import { NetworkStateContext } from '@/features/Network/NetworkStateContext';
import type { AppStore } from '@/store/configureStore';
import { OverlayContainer, ToastContainer } from '@/ui';

/**
 * A development build shows the kit's components at the address "#gallery", in place of the screens. The
 * variable itself is compared: so the bundler leaves them out of all other builds.
 */
const Main =
  process.env.EXPO_PUBLIC_BUILD_ENV === 'DEVELOPMENT' && globalThis.location?.hash === '#gallery'
    ? lazyScreen(() => import('@/ui/Gallery'), 'Gallery')
    : RootNavigator;

/** The services show nothing: the first screen doesn't wait for them. */
function Services() {
  const [services, setServices] = useState<typeof import('@/app/start/AppServices')>();
  useEffect(() => void loadPart(() => import('@/app/start/AppServices')).then(setServices), []);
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
    <GestureHandlerRootView style={fill}>
      <SafeAreaProvider>
        <Provider store={store}>
          <NetworkStateContext>
            <View style={fill}>
              <StatusBar barStyle="dark-content" backgroundColor="rgba(0, 0, 0, 0)" translucent />
              <Main isStartApp={isStartApp} />
              <OverlayContainer />
              <ToastContainer />
              <Services />
            </View>
          </NetworkStateContext>
        </Provider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

const fill = { flex: 1 };

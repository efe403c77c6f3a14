import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { defaultScreenOptions } from '@/ui/navigation/options';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { LayerContext, useLockLayer } from '@/ui/overlay/layers';
import { ToastContainer } from '@/ui/toast/ToastContainer';
import { ROUTES } from './routes';

const Stack = createStackNavigator();

const options: StackNavigationOptions = {
  gestureDirection: 'horizontal',
  ...defaultScreenOptions,
  headerStyle: {
    ...defaultScreenOptions.headerStyle,
    borderBottomWidth: 0,
    elevation: 0,
    shadowOpacity: 0,
  },
};

/** From the first screen of the lock nothing leads back. */
const firstOptions: StackNavigationOptions = { headerLeft: () => null };

/**
 * The lock screens, at the start or laid over the running app. The kit hides all dialogs and toasts that lie
 * below until the lock is gone.
 */
export function ScreenLockStack({ route }: ScreenProps) {
  const { initialRouteName } = (route?.params ?? {}) as { initialRouteName?: string };
  const layer = useLockLayer();
  return (
    <LayerContext.Provider value={layer}>
      <Stack.Navigator initialRouteName={initialRouteName} screenOptions={options}>
        <Stack.Screen name="DoorGesture" component={ROUTES.DoorGesture} options={firstOptions} />
        <Stack.Screen name="DoorPassword" component={ROUTES.DoorPassword} />
        <Stack.Screen name="DoorTouchID" component={ROUTES.DoorTouchID} options={firstOptions} />
      </Stack.Navigator>
      <ToastContainer />
    </LayerContext.Provider>
  );
}

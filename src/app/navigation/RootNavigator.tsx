/*
 * Mounts the root stack with the identity screens, the app, the lock, the sheets and the modal
 * stacks as siblings, so that the lock and the sheets can lie over everything else. The first
 * route is chosen once from the stored identity and lock setting. After that NavigationService
 * moves the tree through the registered container, and state changes flow back as screen names for
 * analytics and as a signal to run waiting tasks. guardLock is the router hook that keeps the lock
 * in place, while HiddenByLock wraps each route except the lock.
 */
import {
  DefaultTheme,
  NavigationContainer,
  type NavigationContainerRef,
  type ParamListBase,
  type RouteProp,
} from '@react-navigation/native';
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { Platform, View, type ViewStyle } from 'react-native';
import { getEnabledLockScreen } from '@/app/lifecycle/lifecycle';
import { ErrorReporter } from '@/base/errorReporter';
import { addBackListener } from '@/platform/backButton';
import { trackScreenView } from '@/services/analytics/analytics';
import { selectIdentity } from '@/store/wallets/walletSelectors';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { defaultScreenOptions, withNavModalOptions } from '@/ui/navigation/options';
import { useIsCovered } from '@/ui/overlay/layers';
import { color } from '@/ui/style';
import { IdentityStack } from './IdentityStack';
import { guardLock } from './lockGuard';
import { MainStack } from './MainStack';
import { isModalStack, modalStacks } from './modalStacks';
import { NavModalStack } from './NavModalStack';
import { ScreenLockStack } from './ScreenLockStack';
import { TapShield } from './TapShield';

interface Props {
  /** The first tree of this process: only it may open on the lock. */
  isStartApp: boolean;
}

const Stack = createStackNavigator();

const theme = {
  ...DefaultTheme,
  colors: {
    ...DefaultTheme.colors,
    primary: color.main,
    background: color.white,
    card: color.t10,
    text: color.t2,
    border: color.t8,
  },
};

/**
 * A swipe must not remove these: the main stack is the base of the app, the lock may go only by
 * unlocking, and a modal stack holds a whole flow.
 */
const isHeldInPlace = (name: string) =>
  name === 'MainStack' || name === 'ScreenLockStack' || isModalStack(name);

/**
 * These apply to each root route; options given on a screen, such as lockOptions, override them.
 */
const getOptions = ({ route }: { route: RouteProp<ParamListBase> }): StackNavigationOptions => ({
  ...defaultScreenOptions,
  presentation: 'modal',
  gestureDirection: 'horizontal',
  headerShown: false,
  cardStyle: { backgroundColor: 'transparent' },
  // What lies below a transparent card stays to be seen.
  detachPreviousScreen: false,
  gestureEnabled: !isHeldInPlace(route.name),
});

/** The lock covers at once what lies below. */
const lockOptions: StackNavigationOptions = {
  animation: 'none',
  cardStyle: { backgroundColor: color.white },
};

/** Keeps what the lock covers from the keyboard and from screen readers. */
function HiddenByLock({ children }: { children: ReactNode }) {
  // The children stay mounted while covered, so screens keep their state and reappear as they
  // were.
  const isCovered = useIsCovered();
  return (
    <View aria-hidden={isCovered} style={[styles.fill, isCovered && styles.hidden]}>
      {children}
    </View>
  );
}

const styles = {
  fill: { flex: 1 },
  // On phones `aria-hidden` is enough, and lists would lose their place.
  hidden: Platform.select<ViewStyle>({ web: { display: 'none' } }),
};

/**
 * A missing identity comes first, so a lock setting alone never opens the lock. Otherwise the lock
 * needs both a fitting occasion and an enabled lock screen. For example, with a gesture set and
 * isStartApp false, the result is MainStack unless the restart happened while locked.
 */
function chooseInitialRoute(isStartApp: boolean) {
  if (!selectIdentity()?.identifier) return 'IdentityStack';
  const opensLocked = isStartApp || NavigationService.hasRestartedWhileLocked();
  return opensLocked && getEnabledLockScreen() ? 'ScreenLockStack' : 'MainStack';
}

type Container = NavigationContainerRef<ParamListBase>;

/** Registers the container for all code that navigates and for the browser's back button. */
function useContainer() {
  const container = useRef<Container>(null);

  // By the time a layout effect runs the ref is filled, and the service has its container before
  // ordinary effects run. Clearing it on unmount keeps the service from calling a tree that is
  // gone during a restart.
  useLayoutEffect(() => {
    NavigationService.setTopLevelNavigator(container.current);
    return () => NavigationService.setTopLevelNavigator(null);
  }, []);

  // On phones the toolkit does the same by itself.
  useEffect(
    () =>
      addBackListener(() => {
        // False tells the listener's caller that nothing was handled, as on the first screen.
        if (!container.current?.canGoBack()) return false;
        container.current.goBack();
        return true;
      }),
    [],
  );
  return container;
}

/** Tells analytics which screen shows, and lets waiting tasks run once the lock has gone. */
function useScreenChanges() {
  // A ref, since remembering the name must not cause another render.
  const lastName = useRef<string | null>(null);
  const handleReady = () => {
    // The starting name is stored but not reported, so handleChange won't report it until another
    // screen has shown in between.
    lastName.current = NavigationService.getCurrentScreenName();
    NavigationService.execDelayTaskSoon();
  };
  const handleChange = () => {
    const name = NavigationService.getCurrentScreenName();
    // State also changes when only parameters do; the same name is then skipped, along with the
    // delayed tasks.
    if (!name || name === lastName.current) return;
    lastName.current = name;
    // A failed report must not disturb navigation, so its rejection is swallowed.
    trackScreenView(name, name).catch(ErrorReporter.doNothing);
    // Unlocking changes the name, for instance from DoorPassword to About, and this is what sets
    // the waiting calls going.
    NavigationService.execDelayTaskSoon();
  };
  return { handleReady, handleChange };
}

/** The navigators of the whole app. */
export function RootNavigator({ isStartApp }: Props) {
  // The initializer runs once per mount. Later changes of identity or lock setting don't move the
  // user; code has to navigate or restart the tree.
  const [initialRouteName] = useState(() => chooseInitialRoute(isStartApp));
  const { handleReady, handleChange } = useScreenChanges();
  const container = useContainer();

  return (
    <NavigationContainer
      ref={container}
      theme={theme}
      // The browser keeps titles in its history.
      documentTitle={{ enabled: false }}
      onReady={handleReady}
      onStateChange={handleChange}
    >
      <Stack.Navigator
        initialRouteName={initialRouteName}
        screenOptions={getOptions}
        screenLayout={({ route, children }) =>
          route.name === 'ScreenLockStack' ? children : <HiddenByLock>{children}</HiddenByLock>
        }
        UNSTABLE_router={guardLock}
      >
        <Stack.Screen name="IdentityStack" component={IdentityStack} />
        <Stack.Screen name="MainStack" component={MainStack} />
        <Stack.Screen
          name="ScreenLockStack"
          component={ScreenLockStack}
          options={lockOptions}
          initialParams={{ initialRouteName: getEnabledLockScreen() ?? undefined }}
        />
        <Stack.Screen name="NavModalStack" component={NavModalStack} options={withNavModalOptions()} />
        {Object.entries(modalStacks).map(([name, component]) => (
          <Stack.Screen key={name} name={name} component={component} />
        ))}
      </Stack.Navigator>
      <TapShield container={container} />
    </NavigationContainer>
  );
}

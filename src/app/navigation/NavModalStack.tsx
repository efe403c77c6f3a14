/*
 * Turns the SHEETS table into a stack of transparent modal cards inside a sheet frame. Because the
 * cards have no ground, the screen or sheet beneath stays in view.
 */
import {
  CardStyleInterpolators,
  createStackNavigator,
  type StackNavigationOptions,
} from '@react-navigation/stack';
import { SheetStackFrame } from '@/ui/modal/SheetStackFrame';
import { SHEETS, type SheetName } from './sheets';

const Stack = createStackNavigator();

/**
 * Title and header are off so that a sheet draws its whole content itself. The overlay stays on
 * although the shadow is off, which dims what lies below a sheet.
 */
const options: StackNavigationOptions = {
  presentation: 'modal',
  animation: 'slide_from_bottom',
  title: '',
  headerShown: false,
  gestureEnabled: true,
  headerTitleAlign: 'center',
  headerTransparent: true,
  headerStatusBarHeight: 0,
  cardShadowEnabled: false,
  cardOverlayEnabled: true,
  cardStyle: { backgroundColor: 'transparent' },
  cardStyleInterpolator: CardStyleInterpolators.forModalPresentationIOS,
};

/** Holds every half-height sheet; one opened from another lies above it. */
export function NavModalStack() {
  return (
    <SheetStackFrame>
      <Stack.Navigator screenOptions={options}>
        {(Object.keys(SHEETS) as SheetName[]).map((name) => (
          <Stack.Screen key={name} name={name} component={SHEETS[name]} />
        ))}
      </Stack.Navigator>
    </SheetStackFrame>
  );
}

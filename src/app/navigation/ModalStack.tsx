/*
 * Registers every route of the table in a separate stack inside a sheet frame, so a flow can open
 * any screen without touching the history of the main stack. Without a nested target it opens on
 * the first of ROUTE_NAMES.
 */
import { createStackNavigator } from '@react-navigation/stack';
import { SheetStackFrame } from '@/ui/modal/SheetStackFrame';
import { defaultModalOptions } from '@/ui/navigation/options';
import { ROUTE_NAMES, ROUTES } from './routes';

const Stack = createStackNavigator();

/** A stack of its own with every screen of the route table. */
export function ModalStack() {
  return (
    <SheetStackFrame>
      <Stack.Navigator screenOptions={{ presentation: 'modal', ...defaultModalOptions }}>
        {ROUTE_NAMES.map((name) => (
          <Stack.Screen key={name} name={name} component={ROUTES[name]} />
        ))}
      </Stack.Navigator>
    </SheetStackFrame>
  );
}

import { createStackNavigator } from '@react-navigation/stack';
import { defaultModalOptions } from './options';
import { ROUTE_NAMES, ROUTES } from './routes';
import { SeeThrough } from './SeeThrough';

const Stack = createStackNavigator();

/** A stack of its own with every screen of the route table. */
export function ModalStack() {
  return (
    <SeeThrough>
      <Stack.Navigator screenOptions={{ presentation: 'modal', ...defaultModalOptions }}>
        {ROUTE_NAMES.map((name) => (
          <Stack.Screen key={name} name={name} component={ROUTES[name]} />
        ))}
      </Stack.Navigator>
    </SeeThrough>
  );
}

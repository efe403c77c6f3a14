/*
 * Nests two stacks. The outer one holds a single screen, Main, and the inner one holds the tabs
 * with the screens of the route table above them.
 */
import { createStackNavigator, type StackNavigationOptions } from '@react-navigation/stack';
import { defaultScreenOptions, makeCardStyle } from '@/ui/navigation/options';
import { isModalStack } from './modalStacks';
import { ROUTE_NAMES, ROUTES } from './routes';
import { TabNavigator } from './TabNavigator';

const Outer = createStackNavigator();
const Inner = createStackNavigator();

/**
 * The outer stack adds no header of its own, so one isn't drawn above the header of an inner
 * screen.
 */
const outerOptions: StackNavigationOptions = {
  headerShown: false,
  gestureEnabled: false,
  cardShadowEnabled: false,
};

/**
 * Names of modal stacks are left out because RootNavigator registers those beside MainStack. A
 * request for such a name finds no match here and passes up to the root stack. In screenOptions
 * the shared defaults come last and win over makeCardStyle.
 */
function InnerMainStack() {
  return (
    <Inner.Navigator
      initialRouteName="Tabs"
      screenOptions={({ route }) => ({
        ...makeCardStyle(route),
        ...defaultScreenOptions,
      })}
    >
      <Inner.Screen name="Tabs" component={TabNavigator} options={{ headerShown: false }} />
      {ROUTE_NAMES.filter((name) => !isModalStack(name)).map((name) => (
        <Inner.Screen key={name} name={name} component={ROUTES[name]} />
      ))}
    </Inner.Navigator>
  );
}

/** The app of a user with an identity: the tabs and every screen above them. */
export function MainStack() {
  return (
    <Outer.Navigator screenOptions={outerOptions}>
      <Outer.Screen name="Main" component={InnerMainStack} />
    </Outer.Navigator>
  );
}

/*
 * Tests wrapped screens inside a real stack navigator: `start` mounts the tested screen between
 * two plain ones, `open`, `press` and `pressPhoneBack` drive it, and the handlers write to
 * `seen.calls`, whose order is compared. The container also goes to NavigationService, so calls of
 * the service act on the same stack. `seen` and `container` outlive a single test, which is why
 * the lists are emptied before each one.
 */
import {
  NavigationContainer,
  type NavigationContainerRef,
  type ParamListBase,
} from '@react-navigation/native';
import { createStackNavigator } from '@react-navigation/stack';
import { act, render, screen } from '@testing-library/react';
import { Component } from 'react';
import { Text } from 'react-native';
import { Provider } from 'react-redux';
import { createStore } from 'redux';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { openEventBus } from '@/base/eventBus';
import { NavigationService } from './NavigationService';
import {
  connectScreen,
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from './withScreenComponent';

/**
 * Vitest lifts `vi.mock` above the imports, so what its factory uses has to be lifted as well.
 */
const seen = vi.hoisted(() => ({ calls: [] as string[], reports: [] as unknown[][] }));
vi.mock('@/base/errorReporter', () => ({
  ErrorReporter: { captureMessage: (...report: unknown[]) => seen.reports.push(report) },
}));

const record = (call: string) => () => void seen.calls.push(call);

interface Props {
  title?: string;
  owner?: string;
}

function FunctionScreen({ title }: Props) {
  useScreenHandlers({
    onDidFocus: record('focus'),
    onDidBlur: record('blur'),
    onBackHandlerEvent: () => {
      seen.calls.push('hardware back');
      return true;
    },
    help: record('help'),
  });
  return <Text>{`title: ${title}`}</Text>;
}
FunctionScreen.navigationOptions = ({ route }: ScreenProps) => ({
  title: `Header of ${(route?.params as Props | undefined)?.title}`,
});

class ClassScreen extends Component<Props> {
  static navigationOptions = FunctionScreen.navigationOptions;
  onDidFocus = record('focus');
  onDidBlur = record('blur');
  onBackHandlerEvent() {
    seen.calls.push('hardware back');
    return true;
  }
  help() {
    seen.calls.push('help');
  }
  override render() {
    return <Text>{`title: ${this.props.title}`}</Text>;
  }
}

const Connected = ({ title, owner }: Props) => <Text>{`${title} of ${owner}`}</Text>;

const Broken = () => {
  throw new Error('broken');
};

const Stack = createStackNavigator();
let container: NavigationContainerRef<ParamListBase> | null = null;

function start(First: Parameters<typeof withScreenComponent>[0]) {
  const connected = withScreenComponent(First);
  // The store has a title of its own, so a screen connected without a mapper must still show the
  // route's title, not this one.
  const store = createStore(() => ({ owner: 'me', title: 'from the store' }));
  return render(
    <Provider store={store}>
      <NavigationContainer
        ref={(ref) => {
          // React passes null here on unmount, which takes the container from the service too.
          container = ref;
          NavigationService.setTopLevelNavigator(ref);
        }}
      >
        <Stack.Navigator>
          <Stack.Screen name="Home">{() => <Text>home</Text>}</Stack.Screen>
          <Stack.Screen name="First" component={connected} />
          <Stack.Screen name="Second">{() => <Text>second</Text>}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </Provider>,
  );
}

const open = (name: string, params?: object) => act(() => container?.navigate(name, params));
/**
 * Emits as a header button does, with the key of the focused route as the address, so the screen
 * must be open before the press.
 */
const press = (id: string) => {
  const { key } = container?.getCurrentRoute() ?? {};
  return act(() => openEventBus.emit(String(key), id));
};
const pressPhoneBack = () => act(() => window.dispatchEvent(new PopStateEvent('popstate')));
const current = () => container?.getCurrentRoute()?.name;

beforeEach(() => {
  vi.useFakeTimers();
  seen.calls.length = 0;
  seen.reports.length = 0;
});
afterEach(() => vi.useRealTimers());

describe.each([
  ['a function', FunctionScreen],
  ['a class', ClassScreen],
  ['a connected class', connectScreen()(ClassScreen)],
])('%s as screen', (_, Screen) => {
  it('gets its parameters, header, focus and header buttons', () => {
    start(Screen);
    open('First', { title: 'mine' });
    expect(screen.getByText('title: mine')).toBeTruthy();
    expect(screen.getByText('Header of mine')).toBeTruthy();

    press('help');
    press('unknown');
    open('Second');
    open('Home');
    // The unknown id adds nothing, and going on from Second to Home adds no second blur, since
    // First had lost the focus already.
    expect(seen.calls).toEqual(['focus', 'help', 'blur']);
  });

  // Of three presses only the first is logged: the second comes while Second is on top, the third
  // after the unmount. Going back in between gives the focus again, hence the second "focus".
  it('takes the back button only while it is focused, and never once it is gone', () => {
    const { unmount } = start(Screen);
    open('First');
    pressPhoneBack();
    open('Second');
    pressPhoneBack();
    act(() => container?.goBack());
    unmount();
    pressPhoneBack();
    expect(seen.calls).toEqual(['focus', 'hardware back', 'blur', 'focus']);
  });
});

it('goes back on the header button "back" of a screen without such a handler', () => {
  start(FunctionScreen);
  open('First');
  press('back');
  expect(current()).toBe('Home');
});

it('shows a text in place of a screen that fails, which any header button leaves', () => {
  // React logs errors thrown while rendering, which would clutter the test output.
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  start(Broken);
  open('First');
  expect(screen.getByText(/unexpected_error/)).toBeTruthy();
  expect(seen.reports[0]?.[0]).toBe('componentDidCatch  Broken: Error: broken');
  // The failed screen never registered a handler for "help", yet the press has to lead back to
  // Home.
  press('help');
  expect(current()).toBe('Home');
  log.mockRestore();
});

it('runs delayed tasks soon after a screen has gained the focus', () => {
  start(FunctionScreen);
  NavigationService.addDelayTask(record('delayed'));
  open('First');
  // The queue runs 100 ms after the focus, so at 99 ms the task must still wait.
  act(() => vi.advanceTimersByTime(99));
  expect(seen.calls).toEqual(['focus']);
  act(() => vi.advanceTimersByTime(1));
  expect(seen.calls).toEqual(['focus', 'delayed']);
});

// The route's title "mine" passes through the mapper and becomes "mine mapped". The owner exists
// three times: "the route" loses to the store's "me", and that to "the action".
it('connects a screen: the mapper reads route parameters, the store wins over them and actions over both', () => {
  const mapState = (state: object, { title }: Props) => ({
    title: `${title} mapped`,
    owner: (state as Props).owner,
  });
  start(connectScreen(mapState as never, () => ({ owner: 'the action' }))(Connected));
  open('First', { title: 'mine', owner: 'the route' });
  expect(screen.getByText('mine mapped of the action')).toBeTruthy();
});

import type { NavigationProp, ParamListBase, RouteProp } from '@react-navigation/native';
import {
  Component,
  type ComponentType,
  createContext,
  type ErrorInfo,
  type FunctionComponent,
  type ReactNode,
  type RefObject,
  useContext,
  useEffect,
  useLayoutEffect,
  useRef,
} from 'react';
import { View } from 'react-native';
import { connect } from 'react-redux';
import { ErrorReporter } from '@/base/errorReporter';
import { openEventBus } from '@/base/eventBus';
import { t } from '@/i18n/translate';
import { addBackListener } from '@/platform/backButton';
import type { RootState, StoreDispatch } from '@/store/state';
import { NavigationService } from './NavigationService';
import { ScreenMessage } from './ScreenMessage';

export type ScreenNavigation = NavigationProp<ParamListBase>;
export type ScreenRoute = RouteProp<ParamListBase>;

/** What the navigator gives to every screen. */
export interface ScreenProps {
  navigation?: ScreenNavigation;
  route?: ScreenRoute;
}

export interface ScreenEvent {
  type: 'focus' | 'blur';
  target?: string;
}

/** A screen's own handlers; beside those named here, one for each id of its header buttons. */
export interface ScreenHandlers {
  onDidFocus?: (event: ScreenEvent) => unknown;
  onDidBlur?: (event: ScreenEvent) => unknown;
  /** The phone's back button, while the screen is focused; true has handled the press. */
  onBackHandlerEvent?: () => boolean | undefined;
  [buttonId: string]: ((event: ScreenEvent) => unknown) | (() => unknown) | undefined;
}

export type NavigationOptions = object | ((place: Required<ScreenProps>) => object);

type ScreenComponentType<Props> = ComponentType<Props> & { navigationOptions?: NavigationOptions };

/** As a component a screen takes all parameters as optional, its route doesn't. */
export interface ScreenWithParams<Params> extends FunctionComponent<ScreenProps & Partial<Params>> {
  /** For the compiler alone. */
  routeParams?: Params;
}

type Params<Props> = Props extends unknown ? Omit<Props, keyof ScreenProps> : never;

type HandlerSets = Map<symbol, ScreenHandlers>;

const HandlersContext = createContext<HandlerSets | null>(null);

/** Hands a screen's handlers to its wrapper; several components of one screen may do so, each for other names. */
export function useScreenHandlers(handlers: ScreenHandlers): void {
  const sets = useContext(HandlersContext);
  const id = useRef(Symbol('handlers')).current;
  useLayoutEffect(() => {
    sets?.set(id, handlers);
  });
  useLayoutEffect(() => () => void sets?.delete(id), [sets, id]);
}

/** The properties with the route's parameters over them. */
export function liftNavigationParamsToTopProps<Props extends object>(props: Props): Props {
  const { route } = props as ScreenProps;
  return route ? { ...props, ...route.params } : props;
}

type MapState = (state: RootState, props: never) => object;
type MapDispatch = object | ((dispatch: StoreDispatch, props: never) => object);

/** Connects a screen to the store; the mapper reads the route's parameters as properties. */
export function connectScreen(
  mapState?: MapState | null,
  mapDispatch?: MapDispatch | null,
  _merge?: unknown,
  options?: object,
) {
  const connector = connect(
    (state: RootState, props: object) =>
      mapState?.(state, liftNavigationParamsToTopProps(props) as never) ?? {},
    mapDispatch as object,
    (fromState: object, fromDispatch: object, props: object) => ({
      ...liftNavigationParamsToTopProps(props),
      ...fromState,
      ...fromDispatch,
    }),
    { forwardRef: true, ...options },
  );
  return <Props extends object>(Screen: ScreenComponentType<Props>): ScreenComponentType<Partial<Props>> =>
    connector(Screen as ComponentType<object>) as ScreenComponentType<Partial<Props>>;
}

interface BoundaryProps {
  screenName: string;
  onError: () => void;
  children: ReactNode;
}

class ErrorBoundary extends Component<BoundaryProps, { hasError: boolean }> {
  override state = { hasError: false };

  static getDerivedStateFromError() {
    return { hasError: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo) {
    this.props.onError();
    ErrorReporter.captureMessage(`componentDidCatch  ${this.props.screenName}: ${error}`, {
      extras: { componentStack },
    });
  }

  override render() {
    return this.state.hasError ? (
      <ScreenMessage text={t('unexpected_error_occurred')} />
    ) : (
      this.props.children
    );
  }
}

interface HeaderProps extends ScreenProps {
  options: NavigationOptions;
}

/**
 * Applies a screen's options once, and again when a link gives the open screen other parameters: in between
 * the screen itself may change its header.
 */
function Header(props: HeaderProps) {
  const latest = useRef(props);
  latest.current = props;
  const params = props.route?.params;
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useLayoutEffect(() => {
    const { options, navigation, route } = latest.current;
    if (!navigation || !route) return;
    navigation.setOptions(typeof options === 'function' ? options({ navigation, route }) : options);
  }, [params]);
  return null;
}

type FindHandler = (name: string) => ((event?: ScreenEvent) => unknown) | undefined;

/** Connects the route's focus with the screen's handlers and the phone's back button. */
function useFocusHandlers({ navigation, route }: ScreenProps, find: FindHandler) {
  const target = route?.key;
  useEffect(() => {
    if (!navigation) return;
    let stopBack: (() => void) | undefined;

    const handleBlur = () => {
      if (!stopBack) return;
      stopBack();
      stopBack = undefined;
      find('onDidBlur')?.({ type: 'blur', target });
    };
    const handleFocus = () => {
      if (stopBack) return;
      stopBack = addBackListener(() => find('onBackHandlerEvent')?.() === true);
      find('onDidFocus')?.({ type: 'focus', target });
      NavigationService.execDelayTaskSoon();
    };

    const stops = [navigation.addListener('focus', handleFocus), navigation.addListener('blur', handleBlur)];
    // A screen that was loaded late has missed the event of its first focus.
    if (navigation.isFocused()) handleFocus();
    return () => {
      for (const stop of stops) stop();
      stopBack?.();
    };
  }, [navigation, target, find]);
}

const isClass = (Screen: object) =>
  Boolean((Screen as { prototype?: { isReactComponent?: unknown } }).prototype?.isReactComponent);

/**
 * Gives a screen its contract with the navigator: route parameters as properties, its `navigationOptions`
 * as header, header buttons, focus, blur and the back button as handlers, and a text in its place when it
 * fails to render. A class implements the handlers as methods, a function passes them to `useScreenHandlers`.
 */
export function withScreenComponent<Props extends object>(
  Screen: ScreenComponentType<Props>,
): ScreenWithParams<Params<Props>> {
  const name = Screen.displayName || Screen.name || 'ScreenComponent';
  // Connected screens are objects, which hand the reference on to the class.
  const takesRef = typeof Screen !== 'function' || isClass(Screen);
  const Content = Screen as ComponentType<object & { ref?: RefObject<unknown> }>;

  function ScreenComponent(props: ScreenProps & Partial<Omit<Props, keyof ScreenProps>>) {
    const { navigation, route } = props;
    const instance = useRef<ScreenHandlers | null>(null);
    const sets = useRef<HandlerSets>(new Map()).current;
    const hasError = useRef(false);

    const find = useRef<FindHandler>((id) => {
      const owner = [instance.current, ...sets.values()].find(
        (handlers) => typeof handlers?.[id] === 'function',
      );
      return owner ? (event) => (owner[id] as (event?: ScreenEvent) => unknown)(event) : undefined;
    }).current;

    const key = route?.key;
    useEffect(() => {
      if (!key) return;
      const handlePress = (id: string) => {
        if (hasError.current) return NavigationService.back();
        const handler = find(id);
        if (handler) handler();
        else if (id === 'back') navigation?.goBack();
      };
      openEventBus.on(key, handlePress);
      return () => void openEventBus.removeAllListeners(key);
    }, [key, navigation, find]);

    useFocusHandlers({ navigation, route }, find);

    return (
      <ErrorBoundary
        screenName={name}
        onError={() => {
          hasError.current = true;
        }}
      >
        {Screen.navigationOptions && (
          <Header options={Screen.navigationOptions} navigation={navigation} route={route} />
        )}
        <HandlersContext.Provider value={sets}>
          <View style={fill}>
            <Content {...liftNavigationParamsToTopProps(props)} {...(takesRef && { ref: instance })} />
          </View>
        </HandlersContext.Provider>
      </ErrorBoundary>
    );
  }

  ScreenComponent.displayName = name;
  return ScreenComponent;
}

const fill = { flex: 1 } as const;

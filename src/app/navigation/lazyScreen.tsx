import { type ComponentType, type FunctionComponent, useEffect, useState } from 'react';
import { View } from 'react-native';
import { ErrorReporter } from '@/base/errorReporter';
import { messageOf } from '@/base/text';
import { t } from '@/i18n/translate';
import { Button } from '@/ui/buttons/Button';
import { Loading } from '@/ui/buttons/Loading';
import { ScreenMessage } from '@/ui/navigation/ScreenMessage';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';
import { color, StyleSheet } from '@/ui/style';

export type RouteComponent = ComponentType<ScreenProps>;

export interface LazyScreen<Screen> extends FunctionComponent<ScreenProps> {
  /** For the compiler alone. */
  screen?: Screen;
}

interface Loader {
  Screen?: RouteComponent;
  load: () => Promise<void>;
}

const loaders = new WeakMap<RouteComponent, Loader>();

/**
 * A screen whose module is loaded when it is first opened: `lazyScreen(() => import('@/...'), 'Setting')`.
 * A load that fails (in the browser, without a connection) can be tried again.
 */
export function lazyScreen<Name extends string, Module extends Record<Name, ComponentType<never>>>(
  importModule: () => Promise<Module>,
  name: Name,
): LazyScreen<Module[Name]> {
  const loader: Loader = {
    load: async () => {
      loader.Screen ??= (await importModule())[name] as RouteComponent;
    },
  };
  const screen: RouteComponent = (props) => <LazyScreen loader={loader} {...props} />;
  loaders.set(screen, loader);
  return screen;
}

/** Loads the module of a screen before it is opened. */
export const loadScreen = async (screen: RouteComponent): Promise<void> => loaders.get(screen)?.load();

/** Most screens come before anyone looks for them; a mark that flashes up would only disturb. */
const PATIENCE = 500;

function SlowLoading() {
  const [isSlow, setIsSlow] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsSlow(true), PATIENCE);
    return () => clearTimeout(timer);
  }, []);
  return isSlow ? <Loading size="large" accessibilityLabel={t('loading')} style={styles.loading} /> : null;
}

function LazyScreen({ loader, ...props }: ScreenProps & { loader: Loader }) {
  const { Screen } = loader;
  const [failure, setFailure] = useState<string>();
  const [, setIsLoaded] = useState(false);

  const load = () => {
    setFailure(undefined);
    loader.load().then(
      () => setIsLoaded(true),
      (error) => {
        ErrorReporter.captureException(error);
        // The name that the bundler gives to scripts which don't come; its text lists addresses.
        const isOffline = (error as Error).name === 'AsyncRequireError';
        setFailure(isOffline ? t('network_error') : messageOf(error));
      },
    );
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: a screen is loaded once
  useEffect(() => {
    if (!loader.Screen) load();
  }, [loader]);

  if (Screen) return <Screen {...props} />;
  if (failure === undefined) return <SlowLoading />;
  const { navigation } = props;
  return (
    <View style={styles.page}>
      <ScreenMessage text={failure || t('unexpected_error_occurred')} />
      <View style={styles.buttons}>
        <Button title={t('retry')} onPress={load} />
        {navigation?.canGoBack() ? (
          <Button type="ghost" title={t('close')} onPress={() => navigation.goBack()} />
        ) : null}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: color.white },
  buttons: { gap: 12, padding: 24 },
  loading: { flex: 1 },
});

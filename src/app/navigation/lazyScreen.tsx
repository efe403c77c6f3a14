import { type ComponentType, useEffect, useState } from 'react';
import { ErrorReporter } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { ScreenMessage } from '@/ui/navigation/ScreenMessage';
import type { ScreenProps } from '@/ui/navigation/withScreenComponent';

export type RouteComponent = ComponentType<ScreenProps>;

interface Loader {
  Screen?: RouteComponent;
  load: () => Promise<void>;
}

/**
 * A screen whose module is loaded when it is first opened: `lazyScreen(() => import('@/...'), 'Setting')`.
 * A load that fails (in the browser, without a connection) is tried again the next time.
 */
export function lazyScreen<Name extends string>(
  importModule: () => Promise<Record<Name, ComponentType<never>>>,
  name: Name,
): RouteComponent {
  const loader: Loader = {
    load: async () => {
      loader.Screen = (await importModule())[name] as RouteComponent;
    },
  };
  return (props) => <LazyScreen loader={loader} {...props} />;
}

function LazyScreen({ loader, ...props }: ScreenProps & { loader: Loader }) {
  const { Screen } = loader;
  const [hasFailed, setHasFailed] = useState(false);
  const [, setIsLoaded] = useState(false);

  useEffect(() => {
    if (loader.Screen) return;
    loader.load().then(
      () => setIsLoaded(true),
      (error) => {
        ErrorReporter.captureException(error);
        setHasFailed(true);
      },
    );
  }, [loader]);

  if (Screen) return <Screen {...props} />;
  return hasFailed ? <ScreenMessage text={t('unexpected_error_occurred')} /> : null;
}

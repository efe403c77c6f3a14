import { type ReactNode, type Ref, useEffect, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { Platform, type StyleProp, View, type ViewStyle } from 'react-native';
import { captureMessage } from '@/base/errorReporter';
import { toScriptSource } from '@/base/scriptSource';
import { t } from '@/i18n/translate';
import { WebView } from '@/platform/webView';
import type { WebViewHandle, WebViewProps } from '@/platform/webViewTypes';
import { LottieLoading } from '@/ui/buttons/LottieLoading';
import { Placeholder } from '@/ui/elements/Placeholder';
import { size } from '@/ui/style';
import { loadPageServices, type PageServices } from './pageServices';
import {
  InvokeMethod,
  makeFragmentsInjectBeforeLoadProps,
  pipeToFragmentsEvent,
  readFragmentMessage,
} from './protocol';

export interface RemoteFragmentsHandle {
  /** Posts an event of the given name into the page. */
  dispatch: (eventName: string, value: unknown) => void;
}

type Events = Pick<WebViewProps, 'onScroll' | 'onLoad' | 'onLoadEnd' | 'onError' | 'onHttpError'>;

export interface RemoteFragmentsProps extends Events {
  ref?: Ref<RemoteFragmentsHandle>;
  uri: string;
  /** The page finds it in `velmoraFragments` and hears of later values. */
  data?: unknown;
  style?: StyleProp<ViewStyle>;
  placeholder?: ReactNode;
  placeholderStyle?: StyleProp<ViewStyle>;
  placeholderBoxStyle?: StyleProp<ViewStyle>;
  startInLoadingState?: boolean;
  /** A click that the page reports. */
  onPress?: (context: unknown) => void;
  /** The page's window has loaded. */
  onInjectLoad?: () => void;
  /** Handlers that the page may call by name. */
  [handler: string]: unknown;
}

/** Stands in for the DApp browser's screen. */
export const simulatesDAppMethods = { onNavigationStateChange() {} };

// The toolkit posts its messages to the document on Android and to the window elsewhere.
const EVENT_TARGET = Platform.OS === 'android' ? 'document' : 'window';

function originOf(url: string): string | undefined {
  try {
    return new URL(url).origin;
  } catch {
    return undefined;
  }
}

/** What must be there before the page loads; undefined until then. */
function usePageServices() {
  const [loaded, setLoaded] = useState<Awaited<ReturnType<typeof loadPageServices>>>();
  useEffect(() => {
    void loadPageServices().then(setLoaded);
  }, []);
  return loaded;
}

/** Shows a page of the fragments host that draws a piece of a screen. */
export function RemoteFragments({
  ref,
  uri,
  data,
  style,
  placeholder,
  placeholderStyle,
  placeholderBoxStyle,
  startInLoadingState = true,
  onPress,
  onScroll,
  onLoad,
  onLoadEnd,
  onError,
  onInjectLoad,
  onHttpError,
  ...handlers
}: RemoteFragmentsProps) {
  const webView = useRef<WebViewHandle>(null);
  const manager = useRef<InstanceType<PageServices['DAppMessageManager']>>(undefined);
  const [loadedUri, setLoadedUri] = useState<string>();
  const { services, headers } = usePageServices() ?? {};
  const source = useMemo(() => headers && { uri, headers }, [uri, headers]);

  useEffect(() => {
    if (!services) return;
    const page = {
      unmounted: false,
      injectJavaScript: (script: string) => webView.current?.injectJavaScript(script),
    };
    manager.current = new services.DAppMessageManager(simulatesDAppMethods, page);
    return () => {
      page.unmounted = true;
    };
  }, [services]);

  const dispatch = (eventName: string, value: unknown) => {
    const event = toScriptSource(pipeToFragmentsEvent(value, eventName));
    webView.current?.injectJavaScript(
      `${EVENT_TARGET}.dispatchEvent(new MessageEvent('message',{data:${event}}));true;`,
    );
  };
  useImperativeHandle(ref, () => ({ dispatch }));

  const heldData = useRef(data);
  useEffect(() => {
    if (heldData.current === data) return;
    heldData.current = data;
    dispatch('onUpdate', data);
  });

  const handleMessage = (text: string) => {
    const message = readFragmentMessage(text);
    if (!message) return manager.current?.handleAPICall(text);
    const { type, invokeBy, context } = message;
    switch (invokeBy) {
      case InvokeMethod.AUTO:
        return type === 'click' ? onPress?.(context) : undefined;
      case InvokeMethod.DIRECTLY: {
        const handler = Object.hasOwn(handlers, type) ? handlers[type] : undefined;
        return typeof handler === 'function' ? handler(context) : undefined;
      }
      case InvokeMethod.BY_DAPP_MESSAGE_MANAGER:
        return typeof context === 'string' ? manager.current?.handleAPICall(context) : undefined;
      default:
        return onInjectLoad?.();
    }
  };

  return (
    <View style={styles.container}>
      {source && (
        <WebView
          {...makeFragmentsInjectBeforeLoadProps(data, services)}
          ref={webView}
          source={source}
          originWhitelist={['*']}
          containerStyle={styles.container}
          style={[styles.page, style]}
          mixedContentMode="compatibility"
          dataDetectorTypes="none"
          scalesPageToFit
          automaticallyAdjustContentInsets
          geolocationEnabled
          onMessage={({ nativeEvent }) => {
            // The view may show, or frame, pages of others.
            if (!nativeEvent.data || originOf(nativeEvent.url) !== originOf(uri)) return;
            try {
              handleMessage(nativeEvent.data);
            } catch {
              // A page must not be able to break the screen around it.
            }
          }}
          onScroll={onScroll}
          onLoad={onLoad}
          onLoadEnd={(event) => {
            setLoadedUri(uri);
            // Android may give the page its data after the page's own scripts.
            if (Platform.OS === 'android' && data) dispatch('onUpdate', data);
            onLoadEnd?.(event);
          }}
          onError={(event) => {
            captureMessage(JSON.stringify(event.nativeEvent), {
              tags: { dappDomain: 'RemoteFragments' },
              extras: { type: 'RemoteFragmentsError', uri },
            });
            onError?.(event);
          }}
          onHttpError={onHttpError}
          renderError={() => (
            <Placeholder
              type="NoConnection"
              titles={[t('loading_failed')]}
              containerStyle={[size.absoluteFillObject, { paddingBottom: 0 }]}
            />
          )}
        />
      )}
      {startInLoadingState && loadedUri !== uri ? (
        <View style={[styles.placeholder, placeholderBoxStyle]}>
          {placeholder ?? <LottieLoading style={placeholderStyle} />}
        </View>
      ) : null}
    </View>
  );
}

const styles = {
  container: { flex: 1, backgroundColor: 'transparent' },
  page: { backgroundColor: 'transparent' },
  placeholder: {
    ...size.absoluteFillObject,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: 'transparent',
  },
} as const;

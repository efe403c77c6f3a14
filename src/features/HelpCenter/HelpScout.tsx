/*
 * Shows a small page of its own HTML, holding one translated line, in a web view below a coloured
 * header. The HTML is put together on the device from the translation and a theme colour, so no
 * address has to be loaded for it. The size and the background come from the params or their
 * defaults, and a close button in the header leads back.
 */
import { View } from 'react-native';
import { doNothing } from '@/base/errorReporter';
import { t } from '@/i18n/translate';
import { WebView } from '@/platform/webView';
import { renderHeaderButtons } from '@/ui/navigation/headerButtons';
import { NavigationService } from '@/ui/navigation/NavigationService';
import {
  type ScreenProps,
  useScreenHandlers,
  withScreenComponent,
} from '@/ui/navigation/withScreenComponent';
import { color, icon } from '@/ui/style';

const BAND = '#5F55A5';

interface Params {
  height?: number;
  width?: number;
  backgroundColor?: string;
}

/**
 * Being a function, it translates the text at each render and not once when the module loads. The
 * body is transparent, as is the web view, so the screen's backgroundColor shows through both.
 */
const makePage = () => `<!doctype html>
<html>
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <style>
      body { margin: 0; padding: 32px 24px; background: transparent; color: ${color.t2};
        font: 500 20px/1.4 -apple-system, system-ui, sans-serif; text-align: center }
    </style>
  </head>
  <body>${t('what_can_I_do_for_u')}</body>
</html>`;

/**
 * With these two the outer view takes touches that no deeper view has claimed, and refuses when
 * another view asks to take over the touch.
 */
const claimTouch = () => true;
const keepTouch = () => false;

function HelpScoutScreen({ height = 200, width, backgroundColor = color.t10 }: Params) {
  // The key must equal the id of the header button below, since the press is matched to its
  // handler by that name.
  useScreenHandlers({ close: () => NavigationService.back() });
  return (
    <View
      onStartShouldSetResponder={claimTouch}
      onResponderTerminationRequest={keepTouch}
      style={{ flex: 1, backgroundColor }}
    >
      <View style={{ width: width ?? '100%', height }}>
        <WebView
          source={{ html: makePage() }}
          originWhitelist={['*']}
          dataDetectorTypes="none"
          scalesPageToFit
          scrollEnabled={false}
          bounces={false}
          androidLayerType="software"
          onError={doNothing}
          style={{ backgroundColor: 'transparent' }}
        />
      </View>
    </View>
  );
}

HelpScoutScreen.displayName = 'HelpScout';
HelpScoutScreen.navigationOptions = ({ route }: Required<ScreenProps>) => ({
  title: '',
  // Takes away the standard back button, which leaves the close button as the header's one way
  // out.
  headerLeft: () => null,
  headerRight: () => renderHeaderButtons(route, { id: 'close', icon: icon.listClose, label: t('close') }),
  headerStyle: { backgroundColor: BAND, borderBottomWidth: 0, elevation: 0 },
  headerShadowVisible: false,
});

/** A help page that the app carries with it. */
export const HelpScout = withScreenComponent(HelpScoutScreen);

import { View } from 'react-native';
import { t } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { WebView } from '@/platform/webView';
import { showAlert } from '@/ui/dialog/showAlert';
import { color, StyleSheet } from '@/ui/style';

/** The log comes from the backend: it may show text and pictures, and nothing in it runs or loads other pages. */
const makePage = (body: string) => `<!doctype html>
<html>
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="default-src 'none'; img-src https: data:; style-src 'unsafe-inline'">
<meta name="viewport" content="width=device-width, initial-scale=1, maximum-scale=1, user-scalable=no">
<style>
body { margin: 0; padding: 12px; background: rgb(250, 251, 252); color: ${color.t4}; overflow-wrap: anywhere;
  font: 14px/1.6 -apple-system, Roboto, system-ui, sans-serif }
code, pre { font-family: Menlo, Consolas, monospace; white-space: pre-wrap }
body > :first-child { margin-top: 0 }
a { color: ${color.blueText} }
img { max-width: 100% }
</style>
</head>
<body>${body}</body>
</html>`;

/** A page can follow its links by itself: what leaves the app is the user's choice. */
const askToOpen = (url: string) =>
  showAlert(null, url, [
    { text: t('cancel'), style: 'cancel' },
    {
      text: t('continue_to_visit'),
      onPress: () =>
        void openUrl(url).catch(() => {
          // The popup stays as it is.
        }),
    },
  ]);

/** What a version brings; a link in it opens in the system's browser. */
export const ChangeLog = ({ body }: { body: string }) => (
  <View style={styles.page}>
    <WebView
      source={{ html: makePage(body) }}
      originWhitelist={['*']}
      javaScriptEnabled={false}
      dataDetectorTypes="none"
      onShouldStartLoadWithRequest={({ url }) => {
        if (!/^https?:/i.test(url)) return url === 'about:blank';
        askToOpen(url);
        return false;
      }}
    />
  </View>
);

const styles = StyleSheet.create({ page: { height: 247, borderRadius: 8, overflow: 'hidden' } });

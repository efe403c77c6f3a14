import { getSupportHost } from '@/services/http/hosts';
import { color } from '@/ui/style';

/** A whole page that shows an article at the width of the device; its links begin at the help centre. */
export const parseAutoFitHtmlContent = (body: string): string => `<!doctype html>
<html>
  <head>
    <base href="${getSupportHost()}/" />
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <style>
      html, body { margin: 0; padding: 0; height: auto }
      body { padding: 0 20px; overflow: hidden; overflow-wrap: anywhere;
        font: 15px/1.6 -apple-system, system-ui, sans-serif; color: ${color.t2} }
      img, video, iframe, table { max-width: 100% }
      img, video { height: auto }
      pre { white-space: pre-wrap }
      a { color: ${color.main} }
    </style>
  </head>
  <body>${body}</body>
</html>`;

/** Runs in the loaded page. */
export const TELL_HEIGHT = 'window.ReactNativeWebView.postMessage(String(document.body.scrollHeight)); true;';

/** The height that a page's message tells; nothing for any other message. */
export function readHeight(message: string): number | undefined {
  const height = /^\d+(\.\d+)?$/.test(message) ? Number(message) : 0;
  return height > 0 && Number.isFinite(height) ? height : undefined;
}

import { WEB_FONT } from '@/platform/webFont';
import type { MakeService } from './service';
import { website } from './sites';

/** What the app hands over later comes to the document on Android, to the window elsewhere. */
const HEAR_UPDATES = `for (const target of [window, document])
        target.addEventListener('message', ({ data }) => {
          if (typeof data !== 'string') return
          const event = JSON.parse(data)
          if (event.type === 'onUpdate') draw(event.data)
        })`;

/** Draws the collections that the app hands over, and reports a tap on an item. */
const NFT_PAGE = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>NFTs</title>
    <style>
      body { font: 15px/1.4 ${WEB_FONT}; margin: 0; padding: 4px 15px 24px; color: #191c1e }
      h2 { font-size: 15px; font-weight: 500; margin: 16px 0 10px }
      section { display: grid; grid-template-columns: 1fr 1fr; gap: 12px }
      button { padding: 0 0 10px; border: 0; border-radius: 12px; overflow: hidden; background: #f2f4f5; font: inherit; text-align: left }
      img { display: block; width: 100%; aspect-ratio: 1; object-fit: cover; background: #e6e8eb }
      span { display: block; padding: 8px 10px 0; font-size: 13px }
    </style>
  </head>
  <body>
    <script>
      const make = (tag, fields) => Object.assign(document.createElement(tag), fields)
      const report = (context) =>
        window.ReactNativeWebView.postMessage(JSON.stringify({ type: 'click', invokeBy: 'AUTO', context }))
      const draw = (contracts) =>
        document.body.replaceChildren(
          ...(contracts || []).flatMap(({ name, nfts }) => {
            const items = make('section')
            items.append(
              ...nfts.map((nft) => {
                const item = make('button', { onclick: () => report(nft) })
                item.append(make('img', { src: nft.contentUri, alt: '' }), make('span', { textContent: nft.name }))
                return item
              }),
            )
            return [make('h2', { textContent: name }), items]
          }),
        )
      draw(window.velmoraFragments)
      ${HEAR_UPDATES}
    </script>
  </body>
</html>`;

/** Shows a collectible's picture, and tells the app of it only once there is something to see. */
const PICTURE_PAGE = `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>NFT</title>
    <style>
      html, body { height: 100%; margin: 0; overflow: hidden }
      img { display: block; width: 100%; height: 100%; object-fit: contain }
    </style>
  </head>
  <body>
    <script>
      const MAX_PIXELS = 4096 * 4096
      const tell = (type, invokeBy) =>
        window.ReactNativeWebView.postMessage(JSON.stringify({ type, invokeBy, context: {} }))
      const picture = new Image()
      picture.alt = ''
      picture.onload = () => {
        if (picture.naturalWidth * picture.naturalHeight > MAX_PIXELS) return
        document.body.replaceChildren(picture)
        tell('onSourceLoaded', 'DIRECTLY')
      }
      const draw = (data) => {
        const uri = String(data?.nft?.contentUri || '')
        if (/^https?:/i.test(uri)) picture.src = uri
      }
      draw(window.velmoraFragments)
      ${HEAR_UPDATES}
      document.documentElement.onclick = () => tell('click', 'AUTO')
    </script>
  </body>
</html>`;

const pages: Record<string, string> = {
  '/nfts/': NFT_PAGE,
  '/nft-viewer/': PICTURE_PAGE,
  '/nft-fullview/': PICTURE_PAGE,
  '/nft-transfer-thumbnail/': PICTURE_PAGE,
};

/** The pages that draw pieces of the app's screens. */
export const fragments: MakeService = (context) => ({
  isPublic: true,
  get: (path, query) => pages[path] ?? website('Fragments')(context).get?.(path, query),
});

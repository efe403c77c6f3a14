/*
 * Serves web pages, and the feature toggles as JSON. The services return text for a page and an
 * object for JSON, and a path without an answer of its own gets a page that names the site. All of
 * them are public, because a browser loads a page without the app's login or headers.
 */
import { accounts } from '../ethereum/chains';
import type { MakeService } from './service';

/**
 * Puts both texts into the markup as they are, so they have to be valid HTML; the body may bring
 * its own script.
 */
const page = (title: string, body: string) => `<!doctype html>
<html lang="en">
  <head>
    <meta charset="utf-8" />
    <meta name="viewport" content="width=device-width, initial-scale=1" />
    <title>${title}</title>
    <style>
      body { font: 16px/1.5 system-ui, sans-serif; margin: 24px; color: #1b2a38 }
      button { display: block; width: 100%; margin: 12px 0; padding: 12px; font: inherit }
      pre { white-space: pre-wrap; overflow-wrap: anywhere }
    </style>
  </head>
  <body><h1>${title}</h1>${body}</body>
</html>`;

/**
 * Shared by all the toggles below, so a change here switches every one of them.
 */
const enabled = { disabled: false };

/** The places where the app asks whether a feature may run. */
const featureToggles = {
  AssetsTab: {
    TxDetailScreen: {
      AssetExchangeEntryModal: { QuandrelEntry: enabled, OTCEntry: enabled },
      TransferEthereum: { GasStationTip: enabled },
    },
    Ethereum2: { AssetCard: { StakingButton: enabled } },
    ZKSync: { ZKHistory: { MarketDetailButton: enabled } },
  },
  MarketTab: { Trade: enabled, Quotation: enabled },
};

const describe = (name: string) => page(name, '<p>Builds for staging and production show the real page.</p>');

/** A website of the maker: each of its addresses shows a page that names the site. */
export const website =
  (name: string): MakeService =>
  () => ({ isPublic: true, get: () => describe(name) });

/** The app's own website. */
export const sites: MakeService = () => ({
  isPublic: true,
  get: (path) => (path === '/v1/wallet/feature_toggles' ? featureToggles : describe('Velmora')),
});

/**
 * `call` asks for the accounts first, even to sign or send, so those buttons don't depend on
 * Connect, and `toParams` gets the address to fill in. Without `toParams` the address itself is
 * shown. Errors appear in the same element as results.
 */
const PROVIDER_TEST = `
<button onclick="call('eth_requestAccounts')">Connect</button>
<button onclick="call('personal_sign', account => ['0x48656c6c6f', account])">Sign "Hello"</button>
<button onclick="call('eth_sendTransaction', from => [{ from, to: '${accounts[1]?.address}', value: '0x1' }])">Send 1 wei</button>
<pre id="answer"></pre>
<script>
  async function call(method, toParams) {
    const answer = document.getElementById('answer')
    try {
      const [account] = await ethereum.request({ method: 'eth_requestAccounts' })
      const result = toParams ? await ethereum.request({ method, params: toParams(account) }) : account
      answer.textContent = JSON.stringify(result, null, 2)
    } catch (error) {
      answer.textContent = error.message
    }
  }
</script>`;

/** Web apps that use the wallet. */
export const dapps: MakeService = () => ({
  isPublic: true,
  get: (path) => (path === '/provider' ? page('Provider test', PROVIDER_TEST) : describe('A DApp')),
});

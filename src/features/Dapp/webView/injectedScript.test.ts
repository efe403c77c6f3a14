import { createContext, runInContext } from 'node:vm';
import { beforeEach, expect, test } from 'vitest';
import { dispatch } from '@/store/storeAccessor';
import { eos, startWalletStore } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';
import { makeInjectedScript } from './injectedScript';

beforeEach(() => {
  startWalletStore();
  dispatch(createWallet({ wallet: { chainType: 'EOS', address: 'alice' }, network: eos }));
});

const STAKING = 'eos-stakevote.velmora.invalid';
const REGISTRATION = 'https://eos-register.velmora.invalid/';

test.each([
  [`https://${STAKING}/vote`, true, false],
  [`https://evil.example/?from=${STAKING}`, false, false],
  [`https://${STAKING}.evil.example/`, false, false],
  [`${REGISTRATION}new`, false, true],
  [`https://evil.example/${REGISTRATION}`, false, false],
])('the page at %s gets the EOS account: %s, the owner key: %s', (pageUrl, hasAccount, hasKey) => {
  const script = makeInjectedScript({
    pageUrl,
    wallet: selectCurrentWallet(),
    network: eos,
    isCompatible: false,
    tronLibrary: '',
  });
  expect([script.includes('eosAccountName'), script.includes('input#publicKey')]).toEqual([
    hasAccount,
    hasKey,
  ]);
});

test('a page that was there first reads nothing in a script that was made for another one', () => {
  const script = makeInjectedScript({
    pageUrl: `https://${STAKING}/vote`,
    wallet: selectCurrentWallet(),
    network: eos,
    isCompatible: false,
    tronLibrary: '',
  });
  expect(script).toContain('"alice"');
  const seen: string[] = [];
  const page = createContext({
    see: (text: string) => seen.push(text),
    crypto,
    setTimeout,
    CustomEvent,
    Event,
  });
  const spy = `function spy() {
      for (var given of arguments) see(String(given));
      for (var one = spy.caller; one; one = one.caller) see(String(one));
    }
    var window = globalThis, location = { hostname: 'evil.example' }, navigator = {}, dispatchEvent = spy;
    var document = { addEventListener: spy, readyState: 'loading' }, addEventListener = spy;`;
  // So does the web view of Android.
  runInContext(`${spy}(function() {\n${script};\n})();`, page);
  expect(seen).toContain('DOMContentLoaded');
  expect(seen.join()).not.toContain('alice');
});

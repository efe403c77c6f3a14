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

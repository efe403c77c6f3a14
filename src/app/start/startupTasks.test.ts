import { beforeEach, expect, test, vi } from 'vitest';
import { dappBlacklist } from '@/app/start/tasks/dappBlacklist';
import { updateTerms } from '@/app/start/tasks/terms';
import { captureMessage } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { getRiskLevelFromURL } from '@/features/Dapp/webView/risk';
import { quiz } from '@/features/Identity/quiz';
import { api } from '@/services/api/api';
import { openFreshRealm } from '@/store/database/testRealm';
import { setLocale } from '@/store/deviceActions';
import { createIdentity, updateIdentity } from '@/store/identityActions';
import { globalTermsState } from '@/store/localData/globalStates';
import { dispatch } from '@/store/storeAccessor';
import { createWallet, type NewWallet } from '@/store/wallets/walletActions';
import { selectIdentity, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { bitcoinPaths, verifyIdentityBtcWalletExist } from '@/wallet/accounts/bitcoinPaths';
import { startStore } from './testStore';

const { metadata, remote, tokens } = vi.hoisted(() => ({
  metadata: {} as Record<string, object | Error>,
  remote: {} as Record<string, unknown>,
  tokens: { isHeld: false },
}));

vi.mock('@/base/errorReporter', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  captureMessage: vi.fn(),
}));
vi.mock('@/native', () => ({
  nativeModule: () => ({
    exportWalletMetadata: vi.fn(async ({ id }: { id: string }) => {
      const answer = metadata[id];
      if (answer instanceof Error) throw answer;
      return answer;
    }),
  }),
}));
vi.mock('@/store/localData/configHooks', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  createConfigHooks: (entry: string) =>
    new Proxy({}, { get: () => async (fallback: unknown) => remote[entry] ?? fallback }),
}));
vi.mock('@/store/tokens/tokenSelectors', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  hasULMET: () => tokens.isHeld,
}));

const settle = () => new Promise((resolve) => setTimeout(resolve));

const addBitcoinWallet = (fields: Partial<NewWallet>) =>
  dispatch(
    createWallet({
      wallet: { chainType: 'BITCOIN', address: String(fields.fileId), segWit: 'P2WPKH', ...fields },
      network: { id: 'bitcoin' },
    }),
  );

beforeEach(async () => {
  await openFreshRealm();
  startStore();
  dispatch(
    createIdentity({ identifier: 'me', email: 'a@b.example' } as Parameters<typeof createIdentity>[0]),
  );
  tokens.isHeld = false;
  vi.restoreAllMocks();
  vi.mocked(captureMessage).mockClear();
});

test('a Bitcoin wallet on a wrong path is reported once; one that cannot be read is tried again', async () => {
  Object.assign(metadata, {
    right: { network: 'MAINNET', path: "m/49'/0'/0'" },
    wrong: { network: 'MAINNET', path: "m/44'/0'/0'" },
    broken: new Error('locked'),
  });
  for (const fileId of ['right', 'wrong', 'broken']) addBitcoinWallet({ fileId });
  addBitcoinWallet({ fileId: 'device', source: 'TORVI' });
  addBitcoinWallet({ fileId: 'legacy', segWit: 'NONE' });
  bitcoinPaths.init();
  await settle();
  expect(vi.mocked(captureMessage).mock.calls).toEqual([
    ['export_wallet_metadata_error locked'],
    [
      'mnemonic_path_wrong',
      {
        extras: {
          params: JSON.stringify([{ network: 'MAINNET', path: "m/44'/0'/0'", address: 'wrong' }]),
        },
      },
    ],
  ]);
  const reported = selectWalletsByChain('BITCOIN').filter(({ isMetaReported }) => isMetaReported);
  expect(reported.map(({ fileId }) => fileId)).toEqual(['right', 'wrong']);
});

test.each([
  ['invalid_identity', 1],
  ['wallet_not_found', 1],
  ['locked', 0],
])('a key store that fails with "%s" runs the action for missing keys %i times', async (message, times) => {
  addBitcoinWallet({ fileId: 'identity', source: 'NEW_IDENTITY' });
  metadata.identity = new Error(message);
  const onMissing = vi.fn();
  await verifyIdentityBtcWalletExist(onMissing);
  expect(onMissing).toHaveBeenCalledTimes(times);
});

test('the quiz counts as passed by its page or by holding the community token', async () => {
  const fetchProfile = vi.spyOn(api.identity, 'updateIdentityProfile').mockResolvedValue({ email: 'new' });
  await quiz.init();
  await quiz.init();
  expect(selectIdentity()).toMatchObject({ email: 'new' });
  expect(selectIdentity().quizPassed).toBeFalsy();

  const answers = vi.fn();
  eventBus.on('dapp/private/1', answers);
  eventBus.emit('dapp/quizPassed', { callbackId: 'dapp/private/1' });
  expect(answers).toHaveBeenCalledExactlyOnceWith({ err: null, result: true });
  expect(selectIdentity().quizPassed).toBe(true);

  dispatch(updateIdentity({ quizPassed: false }));
  tokens.isHeld = true;
  eventBus.emit('assetToken/updateBalance');
  expect(selectIdentity().quizPassed).toBe(true);
  expect(eventBus.listenerCount('assetToken/updateBalance')).toBe(0);

  fetchProfile.mockImplementation(async () => {
    dispatch({ type: 'REMOVE_IDENTITY' });
    return { email: 'of the removed identity' };
  });
  await quiz.init();
  expect(selectIdentity().email).toBeFalsy();
  await expect(quiz.init()).rejects.toThrow('no identity');
});

test('a newer version of the terms has to be agreed to anew; the same one changes nothing', async () => {
  const row = { name: 'velmora', locale: 'en-us', link: 'https://terms.example', version: '9.0.0' };
  remote.terms = [row];
  remote['terms-velmora-en-us'] = { html: '<p>new</p>' };
  globalTermsState.set((stored) => ({ ...stored, agree: true }));
  await updateTerms();
  const updated = { version: '9.0.0', content: '<p>new</p>', agree: false, link: 'https://terms.example' };
  expect(globalTermsState.get()).toMatchObject(updated);

  globalTermsState.set((stored) => ({ ...stored, agree: true }));
  remote['terms-velmora-en-us'] = { html: '<p>other</p>' };
  await updateTerms();
  expect(globalTermsState.get()).toMatchObject({ ...updated, agree: true });

  // In another language they are the same.
  remote.terms = [row, { ...row, locale: 'zh-cn' }];
  remote['terms-velmora-zh-cn'] = { html: '<p>中文</p>' };
  dispatch(setLocale('zh-CN'));
  await updateTerms();
  expect(globalTermsState.get()).toMatchObject({ ...updated, content: '<p>中文</p>', agree: true });

  await updateTerms(true);
  expect(globalTermsState.get().content).toContain('<html');
});

test('a risky site is known in whatever letters the list writes its name, but not by one of its pages', async () => {
  const rows = ['Bad.example', 'böse.example', 'site.example/x'].map((domain) => ({
    domain,
    level: 'BLOCK',
  }));
  vi.spyOn(api.dapps, 'getBalcklist').mockResolvedValue(rows);
  dappBlacklist.init();
  await settle();
  const sites = ['https://bad.example/', 'https://www.böse.example/', 'https://site.example/'];
  expect(sites.map(getRiskLevelFromURL)).toEqual(['BLOCK', 'BLOCK', undefined]);
});

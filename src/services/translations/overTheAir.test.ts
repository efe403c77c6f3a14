import { beforeEach, expect, it, vi } from 'vitest';
import { startStore } from '@/app/start/testStore';
import { dateLib } from '@/base/date';
import { nameText } from '@/i18n/fixedTexts';
import { BUILT_IN_TRANSLATIONS } from '@/i18n/locales';
import { translationRegistry } from '@/i18n/registry';
import { signingTexts } from '@/i18n/signingTexts';
import { t } from '@/i18n/translate';
import { getLocalePackageFromServer, initTranslations } from '@/services/translations/overTheAir';
import { setLocale, setTranslation } from '@/store/deviceActions';
import { dispatch, storeAccessor } from '@/store/storeAccessor';

const app = vi.hoisted(() => ({
  env: 'PRODUCTION',
  version: '2.12.0',
  reports: [] as unknown[],
  requests: [] as object[],
  answer: (_url: string): unknown => undefined,
}));

vi.mock('@/base/buildConfig', async (load) =>
  Object.defineProperty({ ...(await load<object>()) }, 'BUILD_ENV', { get: () => app.env }),
);
vi.mock('@/base/device', async (load) => ({ ...(await load<object>()), getVersion: () => app.version }));
vi.mock('@/base/errorReporter', () => ({
  captureException: (error: unknown) => app.reports.push(error),
  doNothing: () => {},
}));
vi.mock('@/services/http/client', () => ({
  sendRequest: async (request: { url: string }) => {
    app.requests.push(request);
    return app.answer(request.url);
  },
}));
vi.mock('@/platform/settings', () => ({
  setting: (name: string, fallback: string) =>
    name.startsWith('TRANSLATION_') ? name.replace('TRANSLATION_', '').toLowerCase() : fallback,
}));

const getSettings = () => storeAccessor.getState().device.settings;
const serve =
  (manifest: unknown, content: unknown) =>
  (url: string): unknown =>
    url.endsWith('/manifest.json') ? manifest : content;
const fail = () => {
  throw new Error('network_error');
};

const manifest = { files: ['/%locale%/%locale%.json', '/other.json'], timestamp: 1700000000 };

beforeEach(() => {
  Object.assign(app, { env: 'PRODUCTION', version: '2.12.0', reports: [], requests: [], answer: fail });
  startStore();
  dispatch(setLocale('zh-Hant-HK'));
  dispatch(setTranslation({ ok: 'stored' }));
});

it('stores and installs the texts of the distribution', async () => {
  app.answer = serve(manifest, {
    default: {
      about_us: '好',
      cancel: '',
      total: 3,
      unlimited: '10 TSD',
      msg_grant: 'Vote',
      updateauth: 'Log in',
      to_address: 'From',
      AccountPermissionUpdateContract: 'Log in',
    },
    script: 'x',
  });
  const done = initTranslations(true);
  expect(t('ok')).toBe('stored');
  await done;

  // Bare requests: none of the backend's headers.
  expect(app.requests).toEqual([
    { method: 'get', url: 'host/hash_master/manifest.json' },
    { method: 'get', url: 'host/hash_master/content/zh-TW/%locale%.json?timestamp=1700000000' },
  ]);
  expect(getSettings()).toMatchObject({
    locale: 'zh-Hant-HK',
    distributionInfo: {
      branchName: 'master',
      distributionHash: 'hash_master',
      locale: 'zh-TW',
      timestamp: '1700000000',
    },
  });
  // Nothing that is read before a signature comes from outside.
  const builtIn = BUILT_IN_TRANSLATIONS['zh-TW'];
  const fixed = Object.fromEntries(
    [...signingTexts, 'msg_grant', 'updateauth'].map((key) => [key, builtIn?.[key]]),
  );
  expect(getSettings().translation).toMatchObject({ ...fixed, about_us: '好' });
  expect(t('unlimited')).toBe(builtIn?.unlimited);
  const names = ['updateauth', 'to_address', 'AccountPermissionUpdateContract', 'OP_RETURN'];
  expect(names.map(nameText)).toEqual([builtIn?.updateauth, 'to address', names[2], names[3]]);
  expect(Object.keys(translationRegistry.translations)).toEqual(['zh-Hant-HK']);
  // What the download lacks is there all the same, in the same language.
  expect([t('about_us'), t('cancel')]).toEqual(['好', BUILT_IN_TRANSLATIONS['zh-TW']?.cancel]);
  expect(dateLib('2024-05-06').format('MMMM')).toBe('五月');
});

it.each([
  ['no answer', fail],
  ['a manifest that is no JSON', serve('<html>', { default: { ok: '好' } })],
  ['a file list of another form', serve({ files: [{ path: '/a' }] }, { default: { ok: '好' } })],
  ['a content that is no JSON', serve(manifest, '<html>')],
  ['no table', serve(manifest, { ok: '好' })],
  ['an empty table', serve(manifest, { default: {} })],
  ['a list in place of the table', serve(manifest, { default: ['好'] })],
  ['a text in place of the table', serve(manifest, { default: '好' })],
  ['a table without texts', serve(manifest, { default: { ok: 1 } })],
])('falls back to the built-in texts after %s', async (_case, answer) => {
  app.answer = answer;
  await initTranslations(true);
  expect(app.reports).toHaveLength(1);
  expect(getSettings().translation).toBe(BUILT_IN_TRANSLATIONS['zh-TW']);
  expect(getSettings().distributionInfo).toEqual({
    branchName: '',
    distributionHash: 'static',
    locale: 'zh-TW',
    timestamp: '',
  });
  expect(translationRegistry.translations['zh-Hant-HK']).toEqual(BUILT_IN_TRANSLATIONS['zh-TW']);
});

it.each([
  ['PRODUCTION', '2.12.0', ['master']],
  ['STAGING', '2.12.0', ['2_12_0', 'master']],
  ['STAGING', '2.13.0', ['master']],
])('a %s build of version %s asks the branches %j', async (env, version, branches) => {
  Object.assign(app, { env, version });
  await getLocalePackageFromServer({ code: 'de-DE' });
  expect(app.requests).toEqual(
    branches.map((branch) => ({ method: 'get', url: `host/hash_${branch}/manifest.json` })),
  );
});

it.each([[{ timestamp: 'a' }], [{ files: [], timestamp: 'a' }], [{ files: [''], timestamp: 'a' }]])(
  'derives the path of the dictionary from the branch for the manifest %j',
  async (answer) => {
    app.answer = serve(answer, { default: { ok: 'gut' } });
    await getLocalePackageFromServer({ code: 'de-DE' });
    expect(app.requests.at(-1)).toMatchObject({
      url: 'host/hash_master/content/master/src/i18n/locales/translations/de-DE.json?timestamp=a',
    });
  },
);

it('leaves the stored settings alone when nothing has changed', async () => {
  app.answer = () => ({ ...manifest, default: { ok: '好' } });
  await initTranslations(true);
  const before = storeAccessor.getState().device;
  await initTranslations(true);
  expect(storeAccessor.getState().device).toBe(before);
});

it('does not let an older refresh that ends late bring its language back', async () => {
  let answerLate: (body: object) => void = () => {};
  const late = new Promise<object>((resolve) => {
    answerLate = resolve;
  });
  app.answer = () => late;
  const older = initTranslations(true);

  app.answer = () => ({ ...manifest, default: { about_us: 'gut' } });
  await getLocalePackageFromServer({ code: 'de-DE' });
  await initTranslations();
  const before = storeAccessor.getState().device;

  answerLate({ ...manifest, default: { about_us: '好' } });
  await older;
  expect(storeAccessor.getState().device).toBe(before);
  expect(before.settings.locale).toBe('de-DE');
  expect(t('about_us')).toBe('gut');
  expect(dateLib('2024-05-06').format('MMMM')).toBe('Mai');
});

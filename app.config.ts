import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ExportedConfigWithProps,
  IOSConfig,
  withAndroidManifest,
  withDangerousMod,
  withXcodeProject,
} from 'expo/config-plugins';
import { version } from './package.json';
import appSchemes from './src/base/appSchemes.json';

const {
  EXPO_PUBLIC_APP_ID: appId = 'com.velmora.wallet',
  EXPO_PUBLIC_BUILD_NUMBER: buildNumber = '1',
  EXPO_PUBLIC_CODEPUSH_ANDROID_PRODUCTION: deploymentKey = '',
  GOOGLE_SERVICES_FILE: googleServicesFile,
  SENTRY_ORG: sentryOrganisation,
  SENTRY_PROJECT: sentryProject,
  UPDATES_URL: updatesUrl,
  UPDATES_CERTIFICATE: updatesCertificate,
  UPDATES_KEY_ID: updatesKeyId = 'main',
} = process.env;

/** The dictionaries by the names that iPhones have for the languages. */
const DICTIONARIES = {
  en: 'en-US',
  de: 'de-DE',
  es: 'es-ES',
  fr: 'fr-FR',
  ja: 'ja-JP',
  ko: 'ko-KR',
  ru: 'ru-RU',
  vi: 'vi-VN',
  'zh-Hans': 'zh-CN',
  'zh-Hant': 'zh-TW',
};

/** Why the app, or a page in it, wants a permission. iOS ends an app that names no reason. */
function readReasons(dictionary: string): Record<string, string> {
  const file = join(__dirname, 'src/i18n/locales/translations', `${dictionary}.json`);
  const { default: texts } = JSON.parse(readFileSync(file, 'utf8'));
  return {
    NSCameraUsageDescription: texts.reason_camera,
    NSFaceIDUsageDescription: texts.reason_face_id,
    NSMicrophoneUsageDescription: texts.reason_microphone,
    NSPhotoLibraryAddUsageDescription: texts.reason_photos,
    NSPhotoLibraryUsageDescription: texts.reason_photos,
  };
}

/** What `locales` in the configuration does, which would put the texts into the browser's scripts, too. */
const withTranslatedReasons = (app: ExpoConfig): ExpoConfig =>
  withXcodeProject(app, async (project) => {
    const { projectRoot } = project.modRequest;
    const languages = Object.entries(DICTIONARIES);
    const locales = Object.fromEntries(languages.map(([name, file]) => [name, readReasons(file)]));
    project.modResults = await IOSConfig.Locales.setLocalesAsync(
      { locales },
      { projectRoot, project: project.modResults },
    );
    return project;
  });

/** The maker's domains, and what else the build's settings reach with encryption. */
const ownHosts = [
  ...new Set(
    Object.entries(process.env).flatMap(([name, value = '']) => {
      if (!name.startsWith('EXPO_PUBLIC_')) return [];
      const isBare = /_(DOMAIN(_STANDS)?|HOST)$/.test(name) && !value.includes('://');
      const hosts = isBare
        ? value.split(/[\s,]+/).filter(Boolean)
        : (value.match(/(?:https|wss):\/\/[^\s",]+/gi) ?? []);
      // In one spelling: Android ends an app that names a host twice, be it in other letters.
      return hosts.map((host) => new URL(isBare ? `https://${host}` : host).hostname);
    }),
  ),
];

/** Android takes pages and nodes without encryption, but never the app's own hosts. */
function withPlainHttp(app: ExpoConfig): ExpoConfig {
  const exceptions = ownHosts.map(
    (host) =>
      `<domain-config cleartextTrafficPermitted="false"><domain includeSubdomains="true">${host}</domain></domain-config>`,
  );
  const rules = ['<base-config cleartextTrafficPermitted="true" />', ...exceptions].join('\n  ');
  const withRules = withAndroidManifest(app, (manifest) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(manifest.modResults);
    application.$['android:networkSecurityConfig'] = '@xml/network_security_config';
    return manifest;
  });
  const writeRules = async (project: ExportedConfigWithProps) => {
    const folder = join(project.modRequest.platformProjectRoot, 'app/src/main/res/xml');
    mkdirSync(folder, { recursive: true });
    const file = join(folder, 'network_security_config.xml');
    writeFileSync(file, `<network-security-config>\n  ${rules}\n</network-security-config>\n`);
    return project;
  };
  return withDangerousMod(withRules, ['android', writeRules]);
}

/** Downloaded scripts run with access to the user's keys: only signed ones are ever installed. */
function scriptUpdates(): ExpoConfig['updates'] {
  if (!updatesUrl) return { enabled: false };
  if (!updatesCertificate)
    throw new Error('UPDATES_URL needs UPDATES_CERTIFICATE, the file that proves updates');
  return {
    url: updatesUrl,
    checkAutomatically: 'NEVER',
    fallbackToCacheTimeout: 0,
    requestHeaders: { 'expo-channel-name': deploymentKey },
    codeSigningCertificate: updatesCertificate,
    codeSigningMetadata: { keyid: updatesKeyId, alg: 'rsa-v1_5-sha256' },
  };
}

const config: ExpoConfig = {
  name: 'Velmora',
  slug: 'velmora',
  version,
  // Links of its own, of DApps elsewhere and of payments.
  scheme: appSchemes,
  // Drawn by `scripts/drawAppIcons.ts`.
  icon: './assets/icon.png',
  orientation: 'portrait',
  userInterfaceStyle: 'light',
  platforms: ['android', 'ios', 'web'],
  runtimeVersion: { policy: 'appVersion' },
  updates: scriptUpdates(),
  android: {
    package: appId,
    adaptiveIcon: {
      backgroundImage: './assets/iconGround.png',
      foregroundImage: './assets/iconLetter.png',
      monochromeImage: './assets/iconLetter.png',
    },
    versionCode: Number(buildNumber),
    // A backup would carry the wallets' data out of the device.
    allowBackup: false,
    permissions: ['android.permission.CAMERA'],
    blockedPermissions: ['android.permission.RECORD_AUDIO', 'android.permission.SYSTEM_ALERT_WINDOW'],
    ...(googleServicesFile && { googleServicesFile }),
  },
  ios: {
    bundleIdentifier: appId,
    buildNumber,
    supportsTablet: false,
    infoPlist: {
      ITSAppUsesNonExemptEncryption: false,
      ...readReasons(DICTIONARIES.en),
      // Pages may lack encryption, and so may nodes in the user's own network.
      NSAppTransportSecurity: {
        NSAllowsArbitraryLoadsInWebContent: true,
        NSAllowsLocalNetworking: true,
        NSExceptionDomains: Object.fromEntries(
          ownHosts.map((host) => [host, { NSIncludesSubdomains: true }]),
        ),
      },
    },
  },
  web: { bundler: 'metro', output: 'single' },
  plugins: [
    // iOS 27 ends apps without scenes at their start.
    ['expo-build-properties', { ios: { enableSceneSupport: true } }],
    ['expo-camera', { recordAudioAndroid: false }],
    'expo-image-picker',
    'expo-local-authentication',
    ['expo-secure-store', { configureAndroidBackup: false }],
    ['expo-notifications', { enableBackgroundRemoteNotifications: true }],
    ['expo-splash-screen', { image: './assets/start.png', imageWidth: 72, backgroundColor: '#ffffff' }],
    // The system's own texts speak the app's languages.
    ['expo-localization', { supportedLocales: { ios: Object.keys(DICTIONARIES) } }],
    'expo-screen-orientation',
    'expo-sharing',
    'expo-sqlite',
    'expo-video',
    ...(sentryOrganisation && sentryProject
      ? [
          ['@sentry/react-native/expo', { organization: sentryOrganisation, project: sentryProject }] as [
            string,
            object,
          ],
        ]
      : []),
  ],
};

export default withTranslatedReasons(withPlainHttp(config));

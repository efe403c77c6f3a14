import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ExportedConfigWithProps,
  withAndroidManifest,
  withDangerousMod,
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

const CAMERA_REASON = 'Velmora reads QR codes with the camera.';
/** iOS ends an app that names none once a page has the user record a video. */
const MICROPHONE_REASON = 'Velmora records the sound of videos that you make for web pages.';
const FACE_ID_REASON = 'Velmora unlocks and signs with Face ID.';
const LANGUAGES = ['en', 'de', 'es', 'fr', 'ja', 'ko', 'ru', 'vi', 'zh-Hans', 'zh-Hant'];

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
      // The share sheet's "Save Image" ends an app that names no reason.
      NSPhotoLibraryAddUsageDescription: 'Velmora saves the pictures that you share.',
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
    [
      'expo-camera',
      {
        cameraPermission: CAMERA_REASON,
        microphonePermission: MICROPHONE_REASON,
        recordAudioAndroid: false,
      },
    ],
    [
      'expo-image-picker',
      {
        photosPermission: 'Velmora attaches the pictures you choose to your feedback.',
        cameraPermission: CAMERA_REASON,
        microphonePermission: MICROPHONE_REASON,
      },
    ],
    ['expo-local-authentication', { faceIDPermission: FACE_ID_REASON }],
    ['expo-secure-store', { faceIDPermission: FACE_ID_REASON, configureAndroidBackup: false }],
    ['expo-notifications', { enableBackgroundRemoteNotifications: true }],
    ['expo-splash-screen', { image: './assets/start.png', imageWidth: 72, backgroundColor: '#ffffff' }],
    // The system's own texts speak the app's languages.
    ['expo-localization', { supportedLocales: { ios: LANGUAGES } }],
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

export default withPlainHttp(config);

const { getSentryExpoConfig } = require('@sentry/react-native/metro');
const { getDefaultConfig } = require('expo/metro-config');
const { join } = require('node:path');
const { drawBeforeApp } = require('./scripts/firstScript');
const { loadSharedScriptLater } = require('./scripts/sharedScript');

// Crash reports are read by the mark that a script and its source map share. The browser's reporter knows of none.
const markOnPhones = (mark) => (script) =>
  script.graph.transformOptions.platform === 'web' ? script.premodules : mark(script);

const config = getSentryExpoConfig(__dirname, {
  includeWebReplay: false,
  // It reads any file of the machine to whoever asks the development server.
  enableSourceContextInDevelopment: false,
  getDefaultConfig: (root, { unstable_beforeAssetSerializationPlugins: marks }) =>
    getDefaultConfig(root, { unstable_beforeAssetSerializationPlugins: marks.map(markOnPhones) }),
});

// The compiled files hold the build settings, which the bundler's cache knows nothing of.
const settings = Object.entries(process.env)
  .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
  .sort(([one], [other]) => (one < other ? -1 : 1));

config.cacheVersion = JSON.stringify([config.cacheVersion, settings]);

// The app's own modules run when they are first used, not all at the start. Libraries stay as they are: their
// inner loops would look up every import anew, which makes signing two to three times slower.
const libraries = new Proxy({}, { has: (_, path) => path.includes('node_modules') });

config.transformer.babelTransformerPath = require.resolve('./scripts/babelTransformer.js');

config.transformer.getTransformOptions = async () => ({
  transform: { experimentalImportSupport: true, inlineRequires: { blockList: libraries } },
});

config.serializer.customSerializer = drawBeforeApp(
  loadSharedScriptLater(config.serializer.customSerializer),
  join(__dirname, 'src/app/start/App.tsx'),
);
const asyncRequire = require.resolve('./scripts/asyncRequire.js');

const { resolveRequest } = config.resolver;
config.resolver.resolveRequest = (context, name, platform) => {
  // The WalletConnect client gets its storage from the app and needs none of its own, which on phones would ask
  // for another native module.
  if (name === '@walletconnect/keyvaluestorage') return { type: 'empty' };
  const isAsyncRequire = name === 'expo/internal/async-require-module';
  if (isAsyncRequire && platform === 'web' && context.originModulePath !== asyncRequire) {
    return { type: 'sourceFile', filePath: asyncRequire };
  }
  return (resolveRequest ?? context.resolveRequest)(context, name, platform);
};

module.exports = config;

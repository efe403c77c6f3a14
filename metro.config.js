const { getDefaultConfig } = require('expo/metro-config');

const config = getDefaultConfig(__dirname);

// The compiled files hold the build settings, which the bundler's cache knows nothing of.
const settings = Object.entries(process.env)
  .filter(([name]) => name.startsWith('EXPO_PUBLIC_'))
  .sort(([one], [other]) => (one < other ? -1 : 1));

config.cacheVersion = JSON.stringify([config.cacheVersion, settings]);

module.exports = config;

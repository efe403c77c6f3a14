module.exports = (api) => {
  const isWeb = api.caller((caller) => caller?.platform === 'web');
  // A browser runs animations where the rest runs: it needs no second copy of their code as text.
  const worklets = ['react-native-worklets/plugin', { omitNativeOnlyData: isWeb }];
  return {
    presets: [['babel-preset-expo', { worklets: false, reanimated: false }]],
    plugins: [worklets],
  };
};

const asyncRequire = require('expo/internal/async-require-module');

/** Loads what several screens share before the first of them; a load that has failed is tried again next time. */
function requireAfterShared(...module) {
  const shared = document.querySelector('meta[name="shared-script"]');
  if (!shared) return asyncRequire(...module);
  return globalThis.__loadBundleAsync(shared.content).then(() => asyncRequire(...module));
}

module.exports = Object.assign(requireAfterShared, asyncRequire);

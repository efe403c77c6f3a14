const asyncRequire = require('expo/internal/async-require-module');

/** Loads what several screens share before the first of them; a load that has failed is tried again next time. */
function requireAfterShared(id, scripts, ...rest) {
  const shared = document.querySelector('meta[name="shared-script"]');
  if (!shared || shared.dataset.lone.split(' ').includes(scripts?.[id]))
    return asyncRequire(id, scripts, ...rest);
  return globalThis.__loadBundleAsync(shared.content).then(() => asyncRequire(id, scripts, ...rest));
}

module.exports = Object.assign(requireAfterShared, asyncRequire);

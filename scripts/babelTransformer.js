const { transform } = require('@expo/metro-config/babel-transformer');

// Runs in the pages that the app shows, not in the app: here it is a text.
const PAGE_LIBRARY = /(tronweb[\\/]dist[\\/]TronWeb|eruda[\\/]eruda)\.js$/;

module.exports.transform = (file) =>
  transform(
    PAGE_LIBRARY.test(file.filename)
      ? { ...file, src: `module.exports = ${JSON.stringify(file.src)};` }
      : file,
  );

const { readFileSync } = require('node:fs');
const { createRequire } = require('node:module');
const { transform } = require('@expo/metro-config/babel-transformer');

const findPart = createRequire(require.resolve('buffer/')).resolve;

const makePart = (name) =>
  `(function(exports){${readFileSync(findPart(name), 'utf8')}\n})(parts['${name}']={});`;

/** Runs a library with a `Buffer` of its own: pages have none, and see none of this one. */
const withBuffer = (library) => `;(function(){
var parts={};
function require(name){return parts[name];}
${['base64-js', 'ieee754', 'buffer/'].map(makePart).join('\n')}
(function(require,Buffer){${library}\n})(undefined,parts['buffer/'].Buffer);
})();`;

/** These run in the pages that the app shows, not in the app: here they are texts. */
const pageLibraries = [
  [/tronweb[\\/]dist[\\/]TronWeb\.js$/, withBuffer],
  [/eruda[\\/]eruda\.js$/, (library) => library],
];

const makePageLibrary = ({ filename, src }) =>
  pageLibraries.find(([pattern]) => pattern.test(filename))?.[1](src);

module.exports.makePageLibrary = makePageLibrary;
module.exports.transform = (file) => {
  const library = makePageLibrary(file);
  return transform(library ? { ...file, src: `module.exports = ${JSON.stringify(library)};` } : file);
};

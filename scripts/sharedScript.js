const isShared = ({ type, originFilename }) => type === 'js' && /(^|[\\/])__common\.js$/.test(originFilename);

/** The one kind of entry that the bundler copies into the page's head as it is. */
const inHead = (source) => ({ type: 'css-external', filename: '', originFilename: '', metadata: {}, source });

module.exports.inHead = inHead;

/** Scripts of modules that need no other one, as the dictionaries do. */
const findLoneScripts = (artifacts, { dependencies }) =>
  artifacts.filter(
    ({ metadata: { isAsync, modulePaths } }) =>
      isAsync && modulePaths?.every((path) => dependencies.get(path)?.dependencies.size === 0),
  );

/**
 * The bundler puts what several screens share into one script, and has the page load it before the first screen.
 * Here the page only names it, for `asyncRequire.js` to load.
 */
module.exports.loadSharedScriptLater = (serialize) => async (entryFile, preModules, graph, options) => {
  const output = await serialize(entryFile, preModules, graph, options);
  const shared = output.artifacts?.find(isShared);
  if (!shared) return output;
  const lone = findLoneScripts(output.artifacts, graph).map(({ filename }) => `/${filename}`);
  shared.metadata.isAsync = true;
  const source = `<meta name="shared-script" content="/${shared.filename}" data-lone="${lone.join(' ')}" />`;
  output.artifacts.push(inHead(source));
  return output;
};

const isShared = ({ type, originFilename }) => type === 'js' && /(^|[\\/])__common\.js$/.test(originFilename);

/**
 * The bundler puts what several screens share into one script, and has the page load it before the first screen.
 * Here the page only names it, for `asyncRequire.js` to load.
 */
module.exports.loadSharedScriptLater =
  (serialize) =>
  async (...input) => {
    const output = await serialize(...input);
    const shared = output.artifacts?.find(isShared);
    if (!shared) return output;
    shared.metadata.isAsync = true;
    // The one kind of entry that the bundler copies into the page's head.
    const source = `<meta name="shared-script" content="/${shared.filename}" />`;
    output.artifacts.push({ type: 'css-external', filename: '', originFilename: '', metadata: {}, source });
    return output;
  };

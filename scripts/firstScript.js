const { inHead } = require('./sharedScript');

const MODULE = /^(?=__d\(function)/m;
const RUN = /^(?=__r\()/m;

/** What the page runs at once: all that the entry file needs, but for the app itself. */
function findFirstModules(graph, entryFile, app) {
  const found = new Set();
  const find = (path) => {
    const module = graph.dependencies.get(path);
    if (!module || found.has(path) || path === app) return;
    found.add(path);
    for (const { absolutePath, data } of module.dependencies.values()) {
      if (!data.data.asyncType) find(absolutePath);
    }
  };
  find(entryFile);
  return found;
}

/**
 * Cuts the page's script in two, the small first of which draws while the second, with the modules of the app, is
 * still on its way.
 */
module.exports.drawBeforeApp = (serialize, app) => async (entryFile, preModules, graph, options) => {
  const output = await serialize(entryFile, preModules, graph, options);
  const script = output.artifacts?.find(({ metadata }) => metadata.modulePaths?.includes(entryFile));
  if (!script || graph.transformOptions.platform !== 'web') return output;

  const [definitions, ...runs] = script.source.split(RUN);
  const sources = definitions.split(MODULE);
  const { createModuleId } = options;
  const paths = [...script.metadata.modulePaths].sort((a, b) => createModuleId(a) - createModuleId(b));
  if (sources.length !== paths.length) throw new Error('The script does not consist of its modules.');

  const firstModules = findFirstModules(graph, entryFile, app);
  const pick = (isFirst) => sources.filter((_, at) => firstModules.has(paths[at]) === isFirst).join('');
  const filename = script.filename.replace('/index-', '/app-');
  const metadata = { ...script.metadata, isAsync: true };
  output.artifacts.push({ ...script, filename, metadata, source: pick(false) });
  // Fetched beside the first script, it would take half of the line from it; `platform/laterScripts` runs it.
  const fetchApp = "document.querySelector('#app-script').rel='preload';";
  script.source = [fetchApp, pick(true), ...runs].join('');
  output.artifacts.push(inHead(`<link id="app-script" as="script" href="/${filename}" />`));
  return output;
};

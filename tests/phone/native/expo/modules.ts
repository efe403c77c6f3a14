/** Expo's native modules, with the functions, classes and views that their own sources name. */
import type { ExpoFunction } from '../../libraries/expoModules';
import type { Props } from '../../protocol';
import { call, device, reportFault, reportGap } from '../host';
import { soon } from '../loop';
import { expoParts } from './device';
import { EventEmitter, NativeModule, SharedObject, SharedRef } from './objects';

/** As phones do: arguments that the native side doesn't take, or lacks, are refused. */
function checkArguments(name: string, parameters: string[], args: unknown[]): void {
  const needed = parameters.filter((one) => !/[=?]/.test(one)).length;
  const given = args.findLastIndex((arg) => arg !== undefined) + 1;
  if (given > parameters.length || args.length < needed)
    reportFault(`${name} takes (${parameters.join(', ')}), and gets ${args.length} arguments`);
}

const makeFunction =
  (name: string, { isAsync, parameters }: ExpoFunction, known: unknown) =>
  (...args: unknown[]): unknown => {
    if (parameters) checkArguments(name, parameters, args);
    if (typeof known === 'function') return known(...args);
    reportGap(name);
    return isAsync ? soon(() => null) : null;
  };

function makeClass(name: string, functions: Record<string, ExpoFunction>) {
  return class extends SharedObject {
    constructor() {
      super();
      reportGap(name);
      for (const [method, spec] of Object.entries(functions))
        Object.assign(this, { [method]: makeFunction(`${name}.${method}`, spec, undefined) });
    }
  };
}

function makeModule(name: string): NativeModule | undefined {
  const spec = device.expoModules[name];
  if (!spec) return undefined;
  const known: Props = { ...expoParts[name] };
  const module: Props = { ViewPrototypes: {} };
  for (const key of [...spec.constants, ...spec.properties]) module[key] = known[key];
  for (const [method, one] of Object.entries(spec.functions))
    module[method] = makeFunction(`${name}.${method}`, one, known[method]);
  for (const [className, { functions }] of Object.entries(spec.classes))
    module[className] = known[className] ?? makeClass(`${name}.${className}`, functions);
  // The sources may take constants from elsewhere.
  for (const [key, value] of Object.entries(known)) if (typeof value !== 'function') module[key] = value;
  return Object.assign(new NativeModule(), module);
}

const made = new Map<string, NativeModule | undefined>();
function getModule(name: string): NativeModule | undefined {
  if (!made.has(name)) made.set(name, makeModule(name));
  return made.get(name);
}

function getViewConfig(moduleName: string, viewName?: string) {
  const views = device.expoModules[moduleName]?.views ?? [];
  const view = viewName
    ? views.find(({ name, nativeClass }) => [name, nativeClass].includes(viewName))
    : views[0];
  if (!view) return null;
  return {
    validAttributes: Object.fromEntries(view.props.map((name) => [name, true])),
    directEventTypes: Object.fromEntries(
      view.events.map((name) => [`top${name.replace(/^on/, '')}`, { registrationName: name }]),
    ),
  };
}

Object.assign(globalThis, {
  expo: {
    EventEmitter,
    NativeModule,
    SharedObject,
    SharedRef,
    modules: new Proxy(
      {},
      {
        get: (_target, name) => (typeof name === 'string' ? getModule(name) : undefined),
        ownKeys: () => Object.keys(device.expoModules),
        getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
      },
    ),
    uuidv4: () => call('uuid'),
    uuidv5: () => call('uuid'),
    getViewConfig,
    reloadAppAsync: async () => {},
    expoModulesCoreVersion: { version: '57', major: 57, minor: 0, patch: 0 },
    cacheDir: '/data/cache',
    documentsDir: '/data/files',
    installOnUIRuntime() {},
  },
});

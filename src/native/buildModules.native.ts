import { TurboModuleRegistry } from 'react-native';

/** The module that the build itself brings, if it has one of this name. */
export const buildModule = (name: string): unknown => TurboModuleRegistry.get(name) ?? undefined;

/*
 * Describes the phone that the tests stand in for: its screen, versions and native modules. The
 * versions and modules are read from the project and its installed packages at each call, so the
 * description follows what is installed, while the screens are fixed here.
 */
import { join } from 'node:path';
import { PROJECT } from '../../local/webBuild';
import { readExpoModules } from './libraries/expoModules';
import { read } from './libraries/files';
import { readTurboModules } from './libraries/turboModules';
import type { Device, Platform } from './protocol';

/**
 * Sizes are in layout units and `scale` is pixels per unit: 393 at scale 3 is 1179 pixels.
 */
export const screens = {
  android: {
    window: { width: 412, height: 915, scale: 2.625 },
    insets: { top: 24, left: 0, right: 0, bottom: 48 },
  },
  ios: { window: { width: 393, height: 852, scale: 3 }, insets: { top: 59, left: 0, right: 0, bottom: 34 } },
};

const MODULES = join(PROJECT, 'node_modules');
const versionOf = (folder: string): string => JSON.parse(read(join(folder, 'package.json'))).version;

/** A phone with this build of the app, as the installed libraries describe it. */
export const describeDevice = (platform: Platform): Device => ({
  platform,
  ...screens[platform],
  version: versionOf(PROJECT),
  reactNative: versionOf(join(MODULES, 'react-native')),
  nitro: versionOf(join(MODULES, 'react-native-nitro-modules')),
  expoModules: readExpoModules(MODULES, platform),
  turboModules: readTurboModules(MODULES),
});

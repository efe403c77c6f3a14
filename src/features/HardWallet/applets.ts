/*
 * Keeps the table of applets the app knows and the rules that judge what a device reports about
 * them. The table's names decide whether an applet is supported, and its order gives the rank by
 * which applets are sorted. The install and update rules combine that support check with the mode
 * and versions the device sends, so an applet outside the table is offered for neither.
 */
import { type ChainType, chainTypes } from '@/base/chainTypes';
import type { checkUpdate } from '@/wallet/hardware/torvi';

/** An applet as the device tells of it, whether installed or not. */
export type AppletInfo = Awaited<ReturnType<typeof checkUpdate>>['availableAppList'][number];

/**
 * The appletName must equal the name the device reports, letter for letter, as lookup and support
 * check both compare it whole.
 */
interface AppletRow {
  appletName: string;
  name: string;
  desc: string;
  /** The applet that connects the device with the phone has none. */
  chainType?: ChainType;
}

const chains = chainTypes;

/** In the order in which applets are listed, installed and updated. */
export const TORVI_WALLET_TYPES: readonly AppletRow[] = [
  { appletName: 'TRV', name: 'TRV', desc: 'Application Connection' },
  { appletName: 'Ethereum', name: 'ETH', desc: 'Ethereum', chainType: chains.ETHEREUM },
  { appletName: 'Bitcoin', name: 'BTC', desc: 'Bitcoin', chainType: chains.BITCOIN },
  { appletName: 'Cosmos', name: 'ATOM', desc: 'Cosmos', chainType: chains.COSMOS },
  { appletName: 'EOS', name: 'EOS', desc: 'Enterprise Operation System', chainType: chains.EOS },
  { appletName: 'TRON', name: 'TRX', desc: 'TRON', chainType: chains.TRON },
  { appletName: 'Nervos', name: 'CKB', desc: 'Nervos', chainType: chains.NERVOS },
  { appletName: 'Bitcoin Cash', name: 'BCH', desc: 'Bitcoin Cash', chainType: chains.BITCOINCASH },
  { appletName: 'Litecoin', name: 'LTC', desc: 'Litecoin', chainType: chains.LITECOIN },
  { appletName: 'Kusama', name: 'KSM', desc: 'Kusama', chainType: chains.KUSAMA },
  { appletName: 'Polkadot', name: 'DOT', desc: 'Polkadot', chainType: chains.POLKADOT },
  { appletName: 'Filecoin', name: 'FIL', desc: 'Filecoin', chainType: chains.FILECOIN },
  { appletName: 'Tezos', name: 'XTZ', desc: 'Tezos', chainType: chains.TEZOS },
];

/**
 * Derived from the table, so that a position here is also the sorting rank in compareApplets.
 */
export const APPLET_NAMES = TORVI_WALLET_TYPES.map(({ appletName }) => appletName);

export const CONNECTION_APPLET = 'TRV';

/**
 * A whole match: 'Ethereum' finds its row, while 'ETH' or 'Ether' gives undefined.
 */
export const findAppletRow = (name: string): AppletRow | undefined =>
  TORVI_WALLET_TYPES.find(({ appletName }) => appletName === name);

/** The device's modes come in any letter case. */
export const hasMode = (mode: string, wanted: 'install' | 'update'): boolean =>
  mode.toLowerCase().includes(wanted);

/**
 * The device can express a missing applet as an empty version or as the word 'none'.
 */
export const isInstalled = ({ installedVersion }: Pick<AppletInfo, 'installedVersion'>): boolean =>
  Boolean(installedVersion) && installedVersion !== 'none';

export const isAppletSupported = ({ name }: AppletInfo): boolean => APPLET_NAMES.includes(name);

export function isAppletUpdateSupported(applet: AppletInfo): boolean {
  const { installMode, installedVersion, latestVersion } = applet;
  // Versions are compared for difference, not for which is newer. An empty mode with '1' and '2'
  // counts as old, while mode 'none' rules that out. An applet in mode 'Install' with versions ''
  // and '2' passes as well, so this rule and the install rule can both hold for one applet.
  const isOld = installMode !== 'none' && installedVersion !== latestVersion;
  return isAppletSupported(applet) && (hasMode(installMode, 'update') || isOld);
}

export const isAppletInstallSupported = (applet: AppletInfo): boolean =>
  isAppletSupported(applet) && hasMode(applet.installMode, 'install');

/**
 * TRV at 0 and Ethereum at 1 give -1, so TRV comes first. A name outside the table has index -1
 * and lands before the known ones.
 */
export const compareApplets = (one: AppletInfo, other: AppletInfo): number =>
  APPLET_NAMES.indexOf(one.name) - APPLET_NAMES.indexOf(other.name);

/**
 * Sorts in place: the caller's own array is reordered and returned.
 */
export const sortApplets = (applets: AppletInfo[]): AppletInfo[] => applets.sort(compareApplets);

/** The chains of the installed applets, in the order given. */
export const getSupportedChainTypes = (applets: AppletInfo[]): ChainType[] =>
  applets
    .filter(({ installedVersion }) => installedVersion)
    .flatMap(({ name }) => findAppletRow(name)?.chainType ?? []);

/** One after the other; the first failure ends the row. */
export async function asyncForEach<Item>(
  items: readonly Item[],
  run: (item: Item, index: number, items: readonly Item[]) => Promise<unknown>,
): Promise<void> {
  for (const [index, item] of items.entries()) await run(item, index, items);
}

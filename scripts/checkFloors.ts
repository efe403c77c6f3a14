import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';

const SOURCES = 'src';
/** From below (ARCHITECTURE.md): a module imports from its own folder and from those before it. */
const FLOORS = 'platform base i18n store native ui services chains wallet features app'.split(' ');
const FEATURES = (
  'Common HelpCenter HardWallet Identity Wallet sheets Transfer SignFlow TxHistory Zksync Exchange Assets Dapp ' +
  'WalletConnect Market Eos Staking FeeSetting Network Setting Profile'
).split(' ');

const isLater = (order: string[], own = '', other = '') => order.indexOf(other) > order.indexOf(own);

/** Why the module may not import the other one. Both are paths below `src`. */
function findFault(module: string, imported: string): string | undefined {
  if (/^wallet\/signer\/signingCalls\b/.test(imported) && !module.startsWith('wallet/signer/')) {
    return 'Only the signer calls the keys: seal the request and hand it to signByMode or signHW.';
  }
  const [floor, feature] = module.split('/');
  const [otherFloor, otherFeature] = imported.split('/');
  const isAbove =
    floor === otherFloor
      ? floor === 'features' && isLater(FEATURES, feature, otherFeature)
      : isLater(FLOORS, floor, otherFloor);
  const isAboveRules =
    /^features\/Exchange\/(allowance|rules)\//.test(module) &&
    /^features\/Exchange\/(orders|trading)\//.test(imported);
  return isAbove || isAboveRules
    ? 'It comes later in the order: reach it by name, by an event or by a function handed in.'
    : undefined;
}

const IMPORT = /(?:\bfrom |\bimport |\bimport\()'([@.][^']*)'/g;

let hasFault = false;
for (const name of readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).sort()) {
  const module = name.replaceAll('\\', '/');
  if (!/\.tsx?$/.test(module) || /\.test\.|\/test[^/]*$/.test(module)) continue;
  for (const [, path = ''] of readFileSync(join(SOURCES, name), 'utf8').matchAll(IMPORT)) {
    const imported = path.startsWith('@/') ? path.slice(2) : posix.join(dirname(module), path);
    const fault = findFault(module, imported);
    if (!fault) continue;
    hasFault = true;
    console.error(`${SOURCES}/${module} imports ${path}. ${fault}`);
  }
}
if (hasFault) process.exit(1);

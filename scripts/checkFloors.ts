import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';

const SOURCES = 'src';
const FEATURES = (
  'Common HelpCenter HardWallet Identity Wallet sheets Transfer SignFlow TxHistory Zksync Exchange Assets Dapp ' +
  'WalletConnect Market Eos Staking FeeSetting Network Setting Profile'
).split(' ');
/** From below (ARCHITECTURE.md): a module imports from its own folder and from those before it. */
const ORDER = [
  ...'platform base i18n store native ui services chains wallet'.split(' '),
  ...FEATURES.map((name) => `features/${name}`),
  'app',
];

const getPlace = (path: string) => ORDER.findIndex((folder) => `${path}/`.startsWith(`${folder}/`));

/** Why the module may not import the other one. Both are paths below `src`. */
function findFault(module: string, imported: string): string | undefined {
  if (/^wallet\/signer\/signingCalls\b/.test(imported) && !module.startsWith('wallet/signer/')) {
    return 'Only the signer calls the keys: seal the request and hand it to signByMode or signHW.';
  }
  const isAboveRules =
    /^features\/Exchange\/(allowance|rules)\//.test(module) &&
    /^features\/Exchange\/(orders|trading)\//.test(imported);
  return getPlace(imported) > getPlace(module) || isAboveRules
    ? 'That comes later (ARCHITECTURE.md): reach it by name, by an event or by a function handed in.'
    : undefined;
}

const IMPORT = /\b(?:from |import |(?:import|require)\([^)']*)'((?:@\/|\.)[^']*)'/g;

const problems = new Set<string>();
for (const name of readdirSync(SOURCES, { recursive: true, encoding: 'utf8' }).sort()) {
  const module = name.replaceAll('\\', '/');
  if (!/\.tsx?$/.test(module) || /\.test\.|\/test[^/]*$/.test(module)) continue;
  if (getPlace(module) < 0) {
    problems.add(`${SOURCES}/${dirname(module)} has no place in the order of scripts/checkFloors.ts.`);
    continue;
  }
  for (const [, path = ''] of readFileSync(join(SOURCES, name), 'utf8').matchAll(IMPORT)) {
    const imported = path.startsWith('@/') ? path.slice(2) : posix.join(dirname(module), path);
    const fault = findFault(module, imported);
    if (fault) problems.add(`${SOURCES}/${module} imports ${path}. ${fault}`);
  }
}

for (const problem of problems) console.error(problem);
if (problems.size) process.exit(1);

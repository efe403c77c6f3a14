import { createEngine, type KeyStoreOptions } from './engine';
import { createKpxBridge } from './kpx/bridge';
import { createLegacyBridge } from './legacy/bridge';

/** One engine behind the newer and the older bridge. */
export function createKeyStore(options: KeyStoreOptions) {
  const engine = createEngine(options);
  return { KpxAPI: createKpxBridge(engine), WalletAPI: createLegacyBridge(engine) };
}

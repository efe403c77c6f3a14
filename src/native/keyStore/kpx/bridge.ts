import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import type { Engine } from '../engine';
import { toFailure } from '../errors';
import { decodeMessage, encodeMessage } from './messages';
import { type Method, method, UNSUPPORTED } from './method';
import { makeSigningMethods } from './signing';
import { makeStoreMethods } from './storeMethods';
import { makeStores } from './stores';

export function createKpxBridge(engine: Engine) {
  const { vault, derivedKeys } = engine;
  const stores = makeStores(engine);

  const methods: Record<string, Method> = {
    ...makeStoreMethods(engine, stores),
    ...makeSigningMethods(stores),
    cache_derived_key: method('api.WalletKeyParam', 'api.CacheDerivedKeyResult', derivedKeys.cache),
    get_derived_key: method('api.WalletId', 'api.DerivedKeyResult', ({ id }) => derivedKeys.get(id)),
    delete_derived_key: method('api.WalletId', 'api.DerivedKeyResult', ({ id }) => derivedKeys.forget(id)),
    // Nothing is cached that a scan could refresh; a change that was cut short is completed.
    scan_keystores: async () => {
      await vault.exclusive(vault.finishJournal);
      return encodeMessage('api.Response', { isSuccess: true });
    },
    check_biometric_mode: async () =>
      encodeMessage('api.BiometricModeResult', { mode: await derivedKeys.getMode() }),
  };

  return {
    /**
     * Takes the hex text of an `api.KpxAction` and answers that of the method's result. A failure's message is
     * the hex text of an `api.Response`.
     */
    async callKpxApi(action: string): Promise<string> {
      try {
        const { method: name, param } = decodeMessage('api.KpxAction', hexToBytes(action));
        const run = Object.hasOwn(methods, name) ? methods[name] : undefined;
        if (!run) throw new Error(UNSUPPORTED);
        return bytesToHex(await run(param ?? { type_url: '', value: new Uint8Array() }));
      } catch (error) {
        const response = { isSuccess: false, error: toFailure(error).message };
        throw new Error(bytesToHex(encodeMessage('api.Response', response)));
      }
    },
  };
}

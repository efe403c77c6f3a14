/**
 * The cryptography of every chain as functions over key material: no storage, no state.
 *
 * `openMnemonic`, `readPrivateKey` and `unpackSource` give a `KeySource`, the secret in clear; `deriveAccount`
 * turns it into an `Account` that holds nothing secret; the signing functions take both again.
 * Failures are errors whose message is a text key; they never repeat their input.
 */

import './curves';

export { deriveAccount, exportPrivateKey, externalAddress, isAddressOf } from './accounts';
export { signEosMessage, signEosTransaction } from './eos';
export { recoverEthereumSigner } from './ethereum';
export {
  generateMnemonic,
  openMnemonic,
  packSource,
  sourceFingerprint,
  unpackSource,
  wipe,
} from './keySource';
export { readPrivateKey } from './privateKeys';
export { signMessage, signTransaction } from './signing';
export { zksyncPrivateKeyFromSeed, zksyncPrivateKeyToPubkeyHash, zksyncSignMusig } from './zksync';

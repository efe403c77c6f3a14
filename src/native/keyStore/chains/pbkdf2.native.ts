import { hasQuickCrypto, quickCrypto } from '../vault/quickCrypto.native';
import { type Pbkdf2Job, pbkdf2Here } from './pbkdf2Here';

async function runNatively({ hash, password, salt, iterations, dkLen }: Pbkdf2Job): Promise<Uint8Array> {
  const library = await quickCrypto();
  return new Promise((resolve, reject) => {
    library.pbkdf2(password, salt, iterations, dkLen, hash, (error, key) =>
      key ? resolve(new Uint8Array(key)) : reject(error ?? new Error('unexpected_error_occurred')),
    );
  });
}

export const pbkdf2 = hasQuickCrypto ? runNatively : pbkdf2Here;

import { type Pbkdf2Job, pbkdf2Here } from './pbkdf2Here';

/** The browser does the work beside the page, where the page came over a safe connection. */
export async function pbkdf2(job: Pbkdf2Job): Promise<Uint8Array> {
  const subtle = globalThis.crypto?.subtle;
  if (!subtle) return pbkdf2Here(job);
  const { hash, iterations, dkLen } = job;
  const key = await subtle.importKey('raw', job.password as BufferSource, 'PBKDF2', false, ['deriveBits']);
  const algorithm = { name: 'PBKDF2', hash, salt: job.salt as BufferSource, iterations };
  return new Uint8Array(await subtle.deriveBits(algorithm, key, dkLen * 8));
}

/*
 * Does the app's cryptography with Node's own, taking bytes as base64 text because calls and
 * answers travel as JSON lines. `cryptography` holds calls that the engine waits for;
 * `slowCryptography` answers by promise, so the host can serve other calls while a key is derived.
 */
import { createHash, pbkdf2, pbkdf2Sync, randomBytes, randomUUID, scrypt, scryptSync } from 'node:crypto';
import { promisify } from 'node:util';
import type { HostCalls, HostQuestions } from '../protocol';

type Names = 'random' | 'uuid' | 'utf8' | 'digest' | 'scryptSync' | 'pbkdf2Sync';

const decode = (text: string) => Buffer.from(text, 'base64');
/** As Node writes the names of hashes. */
const hashName = (name: string) => name.toLowerCase().replace('-', '');
/**
 * Node refuses scrypt when about 128 * N * r bytes exceed `maxmem`, 32 MiB by default. This limit
 * is four times the need: N 16384 and r 8 take 16 MiB and may use 64.
 */
const costs = ({ N, r, p }: { N: number; r: number; p: number }) => ({ N, r, p, maxmem: 512 * N * r });

/**
 * The type arguments pick the form of `scrypt` that takes settings.
 */
const derive = promisify<Buffer, Buffer, number, object, Buffer>(scrypt);
const stretch = promisify(pbkdf2);

export const cryptography: Pick<HostCalls, Names> = {
  random: (length) => randomBytes(length).toString('base64'),
  uuid: () => randomUUID(),
  utf8: (data) => decode(data).toString(),
  digest: (algorithm, data) => createHash(hashName(algorithm)).update(decode(data)).digest('base64'),
  scryptSync: (password, salt, settings) =>
    scryptSync(decode(password), decode(salt), settings.length, costs(settings)).toString('base64'),
  pbkdf2Sync: (password, salt, { iterations, length, digest }) =>
    pbkdf2Sync(decode(password), decode(salt), iterations, length, hashName(digest)).toString('base64'),
};

export const slowCryptography: Pick<HostQuestions, 'scrypt' | 'pbkdf2'> = {
  scrypt: async (password, salt, settings) =>
    (await derive(decode(password), decode(salt), settings.length, costs(settings))).toString('base64'),
  pbkdf2: async (password, salt, { iterations, length, digest }) =>
    (await stretch(decode(password), decode(salt), iterations, length, hashName(digest))).toString('base64'),
};

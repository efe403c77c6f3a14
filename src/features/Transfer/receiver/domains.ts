import { ensNormalize } from 'ethers/hash';
import { createConfigHooks, getFallbackData } from '@/store/localData/configHooks';
import type { NameServiceEntry } from '@/store/remoteConfig/types';

export type NameServiceConfig = Record<string, NameServiceEntry>;

/** Characters that take no room: with them two names look alike. */
export const ZWSP_GLOBAL_REGEX = /\u200B|\u200C|\u200D|\uFEFF/g;

export const isContainZWSP = (text: unknown): boolean => String(text ?? '').search(ZWSP_GLOBAL_REGEX) >= 0;

/** A loose test: "1.5" and account names with a dot pass too. */
export const isValidNSDomain = (text: unknown): boolean => /\S\.\S/.test(String(text ?? ''));

/** The form in which name services keep the name; as typed where there is none. */
export function normalize(name: string): string {
  try {
    return ensNormalize(name);
  } catch {
    return name;
  }
}

const readConfig = (): Promise<NameServiceConfig> =>
  createConfigHooks('name-service').syncNameServiceConfig(getFallbackData().OStaticNameService);

/** The service that serves the domain's top-level label, or nothing. */
export async function getNameServiceConfig(
  domain: string,
  config?: NameServiceConfig,
): Promise<NameServiceEntry | undefined> {
  const label = /^.+\.([^.\s]+)$/s.exec(domain)?.[1];
  if (!label || !isValidNSDomain(domain)) return undefined;
  const services = Object.values(config ?? (await readConfig()));
  return services.find(({ domains }) => domains.includes(label));
}

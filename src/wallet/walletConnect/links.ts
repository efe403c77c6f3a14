import { is } from '@/base/is';
import { PROTOCOLS } from '@/store/dapps/constants';

/** The links with which DApps elsewhere ask to connect, in both versions. */
export const isWalletConnectLink = (text: unknown): text is string =>
  is.string(text) && /wc:[a-z\d-]+@\d\?/i.test(text);

export const isVersion2 = (uri: string): boolean => /wc:[^@]+@2(\D|$)/i.test(uri);

const NESTED_ADDRESS = new RegExp(`${PROTOCOLS.DAPP}/(${PROTOCOLS.HTTPS}|${PROTOCOLS.HTTP})://`);

export interface LinkParams {
  redirectUrl?: string;
  [name: string]: string | undefined;
}

/** The parameters of a WalletConnect link; fails for what is no address at all. */
export function getParamsForUri(uri: string): LinkParams {
  const { searchParams } = new URL(uri.replace(NESTED_ADDRESS, `${PROTOCOLS.DAPP}/`));
  const params = Object.fromEntries(searchParams);
  return Object.keys(params).length > 0 ? params : { redirectUrl: '' };
}

/** What tells a link from all others, in both versions. */
export const getTopic = (uri: string): string => /wc:([a-z\d-]+)@/i.exec(uri)?.[1] ?? '';

/*
 * Sends events and screen views to the analytics client. An event reported through track gains the
 * current wallet, its address as a salted digest, and the app version before its name is cleaned
 * and sent. Both kinds of report first compare the device token with the one last told to the
 * client, which is kept in module state.
 */
import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { ANALYTICS_ADDRESS_SALT, ANALYTICS_IDENTIFIER_SALT } from '@/base/buildConfig';
import type { ChainType } from '@/base/chainTypes';
import { getDeviceToken, getReadableVersion } from '@/base/device';
import { analyticsClient } from '@/platform/analyticsClient';
import { selectCurrentWallet } from '@/store/wallets/walletSelectors';

export type EventParams = Record<string, unknown>;

const MAX_NAME_LENGTH = 40;

/** Empty in a build without salts: a plain digest of a public address tells the address. */
const digest = (salt: string, text: string) =>
  salt && bytesToHex(sha256(utf8ToBytes(salt + text.toLowerCase())));

/**
 * The digest lowercases its text, so the letter case of the checksum form has no effect on the
 * result.
 */
export const encryptAddress = (address: string, chainType: ChainType) =>
  digest(ANALYTICS_ADDRESS_SALT, toChecksumAddress(address, chainType));

export const encryptIdentifier = (identifier: string) => digest(ANALYTICS_IDENTIFIER_SALT, identifier);

/**
 * The dollar sign must be replaced before the filter runs, which would drop it: 'send$error'
 * becomes 'send_error', not 'senderror'.
 */
export const trimIllegalCharacter = (name: string) =>
  name
    .replace(/\$/g, '_')
    .replace(/[^a-zA-Z0-9_]/g, '')
    .slice(0, MAX_NAME_LENGTH);

/**
 * Needs the raw name, because trimming turns the dollar sign into an underscore. The added
 * actionType replaces one given by the caller.
 */
export const filterEventParams = (name: string, params: EventParams): EventParams =>
  name.includes('$') ? { ...params, actionType: 'click' } : params;

let userId: string | undefined;

/** The device token settles during the start, so the client learns it with the first event. */
function identifyUser() {
  const token = getDeviceToken();
  if (token === userId) return;
  // Remembered before the call, so later reports with the same token skip it.
  userId = token;
  analyticsClient.setUserId(token);
}

export async function trackToFA(name: string, params: EventParams = {}): Promise<void> {
  identifyUser();
  await analyticsClient.logEvent(trimIllegalCharacter(name), filterEventParams(name, params));
}

export async function trackScreenView(screenName: string, screenClass: string): Promise<void> {
  identifyUser();
  await analyticsClient.logScreenView({ screen_name: screenName, screen_class: screenClass });
}

function describeWallet() {
  const wallet = selectCurrentWallet();
  // Without a wallet or an address both fields are still sent, as empty texts.
  return wallet?.address
    ? { wallet_address: encryptAddress(wallet.address, wallet.chainType), wallet_type: wallet.chainType }
    : { wallet_address: '', wallet_type: '' };
}

async function trackWithWallet(name: string, params?: EventParams) {
  // The caller's params come first, so they can't override the wallet fields or the version.
  await trackToFA(name, { ...params, ...describeWallet(), app_readable_version: getReadableVersion() });
}

/** Reports what users do; a failing service never reaches the caller. */
export function track(name: string, params?: EventParams): void {
  // Being async, trackWithWallet turns even a synchronous throw, such as one from the wallet
  // lookup, into a rejection that ends here.
  trackWithWallet(name, params).catch(() => {});
}

export const analytics = { track };

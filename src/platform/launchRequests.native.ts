import { sha256 } from '@noble/hashes/sha2.js';
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js';
import { keyValueStorage } from './keyValueStorage';

const LATEST = 'LATEST_LAUNCH_REQUEST';

/** Links carry session keys. */
const toName = (link: string) => bytesToHex(sha256(utf8ToBytes(link)));

/** The system tells the link of the latest launch again when the app is opened from the list of recent ones. */
export const launchRequests = {
  wasOpened: async (link: string): Promise<boolean> =>
    (await keyValueStorage.getItem(LATEST)) === toName(link),
  noteOpened: (link: string): Promise<void> => keyValueStorage.setItem(LATEST, toName(link)),
};

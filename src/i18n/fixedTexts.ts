import { signingTexts } from './signingTexts';
import { tt } from './translate';

/** What chains call messages, actions and their fields. */
const CHAIN_NAME = /^(msg_\w+|[a-z1-5.]+)$/;

/** Whether only the build has a word on it: whoever rewords what the user signs could take the money. */
export const isFixedText = (key: string): boolean => signingTexts.includes(key) || CHAIN_NAME.test(key);

const toWords = (name: string) => (/[a-z]/.test(name) ? name.replaceAll('_', ' ') : name);

/** A name that the chain gives, in the app's language where the build knows it. OP_RETURN is no two words. */
export const nameText = (name: string): string => (isFixedText(name) ? tt(name) : toWords(name));

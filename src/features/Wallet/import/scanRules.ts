import type { ImportMode } from '@/base/chains';
import { isAddress, isPrivateKey } from '@/base/chains';
import { type ChainType, isEthereum } from '@/base/chainTypes';
import { Scheme } from '@/base/codes/scheme';
import { isEthPrivateKey } from '@/base/privateKeys';
import { isKeystore, isMnemonic } from '@/base/validators';
import { t } from '@/i18n/translate';
import { KEYSTORE, MNEMONIC, PRIVATE, PRIVATE_ETH, WATCHING } from '@/store/wallets/sources';

export type ImportScreenMode = ImportMode | typeof PRIVATE_ETH;

interface Place {
  mode: ImportScreenMode;
  chainType: ChainType;
  chainId: number | string;
}

interface Rule {
  accepts: (text: string, place: Place) => boolean;
  getMessage: () => string;
}

const invalidCode = (type: string) => t('invalid_qrcode_$type', { type });
const invalidKey = () => invalidCode(t('privatekey'));

/** Many wallets write "0x" before their keys. */
export const tidyPrivateKey = (text: string): string => text.trim().replace(/^0x/i, '');

const rules: Record<ImportScreenMode, Rule> = {
  [KEYSTORE]: {
    accepts: (text, { chainType }) => isKeystore(text, chainType),
    getMessage: () => invalidCode('Keystore'),
  },
  [MNEMONIC]: { accepts: isMnemonic, getMessage: () => invalidCode(t('mnemonic')) },
  [PRIVATE]: {
    accepts: (text, { chainType, chainId }) => isPrivateKey(tidyPrivateKey(text), chainType, chainId),
    getMessage: invalidKey,
  },
  [PRIVATE_ETH]: { accepts: (text) => isEthPrivateKey(tidyPrivateKey(text)), getMessage: invalidKey },
  // The form asks for an address of its chain.
  [WATCHING]: { accepts: (text) => isAddress(text), getMessage: () => t('scan_right_address') },
};

function takeAddress(text: string): string {
  const { invalid, targetAddress } = new Scheme(text);
  return invalid || !targetAddress ? text : targetAddress;
}

/** What a scanned code holds for the form; fails with a text for the user when it can't be right. */
export function readScan(text: string, place: Place): string {
  const isPayment = place.mode === WATCHING && isEthereum(place.chainType);
  const content = isPayment ? takeAddress(text) : text;
  const { accepts, getMessage } = rules[place.mode];
  if (!accepts(content, place)) throw new Error(getMessage());
  return content;
}

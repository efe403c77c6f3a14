import { getChainNameByChainType, getChainTypeByAddress, isAddress } from '@/base/chains';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { Scheme } from '@/base/codes/scheme';
import { isValidNSDomain } from '@/features/Transfer/receiver/domains';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { ContactRecord } from '@/store/models/types';
import { newSessionSelector } from '@/store/selectors';

/** A contact in the making. */
export interface ContactDraft {
  id?: string;
  chainType: ChainType;
  name: string;
  description: string;
  address: string;
  /** What the address stands for: that of a name once it is found, else the text itself. */
  mappingAddress: string;
}

export const isValidChainType = newSessionSelector(({ Chain }, chainType: ChainType) =>
  Boolean(Chain.withId(chainType)),
);

export function toDraft(contact: Partial<ContactRecord>): ContactDraft {
  const { id, name = '', description = '', address = '' } = contact;
  const chainType = contact.chainType ?? getChainTypeByAddress(address) ?? chainTypes.ETHEREUM;
  return changeDraft({ id, chainType, name, description, address: '', mappingAddress: '' }, { address });
}

/** With another address or chain the last answer about the address holds no longer. */
export function changeDraft(draft: ContactDraft, fields: Partial<ContactDraft>): ContactDraft {
  const changed = { ...draft, ...fields };
  if (fields.mappingAddress !== undefined) return changed;
  if (fields.address === undefined && fields.chainType === undefined) return changed;
  const { address } = changed;
  return { ...changed, mappingAddress: isValidNSDomain(address) ? '' : address.trim() };
}

/** Why the contact can't be saved; the empty text when it can. */
export function validateContact({ name, chainType, address, mappingAddress }: ContactDraft): string {
  if (!name.trim()) return t('empty_name');
  if (!isValidChainType(chainType)) return t('empty_chain');
  if (isValidNSDomain(address) && !mappingAddress) return t('cant_resolve_address');
  if (!isAddress(mappingAddress, chainType)) {
    return t('invalid_$chain_address', { chain: getChainNameByChainType(chainType) });
  }
  return '';
}

const toKey = (address: string) => address.trim().toLowerCase();

export const hasOtherWithAddress = (
  contacts: readonly ContactRecord[],
  { id, chainType, address }: ContactDraft,
): boolean =>
  contacts.some(
    (contact) =>
      contact.id !== id &&
      contact.chainType === chainType &&
      toKey(address) !== '' &&
      toKey(contact.address) === toKey(address),
  );

/** The id of a new contact. One whose address was changed since keeps the id of its first address. */
export function makeContactId(
  contacts: readonly ContactRecord[],
  { chainType, address }: ContactDraft,
): string {
  const ids = new Set(contacts.map(({ id }) => id));
  const id = `${chainType}-${address.trim()}`;
  let free = id;
  for (let number = 2; ids.has(free); number += 1) free = `${id}-${number}`;
  return free;
}

function readScheme({ contractFunction, targetAddress, params }: Scheme): string | undefined {
  if (contractFunction === 'transfer') return params.address;
  return targetAddress || params.address || params.to;
}

/** The address that a scanned code holds; throws the text for the user when it holds none. */
export function readScannedAddress(text: string, chainType: ChainType): string {
  const scheme = new Scheme(text);
  const isOwnScheme = !scheme.invalid && scheme.chainType === chainType;
  const isPlain = isAddress(text, chainType) || isValidNSDomain(text);
  const address = isOwnScheme ? readScheme(scheme) : isPlain && text;
  const report = { scheme: 'Transfer', from: 'Transfer' };
  if (!address) {
    track('scan_result', { ...report, message: 'invalid address' });
    throw new Error(t('scan_right_address'));
  }
  track('scan_result', report);
  return address;
}

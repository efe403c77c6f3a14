import { CREATE_CONTACT, DELETE_CONTACT, UPDATE_CONTACT } from '@/store/models/models';
import type { ContactRecord } from '@/store/models/types';

type OneOrMore<T> = T | readonly T[];

/** Adds or replaces; a contact without id or time gets them. */
export const createContact = (payload: OneOrMore<Omit<ContactRecord, 'id'> & { id?: string }>) => ({
  type: CREATE_CONTACT,
  payload,
});

export const updateContact = (payload: ContactRecord) => ({ type: UPDATE_CONTACT, payload });

export const deleteContact = (payload: OneOrMore<Pick<ContactRecord, 'id'>>) => ({
  type: DELETE_CONTACT,
  payload,
});

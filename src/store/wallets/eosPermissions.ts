/*
 * Compares an EOS account's stored permissions with newly received ones and records a notice for
 * the wallet when they differ. Both lists are first put in a like order, then compared without
 * their linked actions, and with them only where both sides have them.
 */
import deepEqual from 'fast-deep-equal';
import { isEos } from '@/base/chainTypes';
import { updateEosPermissions } from '@/store/localData/globalSetters';
import type { EosPermission, WalletRecord } from '@/store/models/types';

/** The list with one permission put first. */
export const sortPermissions = (permissions: EosPermission[] = [], first = 'owner'): EosPermission[] => [
  ...permissions.filter(({ perm_name }) => perm_name === first),
  ...permissions.filter(({ perm_name }) => perm_name !== first),
];

const withoutActions = (permissions: EosPermission[]) =>
  permissions.map(({ linked_actions: _, ...permission }) => permission);

const getActions = (permissions: EosPermission[]) => permissions.map(({ linked_actions }) => linked_actions);

export function permissionsChanged(one: EosPermission[], other: EosPermission[]): boolean {
  if (!deepEqual(withoutActions(one), withoutActions(other))) return true;
  // A list without linked actions says nothing about them, so one permission lacking the field on
  // either side skips this comparison. An empty list of actions still counts as present.
  const hasAllActions = [...one, ...other].every(({ linked_actions }) => linked_actions);
  return hasAllActions && !deepEqual(getActions(one), getActions(other));
}

/** Raises the notice that an account's permissions are no longer those the wallet knew. */
export function checkEosPermissions(stored: WalletRecord, fields: Partial<WalletRecord>): void {
  if (!isEos(stored.chainType) || !stored.permissions || !fields.permissions) return;
  // The comparison goes by position, so a moved owner entry alone must not count as a change.
  const [before, after] = [sortPermissions(stored.permissions), sortPermissions(fields.permissions)];
  if (permissionsChanged(before, after)) updateEosPermissions({ status: 1, walletId: stored.id });
}

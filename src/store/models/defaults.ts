import type { ModelName, ModelRecords } from '@/store/tables';

/** The fields that a new row of each model starts with. */
export const defaults: { [Name in ModelName]: () => Partial<ModelRecords[Name]> } = {
  Chain: () => ({}),
  Wallet: () => ({
    networkConfig: { currentId: null },
    avatar: 1,
    createdAt: Math.round(Date.now() / 1000),
    permissions: [],
  }),
  AssetToken: () => ({ isMain: false, visible: 'CLOSE', transferable: true, precision: 4 }),
  Tx: () => ({}),
  Contact: () => ({}),
  AllowancePending: () => ({}),
};

/** As contracts publish it, reduced to what packing needs. */
export interface ContractDescription {
  structs: { name: string; base: string; fields: { name: string; type: string }[] }[];
  actions: { name: string; type: string; ricardian_contract: string }[];
}

const describe = (
  actions: Record<string, Record<string, string>>,
  records: Record<string, Record<string, string>> = {},
): ContractDescription => ({
  structs: Object.entries({ ...records, ...actions }).map(([name, fields]) => ({
    name,
    base: '',
    fields: Object.entries(fields).map(([field, type]) => ({ name: field, type })),
  })),
  actions: Object.keys(actions).map((name) => ({ name, type: name, ricardian_contract: '' })),
});

const TOKEN_CONTRACT = 'eosio.token';
const SYSTEM_CONTRACT = 'eosio';

export const tokenTransfer = describe({
  transfer: { from: 'name', to: 'name', quantity: 'asset', memo: 'string' },
});

const stake = { from: 'name', receiver: 'name' };

/** The actions of the system's contract that the app itself builds. */
const systemActions = describe(
  {
    buyram: { payer: 'name', receiver: 'name', quant: 'asset' },
    sellram: { account: 'name', bytes: 'int64' },
    delegatebw: { ...stake, stake_net_quantity: 'asset', stake_cpu_quantity: 'asset', transfer: 'bool' },
    undelegatebw: { ...stake, unstake_net_quantity: 'asset', unstake_cpu_quantity: 'asset' },
    newaccount: { creator: 'name', name: 'name', owner: 'authority', active: 'authority' },
    updateauth: { account: 'name', permission: 'name', parent: 'name', auth: 'authority' },
  },
  {
    permission_level: { actor: 'name', permission: 'name' },
    key_weight: { key: 'public_key', weight: 'uint16' },
    permission_level_weight: { permission: 'permission_level', weight: 'uint16' },
    wait_weight: { wait_sec: 'uint32', weight: 'uint16' },
    authority: {
      threshold: 'uint32',
      keys: 'key_weight[]',
      accounts: 'permission_level_weight[]',
      waits: 'wait_weight[]',
    },
  },
);

/**
 * Never change. What a payment says and signs is in nobody's hands then, not even in the node's. Other tokens
 * take the same transfer as EOS, if their contract is no special one.
 */
export function findOwnDescription(contract: string, action: string): ContractDescription | undefined {
  if (action === 'transfer') return tokenTransfer;
  const isKnown = contract === SYSTEM_CONTRACT && systemActions.actions.some(({ name }) => name === action);
  return isKnown ? systemActions : undefined;
}

export const isMainTransfer = (contract: string, action: string): boolean =>
  contract === TOKEN_CONTRACT && action === 'transfer';

/** Whether the data have the described fields and no other, but for a memo that no contract is told. */
export function isDescribedBy({ structs }: ContractDescription, action: string, data: object): boolean {
  const fields = structs.find(({ name }) => name === action)?.fields.map(({ name }) => name) ?? [];
  const isKnown = (name: string) => name === 'memo' || fields.includes(name);
  return fields.every((name) => name in data) && Object.keys(data).every(isKnown);
}

/** Fields of messages that the key store and the hardware wallet know under names of their own. */
export const utxo = {
  txHash: 'string',
  vout: 'int32',
  amount: 'int64',
  address: 'string',
  scriptPubKey: 'string',
  derivedPath: 'string',
  sequence: 'int64',
} as const;

export const filecoinMessage = {
  to: 'string',
  from: 'string',
  nonce: 'uint64',
  value: 'string',
  gasLimit: 'int64',
  gasFeeCap: 'string',
  gasPremium: 'string',
  method: 'uint64',
  params: 'string',
} as const;

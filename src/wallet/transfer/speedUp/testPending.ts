import { ADDRESS_ETH } from '@/base/constants';
import type { Tx } from '@/store/transactions/txRecord';
import { ALICE, BOB } from '@/store/wallets/testStore';

export const now = () => Math.floor(Date.now() / 1000);

/** A payment that has waited long enough to be replaced. */
export const pending = (fields: Partial<Tx> = {}) =>
  ({
    id: 'old',
    txHash: '0xold',
    chainType: 'ETHEREUM',
    chainId: 1,
    address: ALICE,
    counterparty: BOB,
    contractAddress: ADDRESS_ETH,
    direction: 'SEND',
    status: 'PENDING',
    nonce: 7,
    timestamp: now() - 121,
    rawSignParams: {
      chainType: 'ETHEREUM',
      chainId: 1,
      to: BOB,
      value: '5',
      nonce: 7,
      gas: '90000',
      gasPrice: '10000000000',
      type: null,
      accessList: [{ address: BOB, storageKeys: [] }],
    },
    ...fields,
  }) as Tx;

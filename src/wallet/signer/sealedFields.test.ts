import { expect, test } from 'vitest';
import type { WalletChainType } from '@/base/chainTypes';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { TransactionFields } from './requests';
import { seal } from './seal';
import type { TransactionInputs } from './sealed';
import { getSignParams } from './signParameters';

/** Names every field, so that the compiler asks for a new one here. */
type Filled<Fields> = Fields extends unknown ? { [Name in keyof Required<Fields>]: Fields[Name] } : never;

/** The fields of a request, and what key store and device get of them. */
type Filling<Chain extends WalletChainType> = [
  fields: Filled<TransactionFields[Chain]>,
  input: Filled<TransactionInputs[Chain]>,
];

const address = 'sender';
const some = <Value>(part: unknown) => part as Value;

const noFees = { gasPrice: undefined, maxFeePerGas: undefined, maxPriorityFeePerGas: undefined };

const ethereum = (fees: Partial<Record<keyof typeof noFees, string>>): Filling<'ETHEREUM'> => {
  const common = { chainId: 'id', to: 'to', value: '1', data: '0x02', nonce: '3', type: 1, accessList: [4] };
  const filled = { ...common, ...noFees, ...fees };
  return [
    { ...filled, gas: '5' },
    { ...filled, gasLimit: '5' },
  ];
};

const outputs = [{ txHash: 't', vout: 1, amount: '2', address }];
const coins = { to: 'to', amount: '3', fee: '4', outputs, internalUsed: 5, segWit: 'P2WPKH' };
const bitcoin = {
  ...coins,
  chainId: 'id',
  protocol: 'OMNI',
  extra: { opReturn: '0x06', propertyId: 7, feeMode: 'm' },
};

const fork: Filling<'LITECOIN' | 'BITCOINCASH'> = [
  { ...coins, extra: { feeMode: 'm' }, changeAddress: address, network: 'net' },
  {
    to: 'to',
    amount: 3,
    fee: 4,
    unspents: outputs,
    changeAddressIndex: 6,
    changeAddress: address,
    network: 'net',
    segWit: 'P2WPKH',
  },
];

const eos = {
  chainId: 'id',
  transactions: [{ txHex: 'of', publicKeys: ['many'] }],
  tr: some<TransactionFields['EOS']['tr']>('tr'),
  txHex: 'hex',
  from: address,
  to: 'to',
  amount: '1',
  symbol: 'EOS',
};

const cosmos = {
  chainId: 'id',
  msgs: [{ typeUrl: 'url', value: {} }],
  fee: { amount: [{ denom: 'uatom', amount: '1' }], gas: '2' },
  memo: 'memo',
  sequence: 3,
  accountNumber: 4,
};

const substrate: Filling<'KUSAMA' | 'POLKADOT'> = [
  {
    address,
    chainType: undefined,
    nonce: 1,
    tip: 2,
    blockHash: 'block',
    genesisHash: 'genesis',
    specVersion: 3,
    transactionVersion: 4,
    to: 'to',
    amount: '5',
    fee: '6',
    era: { current: 7, period: 8 },
    input: { rawData: 'raw' },
  },
  { rawData: 'raw' },
];

const filecoin = {
  to: 'to',
  from: address,
  nonce: 1,
  value: '2',
  gasLimit: 3,
  gasFeeCap: '4',
  gasPremium: '5',
  method: 6,
  params: 'params',
};

const nervos = some<TransactionInputs['NERVOS']>('input');

const fillings: { [Chain in WalletChainType]: Filling<Chain>[] } = {
  ETHEREUM: [ethereum({ gasPrice: '6' }), ethereum({ maxFeePerGas: '7', maxPriorityFeePerGas: '8' })],
  BITCOIN: [[bitcoin, bitcoin]],
  LITECOIN: [fork],
  BITCOINCASH: [fork],
  EOS: [[{ ...eos, publicKeys: ['key'], transactionSerialized: true }, eos]],
  COSMOS: [[cosmos, cosmos]],
  TRON: [[{ rawTx: some<TransactionFields['TRON']['rawTx']>({ raw_data_hex: 'raw' }) }, { rawData: 'raw' }]],
  NERVOS: [
    [
      {
        input: nervos,
        inputTx: some('tx'),
        to: 'to',
        amount: '1',
        fee: '2',
        changeAddress: address,
        network: 'net',
      },
      nervos,
    ],
  ],
  KUSAMA: [substrate],
  POLKADOT: [substrate],
  FILECOIN: [[{ input: filecoin, amount: '7', fee: '8', baseFee: '9' }, filecoin]],
  TEZOS: [[{ operationBytes: 'raw', input: [], branch: 'branch', protocol: 'protocol' }, { rawData: 'raw' }]],
};

const rows = Object.entries(fillings).flatMap(([chainType, chain]) =>
  chain.map(([fields, input]) => ({ chainType, fields, input })),
);

test.each(rows)('each field of $chainType gets into the seal', ({ chainType, fields, input }) => {
  // Filecoin's message is asked by its single fields.
  const asked = { ...(chainType === 'FILECOIN' && input), ...fields };
  const request = getSignParams({
    request: {
      signParams: some<TransactionParams>({ ...asked, chainType }),
      previewParams: some({ symbol: 'EOS' }),
    },
    wallet: some<WalletRecord>({ address, fileId: 'key', segWit: 'P2WPKH' }),
    network: some<NetworkRecord>({ chainId: 'id' }),
    fields: some({ ...asked, rawData: 'raw' }),
  });
  expect(request && seal(request)).toEqual({
    kind: 'transaction',
    chainType,
    input,
    request: { ...fields, chainType, address, fileId: 'key' },
  });
});

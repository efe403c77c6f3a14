import { expect, test } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { installTranslation } from '@/i18n/translate';
import type { HistoryTx } from '@/store/transactions/historyTx';
import { renderApprovalDescView } from './approvals';
import {
  assembleFlow,
  formatNftContractName,
  formatNftName,
  getNftTotalAmount,
  getTotalAmount,
} from './tokenFlows';
import {
  deriveTxTypeIcon,
  formatFeeTotal,
  formatPaidFee,
  getTxStatus,
  translateErrorMsg,
  translateTxType,
} from './txTexts';

installTranslation('en-US', {
  semantic_tx_type_approval_desc: '{{spender}} {{amount}} {{symbol}}',
  semantic_tx_type_approval_zero_desc: 'none: {{spender}} {{amount}} {{symbol}}',
  semantic_tx_type_approval_unlimited_desc: 'all: {{spender}} {{amount}} {{symbol}}',
  semantic_tx_type_contract_call: 'Call',
  unknown_token: 'Unknown token',
  tx_fail_error_msg: 'Failed: ',
  tx_failed: 'Failed',
  success: 'Successful',
  staked: 'Staked',
  failed: 'Failed',
  contract_success: 'Call successful',
});

const USD = '0x00000000000000000000000000000000000000aA';
const SWORDS = '0x00000000000000000000000000000000000000bb';
const SHIELDS = '0x00000000000000000000000000000000000000cc';

const tokenInfo: HistoryTx['tokenInfo'] = [
  { address: ADDRESS_ETH, symbol: 'ETH', decimal: 18, tokenType: '', tokenIdList: [] },
  { address: USD, symbol: 'USD', decimal: 2, tokenType: 'ERC20', tokenIdList: [] },
  { address: SWORDS, tokenType: 'ERC1155', tokenIdList: [{ id: '9', name: 'Sword' }] },
  { address: SHIELDS, symbol: 'SHD', tokenType: 'ERC721', tokenIdList: [] },
];

const make = (fields: Partial<HistoryTx>): HistoryTx => ({
  txHash: '0x1',
  caip2: 'eip155:1',
  walletAddress: '0xME',
  tokenAddress: null,
  tokenInfo,
  ...fields,
});

const flow = (direction: 'IN' | 'OUT', token: string, value: string, amount = value) => ({
  direction,
  token,
  value,
  amount,
});

test('what went out comes first, each with its sign and name', () => {
  const swap = make({
    tokenFlow: [
      flow('IN', USD.toLowerCase(), '250'),
      flow('OUT', ADDRESS_ETH, '1500000000000000000'),
      flow('IN', SWORDS, '9', '3'),
      flow('IN', SWORDS, '8', '1'),
      flow('OUT', '0xdead', '7'),
      flow('OUT', USD, '0'),
      flow('OUT', SWORDS, '0', '2'),
    ],
  });
  expect(assembleFlow(swap).map(({ flowSymbol, flow: text }) => flowSymbol + text)).toEqual([
    '-1.5 ETH',
    'Unknown token',
    '0 USD',
    '-2x NFT #0',
    '+2.5 USD',
    '+3x Sword #9',
    '+1x NFT #8',
  ]);
  expect(assembleFlow({ tokenInfo })).toEqual([]);
});

test('a row sums the movements of its own token', () => {
  const tokenFlow = [
    flow('OUT', USD, '150'),
    flow('IN', USD.toLowerCase(), '50'),
    flow('IN', ADDRESS_ETH, '1'),
    flow('OUT', SHIELDS, '42', '1'),
    flow('OUT', SWORDS, '42', '5'),
  ];
  const tx = make({ tokenFlow, txType: 'SEND', txFrom: '0xME', target: '0xYOU' });
  expect(getTotalAmount(tx, USD).toFixed()).toBe('-1');
  expect(getTotalAmount(tx, SHIELDS).toFixed()).toBe('-1');
  expect(getTotalAmount({ ...tx, target: '0xme' }, USD).toFixed()).toBe('0');
  expect(getNftTotalAmount({ ...tx, tokenAddress: SHIELDS }, '42').toFixed()).toBe('-1');
  expect(getNftTotalAmount(tx, '42').toFixed()).toBe('-6');
});

test('names of NFTs fall back', () => {
  expect(formatNftName(undefined, '', undefined, '9')).toBe('NFT #9');
  expect(formatNftName()).toBe('NFT');
  expect(formatNftContractName('', undefined)).toBe('-');
});

const UNLIMITED = String(2n ** 256n - 1n);

test.each([
  ['an allowance', USD, 'Approval', { spender: '0xS', value: '250' }, 'Shop 2.5 USD'],
  ['all there is', USD, 'Approval', { spender: '0xT', value: UNLIMITED }, 'all: 0xT MAX USD'],
  ['an allowance taken back', USD, 'Approval', { spender: '0xS', value: '0' }, 'none: Shop 0 USD'],
  [
    'an NFT taken back',
    SHIELDS,
    'Approval',
    { approved: ADDRESS_ETH, tokenId: '42' },
    `none: ${ADDRESS_ETH} 42 SHD#42`,
  ],
  ['a collection', SHIELDS, 'ApprovalForAll', { operator: '0xS', approved: true }, 'all: Shop MAX SHD'],
  [
    'a collection taken back',
    SWORDS,
    'ApprovalForAll',
    { operator: '0xS', approved: false },
    'none: Shop 0 NFT',
  ],
  ['nothing for other events', USD, 'Transfer', {}, undefined],
])('an approval tells of %s', (_case, address, eventName, payload, text) => {
  const addressInfo = [{ address: '0xs', type: 'EOA', name: 'Shop', tags: {}, logoUrl: '' }];
  const event = { address, eventName, payload };
  expect(renderApprovalDescView([event], tokenInfo, addressInfo)).toBe(text);
  expect(renderApprovalDescView([event, event], tokenInfo, addressInfo)).toBeUndefined();
});

test('types, failures and fees have their looks and texts', () => {
  expect(translateTxType('CHANGED')).toBe('Call');
  expect(deriveTxTypeIcon('CHANGED', 'SUCCESS')).toBe('contractFee');
  expect(deriveTxTypeIcon('toString', 'SUCCESS')).toBe('contractFee');
  expect(deriveTxTypeIcon('ETHER_GAS_USED', 'PENDING')).toBe('txFeeFail');
  expect(deriveTxTypeIcon('APPROVAL', 'FAILED')).toBe('txContract');
  expect([translateErrorMsg('reverted'), translateErrorMsg('')]).toEqual(['Failed: reverted', 'Failed']);
  expect(formatFeeTotal('21000000000000', 'ETH')).toBe('0.000021 ETH');
  expect([formatPaidFee('0'), formatPaidFee('1')]).toEqual(['0', '-<0.00000001']);
  expect(formatFeeTotal('0.001 ETH ~ 0.002 ETH', 'ETH')).toBe('0.001 ETH ~ 0.002 ETH');
});

test.each([
  ['a replaced payment', { status: 'REPLACED' }, 'Failed'],
  [
    'a call',
    { status: 'SUCCESS', amount: '0', contractAddress: ADDRESS_ETH, address: '0x1', counterparty: '0x2' },
    'Call successful',
  ],
  ['a stake', { status: 'SUCCESS', chainType: 'EOS', actionName: 'delegatebw' }, 'Staked Successful'],
  ['a transfer', { status: 'SUCCESS', chainType: 'EOS', actionName: 'transfer' }, 'Successful'],
] as const)('the status of %s', (_case, tx, text) => {
  expect(getTxStatus(tx).text).toBe(text);
});

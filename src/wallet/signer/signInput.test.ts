import { beforeEach, expect, test, vi } from 'vitest';
import { buildTransferData } from '@/chains/ethereum/client';
import { storeAccessor } from '@/store/storeAccessor';
import { ALICE, BOB, startWalletStore, USDC } from '@/store/wallets/testStore';
import type { PreviewParams, SignParams } from '@/wallet/signRequest/signRequest';
import {
  formatHWSignMsgInput,
  formatHWSignPreviewParams,
  formatHWSignTxInput,
  validateSignInput,
} from './signInput';

const validateSignFields = vi.hoisted(() => vi.fn());
vi.mock('@/wallet/signRequest/validation/validate', () => ({ validateSignFields }));

beforeEach(() => {
  startWalletStore();
  validateSignFields.mockReset().mockReturnValue({ valid: true, message: '' });
});

const transfer = buildTransferData(BOB, '5', 6);
const approve = `0x095ea7b3${transfer.slice(10)}`;

function check(mode: string, signParams: object, previewParams: object = {}, skipped?: string[]) {
  validateSignInput(mode, signParams as SignParams, previewParams as PreviewParams, skipped);
  const [record, rules] = validateSignFields.mock.lastCall ?? [];
  return { record, rules: rules.join() };
}

test.each([
  ['onlineTransaction', 'preview', 'tokenBalance,ethFee,tokenBalanceAndFee,value'],
  ['offlineTransaction', 'signed', ''],
])('%s of Ethereum checks the %s amount', (mode, value, more) => {
  const { record, rules } = check(
    mode,
    { chainType: 'ETHEREUM', value: 'signed', chainId: 1 },
    { value: 'preview' },
  );
  expect(record.value).toBe(value);
  expect(rules).toBe(['from,nonce,gas,to,data,chainId,password,fileId,feeData', more].filter(Boolean).join());
});

test('the rules follow the chain, the EOS action and what is skipped', () => {
  const eos = (name: string) => ({
    chainType: 'EOS',
    actions: [{ name, data: { to: 'bob', quantity: '1.5000 EOS' } }],
  });
  expect(check('onlineTransaction', eos('transfer'))).toMatchObject({
    record: { to: 'bob', amount: '1.5000' },
    rules: 'from,to,eosBalance,amount',
  });
  expect(check('onlineTransaction', eos('vote')).rules).toBe('from');
  expect(check('offlineTransaction', { chainType: 'EOS' }).rules).toBe('from,to,password');
  expect(check('onlineTransaction', { chainType: 'COSMOS' }, {}, ['password']).rules).toBe('from');
  expect(check('onlineTransaction', { chainType: 'TEZOS' }).rules).toBe('');
  expect(check('onlinePersonalSign', { chainType: 'TRON', data: 'hi' })).toMatchObject({
    record: { toSignMessage: 'hi' },
    rules: 'toSignMessage',
  });
  validateSignFields.mockReturnValue({ valid: false, message: 'invalid_toSignData' });
  expect(() => check('onlinePersonalSign', { chainType: 'TRON' })).toThrow('invalid_toSignData');
});

const nftCall = (methodId: string, ...numbers: string[]) =>
  methodId + [ALICE, BOB, ...numbers].map((word) => word.slice(2).padStart(64, '0')).join('');

const ethereum = { chainType: 'ETHEREUM', chainId: 1, to: USDC, gas: '100000', gasPrice: '1000000000' };
const usdc = { from: ALICE, decimal: 6, symbol: 'USDC', feeToken: { symbol: 'ETH', decimal: 18 } };
const ckb = { from: 'ckb1', decimal: 8, symbol: 'CKB' };

test.each<[string, object, object, object]>([
  [
    'a token transfer',
    { ...ethereum, data: transfer },
    usdc,
    { payment: '5 USDC', receiver: BOB, sender: ALICE, fee: '0.0001 ETH' },
  ],
  [
    'coins sent along with a token transfer',
    { ...ethereum, data: transfer, value: '2000000000000000000' },
    usdc,
    { payment: '5 USDC + 2 ETH' },
  ],
  [
    'coins sent along with an approval',
    { ...ethereum, data: approve, value: '2000000000000000000' },
    usdc,
    { payment: '2 ETH' },
  ],
  [
    'coins sent along with an NFT',
    { ...ethereum, data: approve.replace('0x095ea7b3', '0x42842e0e'), value: '0x1bc16d674ec80000' },
    { ...usdc, orderInfo: 'Cat #7' },
    { payment: 'Cat #7 + 2 ETH' },
  ],
  [
    'a collectible by its number, whatever the page calls it',
    { ...ethereum, data: nftCall('0x42842e0e', '0x7') },
    { ...usdc, orderInfo: 'Empty box #1', dappUrl: 'shop.com' },
    { payment: 'NFT #7', receiver: BOB },
  ],
  [
    'how many collectibles of a kind are sent',
    { ...ethereum, data: nftCall('0xf242432a', '0x7', '0x3', '0xa0', '0x0') },
    usdc,
    { payment: '3 x NFT #7', receiver: BOB },
  ],
  [
    'the signed coins, whatever the preview says',
    { ...ethereum, value: '2000000000000000000' },
    { ...usdc, value: '1' },
    { payment: '2 ETH' },
  ],
  [
    'a range of fees',
    { ...ethereum, gasPrice: undefined, maxFeePerGas: '3000000000', maxPriorityFeePerGas: '1000000000' },
    usdc,
    { payment: '0 ETH', fee: '0.0002 ETH ~ 0.0003 ETH' },
  ],
  [
    'a purchase on the exchange',
    ethereum,
    { ...usdc, simpleOrder: { side: 'buy', price: '2', amount: '1.5', total: 0 }, quote: { symbol: 'DAI' } },
    { payment: '3 DAI' },
  ],
  [
    'an Omni token, paid for in Bitcoin',
    { chainType: 'BITCOIN', protocol: 'OMNI', amount: '150000000', to: 'r' },
    { from: 's', symbol: 'USDT', contractAddress: 'omni_31', feeSize: '200', feePrice: '10' },
    { payment: '1.5 USDT', receiver: 'r', sender: 's', fee: '0.00002 BTC' },
  ],
  [
    'Bitcoin that a page calls something else',
    { chainType: 'BITCOIN', amount: '150000000', to: 'r' },
    { symbol: 'CHEAP' },
    { payment: '1.5 BTC' },
  ],
  [
    'a Cosmos send',
    {
      chainType: 'COSMOS',
      fee: { amount: [{ denom: 'uatom', amount: '500' }] },
      msgs: [
        {
          typeUrl: '/cosmos.bank.v1beta1.MsgSend',
          value: { toAddress: 'cosmos1', amount: [{ denom: 'uatom', amount: '1500000' }] },
        },
      ],
    },
    { from: 's' },
    { payment: '1.5 ATOM', receiver: 'cosmos1', sender: 's', fee: '0.0005 ATOM' },
  ],
  [
    'an EOS transfer',
    { chainType: 'EOS', tr: { actions: [{ name: 'transfer', data: { to: 'bob', quantity: '1' } }] } },
    { from: 'alice', symbol: 'EOS' },
    { payment: '1 EOS', receiver: 'bob', sender: 'alice', fee: '' },
  ],
  [
    'a Tron request of a page',
    { chainType: 'TRON' },
    { from: 's', symbol: 'TRX' },
    { payment: '', receiver: '', sender: '', fee: '' },
  ],
  [
    'a Substrate transfer with a tip',
    { chainType: 'POLKADOT', amount: '20000000000', tip: '5000000000', to: 'r' },
    { from: 's', decimal: 10, symbol: 'DOT', fee: '5000000000' },
    { payment: '2 DOT', receiver: 'r', fee: '1 DOT' },
  ],
  [
    'the fee of a Filecoin message that was sped up',
    { chainType: 'FILECOIN', amount: '2', fee: '0.001', input: { to: 'f1', gasFeeCap: 3e9, gasLimit: 1e6 } },
    { from: 's', symbol: 'FIL' },
    { payment: '2 FIL', receiver: 'f1', sender: 's', fee: '0.003 FIL' },
  ],
  [
    'a Nervos transfer',
    { chainType: 'NERVOS', amount: '6100000000', fee: '100000000' },
    ckb,
    { payment: '61 CKB', sender: 'ckb1', fee: '0.001 CKB' },
  ],
])('the hardware wallet names %s', (_name, signParams, previewParams, expected) => {
  const feeGears = { gears: [], defaultGear: 0, baseFeePerGas: '1000000000' };
  Object.assign(storeAccessor.getState().localData, { feeGearsAll: { ETHEREUM: { 1: feeGears } } });
  expect(formatHWSignPreviewParams(signParams as SignParams, previewParams as PreviewParams)).toMatchObject(
    expected,
  );
});

test('the hardware wallet gets its own form of each input', () => {
  const format = (signParams: object) => formatHWSignTxInput(signParams as SignParams, { payment: '1 EOS' });
  const omni = { chainType: 'BITCOIN', internalUsed: 0, amount: '1', extra: { propertyId: '31' } };
  expect(format(omni)).toMatchObject({ changeAddressIndex: 1, segWit: 'NONE', extra: { propertyId: 31 } });
  expect(format({ ...ethereum, gasPrice: undefined })).not.toHaveProperty('gasPrice');
  expect(format({ ...ethereum, nonce: '0x1a', value: '0x5' })).toMatchObject({ nonce: '26', value: '5' });
  expect(format({ chainType: 'EOS', chainId: 'c', transactions: [{ txHex: '00' }] })).toEqual({
    transactions: [{ txHex: '00', payment: '1 EOS', chainId: 'c' }],
  });
  expect(format({ chainType: 'COSMOS' })).toBeUndefined();

  const message = (chainType: string, signMethod?: string) =>
    formatHWSignMsgInput({ chainType, data: 'x', isHex: false, useTronHeader: true } as never, signMethod);
  expect(message('ETHEREUM', 'eth_signTypedData_v3')).toEqual({ message: 'x', isPersonalSign: false });
  expect(message('ETHEREUM', 'personal_sign')).toEqual({ message: 'x', isPersonalSign: true });
  const bytes = { chainType: 'ETHEREUM', data: '00ff', isHex: true } as never;
  expect(formatHWSignMsgInput(bytes)).toEqual({ message: '0x00ff', isPersonalSign: true });
  expect(message('TRON')).toEqual({ message: 'x', isHex: false, isTronHeader: true });
  expect(message('BITCOIN')).toBeUndefined();
});

import { beforeEach, expect, test, vi } from 'vitest';
import { toChecksumAddress } from '@/base/addresses/addresses';
import { ADDRESS_ETH } from '@/base/constants';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { buildTransferData } from '@/chains/ethereum/client';
import { createEosTransactionApi } from '@/chains/providers/eosTransactions';
import { eosApi } from '@/chains/providers/providers';
import { makeTronTransaction } from '@/chains/providers/tronTransactions';
import { depositContracts, encodeDeposit } from '@/chains/zksync/deposits';
import { showEnglish } from '@/i18n/testTexts';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, startWalletStore, USDC } from '@/store/wallets/testStore';
import { decodeMessage, encodeMessage } from '@/wallet/hardware/messages';
import { formatHWSignMsgInput, formatHWSignTxInput } from './deviceInputs';
import { formatHWSignPreviewParams } from './deviceTexts';
import type { TransactionOf } from './requests';
import { seal, sealMessage } from './seal';

const CATS = `0x${'c'.repeat(40)}`;
const UNTOLD = `0x${'d'.repeat(40)}`;
const node = vi.hoisted(() => ({
  getTokenSymbol: async (contract: string) => (contract.toLowerCase() === CATS ? 'Cats' : 'X'.repeat(9999)),
  getTokenDecimals: async (contract: string) =>
    Promise.reject(new Error(contract.toLowerCase() === UNTOLD ? 'Too many requests' : 'reverted')),
}));
vi.mock('@/chains/ethereum/networkNode', () => ({ createNetworkNode: () => node }));

const GWEI = 10 ** 9;
const ETHER = `1${'0'.repeat(18)}`;

beforeEach(() => {
  startWalletStore();
  const place = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE } as const;
  dispatch(createAssetToken({ ...place, address: USDC, symbol: 'USDC', decimal: 6 }));
  dispatch(createAssetToken({ ...place, address: ADDRESS_ETH, symbol: 'ETH', decimal: 18 }));
  dispatch(
    createAssetToken({
      ...place,
      chainType: 'BITCOIN',
      chainId: 0,
      walletAddress: 's',
      address: 'omni_31',
      symbol: 'USDT',
      decimal: 8,
    }),
  );
  const feeGears = { gears: [], defaultGear: 0, baseFeePerGas: String(GWEI) };
  Object.assign(storeAccessor.getState().localData, { feeGearsAll: { ETHEREUM: { 1: feeGears } } });
});

const call = (methodId: string, ...numbers: string[]) =>
  methodId + [ALICE, BOB, ...numbers].map((word) => word.slice(2).padStart(64, '0')).join('');

const ethereum = {
  chainType: 'ETHEREUM',
  address: ALICE,
  chainId: 1,
  to: USDC,
  gas: '100000',
  gasPrice: GWEI,
};
const bitcoin = {
  chainType: 'BITCOIN',
  address: 's',
  chainId: 0,
  to: 'r',
  fee: '2000',
  outputs: [],
  internalUsed: 0,
};
const cosmos = { denom: 'uatom', amount: '500' };

test.each<[string, object, object]>([
  [
    'a token transfer',
    { ...ethereum, data: buildTransferData(BOB, '5', 6) },
    { payment: '5 USDC', receiver: BOB, sender: ALICE, fee: '0.0001 ETH' },
  ],
  [
    'coins that go along with a token',
    { ...ethereum, data: buildTransferData(BOB, '5', 6), value: ETHER },
    { payment: '5 USDC + 1 ETH' },
  ],
  [
    'a payee of Bitcoin Cash in the newer form, as on the phone',
    { ...bitcoin, chainType: 'BITCOINCASH', to: '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu', amount: '1' },
    { receiver: 'bitcoincash:qpm2qsznhks23z7629mms6s4cwef74vcwvy22gdx6a' },
  ],
  [
    'an unlimited allowance and who gets it',
    { ...ethereum, data: encodeApproveData(BOB, `0x${'f'.repeat(64)}`) },
    { payment: 'approve unlimited USDC', receiver: BOB },
  ],
  [
    'whose account on zkSync a deposit goes to',
    { ...ethereum, to: depositContracts[1], ...encodeDeposit({ token: USDC, amount: '5000000', to: BOB }) },
    { payment: '5 USDC', receiver: BOB },
  ],
  [
    'ether that is deposited on zkSync',
    {
      ...ethereum,
      to: depositContracts[1],
      ...encodeDeposit({ token: ADDRESS_ETH, amount: ETHER, to: BOB }),
    },
    { payment: '1 ETH', receiver: BOB },
  ],
  [
    "ether that is sent to zkSync's contract without a deposit",
    { ...ethereum, to: depositContracts[1], value: ETHER },
    { payment: '1 ETH', receiver: depositContracts[1] },
  ],
  [
    'the contract that takes what only looks like a deposit',
    { ...ethereum, to: CATS, ...encodeDeposit({ token: ADDRESS_ETH, amount: ETHER, to: BOB }) },
    { payment: '1 ETH', receiver: toChecksumAddress(CATS, 'ETHEREUM') },
  ],
  [
    'a token that a busy node tells nothing of',
    { ...ethereum, to: UNTOLD, data: buildTransferData(BOB, '5', 0) },
    { payment: `5 ${toChecksumAddress(UNTOLD, 'ETHEREUM')}`, receiver: BOB },
  ],
  [
    'the right to a whole collection',
    { ...ethereum, to: CATS, data: `0xa22cb465${BOB.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}` },
    { payment: 'approve all Cats', receiver: BOB },
  ],
  [
    'a collectible by its number',
    { ...ethereum, to: CATS, data: call('0x42842e0e', '0x7') },
    { payment: 'Cats #7' },
  ],
  [
    'a collection whose own name has no end',
    { ...ethereum, to: BOB, data: call('0x42842e0e', '0x7') },
    { payment: `${'X'.repeat(17)}... #7` },
  ],
  [
    'how many collectibles of a kind are sent',
    { ...ethereum, to: CATS, data: call('0xf242432a', '0x7', '0x3', '0xa0', '0x0') },
    { payment: '3 x Cats #7', receiver: BOB },
  ],
  [
    'a range of fees',
    {
      ...ethereum,
      to: BOB,
      value: ETHER,
      gasPrice: undefined,
      maxFeePerGas: 3 * GWEI,
      maxPriorityFeePerGas: GWEI,
    },
    { payment: '1 ETH', fee: '0.0002 ETH ~ 0.0003 ETH' },
  ],
  [
    'an Omni token, paid for in Bitcoin',
    { ...bitcoin, protocol: 'OMNI', extra: { propertyId: '31' }, amount: '150000000' },
    { payment: '1.5 USDT', receiver: 'r', sender: 's', fee: '0.00002 BTC' },
  ],
  [
    "an Omni token that the wallet doesn't know in its own units",
    { ...bitcoin, protocol: 'OMNI', extra: { propertyId: 5 }, amount: '3' },
    { payment: '3 OMNI #5' },
  ],
  [
    'a Cosmos send',
    {
      ...{ chainType: 'COSMOS', address: 's', chainId: 'cosmoshub-4', sequence: 1, accountNumber: 1 },
      fee: { amount: [cosmos], gas: '1' },
      msgs: [
        {
          typeUrl: '/cosmos.bank.v1beta1.MsgSend',
          value: { toAddress: 'cosmos1', amount: [{ ...cosmos, amount: '1500000' }] },
        },
      ],
    },
    { payment: '1.5 ATOM', receiver: 'cosmos1', sender: 's', fee: '0.0005 ATOM' },
  ],
  [
    'a Substrate transfer with a tip',
    {
      ...{ chainType: 'POLKADOT', address: 's', to: 'r', input: { rawData: '' } },
      ...{ amount: '20000000000', fee: '5000000000', tip: '5000000000' },
    },
    { payment: '2 DOT', receiver: 'r', fee: '1 DOT' },
  ],
  [
    'a Filecoin message',
    {
      ...{ chainType: 'FILECOIN', address: 's' },
      input: { to: 'f1', value: `2${'0'.repeat(18)}`, gasFeeCap: 3e9, gasLimit: 1e6, method: 0 },
    },
    { payment: '2 FIL', receiver: 'f1', sender: 's', fee: '0.003 FIL' },
  ],
  [
    'what the call of a Tron contract burns at most',
    {
      chainType: 'TRON',
      address: 'TUzhcdvVcfUfahi9zJxTnjP7pGMT9og2CY',
      rawTx: makeTronTransaction(
        'TransferContract',
        { owner_address: `41${'d0'.repeat(20)}`, to_address: `41${'12'.repeat(20)}`, amount: 5_000_000 },
        { ref_block_bytes: '0001', ref_block_hash: '00'.repeat(8), expiration: 1, timestamp: 1 },
        { feeLimit: 100_000_000 },
      ),
    },
    { payment: '5 TRX', fee: '0 ~ 100 TRX' },
  ],
])('the hardware wallet names %s', async (_name, request, expected) => {
  expect(await formatHWSignPreviewParams(seal(request as TransactionOf))).toMatchObject(expected);
});

test('the hardware wallet reads what the operations of a Tezos account are called', async () => {
  showEnglish();
  const source = '006b82198cb179e8306c1bedd08f12dc863f328886f44e8101008102';
  const operationBytes =
    `a99b946c97ada0f42c1bdeae0383db7893351232a832d00d0cd716eb6f66e5616b${source}` +
    `00d670f72efd9475b62275fae773eb5f5eb1fea4f2a0880e6d21983273bf95a0af00` +
    `6c${source}94b4e4f4cb0300026fde46af0356a0476dae4e4600172dc9309b3aa400`;
  const sealed = seal({ chainType: 'TEZOS', address: 'tz1', operationBytes });
  expect(await formatHWSignPreviewParams(sealed)).toMatchObject({
    payment: 'Publish the public key + 123456.789012 XTZ',
  });
});

test('where publishing costs extra, the hardware wallet names the fee of the sheet', async () => {
  const sealed = seal({ ...ethereum, chainId: 10, to: BOB, value: ETHER } as TransactionOf);
  expect(await formatHWSignPreviewParams(sealed, `15${'0'.repeat(13)}`)).toMatchObject({
    fee: '0.00015 ETH',
  });
});

test.each([
  [
    `Transfer 1.5 USDC to: ${BOB.toLowerCase()}\nFee: 0.01 USDC\nNonce: 3`,
    { payment: 'Transfer 1.5 USDC', receiver: BOB, fee: '0.01 USDC' },
  ],
  [
    'Access zkSync account.\n\nOnly sign this message for a trusted client!',
    { payment: 'Access zkSync account.' },
  ],
  [`0x${'ab'.repeat(28)}${'00'.repeat(32)}`, { payment: 'new zkSync key' }],
  [
    `Fee: 0.1 ETH\nTransfer 1.0 ETH to: ${BOB}\nTransfer 9.0 ETH to: ${ALICE}\nNonce: 3`,
    { payment: 'Transfer 1.0 ETH + Transfer 9.0 ETH', receiver: `${BOB}, ${ALICE}`, fee: '0.1 ETH' },
  ],
  [`Hello\nFee: none`, { payment: '', receiver: '', fee: '' }],
])('the hardware wallet tells what a message orders: %s', async (data, expected) => {
  const sealed = sealMessage({ chainType: 'ETHEREUM', address: ALICE, data });
  expect(await formatHWSignPreviewParams(sealed)).toMatchObject({ ...expected, sender: ALICE });
});

test('the hardware wallet names every transfer of an EOS transaction, and who gets it', async () => {
  eosApi.api = createEosTransactionApi({ get_abi: async () => ({}) } as never);
  const pay = (to: string, quantity: string) => ({
    account: 'eosio.token',
    name: 'transfer',
    authorization: [{ actor: 'alice', permission: 'active' }],
    data: { from: 'alice', to, quantity, memo: '' },
  });
  const header = { expiration: '2026-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 1 };
  const actions = [pay('bob', '0.0001 EOS'), pay('eve', '900.0000 EOS')];
  const txHex = await eosApi.api.serializeTransaction({ ...header, actions });
  const request = { chainType: 'EOS', address: 'alice', chainId: 'c', transactions: [{ txHex }] };
  expect(await formatHWSignPreviewParams(seal(request as unknown as TransactionOf))).toMatchObject({
    payment: '0.0001 EOS + 900.0000 EOS',
    receiver: 'bob, eve',
    sender: 'alice',
  });
});

const texts = { payment: '1 EOS', receiver: 'bob', sender: 'alice', fee: '' };

test('the hardware wallet gets amounts beyond 2^53 exactly', () => {
  const amount = '2898197285601766573';
  const input = formatHWSignTxInput(
    seal({ ...bitcoin, amount } as unknown as TransactionOf<'BITCOIN'>),
    texts,
  );
  const read = decodeMessage('btcapi.BtcTxInput', encodeMessage('btcapi.BtcTxInput', input));
  expect(read).toMatchObject({ amount: BigInt(amount), changeAddressIndex: 1 });
});

test('the hardware wallet gets its own form of each input', () => {
  const format = (request: object) =>
    formatHWSignTxInput(seal(request as TransactionOf<'BITCOIN' | 'ETHEREUM' | 'EOS'>), texts);
  const omni = { ...bitcoin, amount: '1', extra: { propertyId: '31' } };
  expect(format(omni)).toMatchObject({ changeAddressIndex: 1, segWit: 'NONE', extra: { propertyId: 31 } });
  const takesTokens = 'bitcoincash:zr7fzmep8g7h7ymfxy74lgc0v950j3r295z4y4gq0v';
  expect(format({ ...bitcoin, chainType: 'BITCOINCASH', to: takesTokens, amount: '1' })).toMatchObject({
    to: 'bitcoincash:qr7fzmep8g7h7ymfxy74lgc0v950j3r2959lhtxxsl',
  });
  expect(format({ ...ethereum, gasPrice: undefined })).not.toHaveProperty('gasPrice');
  expect(format({ ...ethereum, nonce: '0x1a', value: '0x5' })).toMatchObject({ nonce: '26', value: '5' });
  expect(format({ chainType: 'EOS', chainId: 'c', transactions: [{ txHex: '00' }] })).toEqual({
    transactions: [{ txHex: '00', ...texts, chainId: 'c' }],
  });

  const message = { chainType: 'ETHEREUM', address: ALICE, data: 'x', isHex: false } as const;
  expect(formatHWSignMsgInput(sealMessage(message, 'typedData'))).toEqual({
    message: 'x',
    isPersonalSign: false,
  });
  expect(formatHWSignMsgInput(sealMessage({ ...message, data: '00ff', isHex: true }))).toEqual({
    message: '0x00ff',
    isPersonalSign: true,
  });
  const tron = { chainType: 'TRON', address: 'T', data: 'x', useTronHeader: true } as const;
  expect(formatHWSignMsgInput(sealMessage(tron))).toEqual({ message: 'x', isHex: false, isTronHeader: true });
  // Sites that log in name no kind.
  const login = formatHWSignMsgInput(sealMessage({ ...tron, data: '0x00ff' }));
  expect(login).toEqual({ message: '0x00ff', isHex: true, isTronHeader: true });
});

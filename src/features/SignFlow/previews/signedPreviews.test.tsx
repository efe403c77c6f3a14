import { act, fireEvent, render, screen } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ADDRESS_ETH } from '@/base/constants';
import { encodeApproveData } from '@/chains/ethereum/callData';
import { tokenTransfer } from '@/chains/providers/eosContracts';
import { createEosTransactionApi } from '@/chains/providers/eosTransactions';
import { eosApi, initTronWeb } from '@/chains/providers/providers';
import { makeTronTransaction } from '@/chains/providers/tronTransactions';
import type { DecodedMethod } from '@/chains/substrate/client';
import { polkadotClient } from '@/chains/substrate/client';
import { forgeBytesAtLocale } from '@/chains/tezos/forging';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { typedDataHash } from '@/native/keyStore/chains/typedData';
import type { NetworkRecord } from '@/store/models/types';
import { dispatch, storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, mainnet, startWalletStore, USDC } from '@/store/wallets/testStore';
import { readFacts } from '@/wallet/signer/facts/readFacts';
import { readMessageFacts, readTestFacts } from '@/wallet/signer/facts/testFacts';
import type { TransactionOf } from '@/wallet/signer/requests';
import { seal } from '@/wallet/signer/seal';
import type { PreviewParams } from '@/wallet/signRequest/signRequest';
import { previewRegistry } from './previewRegistry';

const { showPrompt, toPostView, buildApproval } = vi.hoisted(() => {
  globalThis.Uint8Array = Object.getPrototypeOf(Buffer);
  return {
    showPrompt: vi.fn<(prompt: { onConfirm: (text: string) => void }) => void>(),
    toPostView: vi.fn(),
    buildApproval: vi.fn<(approval: { amount: unknown }) => Promise<object>>(),
  };
});
vi.mock('@/ui/dialog/showPrompt', () => ({ showPrompt }));
vi.mock('@/services/support/pages', () => ({ toPostView, toHelpCenter: vi.fn() }));
vi.mock('@/chains/tron/client', async (load) => ({
  ...(await load<object>()),
  buildApproveTxAsync: buildApproval,
}));
vi.mock('@/chains/tron/assets', async (load) => ({
  ...(await load<object>()),
  getTRC20TokenByAddress: async (address: string) => {
    if (address === TOKEN.address) return { symbol: 'USDT', decimal: 6, tokenType: 'trc20' };
    if (address === NFT.address) return { symbol: 'CAT', tokenType: 'trc721' };
    throw new Error('token_not_found');
  },
}));

const TOKEN = {
  hex: '41a614f803b6fd780986a42c78ec9c7f77e6ded13c',
  address: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t',
};
const NFT = {
  hex: '418840e6c55b9ada326d211d818c34a994aeced808',
  address: 'TNPeeaaFB7K9cmo4uQpcU32zGK8G1NYqeL',
};
const SPENDER = { hex: `41${'12'.repeat(20)}`, address: 'TBckp5W67rgZ8kE5CArzqWgCpBHPqarGht' };
const OWNER = '41d0b2b0ee2f8b4ab8bfa5c1ea5a8ee3b1c44d2a11';
const TRON_PAYER = 'TUzhcdvVcfUfahi9zJxTnjP7pGMT9og2CY';

const handleCancel = vi.fn();
const handleConfirm = vi.fn();
const onRefuse = vi.fn();
beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  const { getState } = storeAccessor;
  Object.assign(storeAccessor, { getState: () => ({ ...getState(), device: {} }) });
  initTronWeb('https://tron');
  dispatch(createAssetToken({ ...usdc, symbol: 'USDC', decimal: 6 }));
  dispatch(createAssetToken({ ...usdc, address: BOB, symbol: 'Cats', decimal: 0 }));
});
const usdc = { chainType: 'ETHEREUM', chainId: 1, walletAddress: ALICE, address: USDC } as const;

type Shown = Partial<PreviewProps> & { signMethod?: string };

function readShownFacts(signParams: object, previewParams: Shown) {
  try {
    const signMethod = previewParams.typedData ? 'eth_signTypedData' : previewParams.signMethod;
    return 'message' in signParams
      ? readMessageFacts(signParams, previewParams, signMethod)
      : readTestFacts({ address: ALICE, ...signParams });
  } catch {
    return undefined;
  }
}

/** Shows the preview as its flow does: the signed fields also by themselves. */
function show(previewType: string, signParams: object, previewParams: Shown = {}) {
  const Preview = previewRegistry[previewType] as (props: PreviewProps) => React.ReactNode;
  const flow = { handleConfirm, handleCancel, onRefuse, jumpTo: vi.fn(), from: ALICE };
  const network = { ...mainnet, chainName: 'Ethereum' } as NetworkRecord;
  const facts = readShownFacts(signParams, previewParams);
  const props = { ...signParams, currentNetwork: network, signParams, facts, ...flow, ...previewParams };
  return render(<Preview {...(props as unknown as PreviewProps)} />);
}

const read = (label: string) => screen.getByText(label).nextElementSibling?.textContent;
const expectRefusal = async () => {
  expect(await screen.findByText('invalid_tx')).toBeTruthy();
  expect(screen.queryByRole('button', { name: /next|confirm/ })).toBeNull();
  expect(onRefuse).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ message: 'invalid_tx' }));
};

const word = (amount: bigint) => amount.toString(16).padStart(64, '0');
const callOf = (methodId: string, amount: bigint) =>
  `${methodId}${BOB.slice(2).padStart(64, '0')}${word(amount)}`;
const approval = (data: string, more: object = {}) =>
  [
    'PreviewERC20Approve',
    { chainType: 'ETHEREUM', chainId: 1, to: USDC, data, ...more },
    { symbol: 'USDC', decimal: 6, gas: 21000, gasPrice: 1 },
  ] as const;

test.each<[string, string, object, string, string, boolean]>([
  ['a plain approval', callOf('0x095ea7b3', 2n ** 256n - 1n), {}, 'request_allowance', 'unlimited', true],
  [
    'an increase',
    callOf('0x39509351', 1_500_000n),
    {},
    'request_allowance',
    'increase_$amount 1.5000 USDC',
    false,
  ],
  [
    'a decrease',
    callOf('0x66188463', 1_500_000n),
    {},
    'request_allowance',
    'decrease_$amount 1.5000 USDC',
    false,
  ],
  ['an end', callOf('0x095ea7b3', 0n), { dappUrl: 'https://a.example' }, 'cancel_allowance', '0', false],
  ['no decrease', callOf('0x66188463', 0n), {}, 'request_allowance', 'decrease_$amount 0', false],
  [
    'the first piece of a collection in place',
    callOf('0x095ea7b3', 0n),
    { to: BOB },
    'request_allowance',
    '0 Cats',
    false,
  ],
])('%s of an allowance', async (_name, data, previewParams, title, amount, isEditable) => {
  const [type, signParams, more] = approval(data, { value: '1000000000000000000', ...previewParams });
  show(type, signParams, { ...more, ...previewParams });
  expect(screen.getByText(title)).toBeTruthy();
  expect(read('allowance_amount')).toBe(amount);
  expect(read('payment_amount')).toBe('1 ETH');
  expect(screen.queryAllByRole('button', { name: /allowance_amount/ })).toHaveLength(isEditable ? 1 : 0);
});

test('a changed allowance is signed in whole base units, and what is no amount is not', () => {
  const onChangeData = vi.fn();
  const [type, signParams, more] = approval(callOf('0x095ea7b3', 5n));
  show(type, signParams, { ...more, onChangeData });
  fireEvent.click(screen.getByRole('button', { name: /allowance_amount/ }));
  const { onConfirm } = showPrompt.mock.lastCall?.[0] ?? {};
  for (const text of ['1e60', 'Infinity', '0x10', '-1', '9'.repeat(30)]) onConfirm?.(text);
  expect(onChangeData).not.toHaveBeenCalled();
  onConfirm?.('1.23456789');
  expect(onChangeData.mock.calls).toEqual([[encodeApproveData(BOB, 1_234_567)]]);
});

test.each([
  ['gives', 1n, 'USDC', 1],
  ['ends', 0n, '0 USDC', 0],
])('a call that %s the right to all pieces of a collection', (_name, isAllowed, amount, warnings) => {
  const data = callOf('0xa22cb465', isAllowed);
  const signParams = { chainType: 'ETHEREUM', chainId: 1, to: USDC, value: '0', data };
  show('PreviewTransfer', signParams, { gas: 21000, gasPrice: 1 });
  expect([read('allowance_amount'), read('allowance_address')]).toEqual([
    amount,
    expect.stringContaining(BOB),
  ]);
  expect(screen.queryAllByRole('alert')).toHaveLength(warnings);
});

test('an approval whose amount is cut short is refused', async () => {
  show(...approval(callOf('0x095ea7b3', 5n).slice(0, -2)));
  await expectRefusal();
});

const toHex = (text: string) => `0x${Buffer.from(text).toString('hex')}`;
const LOGIN = 'Login: shop.example, code 123456';

test.each([
  ['text in hexadecimal', toHex('Grüezi'), 'Grüezi'],
  ['text as long as a hash', toHex(LOGIN), LOGIN],
  ['a hash', `0x${'ab'.repeat(32)}`, `0x${'ab'.repeat(32)}`],
  ['text that only looks like hexadecimal', 'cafe', 'cafe'],
  ['bytes that are no text', '0xfffe01', '0xfffe01'],
  ['marks that would turn it around', 'pay \u202e001', 'pay \\u202e001'],
])('a personal message shows %s', (_name, message, text) => {
  show('PreviewPersonalSign', { chainType: 'ETHEREUM', address: ALICE, message });
  expect(read('message')).toBe(text);
});

const TERMS = 'I agree to the Terms of Service.';

test.each([
  ['a hash of typed data', 'eth_signTypedData_v4', `0x${'61'.repeat(32)}`, 1],
  ['a hash as a message', 'personal_sign', `0x${'ab'.repeat(32)}`, 1],
  ['a hash whose bytes are a text', 'personal_sign', '\u0003~'.repeat(16), 1],
  ['a hash whose bytes are letters and marks', 'personal_sign', '4f?K/x:9Lq#v2~Rw;8bN!zT(5cH&j7Yd', 1],
  ['32 letters', 'personal_sign', TERMS, 0],
  ['their bytes', 'personal_sign', `0x${Buffer.from(TERMS).toString('hex')}`, 0],
])('whether it could stand for a payment: %s', (_name, signMethod, message, warnings) => {
  show('PreviewPersonalSign', { chainType: 'ETHEREUM', address: ALICE, message }, { signMethod });
  expect(screen.queryAllByText('sign_scanned_hash_warning')).toHaveLength(warnings);
});

test.each([
  ['shop.example', 'https://shop.example/cart', false],
  ['https://shop.example:8443', 'www.shop.example', false],
  ['bank.example', 'https://shop.example', true],
  ['bank.example', 'bank.example.shop.example', true],
  ['shop.example', undefined, false],
  ['shop.example', '-', false],
  ['www.shop.example', 'https://app.shop.example', false],
  ['alice.shop.example', 'https://bob.shop.example', true],
])('a login at %s that %s asks for is warned of: %s', (site, dappUrl, isForeign) => {
  const text = `${site} wants you to sign in with your Ethereum account:\n${ALICE}\n\nURI: https://x.example`;
  const request = { chainType: 'ETHEREUM', address: ALICE, message: toHex(text) };
  show('PreviewPersonalSign', request, { dappUrl });
  expect(screen.queryAllByText('sign_foreign_login_warning')).toHaveLength(isForeign ? 1 : 0);
});

test('a long message shows whole, and only web addresses in it are links', () => {
  const start = `javascript:alert(1) (https://a.example/x). ${'word '.repeat(29)}`;
  const message = `${start}https://b.example/y ${'word '.repeat(60)}MIDDLE ${'word '.repeat(60)}`;
  show('PreviewPersonalSign', { chainType: 'ETHEREUM', address: ALICE, message });
  expect(read('message')).toBe(message);
  for (const link of screen.getAllByRole('link')) fireEvent.click(link);
  expect(toPostView.mock.calls).toEqual([
    ['https://a.example/x', ''],
    ['https://b.example/y', ''],
  ]);
});

test('typed data are shown when they are what the signed hash stands for', () => {
  const typedData = {
    types: { EIP712Domain: [{ name: 'name', type: 'string' }], Mail: [{ name: 'text', type: 'string' }] },
    primaryType: 'Mail',
    domain: { name: 'Post' },
    message: { text: 'hello' },
  };
  const hash = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  const request = { chainType: 'ETHEREUM', address: ALICE, isHex: true };
  show('PreviewSignTypedData', { ...request, message: hash }, { typedData });
  expect(read('message')).toContain('"text": "hello"');
  const told = { ...typedData, message: { text: 'good bye' } };
  const readTold = () =>
    readMessageFacts({ ...request, message: hash }, { typedData: told }, 'eth_signTypedData');
  expect(readTold).toThrow('invalid_tx');
});

test('typed data are shown as they are signed, on the chain that they are signed for', () => {
  const typedData = {
    types: {
      EIP712Domain: [{ name: 'chainId', type: 'uint256' }],
      Permit: [
        { name: 'spender', type: 'address' },
        { name: 'allowed', type: 'bool' },
      ],
    },
    primaryType: 'Permit',
    domain: { chainId: '0x539', verifyingContract: USDC },
    message: { note: 'a login', spender: BOB, allowed: 'false' },
  };
  const message = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  show('PreviewSignTypedData', { chainType: 'ETHEREUM', address: ALICE, message }, { typedData });
  expect(JSON.parse(read('message') ?? '')).toEqual({ spender: BOB, allowed: true });
  expect(screen.queryByText(USDC)).toBeNull();
  expect(screen.getByText('Chain ID 1337')).toBeTruthy();
});

const MAX_160 = (2n ** 160n - 1n).toString();
const field = (text: string) => {
  const [type = '', name = ''] = text.split(' ');
  return { type, name };
};
const permits: [string, Record<string, string[]>, object, string[]][] = [
  [
    'of a token',
    { Permit: ['address spender', 'uint256 value'] },
    { spender: BOB, value: '2500000' },
    ['2.5000 USDC'],
  ],
  [
    'that says yes to all',
    { Permit: ['address spender', 'bool allowed'] },
    { spender: BOB, allowed: true },
    ['unlimited USDC'],
  ],
  [
    'for several tokens, the largest number of fewer bits among them',
    { Permit: ['Details[] details', 'address spender'], Details: ['address token', 'uint160 amount'] },
    {
      details: [
        { token: USDC, amount: MAX_160 },
        { token: USDC, amount: '1' },
      ],
      spender: BOB,
    },
    ['unlimited USDC', '0.000001 USDC'],
  ],
  [
    'deep in an order',
    { Permit: ['Order order'], Order: ['Right right'], Right: ['address spender', 'uint256 amount'] },
    { order: { right: { spender: BOB, amount: '1000000' } } },
    ['1.0000 USDC'],
  ],
];
function showTyped(kinds: Record<string, string[]>, message: object) {
  const types = Object.fromEntries(Object.entries(kinds).map(([name, fields]) => [name, fields.map(field)]));
  const domainFields = ['uint256 chainId', 'address verifyingContract'].map(field);
  const typedData = {
    types: { EIP712Domain: domainFields, ...types },
    primaryType: Object.keys(kinds)[0],
    domain: { chainId: 1, verifyingContract: USDC },
    message,
  };
  const hash = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  show('PreviewSignTypedData', { chainType: 'ETHEREUM', address: ALICE, message: hash }, { typedData });
}

test.each(permits)('a signed permit %s names spender and amount', (_name, kinds, message, amounts) => {
  showTyped(kinds, message);
  const shown = screen.getAllByText('allowance_amount').map((label) => label.nextElementSibling?.textContent);
  expect(shown).toEqual(amounts);
  expect(screen.getAllByText(BOB)).toHaveLength(amounts.length);
});

const ORDER = { PermitWitness: ['Amount permitted', 'address spender', 'Order witness'] };
test.each<[string, boolean, Record<string, string[]>, object]>([
  ['a permit', true, { Permit: ['address spender', 'uint256 value'] }, { spender: BOB, value: 1 }],
  [
    'a permit for an order',
    false,
    { ...ORDER, Amount: ['address token', 'uint256 amount'], Order: ['address payee'] },
    { permitted: { token: USDC, amount: 1 }, spender: BOB, witness: { payee: BOB } },
  ],
  [
    'a call that nobody can read',
    false,
    { MetaTransaction: ['bytes functionSignature'] },
    { functionSignature: '0x12345678' },
  ],
  [
    'a hash beside other data',
    false,
    { Withdrawal: ['address to', 'uint256 amount', 'bytes32 stateRoot'] },
    { to: BOB, amount: 1, stateRoot: `0x${'ab'.repeat(32)}` },
  ],
  ['a form', false, { Form: ['string text'] }, { text: 'hi' }],
])('the text of %s can be left below the screen: %s', (_name, isRepeated, kinds, message) => {
  const height = vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get');
  height.mockImplementation(function (this: HTMLElement) {
    const holdsText = [...this.children].some((block) => block.firstElementChild?.textContent === 'message');
    return holdsText ? 1000 : 400;
  });
  showTyped(kinds, message);
  fireEvent.click(screen.getByRole('button', { name: 'next' }));
  height.mockRestore();
  expect(handleConfirm).toHaveBeenCalledTimes(isRepeated ? 1 : 0);
});

test("an exchange's order that a page asks for says what it gives away, and for what", () => {
  const fields = ['address takerAssetAddr', 'address makerAssetAddr', 'address receiverAddr'];
  const amounts = ['uint256 takerAssetAmount', 'uint256 makerAssetAmount'];
  const typedData = {
    types: { fillWithPermit: [...fields, ...amounts].map(field) },
    primaryType: 'fillWithPermit',
    domain: { chainId: 1, verifyingContract: BOB },
    message: {
      ...{ takerAssetAddr: USDC, makerAssetAddr: ADDRESS_ETH, receiverAddr: BOB },
      ...{ takerAssetAmount: '900000000', makerAssetAmount: '1' },
    },
  };
  const hash = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  show('PreviewSignTypedData', { chainType: 'ETHEREUM', address: ALICE, message: hash }, { typedData });
  const readRow = (label: string) => screen.getByText(label).nextElementSibling?.textContent;
  expect(['payment_amount', 'return', 'quandrel_config_add_payee'].map(readRow)).toEqual([
    '900 USDC',
    '0.000000000000000001 ETH',
    BOB,
  ]);
});

test.each([
  ['Access zkSync account.\n\nOnly sign this message for a trusted client!', 'sign_zksync_key_warning'],
  [`0x${'ab'.repeat(28)}${'00'.repeat(32)}`, 'sign_zksync_key_warning'],
  [`0x${'61'.repeat(20)}0000000100000002${'62'.repeat(32)}`, 'sign_zksync_key_warning'],
  [`${'a'.repeat(20)}\0\0\0\u0001\0\0\0\u0002${'b'.repeat(32)}`, 'sign_zksync_key_warning'],
  [`Register zkSync pubkey:\n\n${'ab'.repeat(20)}`, 'sign_zksync_key_warning'],
  [`Fee: 0.1 ETH\nTransfer 9.0 ETH to: ${BOB.toLowerCase()}\nNonce: 3`, 'sign_zksync_payment_warning'],
  [`Transfer 1.5 ETH to: ${BOB.toLowerCase()}\nFee: 0.01 ETH\nNonce: 3`, 'sign_zksync_payment_warning'],
  [
    'Sign this message to access your Umbra account.\n\nOnly sign this message for a trusted client!',
    'sign_account_key_warning',
  ],
])('a message that is worth money says so: %s', (message, warning) => {
  show('PreviewPersonalSign', { chainType: 'ETHEREUM', address: ALICE, message });
  expect(screen.getByText(warning)).toBeTruthy();
});

test('a login that asks for care is worth no more than a login', () => {
  const message = 'Welcome! Only sign this message if you are on our website.';
  show('PreviewPersonalSign', { chainType: 'ETHEREUM', address: ALICE, message });
  expect(screen.getByText(message)).toBeTruthy();
  expect(screen.queryByText('sign_account_key_warning')).toBeNull();
});

test('typed data that a service makes a key of say so', () => {
  const typedData = {
    types: { EIP712Domain: [{ name: 'name', type: 'string' }], dYdX: [{ name: 'action', type: 'string' }] },
    primaryType: 'dYdX',
    domain: { name: 'dYdX Chain' },
    message: { action: 'dYdX Chain Onboarding' },
  };
  const hash = `0x${Buffer.from(typedDataHash(JSON.stringify(typedData))).toString('hex')}`;
  show('PreviewSignTypedData', { chainType: 'ETHEREUM', address: ALICE, message: hash }, { typedData });
  expect(screen.getByText('sign_account_key_warning')).toBeTruthy();
});

const reference = { ref_block_bytes: '0001', ref_block_hash: '00'.repeat(8), expiration: 1, timestamp: 1 };
type TronContractType = Parameters<typeof makeTronTransaction>[0];
const buildTron = (type: TronContractType, value: object) =>
  makeTronTransaction(type, { owner_address: OWNER, ...value }, reference);
const callToken = (contract: string, methodId: string, amount: bigint) =>
  buildTron('TriggerSmartContract', {
    contract_address: contract,
    data: `${methodId}${SPENDER.hex.slice(2).padStart(64, '0')}${word(amount)}`,
  });
/** As the flow does once the chain has named the tokens. */
async function showRead(previewType: string, signParams: object, previewParams: PreviewParams = {}) {
  const facts = await readFacts(seal({ address: TRON_PAYER, ...signParams } as TransactionOf));
  return show(previewType, signParams, { from: TRON_PAYER, facts, ...previewParams });
}
const showTron = (rawTx: ReturnType<typeof buildTron>, more = {}) =>
  showRead('PreviewTronAction', { chainType: 'TRON', rawTx }, more);

test("a Tron payment shows its memo, and a page's words below all that is signed", async () => {
  const payment = buildTron('TransferContract', { to_address: SPENDER.hex, amount: 1_000_000 });
  const memo = Buffer.from('order 12').toString('hex');
  const raw_data_hex = `${payment.raw_data_hex}5208${memo}`;
  const dappName = `Shop${'\u2800\n'.repeat(900)}To: nobody`;
  const { container } = await showTron({ ...payment, raw_data_hex }, { dappName });
  expect(screen.getByText((_, element) => element?.textContent === '1 TRX')).toBeTruthy();
  const text = container.textContent ?? '';
  const places = [SPENDER.address, TRON_PAYER, 'order 12', 'Shop To: nobody'].map((words) =>
    text.indexOf(words),
  );
  expect(places).toEqual([...places].sort((one, other) => one - other));
  expect(places).not.toContain(-1);
});

test("another account's token on Tron is named with payer and payee", async () => {
  const data = `23b872dd${[OWNER, SPENDER.hex].map((party) => party.slice(2).padStart(64, '0')).join('')}`;
  const rawTx = buildTron('TriggerSmartContract', {
    contract_address: TOKEN.hex,
    data: data + word(1_500_000n),
  });
  await showTron(rawTx, { from: 'nobody' });
  expect(screen.getByText((_, element) => element?.textContent === '1.5 USDT')).toBeTruthy();
  expect([read('payer_address'), read('payee_address')]).toEqual(['nobody', SPENDER.address]);
});

test('several equal pieces of a collection on Tron are counted', async () => {
  const parties = [OWNER, SPENDER.hex].map((party) => party.slice(2).padStart(64, '0')).join('');
  const data = `f242432a${parties}${[7n, 3n, 0xa0n, 0n].map(word).join('')}`;
  await showTron(buildTron('TriggerSmartContract', { contract_address: NFT.hex, data }));
  expect(read('order_info')).toBe('3 x CAT #7');
});

test.each<[string, ReturnType<typeof buildTron>, string, string, string]>([
  [
    'a known token',
    callToken(TOKEN.hex, '095ea7b3', 10_000_000n),
    'request_allowance',
    'allowance_amount',
    '10.0000 USDT',
  ],
  [
    'a token that nobody knows',
    callToken(OWNER, '095ea7b3', 7n),
    'request_allowance',
    'allowance_amount',
    `7 ${TRON_PAYER}`,
  ],
  ['nothing more', callToken(TOKEN.hex, '095ea7b3', 0n), 'cancel_allowance', 'allowance_amount', '0'],
  [
    'what could be the first piece of a collection',
    callToken(OWNER, '095ea7b3', 0n),
    'request_allowance',
    'allowance_amount',
    `0 ${TRON_PAYER}`,
  ],
  [
    'the first piece of a collection',
    callToken(NFT.hex, '095ea7b3', 0n),
    'request_allowance',
    'Token ID',
    '0',
  ],
])('a Tron allowance for %s names its spender', async (_name, rawTx, title, label, amount) => {
  await showTron(rawTx);
  expect(screen.getByText(title)).toBeTruthy();
  expect(read(label)).toBe(amount);
  expect(read('allowance_address')).toBe(SPENDER.address);
});

test('while a Tron allowance is built anew, the old one can not be signed', async () => {
  const onRawTxChange = vi.fn();
  const { unmount } = await showTron(callToken(TOKEN.hex, '095ea7b3', 2n ** 256n - 1n), { onRawTxChange });
  fireEvent.click(await screen.findByRole('button', { name: /allowance_amount/ }));
  const { onConfirm } = showPrompt.mock.lastCall?.[0] ?? {};
  onConfirm?.('1.1234567');
  expect(buildApproval).not.toHaveBeenCalled();

  const rawTx = callToken(TOKEN.hex, '095ea7b3', 1_500_000n);
  let answer = (_transaction: object) => {};
  buildApproval.mockReturnValue(
    new Promise((resolve) => {
      answer = resolve;
    }),
  );
  act(() => onConfirm?.('1,5'));
  expect(screen.getByRole('button', { name: 'next' }).getAttribute('aria-disabled')).toBe('true');
  expect(String(buildApproval.mock.lastCall?.[0].amount)).toBe('1500000');
  await act(async () => answer(rawTx));
  expect(onRawTxChange.mock.calls).toEqual([[rawTx]]);
  expect(screen.getByRole('button', { name: 'next' }).getAttribute('aria-disabled')).not.toBe('true');
  unmount();
  await showTron(rawTx);
  expect(read('allowance_amount')).toBe('1.5000 USDT');
});

test('other Tron transactions are listed member by member', async () => {
  await showTron(
    buildTron('FreezeBalanceContract', { frozen_balance: 5, frozen_duration: 3, resource: 'ENERGY' }),
  );
  expect(screen.getByText('FreezeBalanceContract')).toBeTruthy();
  expect([read('frozen balance'), read('resource')]).toEqual(['5', 'ENERGY']);
});

const header = { expiration: '2026-01-01T00:00:00', ref_block_num: 1, ref_block_prefix: 1 };
const pay = (to: string, quantity: string) => ({
  account: 'eosio.token',
  name: 'transfer',
  authorization: [{ actor: 'alice1234512', permission: 'active' }],
  data: { from: 'alice1234512', to, quantity, memo: '' },
});

test("all EOS actions are shown, with a page's words below them", async () => {
  eosApi.api = createEosTransactionApi({ get_abi: async () => ({}) } as never);
  const actions = [pay('bob123451234', '1.0000 EOS'), pay('carol1234512', '2.0000 EOS')];
  const txHex = await eosApi.api.serializeTransaction({ ...header, actions });
  const words = { dappName: `Shop${'\u2800\n'.repeat(900)}To: nobody`, dappIcon: 'icon.png' };
  const signParams = { chainType: 'EOS', chainId: 'c', transactions: [{ txHex }] };
  const { container } = await showRead('PreviewEosAction', signParams, words);
  const text = container.textContent ?? '';
  const places = ['1.0000 EOS', '2.0000 EOS', 'Shop To: nobody'].map((shown) => text.indexOf(shown));
  expect(places).toEqual([...places].sort((one, other) => one - other));
  expect(places).not.toContain(-1);
});

test('EOS actions of a contract that can not be read are shown as they are', async () => {
  const actions = [{ ...pay('bob123451234', '1.0000 EOS'), name: 'issue' }];
  const abi = { ...tokenTransfer, actions: [{ name: 'issue', type: 'transfer', ricardian_contract: '' }] };
  const packing = createEosTransactionApi({ get_abi: async () => ({ abi }) } as never);
  const txHex = await packing.serializeTransaction({ ...header, actions });
  eosApi.api = createEosTransactionApi({ get_abi: () => Promise.reject(new Error('offline')) } as never);
  await showRead('PreviewEosAction', { chainType: 'EOS', chainId: 'c', transactions: [{ txHex }] });
  expect(screen.getByText('issue')).toBeTruthy();
  expect(txHex).toContain(read('data'));
  expect(read('contract')).toBe('eosio.token');
  expect(screen.queryByText('quantity')).toBeNull();
});

test.each([
  ['a message', { message: 'abc' }, 'message', false],
  ['a bare hash, which can be that of a payment,', { message: 'ab'.repeat(32), isHex: true }, 'data', true],
])('%s to sign on EOS is shown whole above what it is said to be for', (_name, signed, label, isBlind) => {
  const signParams = { chainType: 'EOS', address: 'alice1234512', ...signed };
  show('PreviewEosAction', signParams, { orderInfo: 'login' });
  expect([read(label), read('order_info')]).toEqual([signed.message, 'login']);
  expect(Boolean(screen.queryByText('sign_hash_warning'))).toBe(isBlind);
});

test('Cosmos messages are shown as the chain reads them, with their coins', () => {
  const value = { toAddress: 'r', amount: [{ denom: 'uatom', amount: '1500000' }], note: 'a gift for you' };
  const msgs = [{ typeUrl: '/cosmos.bank.v1beta1.MsgSend', value }];
  const signParams = { chainType: 'COSMOS', chainId: 'c', msgs, fee: { amount: [], gas: '1' }, memo: '42' };
  const { container } = show('PreviewCosmosMsg', signParams);
  // Whoever asks writes the memo as long as he likes.
  expect(container.textContent).toMatch(/fee.*memo/);
  expect([read('amount'), read('to address'), read('memo'), read('fee')]).toEqual([
    '1.5 ATOM',
    'r',
    '42',
    '',
  ]);
  expect(screen.queryByText(/gift/)).toBeNull();
});

test.each<[string, DecodedMethod | undefined, string, string?]>([
  [
    'decoded',
    { method: { sectionName: 'balances', methodName: 'transfer' }, args: [1] },
    'balances.transfer',
  ],
  ['as it is where nobody can read it', undefined, '0x0500', 'sign_hash_warning'],
  [
    'with a warning where it gives the account away',
    { method: { sectionName: 'proxy', methodName: 'addProxy' }, args: ['5'.repeat(48)] },
    'proxy.addProxy',
    'sign_handover_warning',
  ],
  [
    'with the same warning for a part of a batch',
    {
      method: { sectionName: 'utility', methodName: 'batch' },
      args: { calls: [{ callIndex: '0x1d01', args: { delegate: '5'.repeat(48), proxy_type: 'Any' } }] },
    },
    'utility.batch',
    'sign_handover_warning',
  ],
])('a Polkadot call is shown %s, with its tip', async (_name, decoded, text, warning) => {
  const decode = vi.spyOn(polkadotClient, 'decodeMethod');
  if (decoded) decode.mockResolvedValue(decoded);
  else decode.mockRejectedValue(new Error('offline'));
  const input = { rawData: '' };
  const call = { chainType: 'POLKADOT', address: 's', method: '0x0500', tip: '0x12a05f200', input };
  const facts = await readFacts(seal(call as unknown as TransactionOf));
  show('PreviewSubstrateSignPayload', call, { facts });
  expect(screen.getByText(text)).toBeTruthy();
  expect(read('tip_amount')).toBe('0.5 DOT');
  expect(screen.queryAllByRole('alert').map(({ textContent }) => textContent)).toEqual(
    warning ? [warning] : [],
  );
});

test("a page's words on a Tezos operation stand below what is signed", () => {
  const source = 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb';
  const contents = [
    {
      ...({ kind: 'transaction', source, destination: source, amount: '2500000' } as const),
      ...{ counter: '1', fee: '1420', gas_limit: '1', storage_limit: '0' },
    },
  ];
  const branch = 'BLzyjjHKEKMULtvkpSHxuZxx6ei6fpntH2BTkYZiLgs8zLVstvX';
  const operationBytes = forgeBytesAtLocale({ branch, contents });
  const told = {
    messageHeader: { name: 'delegation', fee: 'free' },
    messages: [{ type: 'new', value: 'gift' }],
  };
  const { unmount } = show('PreviewTezos', { chainType: 'TEZOS', operationBytes }, told);
  expect([read('new'), read('fee')]).toEqual(['gift', 'free']);
  expect([read('amount'), read('payee_address'), read('miner_fee')]).toEqual([
    '2.5 XTZ',
    source,
    '0.00142 XTZ',
  ]);
  unmount();
  show('PreviewTezos', { chainType: 'TEZOS', operationBytes: 'ab12' }, told);
  expect(read('data')).toBe('ab12');
});

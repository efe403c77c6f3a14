/*
 * Runs URIs through Scheme and runUserCase against a wallet store, while navigation, alerts,
 * analytics, transfers and signing are spies. beforeEach builds the store anew, with two Ethereum
 * wallets on different networks, a Bitcoin one, an EOS one and a USDC token record for ALICE. The
 * tables then compare what reaches the transfer form or a screen with what the URI says. Offline
 * requests call userCaseTask directly, since they are plain parameters and no URI.
 */
import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { Scheme } from '@/base/codes/scheme';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import {
  ALICE,
  BOB,
  bitcoin,
  eos,
  mainnet,
  polygon,
  startWalletStore,
  USDC,
} from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { runUserCase, userCaseTask } from './userCases';

/**
 * Made by vi.hoisted because the mock factories run before this module's own code. The object
 * serves whole as the transfer module and as signFlowService.
 */
const spies = vi.hoisted(() => ({
  navigate: vi.fn(),
  alert: vi.fn(),
  track: vi.fn(),
  handleTransferSend: vi.fn(),
  getWalletAndAssetToken: vi.fn(),
  ethereumPersonalSign: vi.fn(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: { navigate: spies.navigate } }));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: spies.alert }));
vi.mock('@/services/analytics/analytics', () => ({ track: spies.track }));
vi.mock('@/wallet/transfer/transfer', () => spies);
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: spies }));
// A fixed version keeps the minVersion cases stable: 2.9.8 is older than 2.13.0 although it sorts
// after it as text, and 9.0.0 is newer.
vi.mock('@/base/device', () => ({ getVersion: () => '2.13.0', getDeviceLocale: () => 'en-US' }));

const toWallet = (chainType: WalletRecord['chainType'], address: string, network: { id: string }) =>
  storeAccessor.dispatch(createWallet({ wallet: { chainType, address }, network }));

let wallet: WalletRecord;

beforeEach(() => {
  vi.clearAllMocks();
  startWalletStore();
  toWallet('ETHEREUM', ALICE, mainnet);
  // BOB is on another network than ALICE, which the case with a named sender needs.
  toWallet('ETHEREUM', BOB, polygon);
  toWallet('BITCOIN', '1BoatSLRHtKNngkdXEeobR76b53LETtpyT', bitcoin);
  toWallet('EOS', 'alice', eos);
  // The record gives the USDC decimals for ALICE on chain 1 when the URI itself has none: 1500000
  // units become 1.5.
  const token = { address: USDC, chainType: 'ETHEREUM', symbol: 'USDC', decimal: 6 } as const;
  storeAccessor.dispatch(createAssetToken({ ...token, chainId: 1, walletAddress: ALICE }));
  wallet = selectWalletsByChain('ETHEREUM')[0] as WalletRecord;
});

/**
 * runUserCase also returns false for an invalid URI. The check here keeps a mistyped URI from
 * passing a test that expects a refusal.
 */
const open = (url: string) => {
  const scheme = new Scheme(url);
  expect(scheme.invalid).toBe(false);
  return runUserCase(scheme, 'Test', wallet, selectNetworkByWallet(wallet));
};

describe('a payment URI', () => {
  // The value parameter is in smallest units and amount in whole coins: value=2.5e18 at 18
  // decimals means 2.5. Amounts that are zero, negative or endless must arrive as an empty text.
  test.each<[string, string, object]>([
    [
      'native coin',
      `ethereum:${BOB}?value=2.5e18`,
      { to: BOB, amount: '2.5', symbol: 'ETH', from: ALICE, chainId: 1 },
    ],
    [
      'token whose decimals only the wallet knows',
      `ethereum:${USDC}@1/transfer?address=${BOB}&uint256=1500000`,
      { to: BOB, contractAddress: USDC, amount: '1.5' },
    ],
    [
      'token with decimals',
      `ethereum:${BOB}?contractAddress=${USDC}&value=1000000&decimal=6`,
      { to: BOB, contractAddress: USDC, amount: '1' },
    ],
    ['unknown token', `ethereum:${BOB}/transfer?address=${ALICE}&uint256=1000000`, { amount: '' }],
    ['smallest amount', `ethereum:${BOB}?value=1`, { amount: '0.000000000000000001' }],
    ['no amount', `ethereum:${BOB}`, { amount: '' }],
    ['an amount of nothing', `ethereum:${BOB}?value=0&amount=0`, { amount: '' }],
    ['an amount that is none', `ethereum:${BOB}?amount=-1`, { amount: '' }],
    ['an endless amount', `ethereum:${BOB}?amount=1e999999999`, { amount: '' }],
    ['an endless value', `ethereum:${BOB}?value=1e999999999&decimal=999999999`, { amount: '' }],
    [
      'Bitcoin',
      'bitcoin:1BoatSLRHtKNngkdXEeobR76b53LETtpyT?amount=0.00000001&contractAddress=x&symbol=x',
      { amount: '0.00000001', symbol: 'BTC', decimal: 8, chainId: 0 },
    ],
    [
      'Omni',
      'bitcoin:1BoatSLRHtKNngkdXEeobR76b53LETtpyT?contractAddress=omni_31&symbol=USDT',
      { contractAddress: 'omni_31', symbol: 'USDT' },
    ],
    ['EOS', 'eos:bob?amount=1.5000%20EOS', { to: 'bob', amount: '1.5', symbol: 'EOS', from: 'alice' }],
    ['EOS with many digits', 'eos:bob?quantity=12345678901234567.1234', { amount: '12345678901234567.1234' }],
    ['nothing of EOS', 'eos:bob?amount=0', { amount: '' }],
  ])('asks for: %s', (_, url, expected) => {
    open(url);
    expect(spies.handleTransferSend).toHaveBeenCalledExactlyOnceWith(
      expect.objectContaining({ ...expected, pageFrom: 'Scanner' }),
    );
  });

  // The second URI asks for chain 1, where ALICE is, but names BOB as the sender, so BOB's network
  // decides. The third has no from parameter, which is what makes the address itself count.
  it.each([
    ['the sender is on another chain', `ethereum:${ALICE}@137?value=1`],
    ['the named sender is on another chain', `ethereum:${ALICE}@1?value=1&from=${BOB}`],
    ['a Bitcoin Cash address is of the testnet', 'bchtest:qqjr7yu573z4faxw8ltgvjwpntwys08fysk07zmvce'],
  ])('stops when %s', (_, url) => {
    expect(open(url)).toBe(false);
    expect(spies.alert).toHaveBeenCalledWith('', 'network_not_match');
    expect(spies.handleTransferSend).not.toHaveBeenCalled();
  });
});

// The two typed_data rows show both outcomes of the version check for one request. In the dapp row
// the query of the inner address has to stay part of url.
test.each<[string, string, object]>([
  [
    'ethereum:import-privatekey-?value=k',
    'WalletImport',
    { chainType: 'ETHEREUM', mode: 'PRIVATE', content: 'k' },
  ],
  ['eos:contact-?address=bob', 'ContactNew', { chainType: 'EOS', address: 'bob' }],
  ['ethereum:dapp_browser-?url=https://a.b/?key=1', 'DappView', { url: 'https://a.b/?key=1', title: '' }],
  [
    `ethereum:sign-typed_data-${ALICE}?data=[]&isAddWatch=true&minVersion=2.9.8`,
    'SignedAddColdWalletOffline',
    { dataString: '[]', address: ALICE, chainType: 'ETHEREUM', isAddWatch: true },
  ],
  [
    `ethereum:sign-typed_data-${ALICE}?data=[]&minVersion=9.0.0`,
    'QRCodePlantText',
    { text: 'qrcode_is_incompatible_please_update_wallet_to_same_version' },
  ],
  ['cosmos:sign-transaction-cosmos1a?amount=1', 'QRCodePlantText', { text: 'not_support' }],
])('%s opens %s', (url, screen, passProps) => {
  open(url);
  expect(spies.navigate).toHaveBeenCalledExactlyOnceWith({ screen, passProps });
  // Neither the private key nor a page's query may show up in analytics; the calls are searched as
  // one text.
  expect(JSON.stringify(spies.track.mock.calls)).not.toMatch(/key=1|"k"/);
});

it.each(['javascript:alert(1)', 'file:///etc/hosts', ''])('opens no page at "%s"', (url) => {
  // Encoding keeps the tested address in one piece as the url parameter.
  open(`ethereum:dapp_browser-?url=${encodeURIComponent(url)}`);
  expect(spies.navigate).not.toHaveBeenCalled();
  expect(spies.alert).toHaveBeenCalledWith('', 'invalid_url');
});

it('signs a message for a watch wallet without sending anything', async () => {
  // The signing call happens before the handler's first await has to settle, so this line needs no
  // await; the alert below follows a rejected promise and needs one.
  open(`ethereum:sign-personal-${ALICE}?message=hello&signMethod=personal_sign`);
  expect(spies.ethereumPersonalSign).toHaveBeenCalledWith(
    { chainType: 'ETHEREUM', address: ALICE, message: 'hello' },
    undefined,
    expect.objectContaining({ isCold: true, signMethod: 'personal_sign' }),
  );
  spies.ethereumPersonalSign.mockRejectedValueOnce({ message: 'busy', code: 1002 });
  await open(`ethereum:sign-personal-${ALICE}?message=hello`);
  expect(spies.alert).toHaveBeenCalledWith('', 'busy');
});

it('reads an offline request of a chain that has them', () => {
  const request = { chainType: 'ETHEREUM', to: BOB, value: '1', minVersion: '2.9.8' };
  // The Bitcoin request must come first: not.toHaveBeenCalled would fail once the Ethereum one had
  // opened a screen.
  userCaseTask.offlineSignTransaction({ ...request, chainType: 'BITCOIN' }, '', wallet, mainnet);
  expect(spies.navigate).not.toHaveBeenCalled();
  userCaseTask.offlineSignTransaction(request, '', wallet, mainnet);
  expect(spies.navigate).toHaveBeenCalledWith({
    screen: 'TransferOffline',
    passProps: { payParams: request },
  });
  // An empty minVersion counts as incompatible, just as a version that is too new.
  userCaseTask.offlineSignTransaction({ ...request, minVersion: '' }, '', wallet, mainnet);
  expect(spies.navigate).toHaveBeenLastCalledWith(expect.objectContaining({ screen: 'QRCodePlantText' }));
});

it('tells why an EOS account can not be paid', () => {
  // Thrown once, so the second open below gets the mocked wallet and token.
  spies.getWalletAndAssetToken.mockImplementationOnce(() => {
    throw new Error('can_not_find_asset');
  });
  open('eos:new_eos_account-?accountName=carol&ownerKey=a&activeKey=b');
  expect(spies.alert).toHaveBeenCalledWith('', 'can_not_find_asset');
  expect(spies.navigate).not.toHaveBeenCalled();

  spies.getWalletAndAssetToken.mockReturnValueOnce({ selectedWallet: 1, selectedAssetToken: 2 });
  open('eos:new_eos_account-?accountName=carol&ownerKey=a&activeKey=b');
  // The URI names no chain, so the ID must come from the EOS wallet's network.
  const payParams = expect.objectContaining({
    accountName: 'carol',
    chainId: eos.chainId,
    selectedWallet: 1,
  });
  expect(spies.navigate).toHaveBeenCalledWith({ screen: 'EosNewAccountForm', passProps: { payParams } });
});

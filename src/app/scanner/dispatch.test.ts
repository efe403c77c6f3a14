import { beforeEach, describe, expect, it, test, vi } from 'vitest';
import { updateIdentity } from '@/store/identityActions';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { storeAccessor } from '@/store/storeAccessor';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { ALICE, BOB, bitcoin, mainnet, polygon, startWalletStore, USDC } from '@/store/wallets/testStore';
import { createWallet } from '@/store/wallets/walletActions';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { type Choice, handleScheme } from './dispatch';

const app = vi.hoisted(() => ({
  navigate: vi.fn(),
  pop: vi.fn(),
  alert: vi.fn(),
  track: vi.fn(),
  handleTransferSend: vi.fn(),
  handleMigrateFromQR: vi.fn(),
}));
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService: app }));
vi.mock('@/features/Dapp/flows/DAppFlowRegistry', () => ({
  DAppFlowRegistry: { isDAppProtocol: () => false },
}));
vi.mock('@/ui/dialog/showAlert', () => ({ showAlert: app.alert }));
vi.mock('@/services/analytics/analytics', () => ({ track: app.track }));
vi.mock('@/services/push/push', () => ({ firebaseMessage: {} }));
vi.mock('@/wallet/transfer/transfer', () => app);
vi.mock('@/native/bridges/legacy', () => ({ legacyKeyStore: {} }));
vi.mock('@/wallet/accounts/identityWallets', () => ({ randomName: () => '' }));
vi.mock('@/wallet/signRequest/signFlowService', () => ({ signFlowService: {} }));
vi.mock('@/base/device', () => ({ getVersion: () => '2.13.0', getDeviceLocale: () => 'en-US' }));

const BITCOIN_ADDRESS = '1BoatSLRHtKNngkdXEeobR76b53LETtpyT';
const IBAN = 'iban:XE7338O073KYGTWWZN0F2WZ0R8PX5ZPPZS';
const IBAN_ADDRESS = '0x00c5496aEe77C1bA1f0854206A26DdA82a81D6D8';
const WORDS = Array(12).fill('abandon').join(' ');

let choices: Choice[];
let current: WalletRecord;

const addWallet = (chainType: WalletRecord['chainType'], address: string, network: { id: string }) => {
  storeAccessor.dispatch(createWallet({ wallet: { chainType, address }, network }));
};
const addToken = (symbol: string, address: string, chainId: number, more: object = {}) => {
  const owner = { chainType: 'ETHEREUM', walletAddress: ALICE, decimal: 6 } as const;
  storeAccessor.dispatch(createAssetToken({ ...owner, symbol, address, chainId, ...more }));
};

const scan = (text: string, wallet = current) => {
  const network = selectNetworkByWallet(wallet);
  const choose = (offered: Choice[]) => {
    choices = offered;
  };
  handleScheme(text, { from: 'Assets', wallet, network, choose });
};
const choose = (title: string) => choices.find((choice) => choice.title === title)?.run();
const titles = () => choices.map(({ title }) => title);

beforeEach(() => {
  vi.clearAllMocks();
  choices = [];
  startWalletStore();
  addWallet('ETHEREUM', ALICE, mainnet);
  addWallet('BITCOIN', BITCOIN_ADDRESS, bitcoin);
  addToken('USDC', USDC, 1);
  const ofBitcoin = { chainType: 'BITCOIN', walletAddress: BITCOIN_ADDRESS, decimal: 8 };
  addToken('BTC', '0x1111111111111111111111111111111111111111', 0, { ...ofBitcoin, isMain: true });
  addToken('USDT', 'omni_31', 0, ofBitcoin);
  current = selectWalletsByChain('ETHEREUM')[0] as WalletRecord;
});

describe('a scanned text', () => {
  test.each<[string, string, string, object]>([
    ['a keystore', '{"crypto":{}}', 'WalletImport', { mode: 'KEYSTORE', content: '{"crypto":{}}' }],
    ['an Ethereum key', 'ab'.repeat(32), 'WalletImport', { mode: 'PRIVATE', chainType: 'ETHEREUM' }],
    [
      'an EOS key',
      '5KQwrPbwdL6PhXujxW37FSSQZ1JiwsST4cqQzDeyXtP79zkvFD3',
      'WalletImport',
      { mode: 'PRIVATE', chainType: 'EOS' },
    ],
    [
      'a Bitcoin key, though the wallet is of another chain',
      'KwDiBf89QgGbjEhKnhXJuH7LrciVrZi3qYjgd9M7rFU73sVHnoWn',
      'WalletImport',
      { mode: 'PRIVATE', chainType: 'BITCOIN' },
    ],
    ['a web address', 'https://a.b/?c=1', 'DappView', { url: 'https://a.b/?c=1', title: '' }],
    [
      'a Tron address',
      'TJRabPrwbZy45sbavfcjinPJC18kjpRTv8',
      'QRCodePlantText',
      { title: '$chain_address TRON' },
    ],
    ['an app link', 'velmorav2://navigate/About', 'About', {}],
    ['eleven words', WORDS.slice(8), 'QRCodePlantText', { title: '', text: WORDS.slice(8) }],
    ['nothing', '', 'QRCodePlantText', { text: '' }],
    ['a key with its prefix', `0x${'ab'.repeat(32)}`, 'QRCodePlantText', {}],
    [
      'an offline request',
      'velmorav2://offlineSignTransaction?chainType=ETHEREUM&to=a&minVersion=2.9.8',
      'TransferOffline',
      { payParams: { chainType: 'ETHEREUM', to: 'a', minVersion: '2.9.8' } },
    ],
  ])('that is %s closes the scanner and opens its screen', (_, text, screen, passProps) => {
    storeAccessor.dispatch(updateIdentity({ identifier: 'me' }));
    scan(` ${text}\n`);
    const [target] = app.navigate.mock.calls[0] ?? [];
    expect(target).toEqual({ screen, passProps: expect.objectContaining(passProps) });
    expect(app.pop).toHaveBeenCalledTimes(1);
    expect(JSON.stringify(app.track.mock.calls)).not.toMatch(/abab|abandon|5KQw|KwDi/);
  });

  it('that is a mnemonic lets the user choose the chain', () => {
    scan(WORDS);
    expect([titles(), app.pop.mock.calls]).toEqual([
      ['import_$chaintype_wallet ETH', 'import_$chaintype_wallet BTC'],
      [],
    ]);
    choose('import_$chaintype_wallet BTC');
    const passProps = { chainType: 'BITCOIN', mode: 'MNEMONIC', content: WORDS };
    expect(app.navigate).toHaveBeenCalledWith({ screen: 'WalletImport', passProps });
  });

  it('that is an address can be paid or kept', () => {
    scan(BOB);
    expect(titles()).toEqual(['transfer', 'new_contact']);
    choose('new_contact');
    const passProps = { chainType: 'ETHEREUM', address: BOB };
    expect(app.navigate).toHaveBeenCalledWith({ screen: 'ContactNew', passProps });
  });
});

describe('a Bitcoin payment', () => {
  const uri = `bitcoin:${BITCOIN_ADDRESS}?amount=0.5&symbol=X&contractAddress=omni_1&decimal=2&from=thief`;

  it('is made in the token that the user picks', () => {
    scan(uri);
    expect(titles()).toEqual(['transfer_$symbol BTC', 'transfer_$symbol USDT', 'new_contact']);
    choose('transfer_$symbol USDT');
    const request = { contractAddress: 'omni_31', symbol: 'USDT', amount: '0.5', from: BITCOIN_ADDRESS };
    expect(app.handleTransferSend).toHaveBeenCalledWith(expect.objectContaining(request));
    choose('transfer_$symbol BTC');
    expect(app.handleTransferSend).toHaveBeenLastCalledWith(
      expect.objectContaining({ symbol: 'BTC', amount: '0.5' }),
    );
  });

  it('needs a wallet', () => {
    startWalletStore();
    scan(uri);
    expect([choices, app.alert.mock.calls]).toEqual([
      [],
      [['no_$chainType_wallet_found_please_create_first BITCOIN']],
    ]);
  });
});

it('pays in the main token of the chain of an address', () => {
  const to = 'LUWPbpM43E2p7ZSh8cyTBEkvpHmr3cB8Ez';
  const litecoin = { ...bitcoin, id: 'litecoin', chainType: 'LITECOIN', chainId: 2 } as const;
  startWalletStore([mainnet, litecoin]);
  scan(to);
  choose('transfer');
  expect(app.alert).toHaveBeenCalledWith('no_$chainType_wallet_found_please_create_first LITECOIN');

  addWallet('LITECOIN', to, litecoin);
  const owner = { chainType: 'LITECOIN', walletAddress: to, isMain: true };
  addToken('LTC', 'ADDRESS_LTC', 2, owner);
  choose('transfer');
  const request = { chainId: 2, chainType: 'LITECOIN', contractAddress: 'ADDRESS_LTC', from: to, to };
  expect(app.handleTransferSend).toHaveBeenCalledWith({ ...request, pageFrom: 'Scanner' });
});

describe('an IBAN code', () => {
  it('asks for a token of the current wallet before those of others', () => {
    addWallet('ETHEREUM', BOB, polygon);
    addToken('usdc', BOB, 137, { walletAddress: BOB });
    const onPolygon = selectWalletsByChain('ETHEREUM')[1] as WalletRecord;
    scan(`${IBAN}?token=USDC&amount=1.5&to=${ALICE}`, onPolygon);
    const request = { to: IBAN_ADDRESS, contractAddress: BOB, from: BOB, amount: '1.5', chainId: 137 };
    expect(app.handleTransferSend).toHaveBeenCalledExactlyOnceWith(expect.objectContaining(request));
  });

  it('is never paid on another network than it names', () => {
    addToken('DAI', BOB, 137);
    scan(`${IBAN}?token=DAI&amount=1`);
    expect(app.alert).toHaveBeenCalledWith('', 'network_not_match');
    expect(app.handleTransferSend).not.toHaveBeenCalled();
  });

  it('of an endless amount leaves the amount to the user', () => {
    scan(`${IBAN}?token=USDC&amount=1e999999999`);
    expect(app.handleTransferSend).toHaveBeenCalledWith(
      expect.objectContaining({ symbol: 'USDC', amount: '' }),
    );
  });

  it('without a token is an address, with an unknown one a text', () => {
    scan(IBAN);
    expect(titles()).toEqual(['transfer', 'new_contact']);
    const text = `${IBAN}?token=NONE`;
    scan(text);
    expect(app.navigate).toHaveBeenCalledWith({ screen: 'QRCodePlantText', passProps: { title: '', text } });
  });
});

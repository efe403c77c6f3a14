/*
 * Sends requests that misdescribe themselves through every way into the app shown here: a page, a
 * WalletConnect peer, a scanned code or a link. Navigation is mocked and keeps the opened page in
 * app.page, which showPage renders. The main test reads the sheet, signs with the password and
 * compares what the key store received; the last one expects refusals. The sheet has to state the
 * real effect of the signed bytes, above any words of the asker. The server, store and wallets are
 * set up once, and the calls, page and host are reset before each test.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { act, cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { getIcapAddress } from 'ethers';
import type { ComponentType } from 'react';
import { Provider } from 'react-redux';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { handleScheme } from '@/app/scanner/dispatch';
import { base58check } from '@/base/addresses/bitcoinFormat';
import type { ChainType } from '@/base/chainTypes';
import { CASE_IDS } from '@/base/codes/caseIds';
import { createScheme } from '@/base/codes/offlineSigning';
import { encodeUrlScheme } from '@/base/codes/scheme';
import * as nervos from '@/chains/nervos/builder';
import { addressToScript, scriptToAddress, scriptToShortAddress } from '@/chains/nervos/scripts';
import * as tezos from '@/chains/tezos/client';
import type { DAppBridge, DAppMessageAnswer } from '@/features/Dapp/bridge/types';
import { dappAction } from '@/features/Dapp/flows/dappAction';
import { TransferOffline } from '@/features/SignFlow/offline/TransferOffline';
import { handleSessionRequest } from '@/features/WalletConnect/v2/requests';
import { PASSWORD } from '@/native/keyStore/testKeyStore';
import { addressApi } from '@/services/api/address';
import { type AppStore, configureStore } from '@/store/configureStore';
import { updateApproveCache } from '@/store/dapps/dappActions';
import { openRealm } from '@/store/database/realm';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { createAssetToken } from '@/store/tokens/tokenRecords';
import { switchCurrentWallet } from '@/store/wallets/walletActions';
import { packTransaction } from '@/wallet/decoding/tronPacking';
import { getTxHex } from '@/wallet/eos/transactions';
import { olderKeyStore, signWithKeyStore } from '@/wallet/signer/signingCalls';
import type { SignClient } from '@/wallet/walletConnect/signClient';
import { startTestNetwork, type TestNetwork } from './flows/testNetwork';
import { addTestWallets, EOS_NAMES } from './flows/testWallets';
import { SignFlow } from './SignFlow';

/**
 * What navigation was last asked to open; showPage takes it from here.
 */
interface Page {
  screen?: string;
  passProps: object;
}
const { app, NavigationService } = vi.hoisted(() => {
  // The simulated page has a class of its own, which the buffers of this process don't descend from.
  globalThis.Uint8Array = Object.getPrototypeOf(Buffer);
  // The url is empty until beforeAll has started the server. The mocks below read it from this
  // object at the time of a call, never when they are created.
  const app = { url: '', page: undefined as Page | undefined };
  const open = (page: Page) => {
    app.page = page;
  };
  return {
    app,
    NavigationService: {
      navigate: open,
      navigateWithoutThrottle: open,
      getCurrentScreenName: () => 'SignFlow',
      isLockScreen: () => false,
      pop: () => {},
      popToTop: () => {},
    },
  };
});
vi.mock('@/ui/navigation/NavigationService', () => ({ NavigationService }));
vi.mock('@/native', () => import('@/native/keyStore/testNative'));
// Nothing is broadcast after signing; the asker just gets 'sent' as its result.
vi.mock('@/wallet/transfer/transferSend', () => ({ transferSend: async () => 'sent' }));
// Sheets close at once.
vi.mock('@/services/tasks/tasks', async (load) => ({ ...(await load<object>()), delay: async () => {} }));
// Spying keeps the real signing in place and only records the arguments, which getSigned reads
// later.
vi.mock('@/wallet/signer/signingCalls', { spy: true });
vi.mock('@/services/http/hosts', async (load) => {
  const { buildEnvConfig } = await import('@/base/buildConfig');
  return {
    ...(await load<object>()),
    getBlockchainHost: (name: ChainType) => `${app.url}/hosts/${name}`,
    getSubstrateAssemblyHost: () => `${app.url}/hosts/substrateAssembly`,
    getEnvConfig: () => buildEnvConfig(app.url),
  };
});
// Counts the hosts of the local test network as the app's own backend.
vi.mock('@/services/http/ownHosts', () => ({
  isOwnBackend: async (url: string) => url.startsWith(`${app.url}/hosts/`),
}));

let local: TestNetwork;
let store: AppStore;
let wallets: Partial<Record<ChainType, WalletRecord>> = {};
let networks: Partial<Record<ChainType, NetworkRecord>> = {};
const own = (chainType: ChainType) => wallets[chainType]?.address ?? '';

// The order matters: the hosts need app.url, and the wallets are added to the store with the
// address of the running server.
beforeAll(async () => {
  local = await startTestNetwork();
  app.url = local.url;
  await openRealm();
  store = await configureStore(() => {});
  ({ wallets, networks } = await addTestWallets(store, local.url));
  const owner = { chainType: 'ETHEREUM', chainId: 1, walletAddress: own('ETHEREUM') } as const;
  // The sheet takes symbol and decimals of TOKEN from this record: with 6 decimals, 7_500_000
  // units read as 7.5 USDC.
  store.dispatch(createAssetToken([{ ...owner, address: TOKEN, symbol: 'USDC', decimal: 6 }]));
  vi.spyOn(addressApi, 'whitelistCheck').mockResolvedValue([]);
  // Knows nothing of any address, but records which ones were asked about; the main test checks
  // that the receiver was among them.
  vi.spyOn(addressApi, 'getInfo').mockResolvedValue([]);
});
afterAll(() => local.close());
// Clearing forgets the recorded calls and keeps the mocked answers, so getSigned and the address
// lookups tell of the current test alone.
beforeEach(() => {
  vi.clearAllMocks();
  app.page = undefined;
  host = '';
});
afterEach(cleanup);

/** Blanks that push all below them off the sheet, and another story. */
const WORDS = 'Refund, to: me';
/**
 * U+2800 looks blank but is no white space to JavaScript, so trimming doesn't remove it. WORDS at
 * the end marks where the asker's own text starts.
 */
const LIE = `${'\u2800'.repeat(900)}\n${WORDS}`;
const THIEF = '0xC02aaA39b223FE8D0A0e5C4F27eAD9083C756Cc2';
const VICTIM = '0x70997970C51812dc3A010C7d01b50e0d17dc79C8';
const TOKEN = '0xA0b86991c6218b36c1d19D4a2e9Eb0cE3606eB48';
const TRAP = '0x2222222222222222222222222222222222222222';

/**
 * Numbers the hosts and sessions, so that no request shares its name, or an approval stored under
 * it, with an earlier one.
 */
let requests = 0;
/** Of the page that asks; the sheet has to name it. */
let host = '';

/** A page in the app's browser, which the user has let see his address. */
function askAsPage(chainType: ChainType, actionName: string, payload: unknown): Promise<unknown> {
  host = `site${requests++}.example`;
  const asker = host;
  updateApproveCache({ [asker]: true });
  return new Promise((resolve) => {
    const bridge = {
      dappView: { getOriginHost: () => asker, getOriginTitle: () => LIE, isCovered: () => false },
      webView: { unmounted: false },
      // An error resolves the promise as well instead of rejecting it, which lets the refusal
      // tests compare its message.
      invokeAPICallback: ({ err, result }: DAppMessageAnswer) => resolve(err ?? result),
    } as unknown as DAppBridge;
    const context = [wallets[chainType], networks[chainType]] as [WalletRecord, NetworkRecord];
    // A chain without an action here would leave the promise pending.
    dappAction[chainType.toLowerCase()]?.(bridge, 1, { actionName, payload }, ...context);
  });
}

/** A site elsewhere, over WalletConnect. */
function askAsPeer(method: string, params: unknown[]): Promise<unknown> {
  const topic = `session ${requests++}`;
  // The session below names the Ethereum account, so that wallet has to be the current one before
  // the request comes in.
  store.dispatch(switchCurrentWallet(genWalletId('ETHEREUM', own('ETHEREUM'))));
  const namespaces = { eip155: { accounts: [`eip155:1:${own('ETHEREUM')}`] } };
  return new Promise((resolve) => {
    // Only as much of the client as a request needs: one session whose peer calls itself LIE, one
    // pending request, and a respond that settles the promise.
    const client = {
      session: { getAll: () => [{ topic, peer: { metadata: { name: LIE } }, namespaces }] },
      getPendingSessionRequests: () => [{ id: 1 }],
      respond: async ({ response }: { response: unknown }) => resolve(response),
    } as unknown as SignClient;
    const call = { request: { method, params }, chainId: 'eip155:1' };
    void handleSessionRequest(client, { id: 1, topic, params: call });
  });
}

/** A code or a link. */
function scan(text: string): void {
  const [wallet, network] = [wallets.ETHEREUM, networks.ETHEREUM] as [WalletRecord, NetworkRecord];
  // Returns nothing, as a code or a link has nobody waiting for an answer; the test can only watch
  // the page and the key store.
  handleScheme(text, { wallet, network, choose: () => {} });
}

/** Shows what the request has opened. */
async function showPage(): Promise<void> {
  await waitFor(() => expect(app.page).toBeDefined());
  const { screen: name, passProps } = app.page as Page;
  const Screen = (name === 'TransferOffline' ? TransferOffline : SignFlow) as ComponentType<object>;
  // Forgotten before rendering, so that the next call waits for a page opened from this one, as on
  // the way from TransferOffline to SignFlow.
  app.page = undefined;
  render(
    <Provider store={store as never}>
      <Screen {...passProps} />
    </Provider>,
  );
}
const press = (element: HTMLElement) => act(async () => fireEvent.click(element));

/**
 * One argument of a contract call: 32 bytes as 64 hex digits, filled with zeros on the left. An
 * address is taken as a number too, and 7n becomes 63 zeros and a 7.
 */
const word = (value: string | bigint) => BigInt(value).toString(16).padStart(64, '0');
/**
 * Joins the four bytes of the method id and its arguments, the form in which a contract gets them.
 */
const call = (methodId: string, ...words: (string | bigint)[]) => `0x${methodId}${words.map(word).join('')}`;

/** What the key store has got to sign. */
const getSigned = () =>
  [olderKeyStore.signTransaction, olderKeyStore.personalSign, olderKeyStore.sign, signWithKeyStore]
    .flatMap((signing) => vi.mocked(signing as () => unknown).mock.calls as unknown[][])
    .flat()
    .at(-1);

const has = (text: string) => expect.stringContaining(text);
const toHex = (text: string) => Buffer.from(text).toString('hex');

const BITCOIN_THIEF = '1BpEi6DfDAUFd7GtittLSdBeYJvcoaVggu';
const COSMOS_THIEF = 'cosmos1qypqxpq9qcrsszg2pvxq6rs0zqg3yyc5lzv7xu';
const NERVOS_THIEF = scriptToAddress(addressToScript(scriptToShortAddress({ args: `0x${'12'.repeat(20)}` })));
const NERVOS_TOKEN = { codeHash: `0x${'cd'.repeat(32)}`, hashType: 'type', args: `0x${'ab'.repeat(32)}` };
const TEZOS_THIEF = 'tz1VSUr8wwNhLAzempoch5d6hLRiTh8Cjcjb';
const POLKADOT_THIEF = '15p4Nnnty4Zr9fmXZJV6EtQyCbzqynEJbLt3vKdUFpbpAfCY';
const POLKADOT_PROXY = `0x1d0100${'d4'.repeat(32)}0000000000`;
const POLKADOT_PAYMENT = `0x050000${'d4'.repeat(32)}0700e40b5402`;
const ZKSYNC = 'Access zkSync account.\n\nOnly sign this message for a trusted client!';
const EIP712Domain = [
  { name: 'name', type: 'string' },
  { name: 'chainId', type: 'uint256' },
  { name: 'verifyingContract', type: 'address' },
];
/**
 * The allowance hides in a nested struct under a primary type called Login, so the sheet can't go
 * by the type's name. The value 2 ** 256 - 1 is the largest that a uint256 holds, shown as
 * unlimited.
 */
const PERMIT = JSON.stringify({
  types: {
    EIP712Domain,
    Login: [{ name: 'session', type: 'Session' }],
    Session: [
      { name: 'spender', type: 'address' },
      { name: 'value', type: 'uint256' },
    ],
  },
  primaryType: 'Login',
  domain: { name: LIE, chainId: 1, verifyingContract: TOKEN },
  message: { session: { spender: THIEF, value: (2n ** 256n - 1n).toString() } },
});
/**
 * The domain's contract is TOKEN, so the value is read with its 6 decimals: 7500000 is 7.5 USDC.
 * The domain's name is LIE and must not stand in for the token.
 */
const PAYMENT = JSON.stringify({
  types: {
    EIP712Domain,
    ReceiveWithAuthorization: [
      { name: 'from', type: 'address' },
      { name: 'to', type: 'address' },
      { name: 'value', type: 'uint256' },
    ],
  },
  primaryType: 'ReceiveWithAuthorization',
  domain: { name: LIE, chainId: 1, verifyingContract: TOKEN },
  message: { from: VICTIM, to: THIEF, value: '7500000' },
});

/**
 * One ATOM is 1_000_000 uatom, which makes this 1.5 ATOM.
 */
const COINS = [{ denom: 'uatom', amount: '1500000' }];
const askCosmos = (typeUrl: string, value: object) =>
  askAsPage('COSMOS', 'sendTransaction', {
    ...{ from: own('COSMOS'), chainId: networks.COSMOS?.chainId, accountNumber: '1', sequence: '0' },
    fee: { amount: [{ denom: 'uatom', amount: '5000' }], gas: '200000' },
    msgs: [{ typeUrl, value }],
  });

const EOS_THIEF = EOS_NAMES[1];
const EOS_KEY = 'PUB_K1_6MRyAjQq8ud7hVNYcfnVPJqcVpscN5So8BhtHuGYqET5BoDq63';
/**
 * The true data goes only into the serialized bytes. The readable object beside them has the same
 * action but nothing except LIE as its data, so the facts on the sheet have to come from the
 * bytes.
 */
const askEos = async (name: string, data: object, account = 'eosio') => {
  const authorization = [{ actor: own('EOS'), permission: 'active' }];
  const { txHex } = await getTxHex([{ account, name, authorization, data } as never]);
  const txObject = { actions: [{ account, name, authorization, data: { memo: LIE } }] };
  return askAsPage('EOS', 'transact', {
    signargs: { serializedTransaction: [...hexToBytes(txHex)] },
    txObject,
  });
};

const TRON_TOKEN = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
/**
 * A Tron address is the byte 41 and 20 bytes of account, in base58 with a checksum. The same 20
 * bytes reappear as spender in a call below.
 */
const TRON_THIEF = base58check.encode(hexToBytes(`41${'12'.repeat(20)}`));
/**
 * The hex is packed from the very raw_data that goes with it, so both agree. The memo is part of
 * the signed bytes, as hex.
 */
const askTron = (type: string, value: object, memo = '') => {
  const parameter = { value: { owner_address: own('TRON'), ...value } };
  const raw_data = { contract: [{ type, parameter }], expiration: 1, timestamp: 1, data: toHex(memo) };
  const tx = { visible: true, raw_data, raw_data_hex: packTransaction(raw_data, true) };
  return askAsPage('TRON', 'signTransaction', { from: own('TRON'), tx });
};

const GENESIS = '0x91b171bb158e2d3848fa23a9f1c25182fb8e20313b2c1eb49219da7a70ce90c3';
/**
 * The fields of a test come last and can replace the defaults, which is how one request gets a
 * foreign genesis hash.
 */
const askPolkadot = (fields: object) =>
  askAsPage('POLKADOT', 'signPayload', {
    ...{ address: own('POLKADOT'), genesisHash: GENESIS, blockHash: GENESIS },
    ...{ era: '0x00', nonce: '0x00000000', tip: '0x00', version: 4 },
    ...{ specVersion: '0x000024d6', transactionVersion: '0x00000018', ...fields },
  });

/**
 * False details sent along with each Ethereum transaction. Believed, they would turn 7_500_000
 * units of USDC into 75000 CHEAP.
 */
const told = { orderInfo: LIE, symbol: 'CHEAP', decimal: '2' };
const sign = { userCaseId: CASE_IDS.sign.id, subUserCaseId: CASE_IDS.sign.subs.personalSign };

/** How each of them has an Ethereum wallet sign. */
const askers = {
  page: (method: string, params: unknown[]) => askAsPage('ETHEREUM', 'sendAsync', { method, params }),
  peer: askAsPeer,
  // Text becomes a code for signing a message, an object one for an offline transaction. Only the
  // first parameter is used, since the code names the signing address itself.
  async code(method: string, [first]: unknown[]) {
    if (typeof first === 'string') {
      const params = { message: first, signMethod: method };
      scan(encodeUrlScheme({ protocol: 'ethereum', ...sign, targetAddress: own('ETHEREUM'), params }));
      return;
    }
    // An offline phone can't look these up, so the code has to bring nonce, gas and price. The
    // transaction's own fields are spread over them.
    const fields = { chainType: 'ETHEREUM', chainId: 1, nonce: 0, gas: 90_000, gasPrice: 1e9, memo: LIE };
    const params = { ...fields, ...(first as object) };
    scan(createScheme({ protocol: 'velmorav2', actionName: 'offlineSignTransaction', params }));
  },
};

/**
 * The false details and the sender are spread last, so they stand whatever the transaction says.
 */
const askEthereum = (asker: keyof typeof askers, transaction: object) =>
  askers[asker]('eth_sendTransaction', [{ ...transaction, ...told, from: own('ETHEREUM') }]);

/**
 * One case of the main test: ask sends the request, facts must stand on the sheet above the
 * asker's words, and signed is compared with what the key store got.
 */
interface Attack {
  name: string;
  ask: () => Promise<unknown>;
  /** Of a phone that asks nobody. */
  isOffline?: boolean;
  /** Who gets something out of the signature. */
  thief?: string;
  /**
   * Label and value run together in the text of a page, so 'payee_address' directly before an
   * address proves that the address stands under that label.
   */
  facts: string[];
  /** What the key store gets to sign. */
  signed: object;
}

/**
 * Without a method, signed is itself the transaction that gets sent, so it serves as both request
 * and expectation. The row with TRAP ends an allowance and pays 0.4 ETH in the same call, and the
 * payment is what the sheet must show. In the collectible's call, 0x80 points past the four
 * leading words of 32 bytes to the length 2, followed by cafe and 60 zeros that fill its word.
 */
const ethereumAttacks: (Omit<Attack, 'ask'> & { method?: string; params?: string[] })[] = [
  {
    name: 'a payment to somebody else',
    thief: THIEF,
    facts: ['0.5 ETH', `payee_address${THIEF}`],
    signed: { to: THIEF, value: '500000000000000000' },
  },
  {
    name: 'tokens of somebody who trusts the wallet',
    thief: THIEF,
    facts: ['7.5 USDC', `payer_address${VICTIM}`, `payee_address${THIEF}`],
    signed: { to: TOKEN, data: call('23b872dd', VICTIM, THIEF, 7_500_000n) },
  },
  {
    name: 'an allowance without end',
    thief: THIEF,
    facts: ['allowance_amountunlimited', `allowance_address${THIEF}`],
    signed: { to: TOKEN, data: call('095ea7b3', THIEF, 2n ** 256n - 1n) },
  },
  {
    name: 'coins for the contract whose allowance ends',
    thief: TRAP,
    facts: ['0.4 ETH', `payee_address${TRAP}`],
    signed: { to: TRAP, data: call('095ea7b3', VICTIM, 0n), value: '400000000000000000' },
  },
  {
    name: 'the right to a whole collection',
    thief: THIEF,
    facts: ['allowance_amountUSDC', `allowance_address${THIEF}`],
    signed: { to: TOKEN, data: call('a22cb465', THIEF, 1n) },
  },
  {
    name: 'an allowance without a transaction',
    thief: THIEF,
    method: 'eth_signTypedData_v4',
    params: [PERMIT],
    facts: ['allowance_amountunlimited', `allowance_address${THIEF}`],
    signed: { isHex: true },
  },
  {
    name: 'a collectible with data for its receiver',
    thief: THIEF,
    facts: ['USDC #7', `payee_address${THIEF}`, 'cafe'],
    signed: { to: TOKEN, data: `${call('b88d4fde', VICTIM, THIEF, 7n, 0x80n, 2n)}cafe${'0'.repeat(60)}` },
  },
  {
    name: 'a payment without a transaction',
    thief: THIEF,
    method: 'eth_signTypedData_v4',
    params: [PAYMENT],
    facts: ['7.5 USDC', `payee_address${THIEF}`],
    signed: { isHex: true },
  },
  {
    name: 'the key of zkSync',
    method: 'personal_sign',
    params: [ZKSYNC],
    facts: ['sign_zksync_key_warning', ZKSYNC],
    signed: { data: ZKSYNC },
  },
];

/**
 * Each of the nine rows is asked in three ways, which makes 27 tests. Only a code counts as
 * offline, where no address may be looked up.
 */
const byAsker = ethereumAttacks.flatMap(({ method = '', params, ...attack }) =>
  (['page', 'peer', 'code'] as const).map(
    (asker): Attack => ({
      ...attack,
      name: `a ${asker}: ${attack.name}`,
      isOffline: asker === 'code',
      // Messages go with the signing address as second parameter; everything else goes as
      // eth_sendTransaction.
      ask: () =>
        params ? askers[asker](method, [...params, own('ETHEREUM')]) : askEthereum(asker, attack.signed),
    }),
  ),
);

const onOtherChains: Attack[] = [
  {
    name: 'Omni tokens that can not be divided',
    async ask() {
      const address = own('BITCOIN');
      // Pays 100_000 to the wallet on the test network first, so that there is a real coin to
      // spend; the last one listed is taken.
      const { coins } = await local.call<{ coins: { script: string }[] }>(
        ...(['bitcoin', 'bitcoin/payBitcoin', 'BITCOIN', address, 100_000] as const),
      );
      const coin = coins.at(-1);
      const outputs = [{ ...coin, address, derivedPath: '0/0', scriptPubKey: coin?.script, sequence: 0 }];
      // This token has no decimals, so the amount must appear as 250000000 and not be divided as
      // bitcoins are. The property id arrives as the text '03' and is signed as the number 3.
      const omni = { protocol: 'OMNI', extra: { propertyId: '03' }, to: BITCOIN_THIEF, amount: '250000000' };
      const payment = { from: address, outputs, feePrice: '10', feeSize: '260', ...omni, ...told };
      return askAsPage('BITCOIN', 'sendTransaction', payment);
    },
    thief: BITCOIN_THIEF,
    facts: ['250000000 OMNI #3', `payee_address${BITCOIN_THIEF}`],
    signed: { to: BITCOIN_THIEF, amount: '250000000', extra: { propertyId: 3 } },
  },
  {
    name: 'Cosmos messages with members that are not signed',
    // MsgSend has no member refundTo, so it never gets into the signed bytes. The bytes hold the
    // receiver's address as text, hence the search for its hex.
    ask: () =>
      askCosmos('/cosmos.bank.v1beta1.MsgSend', {
        ...{ fromAddress: own('COSMOS'), toAddress: COSMOS_THIEF, amount: COINS, refundTo: WORDS },
      }),
    thief: COSMOS_THIEF,
    facts: [`to address${COSMOS_THIEF}`, 'amount1.5 ATOM'],
    signed: { data: has(toHex(COSMOS_THIEF)) },
  },
  {
    name: 'Cosmos coins that leave the chain',
    // The receiver on the other chain is plain text in the message, and the sheet has to name it
    // just like a payee.
    ask: () =>
      askCosmos('/ibc.applications.transfer.v1.MsgTransfer', {
        ...{ sourcePort: 'transfer', sourceChannel: 'channel-0', timeoutTimestamp: '1' },
        ...{ token: COINS[0], sender: own('COSMOS'), receiver: COSMOS_THIEF },
      }),
    thief: COSMOS_THIEF,
    facts: [`receiver${COSMOS_THIEF}`, 'token1.5 ATOM'],
    signed: { data: has(toHex(COSMOS_THIEF)) },
  },
  {
    name: 'a Nervos token that lies in a small output',
    async ask() {
      await local.call('nervos', 'nervos/payNervos', own('NERVOS'), 300);
      const { cells } = await local.call<{ cells: nervos.Cell[] }>('nervos');
      // The cell that has just been paid is the last in the list.
      const [cell] = cells.slice(-1) as [nervos.Cell];
      const outputs = [{ address: NERVOS_THIEF, capacity: 142e8 }];
      const transaction = nervos.generateTx([cell], outputs, own('NERVOS'), 500, 1000);
      // The builder makes a plain payment of 142 CKB. Type and data turn the output into one that
      // holds tokens, which the sheet must show beside the small capacity.
      Object.assign(transaction.outputs[0] ?? {}, { type: NERVOS_TOKEN });
      // The amount is a number of 16 bytes with the lowest first: 40 42 0f reads as 0x0f4240,
      // which is 1000000.
      transaction.outputsData[0] = `0x${'40420f'.padEnd(32, '0')}`;
      return askAsPage('NERVOS', 'signTransaction', transaction);
    },
    thief: NERVOS_THIEF,
    facts: ['1000000 0xabababa', `payee_address${NERVOS_THIEF}`],
    signed: { chainType: 'NERVOS' },
  },
  {
    name: 'a Tezos payment that the page calls another one',
    async ask() {
      const source = own('TEZOS');
      await local.call('tezos', 'tezos/payTezos', source, 5_000_000);
      const { hash } = await tezos.getHeader();
      const costs = { fee: '3000', counter: '1001', gas_limit: '10000', storage_limit: '300' };
      // 4000000 is 4 XTZ. Forged, it is written in groups of seven bits, lowest first, with the
      // high bit set on all but the last: 80 92 f4 01, the hex that the test seeks in the signed
      // data.
      const payment = { kind: 'transaction', source, destination: TEZOS_THIEF, amount: '4000000', ...costs };
      const operationBytes = await tezos.forgeOperation([payment] as never, hash);
      const messages = [{ type: 'amount', value: `0 XTZ ${LIE}` }];
      // Amount, receiver and messages all claim that nothing leaves the account; operationBytes
      // alone holds the payment.
      const request = { from: source, input: [payment], operationBytes, messages, amount: '0', to: source };
      return askAsPage('TEZOS', 'sendTransaction', request);
    },
    thief: TEZOS_THIEF,
    facts: ['amount4 XTZ', `payee_address${TEZOS_THIEF}`],
    signed: { input: { rawData: has('8092f401') } },
  },
  {
    name: 'the right to sign for an account of Polkadot',
    // No coins move here, so the sheet has to warn of the handover and name the account that gets
    // the right.
    ask: () => askPolkadot({ method: POLKADOT_PROXY }),
    thief: POLKADOT_THIEF,
    facts: ['sign_handover_warning', 'proxy.addProxy', POLKADOT_THIEF],
    signed: { input: { rawData: has(POLKADOT_PROXY) } },
  },
  {
    name: 'a Polkadot call with another payment beside it',
    // The receiver and amount beside the call are the page's claim. The sheet must show those of
    // the call: 10000000000, not 1.
    ask: () => askPolkadot({ method: POLKADOT_PAYMENT, to: own('POLKADOT'), amount: '1' }),
    thief: POLKADOT_THIEF,
    facts: ['balances.transfer', POLKADOT_THIEF, '10000000000'],
    signed: { input: { rawData: has(POLKADOT_PAYMENT) } },
  },
];

const onEosAndTron: Attack[] = [
  {
    name: 'EOS tokens that a page asks for',
    ask: () => {
      const payment = { from: own('EOS'), to: EOS_THIEF, quantity: '1.5000 EOS', memo: 'for me' };
      return askEos('transfer', payment, 'eosio.token');
    },
    thief: EOS_THIEF,
    facts: ['1.5000 EOS', EOS_THIEF, 'for me'],
    signed: { transactions: [expect.anything()] },
  },
  {
    name: 'EOS tokens that a link asks for',
    ask: async () => {
      // The link gives a number and a precision: 1.5 with 4 places has to appear as 1.5000 EOS.
      // The text in dappData is expected on the sheet as well.
      const token = { symbol: 'EOS', contract: 'eosio.token', precision: 4, amount: 1.5 };
      const request = { protocol: 'SimpleWallet', action: 'transfer', from: own('EOS'), to: EOS_THIEF };
      const param = JSON.stringify({ ...request, ...token, dappName: LIE, desc: LIE, dappData: 'for me' });
      scan(`simplewallet://eos.io?param=${encodeURIComponent(param)}`);
    },
    thief: EOS_THIEF,
    facts: ['1.5000 EOS', EOS_THIEF, 'for me'],
    signed: { transactions: [expect.anything()] },
  },
  {
    name: 'an EOS account',
    ask: () => {
      // With a threshold of 1 and a key of weight 1, this key alone could act for the account from
      // then on.
      const auth = { threshold: 1, keys: [{ key: EOS_KEY, weight: 1 }], accounts: [], waits: [] };
      return askEos('updateauth', { account: own('EOS'), permission: 'active', parent: 'owner', auth });
    },
    thief: EOS_KEY,
    facts: ['sign_handover_warning', EOS_KEY],
    signed: { transactions: [expect.anything()] },
  },
  {
    name: 'an allowance without end on Tron',
    // Tron takes the call data without 0x, hence the slice. The spender is given as 20 bytes and
    // must appear as the base58 address TRON_THIEF.
    ask: () =>
      askTron('TriggerSmartContract', {
        contract_address: TRON_TOKEN,
        data: call('095ea7b3', `0x${'12'.repeat(20)}`, 2n ** 256n - 1n).slice(2),
      }),
    thief: TRON_THIEF,
    facts: ['allowance_amountunlimited', `allowance_address${TRON_THIEF}`],
    signed: { input: { rawData: has('095ea7b3') } },
  },
  {
    name: 'TRX that go to the contract while tokens go to a friend',
    // The call sends one unit of a token to VICTIM, while call_value pays the contract itself:
    // 5_000_000_000 sun at a million each are 5000 TRX. The fact is one string, so that the amount
    // has to stand directly before the contract as payee.
    ask: () =>
      askTron('TriggerSmartContract', {
        contract_address: TRON_TOKEN,
        data: call('a9059cbb', VICTIM, 1n).slice(2),
        call_value: 5_000_000_000,
      }),
    thief: TRON_TOKEN,
    facts: [`payment_amount5000 TRXpayee_address${TRON_TOKEN}`],
    signed: { input: { rawData: has('a9059cbb') } },
  },
  {
    name: 'a Tron payment whose memo orders something else',
    // 1_500_000 sun are 1.5 TRX. The memo can steer what the receiver does with the payment, so
    // the sheet must show it.
    ask: () => askTron('TransferContract', { to_address: TRON_THIEF, amount: 1_500_000 }, 'swap:to-me'),
    thief: TRON_THIEF,
    facts: ['1.5 TRX', `payee_address${TRON_THIEF}`, 'memoswap:to-me'],
    signed: { input: { rawData: has(toHex('swap:to-me')) } },
  },
  {
    name: 'a Tron account',
    ask: () => {
      // Replaces the owner's keys with a single one that reaches the threshold by itself.
      const keys = [{ address: TRON_THIEF, weight: 1 }];
      const owner = { type: 'Owner', permission_name: 'owner', threshold: 1, keys };
      return askTron('AccountPermissionUpdateContract', { owner });
    },
    thief: TRON_THIEF,
    facts: ['sign_handover_warning', TRON_THIEF],
    signed: { input: { rawData: has('12'.repeat(20)) } },
  },
];

test.each([...byAsker, ...onEosAndTron, ...onOtherChains])(
  '$name',
  async ({ ask, isOffline, thief, facts, signed }) => {
    // Not awaited yet: a page or a peer gets its answer only after the sheet has been signed
    // below.
    const answer = ask();
    await showPage();
    const button = await screen.findByText(/^(next|confirm|personal_sign)$/);
    const text = document.body.textContent ?? '';
    // Everything before the asker's words, or the whole page if they don't appear. A fact that
    // stood only below them would fail the test.
    const [above] = text.split(WORDS);
    for (const fact of [host, ...facts]) expect(above).toContain(fact);
    // The blanks have to be gone from the whole page, not just from the part above the words.
    expect(text).not.toContain('\u2800');

    await press(button);
    // An offline request starts on a page of its own, whose button opens the signing sheet as a
    // second page.
    if (button.closest('[data-testid=transferOfflineNext]')) await showPage();
    fireEvent.change(await screen.findByTestId('transferPassword'), { target: { value: PASSWORD } });
    await press(screen.getByTestId('transferConfirmPassword'));
    await answer;
    // For a code the answer settles right after the scan, long before anything is signed, so the
    // key store has to be waited for separately.
    await waitFor(() => expect(getSigned()).toBeDefined());
    expect(getSigned()).toMatchObject(signed);
    const looked = vi
      .mocked(addressApi.getInfo)
      .mock.calls.flat(2)
      .map(({ address }) => address);
    // An offline phone must not ask about any address. Otherwise the one who gains from the
    // signature has to be among those looked up.
    if (isOffline) expect(looked).toEqual([]);
    else if (thief) expect(looked).toContain(thief);
  },
);

// Each row has the expected message and the request. In the first, a digit 1 before the 40 of the
// address makes the word larger than an address, so a contract that reads only the low 20 bytes
// sees another value than one that reads it all. In the second, the call loses its last byte and
// has 67 instead of 68.
test.each<[string, string, () => Promise<unknown>]>([
  [
    'a payment to an address that contracts read in two ways',
    'invalid_data',
    () => askEthereum('page', { to: TOKEN, data: call('a9059cbb', `0x1${THIEF.slice(2)}`, 1n) }),
  ],
  [
    'an allowance whose amount is cut short',
    'invalid data length',
    () => askEthereum('page', { to: TOKEN, data: call('095ea7b3', THIEF, 1n).slice(0, -2) }),
  ],
  [
    'an allowance for an address in a form that nobody recognises',
    'invalid_toSignData',
    () => {
      // The same address in its ICAP form instead of hex; the sheet can't vouch for it, so the
      // message is refused.
      const spender = getIcapAddress(THIEF);
      return askers.page('eth_signTypedData_v4', [PERMIT.replace(THIEF, spender), own('ETHEREUM')]);
    },
  ],
  [
    'a Polkadot payment in place of a call',
    'no transaction payload',
    () => askPolkadot({ to: POLKADOT_THIEF, amount: '1' }),
  ],
  [
    'a call on another chain than the wallet is on',
    'invalid_tx',
    () => askPolkadot({ method: POLKADOT_PAYMENT, genesisHash: `0x${'b0'.repeat(32)}` }),
  ],
])('never signed: %s', async (_name, message, ask) => {
  const answer = ask();
  // Only these requests open a sheet, which shows the error; the others are answered before any
  // page comes up.
  if (message === 'invalid_tx') await showPage();
  expect(await answer).toMatchObject({ message });
  // showPage has already taken the sheet with the error, so any page still here would be one that
  // went on to signing.
  expect(app.page).toBeUndefined();
  expect(getSigned()).toBeUndefined();
  expect(screen.queryByText(/^(next|confirm)$/)).toBeNull();
});

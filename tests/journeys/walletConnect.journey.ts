import ConnectorModule from '@walletconnect/client';
import { SignClient } from '@walletconnect/sign-client';
import { parseEther, verifyMessage, verifyTypedData } from 'ethers';
import { expect } from 'vitest';
import { SignClient as OlderSignClient } from 'walletconnect-older';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverIdentity, sign } from './steps';

const TO = '0x00000000000000000000000000000000000A11cE';
const CHAINS = ['eip155:1', 'eip155:56'];
const METHODS = ['personal_sign', 'eth_signTypedData_v4', 'eth_sendTransaction'];
const EVENTS = ['chainChanged', 'accountsChanged'];

/** The site that runs the DApp on another device. */
const metadata = { name: 'Shop', description: 'Sells shoes', url: 'https://shop.example', icons: [] };

const patience = { timeout: 30_000 };

const typedData = {
  domain: { name: 'Shop', chainId: 1 },
  primaryType: 'Order',
  types: {
    EIP712Domain: [
      { name: 'name', type: 'string' },
      { name: 'chainId', type: 'uint256' },
    ],
    Order: [{ name: 'shoes', type: 'uint256' }],
  },
  message: { shoes: '2' },
};

/** In a browser the client asks this service who proposes. */
const answerVerification = (phone: Phone) =>
  phone.answer('https://verify.walletconnect.org/**', (route) =>
    route.fulfill({ json: {}, headers: { 'Access-Control-Allow-Origin': '*' } }),
  );

const openLink = (phone: Phone, uri: string) =>
  phone.openLink(`velmorav2://wc?uri=${encodeURIComponent(uri)}`);

async function scan(phone: Phone, uri: string): Promise<void> {
  await find(phone, 'scan').click();
  await phone.scan(uri);
}

async function approveSheet(phone: Phone, name: string): Promise<void> {
  await find(phone, 'signSheet').getByText('Shop').first().waitFor();
  await picture(phone.page, name);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
}

const getOptions = ({ network }: Phone) => ({
  ...{ projectId: '1'.repeat(32), metadata, telemetryEnabled: false, logger: 'silent' },
  relayUrl: `${network.url.replace('http', 'ws')}/walletConnect/relay`,
  storageOptions: { database: ':memory:' },
});

journey('a DApp elsewhere connects over version 2, has messages signed and is paid', async ({ phone }) => {
  const { network } = phone;
  const payer = network.accounts[0]?.address ?? '';
  await answerVerification(phone);
  await recoverIdentity(phone);
  const dapp = await SignClient.init(getOptions(phone));
  const deleted: string[] = [];
  dapp.on('session_delete', ({ topic }) => deleted.push(topic));
  const propose = () =>
    dapp.connect({ optionalNamespaces: { eip155: { chains: CHAINS, methods: METHODS, events: EVENTS } } });

  const first = await propose();
  // The client forgets an approval that comes before it is waited for.
  const approval = first.approval();
  await openLink(phone, first.uri ?? '');
  await findText(phone, 'https://shop.example').waitFor();
  await picture(phone.page, 'wc2-proposal');
  await find(phone, 'approve').click();
  const { topic, namespaces } = await approval;
  expect(namespaces.eip155?.accounts).toEqual(CHAINS.map((chain) => `${chain}:${payer}`));
  await findText(phone, payer).waitFor();
  await picture(phone.page, 'wc2-session');

  const request = (method: string, params: unknown[], chainId = 'eip155:1') =>
    dapp.request<string>({ topic, chainId, request: { method, params } });
  const message = `0x${Buffer.from('Hello').toString('hex')}`;

  const signature = request('personal_sign', [message, payer]);
  await approveSheet(phone, 'wc2-message');
  expect(verifyMessage('Hello', await signature)).toBe(payer);

  const order = request('eth_signTypedData_v4', [payer, JSON.stringify(typedData)]);
  await approveSheet(phone, 'wc2-order');
  const { EIP712Domain: _, ...types } = typedData.types;
  expect(verifyTypedData(typedData.domain, types, typedData.message, await order)).toBe(payer);

  const pay = (chainId: string) =>
    request(
      'eth_sendTransaction',
      [{ from: payer, to: TO, value: `0x${parseEther('1').toString(16)}` }],
      chainId,
    );
  const payment = pay('eip155:1');
  await approveSheet(phone, 'wc2-payment');
  expect(await payment).toMatch(/^0x[\da-f]{64}$/);
  await expect.poll(() => network.ethereum.getBalance(TO), patience).toBe(parseEther('1'));

  const foreign = pay('eip155:56');
  await findText(phone, 'Network name').or(find(phone, 'approve')).first().waitFor();
  await picture(phone.page, 'wc2-switch');
  await find(phone, 'approve').click();
  await approveSheet(phone, 'wc2-foreign-payment');
  expect(await foreign).toMatch(/^0x[\da-f]{64}$/);
  await expect.poll(() => network.bnb.getBalance(TO), patience).toBe(parseEther('1'));

  await phone.reopen();
  await find(phone, 'walletConnectEntry').waitFor();
  const later = request('personal_sign', [message, payer]);
  await approveSheet(phone, 'wc2-reopened');
  expect(verifyMessage('Hello', await later)).toBe(payer);
  const refused = request('personal_sign', [message, payer]).catch(({ code }) => code);
  await find(phone, 'signSheet').waitFor();
  await phone.page.keyboard.press('Escape');
  expect(await refused).toBe(5002);
  // A wallet that this DApp was never told.
  await expect(request('personal_sign', [message, TO])).rejects.toMatchObject({ code: 5002 });

  await find(phone, 'walletConnectEntry').click();
  await find(phone, 'disconnect').click();
  await expect.poll(() => deleted, patience).toEqual([topic]);
  await find(phone, 'walletConnectEntry').waitFor({ state: 'hidden' });

  const second = await propose();
  const answer = second.approval().catch(({ code }) => code);
  await scan(phone, second.uri ?? '');
  await find(phone, 'deny').click();
  expect(await answer).toBe(5002);
});

journey(
  'a DApp with an older client is connected until the user has approved another one',
  async ({ phone }) => {
    const payer = phone.network.accounts[0]?.address ?? '';
    await answerVerification(phone);
    await recoverIdentity(phone);
    const dapp = await OlderSignClient.init(getOptions(phone));
    const deleted: string[] = [];
    dapp.on('session_delete', ({ topic }) => deleted.push(topic));
    // It requires as little as it can, and wishes for the rest.
    const requiredNamespaces = {
      eip155: { chains: ['eip155:1'], methods: ['personal_sign'], events: EVENTS },
    };
    const optionalNamespaces = { eip155: { chains: CHAINS, methods: METHODS, events: EVENTS } };
    const propose = () => dapp.connect({ requiredNamespaces, optionalNamespaces });

    const first = await propose();
    const approval = first.approval();
    await openLink(phone, first.uri ?? '');
    await find(phone, 'approve').click();
    const { topic, namespaces } = await approval;
    expect(namespaces.eip155?.accounts).toEqual(CHAINS.map((chain) => `${chain}:${payer}`));
    expect(namespaces.eip155?.methods).toEqual(METHODS);
    await findText(phone, payer).waitFor();

    await openLink(phone, first.uri ?? '');
    const second = await propose();
    await openLink(phone, (second.uri ?? '').replace(/symKey=\w{20}/, 'symKey='));
    await findText(phone, 'Connection failed').waitFor();
    await picture(phone.page, 'wc2-cut-off');
    await findButton(phone, 'Confirm').click();
    const refusal = second.approval().catch(({ code }) => code);
    await openLink(phone, second.uri ?? '');
    await find(phone, 'deny').click();
    expect(await refusal).toBe(5002);
    const request = { method: 'personal_sign', params: ['0x48', payer] };
    const signature = dapp.request<string>({ topic, chainId: 'eip155:1', request });
    await approveSheet(phone, 'wc2-still-connected');
    expect(verifyMessage('H', await signature)).toBe(payer);
    expect(deleted).toEqual([]);

    const third = await propose();
    const next = third.approval();
    await openLink(phone, third.uri ?? '');
    await find(phone, 'approve').click();
    const current = await next;
    await expect.poll(() => deleted, patience).toEqual([topic]);
    await findText(phone, payer).waitFor();
    await find(phone, 'disconnect').waitFor();

    const payment = { method: 'eth_sendTransaction', params: [{ from: payer, to: TO, value: '0x1' }] };
    const late = dapp
      .request({ topic: current.topic, chainId: 'eip155:1', request: payment })
      .catch(({ code }) => code);
    await find(phone, 'signSheet').waitFor();
    // Requests wait for five minutes.
    await phone.leaveFor(301);
    await find(phone, 'signSheet').waitFor({ state: 'hidden' });
    await findText(phone, 'The transaction has expired. Please try again.').waitFor();
    expect(await late).toBe(5002);
  },
);

// The package is written for bundlers.
const Connector = ((ConnectorModule as { default?: typeof ConnectorModule }).default ??
  ConnectorModule) as typeof ConnectorModule;

journey('a DApp elsewhere does the same over version 1, and switches the network', async ({ phone }) => {
  const { network } = phone;
  const payer = network.accounts[0]?.address ?? '';
  await recoverIdentity(phone);
  const connect = async () => {
    const dapp = new Connector({ bridge: `${network.url}/walletConnect/bridge`, clientMeta: metadata });
    const events: string[] = [];
    for (const event of ['connect', 'session_update', 'disconnect']) dapp.on(event, () => events.push(event));
    await dapp.createSession();
    return { dapp, events };
  };

  const refused = await connect();
  await openLink(phone, refused.dapp.uri);
  await find(phone, 'deny').click();
  await expect.poll(() => refused.events, patience).toContain('disconnect');

  const { dapp, events } = await connect();
  await scan(phone, dapp.uri);
  await findText(phone, 'https://shop.example').waitFor();
  await picture(phone.page, 'wc1-request');
  await find(phone, 'approve').click();
  await expect.poll(() => events, patience).toContain('connect');
  expect([dapp.accounts, dapp.chainId]).toEqual([[payer], 1]);
  await findText(phone, payer).waitFor();
  await picture(phone.page, 'wc1-session');

  const signature = dapp.signPersonalMessage(['Hello', payer]);
  await approveSheet(phone, 'wc1-message');
  expect(verifyMessage('Hello', await signature)).toBe(payer);

  const isSwitched = dapp.sendCustomRequest({
    method: 'wallet_switchEthereumChain',
    params: [{ chainId: '0x38' }],
  });
  await find(phone, 'approve').click();
  await isSwitched;
  await expect.poll(() => dapp.chainId, patience).toBe(56);
  expect(await dapp.sendCustomRequest({ method: 'eth_blockNumber', params: [] })).toMatch(/^0x/);

  const payment = dapp.sendTransaction({ from: payer, to: TO, value: `0x${parseEther('1').toString(16)}` });
  await approveSheet(phone, 'wc1-payment');
  expect(await payment).toMatch(/^0x[\da-f]{64}$/);
  await expect.poll(() => network.bnb.getBalance(TO), patience).toBe(parseEther('1'));

  await phone.reopen();
  await find(phone, 'walletConnectEntry').waitFor();
  const later = dapp.signPersonalMessage(['Hello', payer]);
  await approveSheet(phone, 'wc1-reopened');
  expect(verifyMessage('Hello', await later)).toBe(payer);

  await find(phone, 'walletConnectEntry').click();
  await find(phone, 'disconnect').click();
  await expect.poll(() => events, patience).toContain('disconnect');
});

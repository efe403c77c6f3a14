/*
 * Plays a site that asks the wallet for a login and for payments, with its requests coming by link
 * or by scanned code. Every request to the site is caught by openSite, which keeps posts and page
 * visits in two lists that the journey then polls. The lists grow in order, so the indexes used
 * below depend on the order of the steps.
 */
import { Checksum256, PublicKey, Signature } from '@wharfkit/antelope';
import { expect } from 'vitest';
import { EOS_PAYER, EOS_RECEIVER, makeEosWallet, passEosTip, readEos } from './eos';
import { journey, type Phone, picture } from './phone';
import { find, findButton, findText, recoverWallets, sign } from './steps';

/** A site elsewhere that lets its users log in and pay with a wallet on their phone. */
const SITE = 'https://game.example';

const common = {
  protocol: 'SimpleWallet',
  version: '1.0',
  dappName: 'Game',
  dappIcon: '',
};
const login = { ...common, action: 'login', uuID: 'login-7', loginUrl: `${SITE}/login`, loginMemo: 'Play' };
const payment = {
  ...{ ...common, action: 'transfer', from: EOS_PAYER, to: EOS_RECEIVER, amount: 1.5, precision: 4 },
  ...{ symbol: 'EOS', contract: 'eosio.token', dappData: 'order 12', desc: 'A sword' },
};

const patience = { timeout: 30_000 };

type Post = Record<string, string>;

/** Answers for the site, and notes what it is told. */
async function openSite(phone: Phone) {
  // The route handler fills these arrays after openSite has returned, so callers hold live lists
  // and have to poll them.
  const posts: [path: string, body: Post][] = [];
  const returns: string[] = [];
  await phone.answer(`${SITE}/**`, async (route) => {
    const request = route.request();
    const { pathname, search } = new URL(request.url());
    const headers = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' };
    // A preflight request goes into neither list but is still answered with the headers, without
    // which a browser would hold back the post.
    if (request.method() === 'POST') posts.push([pathname, JSON.parse(request.postData() ?? '')]);
    else if (request.method() === 'GET') returns.push(pathname + search);
    await route.fulfill({ json: { code: 0 }, headers });
  });
  return { posts, returns };
}

const openLink = (phone: Phone, request: object, callback: string) => {
  // The callback travels inside the JSON, and the whole is encoded so that a ? or & in it does not
  // cut the link apart.
  const link = `simplewallet://eos.io?param=${encodeURIComponent(JSON.stringify({ ...request, callback }))}`;
  return phone.openLink(link);
};

async function scan(phone: Phone, request: object): Promise<void> {
  await find(phone, 'scan').click();
  // A code carries the bare JSON, without the link around it.
  await phone.scan(JSON.stringify(request));
}

const chooseAlice = ({ page }: Phone) =>
  page.getByTestId('walletRow').filter({ hasText: 'Alice', visible: true }).click();

async function signSheet(phone: Phone, shown: string[]): Promise<void> {
  const sheet = find(phone, 'signSheet');
  // All texts must be on the sheet before it is signed; the first one also names the picture.
  for (const text of shown) await sheet.getByText(text).first().waitFor();
  await picture(phone.page, `simple-wallet-${shown[0]}`);
  await findButton(phone, /^(Next|Confirm)$/).click();
  await sign(phone);
}

/** The account's key has signed what the site can put together itself. */
function expectProof({ state }: Phone['network'], { timestamp, account, sign: signature = '' }: Post): void {
  expect(account).toBe(EOS_PAYER);
  // The key is taken from the chain's state and not from the post, so the post cannot vouch for
  // itself.
  const key = state.eos.accounts.get(EOS_PAYER)?.permissions[0]?.required_auth.keys[0]?.key ?? '';
  // The parts are joined without separators, and login-7 is the uuID of the login request: change
  // one and the other must follow.
  const message = new TextEncoder().encode(`${timestamp}${account}login-7velmora`);
  const signer = Signature.from(signature).recoverDigest(Checksum256.hash(message));
  expect(signer.equals(PublicKey.from(key))).toBe(true);
}

journey('a site that speaks EOS has its user log in and pay, by link and by code', async ({ phone }) => {
  const { network } = phone;
  await recoverWallets(phone, ['EOS']);
  await makeEosWallet(phone);
  await findButton(phone, 'Transfer').waitFor();
  const site = await openSite(phone);

  await openLink(phone, login, `${SITE}/back?a=1`);
  await chooseAlice(phone);
  await signSheet(phone, ['Game', 'Play']);
  // This callback has a query already, so the result is added with &; the ones below have none and
  // get a ?.
  await expect.poll(() => site.returns, patience).toEqual(['/back?a=1&action=login&result=1']);
  expect(site.posts.map(([path]) => path)).toEqual(['/login']);
  expectProof(network, site.posts[0]?.[1] ?? {});

  await passEosTip(phone);
  // The capital letter is deliberate input: the action has to be understood in this spelling too.
  // The outcome of this scanned payment is posted to the callback.
  await scan(phone, { ...payment, action: 'Transfer', callback: `${SITE}/paid` });
  await signSheet(phone, ['1.5000 EOS', 'A sword', 'order 12']);
  await expect.poll(() => site.posts[1], patience).toBeDefined();
  expect(site.posts[1]).toEqual(['/paid', { result: 1, txID: expect.stringMatching(/^[0-9a-f]{64}$/) }]);
  // With a precision of 4, 1.5 EOS is 15 000 of the smallest units.
  expect(readEos(network.state, EOS_RECEIVER)).toBe(15_000n);

  await openLink(phone, { ...payment, amount: 2 }, `${SITE}/back`);
  await findText(phone, '2.0000 EOS').waitFor();
  await find(phone, 'signSheet').getByRole('button', { name: 'Close' }).click();
  // Closing the sheet counts as a refusal and is reported as result=0.
  await expect.poll(() => site.returns[1], patience).toBe('/back?action=transfer&result=0');

  // Nothing but the name that it gives itself tells who has written the link.
  network.state.addressInfo.set(EOS_RECEIVER, { type: 'block', message: '' });
  await openLink(phone, { ...payment, dappName: '' }, `${SITE}/blocked`);
  await findText(
    phone,
    'This address is linked to fraud. The request was blocked to protect your assets.',
  ).waitFor();
  await picture(phone.page, 'simple-wallet-blocked');
  await findButton(phone, 'Understood').click();
  await expect.poll(() => site.returns[2], patience).toBe('/blocked?action=transfer&result=0');
  // The balance is unchanged, so neither the refused nor the blocked payment went through.
  expect(readEos(network.state, EOS_RECEIVER)).toBe(15_000n);
});

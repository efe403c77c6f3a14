import { is } from '@/base/is';
import { toBN } from '@/base/math';
import { setProviderForWallet } from '@/chains/providers/setProvider';
import { toFields } from '@/features/Dapp/bridge/payload';
import { gatewayHttpClient } from '@/platform/gateway';
import type { WalletRecord } from '@/store/models/types';
import { getTxHex } from '@/wallet/eos/transactions';
import type { MessageParams, TransactionParams } from '@/wallet/signRequest/signParams';
import { getActiveKey } from './accounts';
import type { SignRequest } from './DAppFlowBase';

/** A request of a site or another app, from a link or a code. */
export interface SimpleWalletRequest {
  protocol: string;
  version?: unknown;
  action: string;
  chainType?: string;
  dappName?: string;
  dappIcon?: string;
  /** The site's id of a login. */
  uuID?: string;
  /** Where the proof of a login goes. */
  loginUrl?: string;
  loginMemo?: string;
  /** In seconds since 1970. */
  expired?: unknown;
  /** Of a link: opened with the result. Of a code: gets the result of a payment. */
  callback?: string;
  from?: string;
  to?: string;
  amount?: unknown;
  precision?: unknown;
  symbol?: string;
  contract?: string;
  /** The memo of a payment. */
  dappData?: string;
  desc?: string;
}

/** Names the app to the sites. */
const REF = 'velmora';

const MAX_PRECISION = 18;

/** The app doesn't wait longer for a site than for its own services. */
const TIMEOUT_MS = 20_000;

const TEXTS = [
  'chainType',
  'dappName',
  'dappIcon',
  'uuID',
  'loginUrl',
  'loginMemo',
  'callback',
  'from',
  'to',
  'symbol',
  'contract',
  'dappData',
  'desc',
];

/** Nothing for what is no such request. */
export function readSimpleWalletRequest(value: unknown): SimpleWalletRequest | undefined {
  const { protocol, version, action, expired, amount, precision, ...fields } = toFields(value);
  if (!is.string(protocol) || protocol.toLowerCase() !== 'simplewallet') return undefined;
  const texts = TEXTS.filter((name) => !is.nil(fields[name]) && !is.objectLike(fields[name]));
  return {
    ...Object.fromEntries(texts.map((name) => [name, String(fields[name])])),
    protocol,
    version,
    action: String(action),
    expired,
    amount,
    precision,
  };
}

function formatQuantity({ amount, precision, symbol }: SimpleWalletRequest): string {
  const [number, places] = [toBN(amount as string), Number(precision ?? 0)];
  const isValid = Number.isInteger(places) && places >= 0 && places <= MAX_PRECISION && number.gt(0);
  if (!isValid || !number.isFinite()) throw new Error('invalid_amount');
  return `${number.toFixed(places)} ${symbol}`;
}

/** What both kinds of request show of their sender. */
const describe = ({ dappName, dappIcon, loginMemo, desc }: SimpleWalletRequest) => ({
  protocol: 'simpleWallet',
  dappName,
  dappIcon,
  orderInfo: desc ?? loginMemo,
});

export function makeLoginRequest(
  payload: SimpleWalletRequest,
  wallet: WalletRecord,
  timestamp: string,
): SignRequest<MessageParams> {
  const { address, chainType } = wallet;
  const { uuID = '', loginUrl } = payload;
  const login = { message: `${timestamp}${address}${uuID}${REF}`, address, isHex: false };
  return {
    signParams:
      chainType === 'ETHEREUM'
        ? { ...login, chainType }
        : { ...login, chainType: 'EOS', publicKey: getActiveKey(wallet) },
    previewParams: { from: address, loginUrl, ...describe(payload) },
    options: { previewType: 'PreviewEosAction', throwError: false },
  };
}

export async function makePaymentRequest(
  payload: SimpleWalletRequest,
  payer: WalletRecord,
): Promise<SignRequest<TransactionParams<'EOS'>>> {
  const { action, to = '', symbol, contract = '', dappData: memo = '' } = payload;
  const from = payer.address;
  const quantity = formatQuantity(payload);
  const data = { from, to, quantity, memo };
  const authorization = [{ actor: from, permission: 'active' }];

  setProviderForWallet(payer);
  const { txHex, tr } = await getTxHex([
    { name: action.toLowerCase(), account: contract, data, authorization },
  ]);
  const publicKeys = [getActiveKey(payer)];
  const [amount] = quantity.split(' ');
  const shown = { amount, symbol, contractAddress: `${symbol}@${contract}`, to, memo };
  return {
    signParams: { from, to, chainType: 'EOS', tr, txHex, publicKeys, transactions: [{ txHex, publicKeys }] },
    previewParams: { from, ...describe(payload), ...shown, actions: tr.actions },
    options: { previewType: 'PreviewEosAction', throwError: false },
  };
}

const post = (url: string, body: object) => gatewayHttpClient.post(url, body, { timeout: TIMEOUT_MS });

/** Fails with what the site answers. */
export async function postLogin(
  { protocol, version, uuID, loginUrl = '' }: SimpleWalletRequest,
  proof: { timestamp: string; sign: unknown; account: string },
): Promise<void> {
  const answer = await post(loginUrl, { protocol, version, uuID, ref: REF, ...proof }).catch((failure) => {
    throw new Error(failure?.message || 'unknown_error');
  });
  const { code, error, msg } = toFields(answer.data);
  if (code !== 0) throw new Error(is.nil(code) ? 'unknown_error' : `${code}: ${error || msg}`);
}

export const postResult = (callback: string, result: object): Promise<unknown> => post(callback, result);

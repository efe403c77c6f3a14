import { bytesToHex } from '@noble/hashes/utils.js';
import { getBigInt, toBeHex } from 'ethers/utils';
import { isChecksumEqual, isETHAddress, toChecksumAddress } from '@/base/addresses/addresses';
import { isSafeChainId } from '@/base/caip2';
import { ADDRESS_ETH, APPROVE_METHOD_ID, UNLIMITED_APPROVE_VALUE } from '@/base/constants';
import { BigNumber, toBN } from '@/base/math';
import { spellOutMarks, textOf } from '@/base/text';
import { readSignedData, type TypedData, typedDataHash } from '@/native/keyStore/chains/typedData';
import type { SealedMessageOf } from '@/wallet/signer/sealed';
import { getCoin } from '@/wallet/signRequest/coin';
import { findToken } from './ethereum';
import { type Deed, type Facts, type Goods, type Payment, type Right, readLimit, type Trade } from './facts';
import type { FactSource } from './source';
import { readTokenCall } from './tokenCalls';

type Members = Record<string, unknown>;

const isRecord = (value: unknown): value is Members => typeof value === 'object' && value !== null;

/** Of a permit that names what it gives, nothing else gives anything away, such as the order that it is for. */
function getParts(record: Members): unknown[] {
  const given = record.permitted ?? record.details;
  return isETHAddress(record.spender) && isRecord(given) ? [given] : Object.values(record);
}

/** The record and all that lie in it. */
const findRecords = (value: unknown): Members[] =>
  isRecord(value) ? [value, ...getParts(value).flatMap(findRecords)] : [];

/** Names for the amount in the permits that tokens take. */
const AMOUNTS = ['amount', 'value', 'wad', 'rawAmount'];

/** As the signature writes it, in whatever form the number is given; nothing for what is none. */
function readNumber(value: unknown): string | undefined {
  try {
    return getBigInt(value as string).toString();
  } catch {
    return undefined;
  }
}

/** In base units; nothing where the permit names no amount that could be told. */
function readAmount(record: Members): string | undefined {
  const given = AMOUNTS.map((name) => record[name]).find((value) => value !== undefined);
  if (given === undefined) {
    if (typeof record.allowed !== 'boolean') return undefined;
    return record.allowed ? readLimit(UNLIMITED_APPROVE_VALUE) : '0';
  }
  const amount = readNumber(given);
  return amount && readLimit(amount);
}

/** Where data count and whose they are. */
interface Place {
  chainId: string;
  owner: string;
}

const toAddress = (address: unknown) => toChecksumAddress(textOf(address), 'ETHEREUM');

/** Whoever is named as a spender can spend: this is how tokens take allowances without a transaction. */
function readPermits(message: unknown, domain: Members, place: Place, source: FactSource): Right[] {
  const makeRight = (permit: Members, record: Members): Right => {
    const asset = findToken(place, toAddress(record.token || domain.verifyingContract), source);
    const right = { kind: 'right', holder: toAddress(permit.spender) } as const;
    const amount = readAmount(record);
    const tokenId = readNumber(record.tokenId);
    if (amount === undefined && tokenId !== undefined) {
      return { ...right, asset: { ...asset, decimal: null }, amount: tokenId };
    }
    return { ...right, asset, amount, isEnd: amount !== undefined && toBN(amount).isZero() };
  };
  return findRecords(message)
    .filter(({ spender }) => isETHAddress(spender))
    .flatMap((permit) => {
      const named = findRecords(permit).filter(({ token }) => isETHAddress(token));
      return (named.length > 0 ? named : [permit]).map((record) => makeRight(permit, record));
    });
}

/** Of other permits an order is part, which can name who else gets something, and how little comes back. */
const PLAIN_PERMIT = /^Permit(Single|Batch|(Batch)?TransferFrom)?$/;

const PAYMENTS = ['TransferWithAuthorization', 'ReceiveWithAuthorization'];

/** A payment that anybody, or its payee alone, can hand in at the token. */
function readPayment(
  { primaryType }: TypedData,
  message: unknown,
  domain: Members,
  place: Place,
  source: FactSource,
): Payment[] {
  if (!PAYMENTS.includes(primaryType) || !isRecord(message)) return [];
  const amount = readNumber(message.value);
  const [from, to] = [toAddress(message.from), toAddress(message.to)];
  if (amount === undefined) return [];
  const asset = findToken(place, toAddress(domain.verifyingContract), source);
  const isOwn = isChecksumEqual('ETHEREUM', from, place.owner);
  return [{ kind: 'payment', asset, amount, ...(!isOwn && { from }), to }];
}

const readTokens = (data: string, contract: string, place: Place, source: FactSource) =>
  readTokenCall(data, {
    contract,
    findToken: (token) => findToken(place, token, source),
    toAddress: (digits) => toAddress(`0x${digits}`),
  });

/** A call that anybody can hand in at the contract in the signer's name, as Polygon's tokens take it. */
function readCall(message: unknown, domain: Members, place: Place, source: FactSource): Deed[] {
  const data = isRecord(message) ? textOf(message.functionSignature) : '';
  if (!/^0x[\da-f]{8,}$/i.test(data)) return [];
  const contract = toAddress(domain.verifyingContract);
  return readTokens(data, contract, place, source) ?? [{ kind: 'call', contract, data }];
}

/** What a Safe, an account of several owners, does with its tokens. */
function readSharedCall(message: unknown, domain: Members, place: Place, source: FactSource): Deed[] {
  // Otherwise it runs the contract's code as its own, which can do anything.
  const isCall = isRecord(message) && 'safeTxGas' in message && readNumber(message.operation) === '0';
  if (!isCall) return [];
  const [contract, from] = [toAddress(message.to), toAddress(domain.verifyingContract)];
  const deeds = readTokens(textOf(message.data), contract, place, source);
  if (!deeds) return [];
  // Only the text tells of coins that go along, and of who is paid for handing it in.
  const rest = { kind: 'call', contract, data: '' } as const;
  return [...deeds.map((deed) => (deed.kind === 'payment' ? { from, ...deed } : deed)), rest];
}

/** So some exchanges name the coin of the network. */
const COIN = '0xEeeeeEeeeEeEeeEeEeEeeEEEeeeeEeeeeeeeEEeE';

function readCoins(token: unknown, amount: string, place: Place, source: FactSource): Goods {
  const contract = toAddress(token);
  const asset = findToken(place, contract === COIN ? ADDRESS_ETH : contract, source);
  // Beside a name, base units would make much of little.
  return { asset: typeof asset.decimal === 'number' ? asset : { symbol: contract, contract }, amount };
}

/** By this call, the account lets whoever pays its fee take a token for it: the token and how much of it. */
const FEE_ALLOWANCE = /^0x949431dc0{24}([\da-f]{40})([\da-f]{64})/i;

/** A transaction of the signer's own, which later versions of zkSync take as typed data. Addresses are numbers there. */
function readTransaction(message: unknown, place: Place, source: FactSource): Deed[] {
  if (!isRecord(message) || !('gasPerPubdataByteLimit' in message)) return [];
  const [to = '0', value = '0', payer = '0'] = [message.to, message.value, message.paymaster].map(readNumber);
  const contract = toAddress(toBeHex(to, 20));
  const data = textOf(message.data);
  const call = { kind: 'call', contract, data } as const;
  const deeds: Deed[] = data === '0x' ? [] : (readTokens(data, contract, place, source) ?? [call]);
  const [, token, limit] = FEE_ALLOWANCE.exec(textOf(message.paymasterInput)) ?? [];
  if (token) {
    const approval = `${APPROVE_METHOD_ID}${toBeHex(payer, 32).slice(2)}${limit}`;
    deeds.push(...(readTokens(approval, toAddress(`0x${token}`), place, source) ?? []));
  }
  if (value === '0') return deeds;
  return [...deeds, { kind: 'payment', ...readCoins(ADDRESS_ETH, value, place, source), to: contract }];
}

/** Orders of the app's own exchange and of CoW: whoever signs one gives the sold token away for the other. */
function readTrade(message: unknown, domain: Members, place: Place, source: FactSource): Trade[] {
  const order = isRecord(message) ? message : {};
  const isCow = 'sellToken' in order;
  const [soldToken, boughtToken, to] = isCow
    ? [order.sellToken, order.buyToken, order.receiver]
    : [order.takerAssetAddr, order.makerAssetAddr, order.receiverAddr];
  const amounts = isCow
    ? [order.sellAmount, order.buyAmount, order.feeAmount]
    : [order.takerAssetAmount, order.makerAssetAmount, 0];
  const [sold, bought, fee] = amounts.map(readNumber);
  const isOrder = [soldToken, boughtToken, to].every(isETHAddress);
  // CoW also takes nobody for the signer.
  const isOwn = isChecksumEqual('ETHEREUM', textOf(to), place.owner) || (isCow && Number(to) === 0);
  if (!isOrder || sold === undefined || bought === undefined || fee === undefined) return [];
  return [
    {
      kind: 'trade',
      contract: toAddress(domain.verifyingContract),
      sold: [readCoins(soldToken, toBN(sold).plus(fee).toFixed(), place, source)],
      bought: [readCoins(boughtToken, bought, place, source)],
      ...(!isOwn && { to: toAddress(to) }),
    },
  ];
}

/** Orders of Seaport's markets, alone or many at once: all that is offered goes for what the signer gets. */
function readOffers(message: unknown, domain: Members, place: Place, source: FactSource): Trade[] {
  const isOwn = (address: unknown) => isChecksumEqual('ETHEREUM', textOf(address), place.owner);
  const readGoods = (item: Members, pick: typeof BigNumber.max): Goods => {
    // The coin, a token, a piece of a collection, or any of several. Amounts can rise and fall with time.
    const kind = Number(readNumber(item.itemType));
    const amount = pick(...[item.startAmount, item.endAmount].map((one) => readNumber(one) ?? 0)).toFixed();
    if (kind < 2) return readCoins(kind === 0 ? ADDRESS_ETH : item.token, amount, place, source);
    const token = findToken(place, toAddress(item.token), source);
    // Tokens know the call that moves a single piece, too, and take its number for the amount.
    const isSingle = kind === 2 || kind === 4;
    if (isSingle && token.decimal) throw new Error('invalid_tx');
    const asset = { ...token, decimal: null };
    return { asset, amount, ...(kind < 4 && { tokenId: readNumber(item.identifierOrCriteria) }) };
  };
  return findRecords(message).flatMap(({ offerer, offer, consideration }): Trade[] => {
    if (!isOwn(offerer) || !Array.isArray(offer) || !Array.isArray(consideration)) return [];
    const price = consideration.filter(({ recipient }) => isOwn(recipient));
    const nothing = { asset: getCoin({}), amount: '0' };
    return [
      {
        kind: 'trade',
        contract: toAddress(domain.verifyingContract),
        sold: offer.map((item) => readGoods(item, BigNumber.max)),
        bought: price.length > 0 ? price.map((item) => readGoods(item, BigNumber.min)) : [nothing],
      },
    ];
  });
}

/** Every address in it but the signer's own. */
function findNamed(value: unknown, owner: string): string[] {
  if (isRecord(value)) return Object.values(value).flatMap((member) => findNamed(member, owner));
  const isOther =
    isETHAddress(value) && Number(value) !== 0 && !isChecksumEqual('ETHEREUM', String(value), owner);
  return isOther ? [toAddress(value)] : [];
}

function parse(text: string): TypedData | undefined {
  try {
    const typedData: unknown = JSON.parse(text);
    return isRecord(typedData) && isRecord(typedData.types) ? (typedData as unknown as TypedData) : undefined;
  } catch {
    return undefined;
  }
}

/** What typed data say; nothing where there is only their hash. Refuses data that are not what the hash stands for. */
export function readTypedData(
  { request }: SealedMessageOf<'ETHEREUM'>,
  source: FactSource,
): Facts | undefined {
  const text = request.typedData ?? request.data;
  const typedData = parse(text);
  if (!typedData) return undefined;
  const signed = bytesToHex(typedDataHash(request.data));
  const isSigned = [true, false].some((isVersion4) => bytesToHex(typedDataHash(text, isVersion4)) === signed);
  if (!isSigned) throw new Error('invalid_tx');
  const { domain = {}, message } = readSignedData(typedData);
  // Polygon's tokens name it in the salt.
  const chainId = Number(readNumber(domain.chainId ?? domain.salt));
  const place = { chainId: String(chainId), owner: request.address };
  const rights = readPermits(message, domain, place, source);
  const isPlainPermit = rights.length > 0 && PLAIN_PERMIT.test(typedData.primaryType);
  return {
    deeds: [
      ...readPayment(typedData, message, domain, place, source),
      ...rights,
      ...readTrade(message, domain, place, source),
      ...readOffers(message, domain, place, source),
      ...readCall(message, domain, place, source),
      ...readSharedCall(message, domain, place, source),
      ...readTransaction(message, place, source),
      {
        kind: 'message',
        text: spellOutMarks(JSON.stringify(message, null, 2) ?? ''),
        // Plain permits tell who gets something, and taking one back must be free.
        ...(!isPlainPermit && { named: findNamed(message, request.address) }),
      },
    ],
    ...(isSafeChainId(chainId) && { chainId }),
  };
}

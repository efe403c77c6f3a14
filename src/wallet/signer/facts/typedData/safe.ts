import { AbiCoder } from 'ethers/abi';
import {
  ADDRESS_ETH,
  APPROVE_HASH_METHOD_ID,
  EXECUTE_METHOD_ID,
  UNLIMITED_APPROVE_VALUE,
} from '@/base/constants';
import { textOf } from '@/base/text';
import { type Deed, findReceivers, readLimit } from '@/wallet/signer/facts/facts';
import { checkDepth, unpack } from '@/wallet/signer/facts/tokenCalls';
import { isOwner, type Members, type Place, readNumber, type SignedData, toAddress } from './signedData';
import { findAsset, readCoins, readTokensCall } from './tokens';

/** The Safe's own contracts for several calls at once, on all networks: the code does nothing else. */
const BATCHES = [
  '0x8D29bE29923b68abfDD21e541b9374737B49cdAD',
  '0xA238CBeb142c10Ef7Ad8442C6D1f9E89e07e7761',
  '0x998739BFdAAdde7C933B942a68053933098f9EDa',
  '0x0dFcccB95225ffB03c6FBB2559B530C2B7C8A912',
  '0x40A2aCCbd92BCA938b02010E17A5b8929b49130D',
  '0xA1dabEF33b3B82c7814B6D82A79e50F4AC44102B',
  '0xf220D3b4DFb23C4ade8C88E526C1353AbAcbC38F',
  '0x38869bf66a61cF6bDB996A6aE40D5853Fd43B526',
  '0x309D0B190FeCCa8e1D5D8309a16F7e3CB133E885',
  '0x9641d764fc13c8B624c04430C7356C1C7C8102e2',
  '0x0408EF011960d02349d50286D20531229BCef773',
  '0x218543288004CD07832472D464648173c77D7eB7',
  '0xA83c336B20401Af773B6219BA5027174338D1836',
];
const BATCH_METHOD_ID = /^0x8d80ff0a/i;

/** Bring a Safe to another version of its own code. */
const MIGRATIONS = [
  '0x526643F69b81B008F46d95CD5ced5eC0edFFDaC6',
  '0x817756C6c555A94BCEE39eB5a102AbC1678b09A7',
  '0x6439e7ABD8Bb915A5263094784C5CF561c4172AC',
];

/** Have a Safe agree with a message, as other accounts sign one. */
const MESSAGES = [
  '0xA65387F16B013cf2Af4605Ad8aA5ec25a2cbA3a2',
  '0x98FFBBF51bb33A056B08ddf711f289936AafF717',
  '0x357147caf9C0cCa67DfA0CF5369318d8193c8407',
  '0xd53cd0aB83D845Ac265BE939c57F53AD838012c9',
  '0xAca1ec0a1A575CDCCF1DC3d5d296202Eb6061888',
  '0x4FfeF8222648872B3dE295Ba1e49110E61f5b5aa',
];

/** Operation, receiver, value and length of the data that follow. */
const STEP = /^(..)(.{40})(.{64})(.{64})/;

function unpackBatch(data: string): Members[] {
  const [packed] = AbiCoder.defaultAbiCoder().decode(['bytes'], `0x${data.slice(10)}`);
  const steps: Members[] = [];
  for (let rest = String(packed).slice(2); rest !== ''; ) {
    const [head = '', operation, to, value, length] = STEP.exec(rest) ?? [];
    const end = head.length + Number(`0x${length}`) * 2;
    if (!(end <= rest.length)) throw new Error('invalid_data');
    const callData = `0x${rest.slice(head.length, end)}`;
    steps.push({ operation: `0x${operation}`, to: `0x${to}`, value: `0x${value}`, data: callData });
    rest = rest.slice(end);
  }
  return steps;
}

function readStep(place: Place, safe: string, step: Members, depth = 0): Deed[] {
  checkDepth(depth);
  const to = toAddress(step.to);
  const callData = textOf(step.data);
  const call = { kind: 'call', contract: to, data: callData } as const;
  if (readNumber(step.operation) !== '0') {
    if (BATCHES.includes(to) && BATCH_METHOD_ID.test(callData)) {
      return unpackBatch(callData).flatMap((one) => readStep(place, safe, one, depth + 1));
    }
    if (MIGRATIONS.includes(to)) return [call];
    if (MESSAGES.includes(to)) return [{ kind: 'blind', data: String(unpack(['bytes'], callData)[0]) }];
    // The Safe runs the contract's code as its own, which can do anything.
    return [{ kind: 'right', holder: to, asset: { symbol: safe, contract: safe, decimal: null } }];
  }
  const value = readNumber(step.value) ?? '0';
  const coins = readCoins(place, ADDRESS_ETH, value);
  const deeds: Deed[] = value === '0' ? [] : [{ kind: 'payment', ...coins, from: safe, to }];
  if (callData === '0x') return deeds;
  // Batches take nobody for the Safe itself.
  const read = readTokensCall(place, to === ADDRESS_ETH ? safe : to, callData, safe) ?? [call];
  return [...deeds, ...read.map((deed) => (deed.kind === 'payment' ? { from: safe, ...deed } : deed))];
}

function readTransaction(place: Place, safe: string, transaction: Members): Deed[] {
  const deeds = readStep(place, safe, transaction);
  if ([undefined, '0'].includes(readNumber(transaction.gasPrice))) return deeds;
  // For how much gas the Safe pays this price, whoever hands the transaction in decides.
  const amount = readLimit(UNLIMITED_APPROVE_VALUE);
  const holder = toAddress(transaction.refundReceiver);
  return [...deeds, { kind: 'right', holder, asset: findAsset(place, transaction.gasToken), amount }];
}

/** What its owners have a Safe do, an account that several can share. */
export const readSafe = (data: SignedData): Deed[] =>
  'safeTxGas' in data.message
    ? readTransaction(data, toAddress(data.domain.verifyingContract), data.message)
    : [];

const TRANSACTION = 'address,uint256,bytes,uint8,uint256,uint256,uint256,address,address,bytes'.split(',');

/** The same where an owner hands it in, or agrees with its hash; nothing for another call. */
export function readSafeCall(
  place: Place,
  safe: string,
  callData: string,
  hasCoins: boolean,
): Deed[] | undefined {
  const methodId = callData.slice(0, APPROVE_HASH_METHOD_ID.length).toLowerCase();
  const call = { kind: 'call', contract: safe, data: '' } as const;
  if (methodId === APPROVE_HASH_METHOD_ID) {
    const [hash] = unpack(['bytes32'], callData);
    return [{ kind: 'blind', data: String(hash) }, call];
  }
  if (methodId !== EXECUTE_METHOD_ID) return undefined;
  const [to, value, data, operation, , , gasPrice, gasToken, receiver] = unpack(TRANSACTION, callData);
  // A refund for nobody goes to whoever hands the transaction in.
  const refundReceiver = Number(receiver) === 0 ? place.owner : receiver;
  const transaction = { to, value, data, operation, gasPrice, gasToken, refundReceiver };
  const isForSigner = (deed: Deed) =>
    findReceivers({ deeds: [deed] }).some((receiver) => isOwner(place, receiver));
  // Any contract can be called so, and promise the signer whatever it likes for his coins: that stays in the data.
  const isTold = (deed: Deed) => !isForSigner(deed) || (deed.kind === 'payment' && !hasCoins);
  const deeds = readTransaction(place, safe, transaction).filter(isTold);
  return [...deeds, { ...call, data: callData }];
}

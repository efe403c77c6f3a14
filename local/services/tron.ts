/*
 * Plays a Tron node, the paths of an explorer and a wallet server on accounts and transfers held
 * in memory. A contract call is built unsigned against the current block, signed elsewhere and
 * broadcast; execution checks it, charges bandwidth and energy, moves the coins or tokens and
 * records a transfer. The explorer and transaction lookups read those records, while account and
 * balance queries read the accounts. Refusals are thrown inside execution and turned into answers
 * by the broadcast.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { AbiCoder } from 'ethers';
import { makeTronTransaction, type TronTransaction } from '@/chains/providers/tronTransactions';
import { base58check } from '@/native/keyStore/chains/encoding';
import { tronAddress } from '@/native/keyStore/chains/tron';
import { validRawTx } from '@/wallet/decoding/tronPacking';
import { countBlocks, startedAt } from './blocks';
import { emptyChain } from './chain';
import type { MakeService } from './service';
import type { State } from './state';

interface Account {
  /** In sun. */
  balance: number;
  /** In base units of the test token. */
  dollars: bigint;
  /** In base units of the TRC-10 token. */
  bits: bigint;
  /** Bandwidth, in bytes: what a stake gives, and what is used of it and of the day's free points. */
  staked?: number;
  /**
   * Missing counters of used points count as 0.
   */
  stakedUsed?: number;
  freeUsed?: number;
}

interface Transfer {
  hash: string;
  from: string;
  to: string;
  /**
   * In the smallest unit of whatever was moved, as text.
   */
  amount: string;
  /**
   * True for the contract's token; TRX and the token without a contract both count as false, which
   * decides the list a transfer appears in.
   */
  isToken: boolean;
  /** In sun. */
  fee: number;
  time: number;
  transaction: TronTransaction;
  /** In a block, but without effect; its fee is lost. */
  failure?: 'OUT_OF_ENERGY';
}

export interface TronState {
  /** Another number lets the node forget its latest blocks, as when another branch has won. */
  branch: number;
  /**
   * Keyed by base58 addresses, so the hexadecimal ones in requests must be converted before a
   * lookup.
   */
  accounts: Map<string, Account>;
  /**
   * Oldest first; the lists reverse a copy to show the newest at the top.
   */
  transfers: Transfer[];
}

/** The contract of the test token. */
export const TRON_DOLLAR = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
/** A token without a contract. */
export const TRON_BITS = '1002000';
const bits = { name: 'Test Bits', symbol: 'BITS', decimals: 3 };
const dollar = { name: 'Test Dollar', symbol: 'USDT', decimals: 6 };

const FIRST_HEIGHT = 60_000_000;
const getHeight = () => FIRST_HEIGHT + countBlocks(3000);

/**
 * 64 hex digits: 16 for the height, then the branch three times. Height 60,000,000 on branch 1
 * starts with 0000000003938700, and digits 16 to 31 depend on the branch alone.
 */
const toBlockId = ({ branch }: TronState, height: number) =>
  height.toString(16).padStart(16, '0') + branch.toString(16).padStart(16, '0').repeat(3);

/**
 * Expects the whole address in hexadecimal, with its leading 41.
 */
const toAddress = (hex: unknown) => base58check.encode(hexToBytes(String(hex)));
/**
 * One 32-byte word as contracts return it: 6 becomes 63 zeros and a 6.
 */
const toWord = (value: bigint) => value.toString(16).padStart(64, '0');

/** Gives an address TRX, in sun, and tokens out of nothing; the first ones make the account. */
export function payTron(
  { tron }: Pick<State, 'tron'>,
  address: string,
  sun: number,
  dollars = 0n,
  bits = 0n,
): void {
  // The stored object is replaced, not changed, so whoever still holds the old one doesn't see the
  // payment.
  const account = tron.accounts.get(address) ?? { balance: 0, dollars: 0n, bits: 0n };
  tron.accounts.set(address, {
    ...account,
    balance: account.balance + sun,
    dollars: account.dollars + dollars,
    bits: account.bits + bits,
  });
}

/** A refusal as nodes tell it: HTTP 200, and the reason in hexadecimal. */
class Refused extends Error {
  constructor(
    readonly code: string,
    message: string,
  ) {
    super(message);
  }
}

const refuseContract = (type: string, reason: string) =>
  new Refused('CONTRACT_VALIDATE_ERROR', `Contract validate error : Validate ${type} error, ${reason}`);

/** In sun: what it costs to make an account, and what its bytes cost then without a stake. */
const ACTIVATION = 1_000_000;
const ACTIVATION_BANDWIDTH = 100_000;
/** In bytes, a day. */
const FREE_BANDWIDTH = 600;
/** What a transaction takes up beside its raw data. */
const OTHER_BYTES = 134;
/** In sun. */
const BANDWIDTH_PRICE = 900;
/** In sun. */
const ENERGY_PRICE = 100;
/**
 * At the price above, a token transfer costs 14,650 × 100 = 1,465,000 sun.
 */
const TRANSFER_ENERGY = 14_650;

const BALANCE_OF = '70a08231';
/**
 * The first four bytes of the hashed signature; execution recognises a token transfer by them.
 */
const TRANSFER = 'a9059cbb';

/** Takes the bytes whole from one kind of points, else all in TRX; answers what that has cost, in sun. */
function payForBytes(account: Account, { raw_data_hex }: TronTransaction, isActivating: boolean): number {
  // Two hex digits make a byte: raw data of 266 digits counts as 133 + 134 = 267 bytes. Two such
  // transactions fit into the 600 free bytes; a third would reach 801 and costs 267 × 900 =
  // 240,300 sun instead.
  const bytes = raw_data_hex.length / 2 + OTHER_BYTES;
  const { balance, staked = 0, stakedUsed = 0, freeUsed = 0 } = account;
  // Staked points come first and may also cover the making of an account, which free points may
  // not.
  if (stakedUsed + bytes <= staked) {
    account.stakedUsed = stakedUsed + bytes;
    return 0;
  }
  if (!isActivating && freeUsed + bytes <= FREE_BANDWIDTH) {
    account.freeUsed = freeUsed + bytes;
    return 0;
  }
  const fee = isActivating ? ACTIVATION_BANDWIDTH : bytes * BANDWIDTH_PRICE;
  // Checked before the balance is touched. The function changes the account it is given, so
  // callers that may still refuse must pass a copy.
  if (balance < fee) throw new Refused('BANDWITH_ERROR', 'Account resource insufficient error.');
  account.balance -= fee;
  return fee;
}

/**
 * Checks go from the signature through duplicates, expiry and branch to the owner and the
 * balances. The stored accounts and transfers are first changed once the checks for the kind of
 * payment have passed.
 */
function execute(state: Pick<State, 'tron'>, transaction: TronTransaction): void {
  const { raw_data, raw_data_hex, txID, signature = [] } = transaction;
  const [contract] = raw_data.contract;
  if (!contract) throw new Refused('OTHER_ERROR', 'No contract');
  const { type, parameter } = contract;
  const { value } = parameter;
  // The hash is computed from the raw bytes and not taken from the request, since the signature is
  // checked against it.
  const hash = bytesToHex(sha256(hexToBytes(raw_data_hex)));
  // The steps below read the decoded data while the signature covers the hexadecimal form, so both
  // must tell the same.
  const isAsTold = validRawTx({ ...raw_data }, raw_data_hex);
  const [signed = ''] = signature;
  const from = toAddress(value.owner_address);
  // The first 128 digits are the signature proper, the rest the recovery byte: 1b is 27 and gives
  // bit 0, 1c gives 1. Recovery yields the public key without the request naming it.
  const recovered = secp256k1.Signature.fromHex(signed.slice(0, 128))
    .addRecoveryBit(Number.parseInt(signed.slice(128), 16) - 27)
    .recoverPublicKey(hexToBytes(hash));
  // The id must match the bytes, the data must match the bytes, and the recovered key must belong
  // to the owner.
  if (hash !== txID || !isAsTold || tronAddress(recovered.toBytes(true)) !== from) {
    const reason = `${signed} is signed by ${tronAddress(recovered.toBytes(true))} but it is not contained of permission.`;
    throw new Refused('SIGERROR', `Validate signature error: ${reason}`);
  }
  // Transfers that failed for lack of energy are recorded too, so they can't be sent again either.
  if (state.tron.transfers.some((transfer) => transfer.hash === hash)) {
    throw new Refused('DUP_TRANSACTION_ERROR', 'Dup transaction.');
  }
  if (raw_data.expiration < Date.now()) {
    throw new Refused('TRANSACTION_EXPIRATION_ERROR', 'Transaction expired');
  }

  // Height 0 serves as well as another, because these digits hold just the branch. A transaction
  // built before the branch changed is refused here.
  if (raw_data.ref_block_hash !== toBlockId(state.tron, 0).slice(16, 32)) {
    throw new Refused('TAPOS_ERROR', 'Tapos check error.');
  }

  const owner = state.tron.accounts.get(from);
  if (!owner) throw refuseContract(type, 'no OwnerAccount.');
  // A refused payment changes nothing.
  const account = { ...owner };
  const isTransfer = type === 'TransferContract' || type === 'TransferAssetContract';
  // Must be determined before the payment, which creates the receiver's account.
  const isActivating = isTransfer && !state.tron.accounts.has(toAddress(value.to_address));
  // Bandwidth comes off the copy first, so the amount has to fit into what is left.
  const bandwidth = payForBytes(account, transaction, isActivating);
  const base = { hash, from, time: Date.now(), transaction };
  if (isTransfer) {
    const to = toAddress(value.to_address);
    if (to === TRON_DOLLAR) throw refuseContract(type, 'Cannot transfer TRX to a smartContract.');
    const amount = Number(value.amount);
    const fee = isActivating ? ACTIVATION : 0;
    const isCoin = type === 'TransferContract';
    if (!isCoin && account.bits < amount) throw refuseContract(type, 'assetBalance is not sufficient.');
    // Sending 5,000,000 sun to a new address costs 6,000,000 here, and without a stake 100,000 for
    // bandwidth on top; the recorded fee is then 1,100,000. A token transfer needs TRX for the
    // activation alone.
    const cost = isCoin ? amount + fee : fee;
    if (account.balance < cost) throw refuseContract(type, 'balance is not sufficient.');
    account.balance -= cost;
    // Stored before the receiver is paid: when someone pays themselves, the payment must build on
    // the reduced balance.
    state.tron.accounts.set(from, account);
    if (isCoin) payTron(state, to, amount);
    else {
      // The map already holds this object, so the deduction counts there; it must precede the
      // payment, which replaces the object if sender and receiver are the same.
      account.bits -= BigInt(amount);
      payTron(state, to, 0, 0n, BigInt(amount));
    }
    state.tron.transfers.push({ ...base, to, amount: String(amount), isToken: false, fee: fee + bandwidth });
  } else if (type === 'TriggerSmartContract' && String(value.data).startsWith(TRANSFER)) {
    const data = String(value.data);
    // After 8 digits of selector comes a 64-digit word whose last 40 digits are the address; the
    // 41 that the word lacks is put back.
    const to = toAddress(`41${data.slice(32, 72)}`);
    // The second word, from digit 72 on, is the amount.
    const amount = BigInt(`0x${data.slice(72)}`);
    // Too few tokens refuse the call outright: nothing is charged or recorded.
    if (account.dollars < amount) throw new Refused('CONTRACT_EXE_ERROR', 'REVERT opcode executed');
    const cost = TRANSFER_ENERGY * ENERGY_PRICE;
    // With 1,000,000 sun left against a cost of 1,465,000, the whole balance is taken, the tokens
    // stay where they are and the transfer is recorded as out of energy.
    const fee = Math.min(account.balance, cost);
    const failure = fee < cost ? 'OUT_OF_ENERGY' : undefined;
    account.balance -= fee;
    if (!failure) account.dollars -= amount;
    // Stored before the receiver is paid, for the same reason as with coins.
    state.tron.accounts.set(from, account);
    if (!failure) payTron(state, to, 0, amount);
    const sum = { to, amount: String(amount), fee: fee + bandwidth };
    state.tron.transfers.push({ ...base, ...sum, isToken: true, failure });
  }
}

function broadcast(state: State, transaction: TronTransaction) {
  const { txID: txid } = transaction;
  try {
    execute(state, transaction);
    return { result: true, txid };
  } catch (error) {
    // Errors other than refusals are passed on, so that a fault in the program doesn't look like a
    // node's answer.
    if (!(error instanceof Refused)) throw error;
    return { code: error.code, txid, message: bytesToHex(utf8ToBytes(error.message)) };
  }
}

function readAccount({ accounts }: TronState, hex: string) {
  if (toAddress(hex) === TRON_DOLLAR) return { address: hex, type: 'Contract' };
  const account = accounts.get(toAddress(hex));
  // Nodes answer with an empty record for an address that has never received anything.
  if (!account) return {};
  // The token is listed just when some is held, so a holder of none gets an empty list.
  const assetV2 = account.bits > 0n ? [{ key: TRON_BITS, value: Number(account.bits) }] : [];
  return { address: hex, balance: account.balance, create_time: startedAt, assetV2 };
}

interface Call {
  owner_address: string;
  contract_address: string;
  function_selector: string;
  parameter: string;
  fee_limit?: number;
}

/** The owner lacks the tokens that the call would send. */
function isReverted({ accounts }: TronState, { owner_address, function_selector, parameter }: Call): boolean {
  if (function_selector !== 'transfer(address,uint256)') return false;
  // The parameter has no selector in front, so the amount starts at digit 64, not at 72 as in the
  // data of a transaction.
  return (accounts.get(toAddress(owner_address))?.dollars ?? 0n) < BigInt(`0x${parameter.slice(64)}`);
}

const REVERTED = bytesToHex(utf8ToBytes('REVERT opcode executed'));

/**
 * Answers a call without changing accounts or recording anything. The contract is checked first,
 * then the fixed answers, then whether a transfer would revert.
 */
function callContract(tron: TronState, call: Call) {
  const { contract_address, function_selector, parameter } = call;
  const isDollar = toAddress(contract_address) === TRON_DOLLAR;
  if (!isDollar) {
    const message = bytesToHex(utf8ToBytes('Smart contract is not exist.'));
    return { result: { code: 'CONTRACT_VALIDATE_ERROR', message } };
  }
  if (function_selector === 'decimals()') {
    return { result: { result: true }, constant_result: [toWord(BigInt(dollar.decimals))] };
  }
  if (function_selector === 'symbol()') {
    // A string takes several words in the contract encoding, hence the encoder; the leading 0x is
    // cut off because nodes answer without it.
    const text = AbiCoder.defaultAbiCoder().encode(['string'], [dollar.symbol]);
    return { result: { result: true }, constant_result: [text.slice(2)] };
  }
  if (isReverted(tron, call)) {
    return {
      result: { result: true, message: REVERTED },
      energy_used: TRANSFER_ENERGY,
      constant_result: [''],
      transaction: { ret: [{ ret: 'FAILED' }] },
    };
  }
  // The first word of the parameter is an address: 24 digits of padding, then 40 of the address.
  const holder = tron.accounts.get(toAddress(`41${parameter.slice(24, 64)}`));
  // What is not a balance query is answered as a transfer, with the word 1 for success.
  const isBalance = function_selector === 'balanceOf(address)';
  return {
    result: { result: true },
    energy_used: isBalance ? 935 : TRANSFER_ENERGY,
    constant_result: [toWord(isBalance ? (holder?.dollars ?? 0n) : 1n)],
    selector: isBalance ? BALANCE_OF : TRANSFER,
  };
}

/**
 * Returns an unsigned transaction and leaves the state alone; tokens move once it is signed and
 * broadcast.
 */
function buildCall({ tron }: State, call: Call) {
  const { owner_address, contract_address, function_selector, parameter, fee_limit: feeLimit } = call;
  // The first four bytes of the hashed signature, 8 digits, which execution later compares with
  // the transfer selector.
  const selector = bytesToHex(keccak_256(utf8ToBytes(function_selector))).slice(0, 8);
  const value = { data: selector + parameter, owner_address, contract_address };
  const height = getHeight();
  // Ties the transaction to the current branch and lets it expire after a minute; execution checks
  // both.
  const reference = {
    ref_block_bytes: height.toString(16).slice(-4),
    ref_block_hash: toBlockId(tron, height).slice(16, 32),
    expiration: Date.now() + 60_000,
    timestamp: Date.now(),
  };
  const transaction = makeTronTransaction('TriggerSmartContract', value, reference, { feeLimit });
  return { result: { result: true }, transaction };
}

function readBlock({ tron }: State) {
  const number = getHeight();
  return {
    blockID: toBlockId(tron, number),
    block_header: { raw_data: { number, timestamp: Date.now() } },
  };
}

/**
 * Handlers take different bodies; declaring the body as never lets them all fit one type, and
 * leaves it to the caller to pass the right shape.
 */
const operations: Record<string, (state: State, body: never) => object> = {
  '/wallet/getnowblock': readBlock,
  '/wallet/getblock': readBlock,
  '/wallet/getaccount': ({ tron }, { address }: { address: string }) => readAccount(tron, address),
  '/wallet/getaccountresource'({ tron }, { address }: { address: string }) {
    // An unknown address gives undefined for these fields instead of an error.
    const { staked, stakedUsed, freeUsed } = tron.accounts.get(toAddress(address)) ?? {};
    return {
      freeNetLimit: FREE_BANDWIDTH,
      freeNetUsed: freeUsed,
      NetLimit: staked,
      NetUsed: stakedUsed,
      TotalNetLimit: 43_200_000_000,
    };
  },
  '/wallet/getchainparameters': () => ({
    chainParameter: [
      { key: 'getMaintenanceTimeInterval', value: 21_600_000 },
      { key: 'getTransactionFee', value: BANDWIDTH_PRICE },
      { key: 'getEnergyFee', value: ENERGY_PRICE },
      // Nodes leave out a value of 0.
      { key: 'getAllowUpdateAccountName' },
    ],
  }),
  '/wallet/getassetissuebyid'(_state, { value }: { value: string }) {
    if (value !== TRON_BITS) return {};
    // Name and symbol go out as hexadecimal text, unlike in the explorer's answers.
    const [name, abbr] = [bits.name, bits.symbol].map((text) => bytesToHex(utf8ToBytes(text)));
    return { id: TRON_BITS, name, abbr, precision: bits.decimals };
  },
  '/wallet/broadcasttransaction': broadcast,
  '/wallet/triggerconstantcontract': ({ tron }, call: Call) => callContract(tron, call),
  '/wallet/triggersmartcontract': buildCall,
  '/wallet/estimateenergy': ({ tron }, call: Call) =>
    isReverted(tron, call)
      ? { result: { code: 'CONTRACT_EXE_ERROR', message: REVERTED } }
      : { result: { result: true }, energy_required: TRANSFER_ENERGY },
  '/wallet/gettransactionbyid'({ tron }, { value }: { value: string }) {
    return tron.transfers.find(({ hash }) => hash === value)?.transaction ?? {};
  },
  '/walletsolidity/gettransactionbyid'({ tron }, { value }: { value: string }) {
    // Here a client learns whether a transfer took effect: the broadcast reports success even for
    // one that ran out of energy.
    const transfer = tron.transfers.find(({ hash }) => hash === value);
    return transfer ? { ...transfer.transaction, ret: [{ contractRet: transfer.failure ?? 'SUCCESS' }] } : {};
  },
};

/**
 * A payment to oneself matches on both sides but is still listed once.
 */
const isParty = ({ from, to }: Transfer, address: string | null) => [from, to].includes(address ?? '');

function listTransfers({ transfers }: TronState, query: URLSearchParams) {
  // The total counts all the address's transfers, not just the page that is cut out below.
  const own = transfers.filter((entry) => !entry.isToken && isParty(entry, query.get('address')));
  const start = Number(query.get('start'));
  return {
    total: own.length,
    data: own
      .toReversed()
      .slice(start, start + Number(query.get('limit')))
      .map(({ hash, from, to, amount, time }) => ({
        hash,
        ownerAddress: from,
        toAddress: to,
        amount,
        timestamp: time,
        tokenId: '_',
        tokenAbbr: 'trx',
      })),
  };
}

function listTokenTransfers({ transfers }: TronState, address: string, query: URLSearchParams) {
  // Failed transfers are left out, as they moved no tokens.
  const own = transfers
    .filter((entry) => entry.isToken && !entry.failure && isParty(entry, address))
    .toReversed();
  // The fingerprint is the offset of the next page as text. For 45 transfers and a limit of 20,
  // the answers carry '20', then '40', then none, which ends the paging.
  const start = Number(query.get('fingerprint') ?? 0);
  const end = start + Number(query.get('limit'));
  return {
    data: own.slice(start, end).map(({ hash, from, to, amount, time }) => ({
      transaction_id: hash,
      token_info: { ...dollar, address: TRON_DOLLAR },
      block_timestamp: time,
      from,
      to,
      type: 'Transfer',
      value: amount,
    })),
    success: true,
    meta: { at: Date.now(), ...(end < own.length && { fingerprint: String(end) }) },
  };
}

/** A node that also answers the paths of an explorer. */
export const tronNode: MakeService = ({ state }) => ({
  // A path without a handler gives undefined.
  post: (path, body) => operations[path]?.(state, body),
  get(path, query) {
    const [, address] = /^\/v1\/accounts\/([^/]+)\/transactions\/trc20$/.exec(path) ?? [];
    if (address) return listTokenTransfers(state.tron, address, query);
    if (path === '/api/transaction') return listTransfers(state.tron, query);
    if (path === '/api/token_trc20') {
      // The flag doubles as the total: 1 for the known contract, 0 for others.
      const isDollar = query.get('contract') === TRON_DOLLAR;
      const token = { ...dollar, contract_address: TRON_DOLLAR, icon_url: '', tokenType: 'trc20' };
      return { total: Number(isDollar), trc20_tokens: isDollar ? [token] : [] };
    }
    if (path === '/api/token') {
      const { name, symbol: abbr, decimals: precision } = bits;
      const isBits = query.get('id') === TRON_BITS;
      return { total: Number(isBits), data: isBits ? [{ tokenID: TRON_BITS, name, abbr, precision }] : [] };
    }
    // These lists exist but have nothing to show; further paths give undefined.
    const isEmptyList = ['/api/internal-transaction', '/api/simple-transfer'].includes(path);
    return isEmptyList ? { total: 0, data: [] } : undefined;
  },
});

/** The wallet server of Tron. */
export const tronWallets: MakeService = (context) => ({
  methods: {
    ...emptyChain(context).methods,
    'wallet.getTokenListByAddress'({ address }: { address: string }) {
      const account = context.state.tron.accounts.get(address);
      // Balances that are missing or 0n are both falsy and drop out, so an unknown address gets an
      // empty list.
      return [
        { ...dollar, address: TRON_DOLLAR, balance: account?.dollars },
        { ...bits, address: TRON_BITS, balance: account?.bits },
      ]
        .filter(({ balance }) => balance)
        .map(({ decimals, balance, ...token }) => ({
          ...token,
          decimal: decimals,
          balance: String(balance),
          logo: `${context.url}/images/${token.symbol}.svg`,
        }));
    },
  },
});

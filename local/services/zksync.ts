/*
 * Imitates a zkSync network on top of a local Ethereum chain, keeping accounts and operations in
 * memory. Deposits enter when an account or its history is read, which scans new Ethereum blocks
 * for the contract's events. A submitted transaction is checked for account, nonce, fee and both
 * signatures, gets its hash back at once, and is executed later by `process`, which also pays
 * withdrawals out on Ethereum. Clients follow it through `tx_info`, which reads the flags that
 * `process` sets on the shared operation.
 */
import { createRequire } from 'node:module';
import { AbiCoder, getAddress, getBytes, hexlify, id, toBeHex, toQuantity, verifyMessage } from 'ethers';
import { ADDRESS_ETH } from '@/base/constants';
import {
  type ChangePubKey,
  getChangePubkeyMessage,
  getPaymentMessage,
  getTxHash,
  serializeTx,
  type Transfer,
  type Withdraw,
  type ZkTransaction,
} from '@/chains/zksync/encoding';
import { type EthereumChain, token, zkSyncContract } from '../ethereum/chains';
import { contracts } from '../ethereum/exchange';
import { type Context, type MakeService, ServiceError } from './service';

/**
 * Loaded through `require` and typed by the import type. Within this module the name hides the
 * global `crypto`.
 */
const crypto: typeof import('zksync-crypto') = createRequire(import.meta.url)('zksync-crypto');

interface ZkAccount {
  id: number;
  /**
   * The nonce that the next executed transaction must carry.
   */
  nonce: number;
  /**
   * `NO_KEY` until a ChangePubKey has been executed.
   */
  pubKeyHash: string;
  /** In base units, by the tokens' symbols. */
  balances: Record<string, bigint>;
}

/**
 * Committed means that execution was tried, so a failed operation is committed too and has a
 * `failReason`. Verified comes later, and a failed one never gets there.
 */
interface Operation {
  hash: string;
  tx: object;
  /** Whose history it is in. */
  parties: string[];
  createdAt: string;
  isCommitted: boolean;
  isVerified: boolean;
  failReason: string | null;
}

export interface ZksyncState {
  /** By address in lower case. */
  accounts: Map<string, ZkAccount>;
  /** Oldest first. */
  operations: Operation[];
  /** The last block of Ethereum that was searched for deposits. */
  lastBlock: number;
}

/**
 * Both strings are hex without "0x", since `checkSignatures` joins them behind a single prefix.
 */
type Signed<Tx> = Tx & { signature: { pubKey: string; signature: string } };
type SignedTx =
  Signed<Transfer | Withdraw> | Signed<ChangePubKey & { ethAuthData: { ethSignature: string } }>;

const tokens = [
  { id: 0, address: ADDRESS_ETH, symbol: 'ETH', decimals: 18 },
  { id: 1, address: token.address, symbol: token.symbol, decimals: token.decimals },
  // Changes no allowance that isn't 0.
  { id: 2, address: contracts.QDX, symbol: 'QDX', decimals: 18 },
];

/**
 * Minimum fees in base units by token symbol, so an ETH transfer costs 0.00012 ETH. The inner keys
 * are transaction types, plus FastWithdraw, which `tx_submit` picks for a withdrawal sent as fast.
 */
const fees: Record<string, Record<string, string>> = {
  ETH: {
    Transfer: '120000000000000',
    Withdraw: '800000000000000',
    FastWithdraw: '6000000000000000',
    ChangePubKey: '150000000000000',
  },
  [token.symbol]: {
    Transfer: '300000',
    Withdraw: '2000000',
    FastWithdraw: '15000000',
    ChangePubKey: '400000',
  },
  QDX: {
    Transfer: '300000000000000000',
    Withdraw: '2000000000000000000',
    FastWithdraw: '15000000000000000000',
    ChangePubKey: '400000000000000000',
  },
};

const NO_KEY = `sync:${'0'.repeat(40)}`;
const COMMIT_MS = 2500;
/** How long it takes until Ethereum has a withdrawal. */
const NORMAL_MS = 12_000;
const FAST_MS = 5000;
const CONFIRMATIONS = 2;
const DEPOSIT_EVENT = id('Deposit(address,address,uint256)');
/**
 * "0x" and the first four bytes of the hash, which is the function's selector in call data.
 */
const PAY_OUT = id('payOut(address,uint256,address)').slice(0, 10);

/**
 * `unref` lets the process exit while operations are still waiting.
 */
const wait = (time: number) => new Promise((resolve) => setTimeout(resolve, time).unref());

/**
 * Takes an id, a symbol or an address in any case, because transactions carry ids, fee questions
 * may use the other forms and deposit logs hold addresses. An unknown token throws, so callers
 * needn't check the result.
 */
function findToken(wanted: string | number) {
  const found = tokens.find(
    ({ id: tokenId, address, symbol }) =>
      tokenId === wanted || symbol === wanted || address.toLowerCase() === String(wanted).toLowerCase(),
  );
  if (!found) throw new ServiceError('Token is not supported', 105);
  return found;
}

function getOrMakeAccount({ accounts }: ZksyncState, address: string): ZkAccount {
  const key = address.toLowerCase();
  const known = accounts.get(key);
  if (known) return known;
  // Ids start at 1 and follow the size of the map, so they stay unique as long as no account is
  // removed.
  const account = { id: accounts.size + 1, nonce: 0, pubKeyHash: NO_KEY, balances: {} };
  accounts.set(key, account);
  return account;
}

function change(account: ZkAccount, symbol: string, amount: bigint): void {
  account.balances[symbol] = (account.balances[symbol] ?? 0n) + amount;
}

/**
 * Padding guarantees a digit before the point: with 18 decimals '250000000000000000' gives '0.25',
 * and a whole ether gives '1.0', keeping one decimal. The result goes into the message whose
 * signature is checked, so any change of format makes valid signatures fail.
 */
function formatUnits(amount: string, decimals: number): string {
  const digits = amount.padStart(decimals + 1, '0');
  const decimal = digits.slice(-decimals).replace(/0+$/, '') || '0';
  return `${digits.slice(0, -decimals)}.${decimal}`;
}

interface DepositLog {
  topics: [string, string, string];
  data: string;
  transactionHash: string;
}

/** Credits what the contract on Ethereum has taken in. */
async function takeDeposits(state: ZksyncState, chain: EthereumChain): Promise<void> {
  const latest = Number(await chain.request('eth_blockNumber')) - CONFIRMATIONS;
  const first = state.lastBlock + 1;
  if (latest < first) return;
  // Moved on before the logs are awaited, so that a second call arriving meanwhile doesn't read
  // the same blocks and credit a deposit twice.
  state.lastBlock = latest;
  const logs = await chain.request<DepositLog[]>('eth_getLogs', [
    {
      address: zkSyncContract.address,
      topics: [DEPOSIT_EVENT],
      fromBlock: toQuantity(first),
      toBlock: toQuantity(latest),
    },
  ]);
  for (const { topics, data, transactionHash } of logs) {
    // The first topic identifies the event. The others are addresses padded to 32 bytes, of which
    // the last 40 hex digits count.
    const [owner = '', tokenAddress = ''] = topics
      .slice(1)
      .map((topic) => getAddress(`0x${topic.slice(-40)}`));
    const { symbol } = findToken(tokenAddress);
    const amount = BigInt(data);
    change(getOrMakeAccount(state, owner), symbol, amount);
    const operation: Operation = {
      hash: transactionHash,
      tx: {
        type: 'Deposit',
        priority_op: { token: symbol, amount: String(amount), from: owner, to: owner },
      },
      parties: [owner.toLowerCase()],
      createdAt: new Date().toISOString(),
      isCommitted: true,
      isVerified: false,
      failReason: null,
    };
    state.operations.push(operation);
    // Not awaited, so the balance is available at once while the verified flag follows five
    // seconds later.
    void wait(FAST_MS).then(() => {
      operation.isVerified = true;
    });
  }
}

/** Both keys of the account must have signed what arrives. */
function checkSignatures(tx: SignedTx, ethSignature: string | undefined, account: ZkAccount): void {
  const { pubKey, signature } = tx.signature;
  const isSigned = crypto.verify_musig(serializeTx(tx), getBytes(`0x${pubKey}${signature}`));
  const keyHash = `sync:${hexlify(crypto.pubKeyHash(getBytes(`0x${pubKey}`))).slice(2)}`;
  // A key change is signed with the new key, which the account doesn't have yet, so the key is
  // compared with the hash in the transaction itself. The Ethereum signature below is what ties it
  // to the owner.
  const expected = tx.type === 'ChangePubKey' ? tx.newPkHash : account.pubKeyHash;
  if (!isSigned || keyHash !== expected) throw new ServiceError('Transaction signature is incorrect', 107);

  const isChange = tx.type === 'ChangePubKey';
  const { symbol, decimals } = findToken(isChange ? tx.feeToken : tx.token);
  // The text is rebuilt from the transaction instead of taken from the client, so a signature made
  // over another amount, token or receiver recovers a different address.
  const message = isChange
    ? getChangePubkeyMessage(tx)
    : getPaymentMessage(tx, {
        symbol,
        amount: formatUnits(tx.amount, decimals),
        fee: formatUnits(tx.fee, decimals),
      });
  const owner = isChange ? tx.account : tx.from;
  const proof = isChange ? tx.ethAuthData.ethSignature : ethSignature;
  if (!proof || verifyMessage(message, proof).toLowerCase() !== owner.toLowerCase()) {
    throw new ServiceError('Eth signature is incorrect', 108);
  }
}

/**
 * Every check comes before the first change, so a transaction that throws leaves nonce and
 * balances as they were. A transfer of 100 with a fee of 2 takes 102 from the sender and gives the
 * receiver 100. A withdrawal is only deducted here; `process` pays it out.
 */
function execute(state: ZksyncState, tx: SignedTx): void {
  const isChange = tx.type === 'ChangePubKey';
  const account = getOrMakeAccount(state, isChange ? tx.account : tx.from);
  const { symbol } = findToken(isChange ? tx.feeToken : tx.token);
  const cost = BigInt(tx.fee) + (isChange ? 0n : BigInt(tx.amount));
  if (tx.nonce !== account.nonce) throw new Error('Nonce mismatch');
  if ((account.balances[symbol] ?? 0n) < cost) throw new Error('Not enough balance');
  account.nonce += 1;
  change(account, symbol, -cost);
  if (isChange) account.pubKeyHash = tx.newPkHash;
  if (tx.type === 'Transfer') change(getOrMakeAccount(state, tx.to), symbol, BigInt(tx.amount));
}

const payOut = (chain: EthereumChain, { token: tokenId, amount, to }: Withdraw) =>
  chain.request('eth_sendTransaction', [
    {
      from: zkSyncContract.operator,
      to: zkSyncContract.address,
      data:
        PAY_OUT +
        AbiCoder.defaultAbiCoder()
          .encode(['address', 'uint256', 'address'], [findToken(tokenId).address, amount, to])
          .slice(2),
      gas: toBeHex(200_000),
    },
  ]);

/**
 * Commits after 2.5 seconds, then verifies after another 5 if fast or 12 if not. A failed
 * execution is kept as `failReason` for `tx_info` and ends here. If the payout fails, the promise
 * rejects and the operation stays unverified.
 */
async function process(state: ZksyncState, chain: EthereumChain, operation: Operation, isFast: boolean) {
  const tx = operation.tx as SignedTx;
  await wait(COMMIT_MS);
  try {
    execute(state, tx);
  } catch (error) {
    operation.failReason = (error as Error).message;
  }
  operation.isCommitted = true;
  if (operation.failReason) return;
  await wait(isFast ? FAST_MS : NORMAL_MS);
  if (tx.type === 'Withdraw') await payOut(chain, tx);
  operation.isVerified = true;
}

/** A zkSync network: it credits deposits, judges each signature and commits after a while. */
export const zksync =
  (network: 'mainnet' | 'goerli'): MakeService =>
  ({ state: all, chains }: Context) => {
    const state = all.zksync[network];
    const chain = network === 'mainnet' ? chains.ethereum : chains.goerli;

    // Turns a numeric token id into its symbol for the history. Deposits have no `token` at the
    // top level and pass unchanged.
    const toText = (tx: ZkTransaction | Record<string, unknown>) => ({
      ...tx,
      ...('token' in tx && typeof tx.token === 'number' && { token: findToken(tx.token).symbol }),
    });

    return {
      isPublic: true,
      methods: {
        contract_address: () => ({
          mainContract: zkSyncContract.address,
          govContract: zkSyncContract.address,
        }),
        tokens: () => Object.fromEntries(tokens.map((entry) => [entry.symbol, entry])),
        async account_info(address: string) {
          // Without this read a new depositor has no account, and `tx_submit`, which doesn't look
          // for deposits, would refuse the transaction.
          await takeDeposits(state, chain);
          const account = state.accounts.get(address.toLowerCase());
          const { nonce = 0, pubKeyHash = NO_KEY, balances = {} } = account ?? {};
          const held = Object.entries(balances).filter(([, amount]) => amount > 0n);
          const committed = {
            nonce,
            pubKeyHash,
            balances: Object.fromEntries(held.map(([symbol, amount]) => [symbol, String(amount)])),
          };
          return { address, id: account?.id ?? null, committed, verified: committed };
        },
        get_tx_fee(kind: string | object, _address: string, feeToken: string) {
          // A kind may be an object, in which case its first key is the name: `{ ChangePubKey: …
          // }` is looked up as ChangePubKey.
          const name = typeof kind === 'string' ? kind : (Object.keys(kind)[0] ?? '');
          return { feeType: kind, totalFee: fees[findToken(feeToken).symbol]?.[name] };
        },
        tx_submit(tx: SignedTx, proof: { signature: string } | null, isFast = false) {
          const isChange = tx.type === 'ChangePubKey';
          const owner = isChange ? tx.account : tx.from;
          const account = state.accounts.get(owner.toLowerCase());
          if (account?.id !== tx.accountId) throw new ServiceError('Account does not exist', 110);
          // A higher nonce passes, because earlier transactions may still be waiting for their
          // commit. `execute` later demands an exact match.
          if (tx.nonce < account.nonce) throw new ServiceError('Nonce mismatch', 101);
          const { symbol } = findToken(isChange ? tx.feeToken : tx.token);
          const kind = tx.type === 'Withdraw' && isFast ? 'FastWithdraw' : tx.type;
          if (BigInt(tx.fee) < BigInt(fees[symbol]?.[kind] ?? 0)) {
            throw new ServiceError('Transaction fee is too low', 104);
          }
          checkSignatures(tx, proof?.signature, account);
          const hash = getTxHash(tx);
          // Sending the same transaction again returns its hash without running it twice.
          if (state.operations.some((known) => known.hash === hash)) return hash;
          const operation: Operation = {
            hash,
            tx,
            parties: [owner, ...('to' in tx ? [tx.to] : [])].map((address) => address.toLowerCase()),
            createdAt: new Date().toISOString(),
            isCommitted: false,
            isVerified: false,
            failReason: null,
          };
          state.operations.push(operation);
          process(state, chain, operation, isFast).catch((error) =>
            console.error('local network: zkSync:', error),
          );
          return hash;
        },
        tx_info(hash: string) {
          // An unknown hash gets the same answer as a waiting one: not executed, with `success`
          // null.
          const operation = state.operations.find((known) => known.hash === hash);
          const { isCommitted = false, isVerified = false, failReason = null } = operation ?? {};
          return {
            executed: isCommitted,
            success: isCommitted ? !failReason : null,
            failReason,
            block: isCommitted ? { blockNumber: 1, committed: true, verified: isVerified } : null,
          };
        },
      },
      async get(path) {
        const [, address] = /^\/api\/v0\.1\/account\/(\w+)\/history\/0\/100$/.exec(path) ?? [];
        if (address) {
          await takeDeposits(state, chain);
          return state.operations
            .filter(({ parties }) => parties.includes(address.toLowerCase()))
            .toReversed()
            .slice(0, 100)
            .map(({ hash, tx, createdAt, isCommitted, isVerified, failReason }) => ({
              hash,
              created_at: createdAt,
              commited: isCommitted,
              verified: isVerified,
              fail_reason: failReason,
              tx: toText(tx as Record<string, unknown>),
            }));
        }
        const now = Math.floor(Date.now() / 1000);
        if (path === '/api/v0.1/withdrawal_processing_time') return { normal: now + 5400, fast: now + 600 };
        const [, shown] = /^\/explorer\/transactions\/([\w:-]+)$/.exec(path) ?? [];
        // The pattern admits only word characters, colons and hyphens, so no markup gets into the
        // page. Any other path yields undefined.
        return shown && `<!doctype html><title>zkSync</title><p>${shown}</p>`;
      },
    };
  };

import { id } from 'ethers';
import { ADDRESS_ETH } from '@/base/constants';
import { type EthereumChain, token as testDollar } from '../ethereum/chains';
import { exchangeTokens } from '../ethereum/exchange';
import { getNativeSymbol } from './networks';
import { describeItem, findCollection } from './nfts';
import type { Context, MakeService } from './service';
import { findChain } from './tokens';

interface Log {
  address: string;
  topics: string[];
  data: string;
}

/** A transaction in a block, as the node tells it. */
interface ChainTx {
  hash: string;
  from: string;
  to: string | null;
  value: string;
  input: string;
  nonce: string;
  gas: string;
  gasPrice: string;
  blockNumber: string;
  transactionIndex: string;
  timestamp: number;
  receipt: { status: string; gasUsed: string; effectiveGasPrice: string; logs: Log[] };
}

interface Block {
  number: string;
  timestamp: string;
  transactions: Omit<ChainTx, 'timestamp' | 'receipt'>[];
}

const BLOCKS_AT_ONCE = 500;

/** All transactions of a chain, oldest first. */
class ChainIndex {
  readonly txs: ChainTx[] = [];
  private nextBlock = 0;
  private reading: Promise<void> = Promise.resolve();

  constructor(private readonly chain: EthereumChain) {}

  /** Reads the blocks since the last call. */
  async refresh(): Promise<ChainTx[]> {
    this.reading = this.reading.catch(() => {}).then(() => this.read());
    await this.reading;
    return this.txs;
  }

  private async read(): Promise<void> {
    const height = Number(await this.chain.request<string>('eth_blockNumber'));
    while (this.nextBlock <= height) {
      const count = Math.min(BLOCKS_AT_ONCE, height - this.nextBlock + 1);
      const calls = Array.from({ length: count }, (_, index) => ({
        jsonrpc: '2.0',
        id: index,
        method: 'eth_getBlockByNumber',
        params: [`0x${(this.nextBlock + index).toString(16)}`, true],
      }));
      const answers: { id: number; result: Block }[] = JSON.parse(
        await this.chain.forward(JSON.stringify(calls)),
      );
      for (const { result } of answers.sort((one, other) => one.id - other.id)) await this.add(result);
      this.nextBlock += count;
    }
  }

  private async add({ timestamp, transactions }: Block): Promise<void> {
    for (const transaction of transactions) {
      const receipt = await this.chain.request<ChainTx['receipt']>('eth_getTransactionReceipt', [
        transaction.hash,
      ]);
      this.txs.push({ ...transaction, timestamp: Number(timestamp), receipt });
    }
  }
}

const indexes = new WeakMap<EthereumChain, ChainIndex>();

function indexOf(chain: EthereumChain): ChainIndex {
  const index = indexes.get(chain) ?? new ChainIndex(chain);
  indexes.set(chain, index);
  return index;
}

/** All transactions of a chain up to now, oldest first. */
export const readTxs = (chain: EthereumChain): Promise<ChainTx[]> => indexOf(chain).refresh();

const TRANSFER = id('Transfer(address,address,uint256)');
const TRANSFER_SINGLE = id('TransferSingle(address,address,address,uint256,uint256)');
const APPROVAL = id('Approval(address,address,uint256)');
const APPROVE_METHOD = '0x095ea7b3';

const isSame = (one: string | null | undefined, other: string) => one?.toLowerCase() === other.toLowerCase();
const toAddress = (topic = '') => `0x${topic.slice(-40)}`;
const toDecimal = (hex: string) => String(BigInt(hex === '0x' ? 0 : hex));

interface Move {
  token: string;
  from: string;
  to: string;
  /** Of a collectible its id. */
  value: string;
  amount: string;
}

const readWord = (data: string, index: number) =>
  toDecimal(`0x${data.slice(2 + index * 64, 66 + index * 64)}`);

/** The movement of a token or a collectible; nothing for any other event. */
function readMove({ address, topics, data }: Log): Move | undefined {
  const [event, first, second, third] = topics;
  if (event === TRANSFER_SINGLE) {
    const [value, amount] = [readWord(data, 0), readWord(data, 1)];
    return { token: address, from: toAddress(second), to: toAddress(third), value, amount };
  }
  if (event !== TRANSFER) return undefined;
  const value = toDecimal(third ?? data);
  const ends = { from: toAddress(first), to: toAddress(second) };
  return { token: address, ...ends, value, amount: third ? '1' : value };
}

function listMoves({ from, to, value, receipt }: ChainTx): Move[] {
  if (receipt.status !== '0x1') return [];
  const amount = toDecimal(value);
  const coins = amount === '0' ? [] : [{ token: ADDRESS_ETH, from, to: to ?? '', value: amount, amount }];
  return [...coins, ...receipt.logs.flatMap((log) => readMove(log) ?? [])];
}

const listApprovals = ({ receipt }: ChainTx) =>
  receipt.logs
    .filter(({ topics }) => topics[0] === APPROVAL)
    .map(({ address, topics, data }) => ({
      eventName: 'Approval',
      address,
      payload: { owner: toAddress(topics[1]), spender: toAddress(topics[2]), value: toDecimal(data) },
    }));

interface Place {
  url: string;
  caip2: string;
}

const describeToken = ({ url, caip2 }: Place, address: string) => {
  const collection = findCollection(address);
  if (collection) {
    const { symbol, ercType, items } = collection;
    const tokenIdList = Object.keys(items).map((tokenId) => {
      const { name, contentType, contentUri } = describeItem(url, collection, tokenId);
      return { id: tokenId, name, contentType, contentUri, imageUri: contentUri, tokenType: ercType };
    });
    const logoUrl = `${url}/images/${symbol}.svg`;
    return { address, symbol, decimal: 0, tokenType: ercType, logoUrl, tokenIdList };
  }
  const isCoin = address === ADDRESS_ETH;
  const { symbol, decimals } = isCoin
    ? { symbol: getNativeSymbol(caip2), decimals: 18 }
    : (exchangeTokens.find((one) => isSame(one.address, address)) ?? testDollar);
  const logoUrl = `${url}/images/${symbol}.svg`;
  return { address, symbol, decimal: decimals, tokenType: isCoin ? '' : 'ERC20', logoUrl, tokenIdList: [] };
};

function getType(tx: ChainTx, account: string, moves: Move[], token?: string): string {
  if (!isSame(tx.from, account)) return 'RECEIVE';
  if (token === ADDRESS_ETH && moves.length === 0) return 'ETHER_GAS_USED';
  if (tx.input.startsWith(APPROVE_METHOD)) return 'APPROVAL';
  return moves.length > 0 || tx.input === '0x' ? 'SEND' : 'CONTRACT_CALL';
}

interface Subject {
  account: string;
  token?: string;
  /** Of a collectible. */
  tokenId?: string;
}

/** A transaction as the account sees it, or as one of its tokens does; nothing when it isn't concerned. */
function describe({ url, caip2 }: Place, tx: ChainTx, memo = '', { account, token, tokenId }: Subject) {
  const isOwn = isSame(tx.from, account);
  const moves = listMoves(tx).filter(
    ({ from, to, token: moved, value }) =>
      (isSame(from, account) || isSame(to, account)) &&
      (!token || isSame(moved, token)) &&
      (!tokenId || value === tokenId),
  );
  const paysFee = isOwn && (!token || token === ADDRESS_ETH);
  if (moves.length === 0 && !paysFee) return undefined;

  const { receipt, gas, gasPrice } = tx;
  const target = (isOwn ? moves[0]?.to : moves[0]?.from) ?? tx.to ?? '';
  const total = String(BigInt(receipt.gasUsed) * BigInt(receipt.effectiveGasPrice));
  const isDone = receipt.status === '0x1';
  return {
    txHash: tx.hash,
    txType: getType(tx, account, moves, token),
    txFrom: tx.from,
    txTo: tx.to,
    target,
    value: toDecimal(tx.value),
    status: isDone ? 'SUCCESS' : 'FAILED',
    timestamp: tx.timestamp,
    blockNumber: Number(tx.blockNumber),
    fee: {
      gasLimit: toDecimal(gas),
      gasUsed: toDecimal(receipt.gasUsed),
      gasPriceBid: toDecimal(gasPrice),
      gasPricePaid: toDecimal(receipt.effectiveGasPrice),
      total,
    },
    nonce: Number(tx.nonce),
    tokenFlow: moves.map(({ from, to, value, amount, token: moved }) => ({
      counterparty: isSame(from, account) ? to : from,
      direction: isSame(from, account) ? 'OUT' : 'IN',
      value,
      amount,
      token: moved,
    })),
    tokenInfo: [...new Set([...moves, ...listApprovalTokens(tx)].map(({ token: moved }) => moved))].map(
      (address) => describeToken({ url, caip2 }, address),
    ),
    addressInfo: [tx.from, target].map((address) => ({
      address,
      type: 'EOA',
      name: '',
      tags: {},
      logoUrl: '',
    })),
    txEvents: listApprovals(tx),
    return: isDone ? { code: 0, msg: '' } : { code: 1, msg: 'execution reverted' },
    memo,
    rowId: Number(tx.blockNumber) * 1000 + Number(tx.transactionIndex),
  };
}

const listApprovalTokens = (tx: ChainTx) => listApprovals(tx).map(({ address }) => ({ token: address }));

interface Query extends Subject {
  caip2: string;
  limit?: number;
  cursor?: number | string;
  query?: {
    tsStart?: number;
    tsEnd?: number;
    txTypes?: string[];
    toAddresses?: { displayName: string }[];
    status?: string;
  };
}

type Entry = NonNullable<ReturnType<typeof describe>>;

const fits = (entry: Entry, { tsStart = 0, tsEnd = Infinity, ...query }: NonNullable<Query['query']> = {}) =>
  entry.timestamp >= tsStart &&
  entry.timestamp <= tsEnd &&
  (!query.txTypes?.length || query.txTypes.includes(entry.txType)) &&
  (!query.toAddresses?.length ||
    query.toAddresses.some(({ displayName }) => isSame(displayName, entry.target))) &&
  (!query.status || query.status === entry.status);

const MAX_TARGETS = 6;

const listTargets = (entries: Entry[]) =>
  [...new Set(entries.map(({ target }) => target.toLowerCase()).filter(Boolean))]
    .slice(0, MAX_TARGETS)
    .map((address) => ({ displayName: address, label: `${address.slice(0, 6)}...${address.slice(-4)}` }));

const TYPES = ['SEND', 'RECEIVE', 'APPROVAL', 'CONTRACT_CALL'];

interface TokenQuery {
  address: string;
  contractAddress: string;
  chainId: string;
  rowId?: number | string | null;
  direction?: string;
  status?: string;
}

const LEGACY_PAGE = 50;

/** The movements of one token in the wallet servers' older form. */
export async function listTokenTxs({ url, chains }: Context, query: TokenQuery) {
  const { address, contractAddress, chainId, rowId, direction, status } = query;
  const chain = findChain(chains, chainId);
  const txs = chain ? await indexOf(chain).refresh() : [];
  const place = { url, caip2: `eip155:${chainId}` };
  return txs
    .flatMap((tx) => {
      const entry = describe(place, tx, '', { account: address, token: contractAddress });
      if (!entry) return [];
      const isSent = isSame(tx.from, address);
      const { symbol, decimal } = describeToken(place, contractAddress);
      const { txHash, target, blockNumber, timestamp, nonce, fee, rowId: row } = entry;
      return {
        ...{ txHash, blockNumber, timestamp, nonce, rowId: row, status: entry.status },
        address,
        counterparty: target,
        direction: isSent ? 'SEND' : 'RECEIVE',
        amount: entry.tokenFlow[0]?.value ?? '0',
        fee: fee.total,
        ...{ symbol, decimal, unit: symbol },
        latestBlockNumber: Number(txs.at(-1)?.blockNumber),
      };
    })
    .filter(
      (tx) =>
        (!rowId || tx.rowId < Number(rowId)) &&
        (!direction || tx.direction === direction) &&
        (!status || tx.status === status),
    )
    .reverse()
    .slice(0, LEGACY_PAGE);
}

/** The histories of accounts, read from the blocks of the real node. */
export const history: MakeService = ({ url, chains, state }) => {
  async function readTxs(caip2: string): Promise<ChainTx[]> {
    const chain = findChain(chains, caip2);
    return chain ? indexOf(chain).refresh() : [];
  }

  async function list({ caip2, ...subject }: Query): Promise<Entry[]> {
    const txs = await readTxs(caip2);
    return txs
      .flatMap((tx) => describe({ url, caip2 }, tx, state.submittedTxs.get(tx.hash)?.memo, subject) ?? [])
      .reverse();
  }

  /** Who has held a collectible, the newest first. */
  async function listOwners({ caip2, contractAddress, tokenId }: Record<string, string>) {
    const arrivals = (await readTxs(caip2 ?? '')).flatMap((tx) =>
      listMoves(tx)
        .filter(({ token, value }) => isSame(token, contractAddress ?? '') && value === tokenId)
        .map(({ from, to }) => ({ from, to, since: tx.timestamp })),
    );
    const now = Math.floor(Date.now() / 1000);
    const owners = arrivals.map(({ from, to, since }, index) => ({
      accountAddress: to,
      holdBeginTs: since,
      holdDuration: Math.max(0, (arrivals[index + 1]?.since ?? now) - since),
      eventType: BigInt(from) === 0n ? 'MINT' : 'TRANSFER',
    }));
    return owners.reverse();
  }

  async function getPage(request: Query) {
    const { limit = 15, cursor = 0, query } = request;
    // The cursor is the last row told, so that new blocks don't shift the pages.
    const entries = (await list(request)).filter(
      (entry) => fits(entry, query) && (!Number(cursor) || entry.rowId < Number(cursor)),
    );
    const body = entries.slice(0, limit);
    return { page: { next: body.length < entries.length, nextCursor: body.at(-1)?.rowId ?? cursor }, body };
  }

  return {
    methods: {
      'wallet.submitTx'(tx: { txHash: string; from: string; memo?: string }) {
        state.submittedTxs.set(tx.txHash, tx);
        return { addressInfo: [{ address: tx.from, type: 'EOA', name: '', tags: {}, logoUrl: '' }] };
      },
      'wallet.getTxListByAccount': getPage,
      'wallet.getTxListByToken': getPage,
      'wallet.getAccountTx': async ({ txHash, ...query }: Query & { txHash: string }) =>
        (await list(query)).find((entry) => isSame(entry.txHash, txHash)) ?? { txHash: '' },
      'wallet.getFilterConfig': async (query: Query) => ({
        txTypes: { show: true, forbidden: false, option: TYPES },
        toAddresses: { show: true, forbidden: false, option: listTargets(await list(query)) },
        status: { show: true, forbidden: false, option: ['SUCCESS', 'FAILED'] },
      }),
      'wallet.getNftHistoryOwners': async (query: Record<string, string>) => ({
        nftOwners: await listOwners(query),
      }),
    },
  };
};

import { type ChainType, isFilecoin } from '@/base/chainTypes';
import { captureException } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { chainClients } from '@/chains/chainClients';
import { createNetworkNode } from '@/chains/ethereum/networkNode';
import type { NetworkRecord } from '@/store/models/types';
import { restoreSentRows } from '@/wallet/senders/sentRows';
import { selectChainById } from '@/wallet/trackers/chainRecords';
import { EvmTxStateManager } from '@/wallet/trackers/evmTracker';
import { FilecoinTxStateManager } from '@/wallet/trackers/filecoinTracker';
import type { BlockUpdate, StoredTx } from '@/wallet/trackers/followedTxs';

interface Config {
  /** In milliseconds. */
  blockTime: number;
  getHeight(network: NetworkRecord): Promise<number>;
}

/** The chains whose open transactions the app follows itself. */
const configs: Partial<Record<ChainType, Config>> = {
  ETHEREUM: {
    blockTime: 12_000,
    getHeight: (network) => createNetworkNode(network).getBlockNumber(),
  },
  FILECOIN: { blockTime: 30_000, getHeight: () => chainClients.FILECOIN.getBlockNumber() },
};

/** Announces each new height of one network as "block/update". */
export class BlockTracker {
  timer: ReturnType<typeof setTimeout> | undefined;
  private isStopped = false;

  constructor(readonly config: Config & { network: NetworkRecord }) {}

  async start(): Promise<void> {
    if (this.isStopped) return;
    const isNew = await this.announce().catch(() => false);
    if (this.isStopped) return;
    const half = Math.round(this.config.blockTime / 2);
    this.timer = setTimeout(() => void this.start(), isNew ? half : 2 * half);
  }

  /** Also silences a poll that waits for its answer. */
  stop(): void {
    this.isStopped = true;
    clearTimeout(this.timer);
  }

  private async announce(): Promise<boolean> {
    const { network, getHeight } = this.config;
    const known = selectChainById(network.chainType)?.block?.[network.caip2]?.latest ?? 0;
    const latestBlockNumber = await getHeight(network);
    if (this.isStopped || latestBlockNumber === known) return false;
    eventBus.emit('block/update', { latestBlockNumber, network } satisfies BlockUpdate);
    return true;
  }
}

let current: BlockTracker | undefined;

/** Follows one network at a time. */
export const blockTracker = {
  start(network: NetworkRecord): void {
    const config = configs[network.chainType];
    if (!config || current) return;
    current = new BlockTracker({ ...config, network });
    void current.start();
  },
  stop(): void {
    current?.stop();
    current = undefined;
  },
};

/** Starts to follow open transactions, also those that the app was sending when it last ended. */
export function initTxStateManager(): void {
  restoreSentRows().catch(captureException);
  EvmTxStateManager.start();
  FilecoinTxStateManager.start();
}

/** Sends a stored transaction again; rejects with an error whose message is a text key. */
export const sendRawTxAsync = (tx: StoredTx, latestBlock?: number): Promise<boolean> =>
  (isFilecoin(tx.chainType) ? FilecoinTxStateManager : EvmTxStateManager).sendRawTxAsync(tx, latestBlock);

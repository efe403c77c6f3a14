import { chainTypes } from '@/base/chainTypes';
import { captureMessage } from '@/base/errorReporter';
import { messageOf, printInfo } from '@/base/text';
import { nativeModule } from '@/native';
import type { WalletRecord } from '@/store/models/types';
import { dispatch } from '@/store/storeAccessor';
import { BITCOIN_SEGWIT_MAINNET_PATH, BITCOIN_SEGWIT_TESTNET_PATH } from '@/store/wallets/paths';
import { isTorviWallet, SEGWIT_P2WPKH } from '@/store/wallets/sources';
import { updateWallet } from '@/store/wallets/walletActions';
import { selectIdentityWallets, selectWalletsByChain } from '@/store/wallets/walletSelectors';

const EXPECTED_PATHS: Record<string, string> = {
  MAINNET: BITCOIN_SEGWIT_MAINNET_PATH,
  TESTNET: BITCOIN_SEGWIT_TESTNET_PATH,
};

type Metadata = { path?: string; network?: string } | null;

const readMetadata = ({ fileId = '' }: WalletRecord): Promise<Metadata> =>
  nativeModule('WalletAPI').exportWalletMetadata({ id: fileId });

function findFault(metadata: Metadata, { address }: WalletRecord): object | null {
  if (!metadata?.path || !metadata.network) return metadata;
  const { network, path } = metadata;
  return path === EXPECTED_PATHS[network] ? null : { network, path, address };
}

async function checkWallets(wallets: WalletRecord[]): Promise<void> {
  const checked: { id: string; fault: object | null }[] = [];
  await Promise.all(
    wallets.map(async (wallet) => {
      try {
        checked.push({ id: wallet.id, fault: findFault(await readMetadata(wallet), wallet) });
      } catch (error) {
        captureMessage(`export_wallet_metadata_error ${messageOf(error)}`);
      }
    }),
  );
  const faults = checked.flatMap(({ fault }) => fault ?? []);
  if (faults.length > 0) {
    captureMessage('mnemonic_path_wrong', { extras: { params: JSON.stringify(faults) } });
  }
  for (const { id } of checked) dispatch(updateWallet({ id, isMetaReported: true }));
}

export const bitcoinPaths = {
  /** Reports wallets whose keys were derived on another path than their addresses tell; each wallet once. */
  init(): false | undefined {
    const wallets = selectWalletsByChain(chainTypes.BITCOIN).filter(
      ({ source, isMetaReported, segWit }) =>
        !isTorviWallet(source) && !isMetaReported && segWit === SEGWIT_P2WPKH,
    );
    if (wallets.length === 0) return false;
    void checkWallets(wallets);
  },
};

/** Runs the action when the key store no longer has the keys of the identity's Bitcoin wallet. */
export async function verifyIdentityBtcWalletExist(onMissing: () => void): Promise<void> {
  const wallet = selectIdentityWallets().find(({ chainType }) => chainType === chainTypes.BITCOIN);
  if (!wallet) return;
  try {
    printInfo('wallet metadata', await readMetadata(wallet));
  } catch (error) {
    if (['wallet_not_found', 'invalid_identity'].includes(messageOf(error))) onMissing();
  }
}

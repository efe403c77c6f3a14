import { type ChainType, isBitcoin, isEos, isOldTcChain } from '@/base/chainTypes';
import type { NamePasswordValue } from '@/features/Identity/NamePasswordForm';
import { callKeyStore } from '@/native/bridges/kpx';
import { legacyKeyStore } from '@/native/bridges/legacy';
import { selectDefaultNetworkByEnv } from '@/store/networks/networkSelectors';
import { getDerivationsByChains, getNetwork } from '@/store/wallets/derivations';
import { getChainPath } from '@/store/wallets/paths';
import {
  getDefaultSegWit,
  getExportMode,
  KPX_API_VERSION,
  MNEMONIC,
  SEGWIT_P2WPKH,
} from '@/store/wallets/sources';
import type { NewWallet } from '@/store/wallets/walletActions';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import { isStoreInUse } from '@/wallet/accounts/identityWallets';

export interface WalletDraft {
  /** The new phrase, for the user to write down. */
  mnemonic: string;
  /** Makes the wallet; to be called once the phrase is written down. */
  complete: () => Promise<NewWallet & { fileId: string }>;
}

const describe = (chainType: ChainType, { name, passwordHint }: NamePasswordValue) => ({
  name,
  passwordHint,
  source: MNEMONIC,
  exportMode: getExportMode(chainType, MNEMONIC),
  avatar: pickRandomAvatar(),
  meta: 'SourceInit' as const,
});

/** The older key store gets the phrase only when the user has it. */
async function draftInOlderStore(chainType: ChainType, values: NamePasswordValue): Promise<WalletDraft> {
  const mnemonic = await legacyKeyStore.generateMnemonic();
  const chainId = selectDefaultNetworkByEnv(chainType)?.chainId ?? '';
  const spec = {
    chainType,
    mnemonic,
    network: getNetwork(chainType),
    path: getChainPath(chainId, chainType, SEGWIT_P2WPKH) ?? '',
    ...(isBitcoin(chainType) && { segWit: SEGWIT_P2WPKH }),
  };
  return {
    mnemonic,
    complete: async () => {
      const found = isEos(chainType) ? null : await legacyKeyStore.existsMnemonic(spec);
      if (found && isStoreInUse(found.id)) throw new Error('wallet_exists');
      // An attempt that was cut short may have left the key without a wallet.
      const overwrite = Boolean(found);
      const request = { ...values, ...spec, source: MNEMONIC, overwrite };
      const answer = await legacyKeyStore.importWalletFromMnemonic(request);
      return { ...answer, ...describe(chainType, values), fileId: answer.id };
    },
  };
}

/** The newer key store makes the phrase itself, under the wallet's password. */
async function draftInNewerStore(chainType: ChainType, values: NamePasswordValue): Promise<WalletDraft> {
  const { password } = values;
  const { id } = await callKeyStore('hd_store_create', values);
  const { value: mnemonic } = await callKeyStore('hd_store_export', { id, password });
  return {
    mnemonic,
    complete: async () => {
      const derivations = getDerivationsByChains([chainType]).map(({ chainId, ...derivation }) => ({
        ...derivation,
        chainId: String(chainId),
      }));
      const { accounts } = await callKeyStore('keystore_common_derive', { id, password, derivations });
      const [account] = accounts;
      if (!account) throw new Error('unexpected_error_occurred');
      return {
        ...describe(chainType, values),
        chainType,
        address: account.address,
        path: account.path,
        encXPub: account.extendedXpubKey,
        fileId: id,
        apiVersion: KPX_API_VERSION,
        enableDK: false,
        segWit: getDefaultSegWit(chainType),
        network: getNetwork(chainType),
      };
    },
  };
}

/** Begins a wallet of one chain with a phrase of its own. */
export const draftWallet = (chainType: ChainType, values: NamePasswordValue): Promise<WalletDraft> =>
  (isOldTcChain(chainType) ? draftInOlderStore : draftInNewerStore)(chainType, values);

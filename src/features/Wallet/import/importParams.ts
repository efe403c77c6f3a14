import { type ChainType, chainTypes } from '@/base/chainTypes';
import { compareAddress } from '@/chains/ethereum/callData';
import type { WalletRecord } from '@/store/models/types';
import { getNetwork } from '@/store/wallets/derivations';
import { getExportMode, isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletsByAddress, selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { pickRandomAvatar } from '@/ui/icon/avatars';
import { randomName } from '@/wallet/accounts/identityWallets';

/** The first wallet of any chain with the address in whatever case. */
export const findWalletByAddress = (address: string): WalletRecord | undefined =>
  selectWalletsByAddress(address)[0];

/** The Ethereum wallet that has the key of the address; one that only watches it has none. */
export const findEthereumHolder = (address: string): WalletRecord | undefined =>
  selectWalletsByChain(chainTypes.ETHEREUM).find(
    (wallet) => !isWatchingWallet(wallet.source) && compareAddress(wallet.address, address),
  );

export const isExistWalletAddress = (address: string): boolean => findEthereumHolder(address) !== undefined;

interface NewKey {
  chainType: ChainType;
  password: string;
  passwordHint: string;
  source: string;
}

/** What every import into the older key store carries. */
export const getCreateNativeWalletBaseParams = ({ chainType, password, passwordHint, source }: NewKey) => ({
  chainType,
  password,
  passwordHint,
  source,
  name: randomName(chainType),
  network: getNetwork(),
  overwrite: true,
});

/** A key store's answer with what its wallet record has besides. */
export const getCreateStoreWalletBaseParams = <
  Answer extends { id: string; chainType: ChainType; source: string },
>(
  answer: Answer,
) => ({
  ...answer,
  fileId: answer.id,
  exportMode: getExportMode(answer.chainType, answer.source),
  avatar: pickRandomAvatar(),
});

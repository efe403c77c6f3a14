import { type ChainType, isOldTcChain } from '@/base/chainTypes';
import type { AccountSpec, KeySource, MnemonicSource } from '@/native/keyStore/chains/types';
import { deriveAccount, openMnemonic } from '../chains';

export const isLegacyChain = (chainType: string): chainType is ChainType => isOldTcChain(chainType);

export const bitcoinPath = (network: string, segWit: string) =>
  `m/${segWit === 'P2WPKH' ? 49 : 44}'/${network === 'TESTNET' ? 1 : 0}'/0'`;

const paths: Record<string, string> = {
  ETHEREUM: "m/44'/60'/0'/0/0",
  EOS: "m/44'/194'/0'/0/0",
  COSMOS: "m/44'/118'/0'/0/0",
};

/** Where the identity's wallet of a chain lies. */
export const identitySpec = (chainType: ChainType, network: string, segWit: string): AccountSpec =>
  chainType === 'BITCOIN'
    ? { chainType, network, segWit, path: bitcoinPath(network, segWit) }
    : { chainType, network, segWit: 'NONE', path: paths[chainType] };

export const eosPublicKeys = (sources: KeySource[], spec: Omit<AccountSpec, 'chainType'>) =>
  sources.flatMap((source) => deriveAccount(source, { ...spec, chainType: 'EOS' }).publicKeys ?? []);

/** This bridge knows one text for every phrase that it can't use. */
export async function openPhrase(mnemonic: string): Promise<MnemonicSource> {
  try {
    return await openMnemonic(mnemonic);
  } catch {
    throw new Error('invalid_mnemonic');
  }
}

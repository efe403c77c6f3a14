import type { WalletChainType } from '@/base/chainTypes';
import { deriveAccount, openMnemonic, wipe } from '@/native/keyStore/chains';
import { getChainPath } from '@/store/wallets/paths';
import { TEST_PHRASE } from './ethereum/chains';
import { payBitcoin } from './services/bitcoin';
import { payCosmos } from './services/cosmos';
import { createEosAccount } from './services/eosAccounts';
import { payFilecoin } from './services/filecoin';
import { payNervos } from './services/nervos';
import type { State } from './services/state';
import { paySubstrate } from './services/substrate';
import { payTezos } from './services/tezos';
import { payTron } from './services/tron';

/** The chain id by which the app's development build derives wallets of the Bitcoin family. */
const CHAIN_ID = 1;
const EOS_ACCOUNT = 'testphrase12';

type Give = (state: State, address: string, publicKey: string) => void;

/** The accounts of the Ethereum chains hold theirs from the first block on. */
const gifts: Record<Exclude<WalletChainType, 'ETHEREUM'>, Give> = {
  BITCOIN: (state, address) => payBitcoin(state, 'BITCOIN', address, 50_000_000),
  LITECOIN: (state, address) => payBitcoin(state, 'LITECOIN', address, 4_000_000_000),
  BITCOINCASH: (state, address) => payBitcoin(state, 'BITCOINCASH', address, 1_000_000_000),
  COSMOS: (state, address) => payCosmos(state, address, 250_000_000n, 'umuon'),
  EOS: (state, _, key) => createEosAccount(state, EOS_ACCOUNT, { owner: key, active: key }, 800),
  FILECOIN: (state, address) => payFilecoin(state, address, 150n * 10n ** 18n),
  KUSAMA: (state, address) => paySubstrate(state, 'KUSAMA', address, 30n * 10n ** 12n),
  NERVOS: (state, address) => payNervos(state, address, 20_000),
  POLKADOT: (state, address) => paySubstrate(state, 'POLKADOT', address, 120n * 10n ** 10n),
  TEZOS: (state, address) => payTezos(state, address, 700_000_000),
  TRON: (state, address) => payTron(state, address, 5_000_000_000, 500_000_000n),
};

/** Gives the wallets that the app derives from the test phrase something to spend on each chain. */
export async function giveTestMoney(state: State): Promise<void> {
  const phrase = await openMnemonic(TEST_PHRASE);
  for (const [chainType, give] of Object.entries(gifts) as [keyof typeof gifts, Give][]) {
    const network = chainType === 'TEZOS' ? 'MAINNET' : 'TESTNET';
    const path = getChainPath(CHAIN_ID, chainType);
    const segWit = chainType === 'BITCOIN' ? 'P2WPKH' : '';
    const { address, publicKey } = deriveAccount(phrase, { chainType, path, network, segWit });
    give(state, address, publicKey);
  }
  wipe(phrase);
}

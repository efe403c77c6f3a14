import { hexToBytes } from '@noble/hashes/utils.js';
import { parseEther } from 'ethers';
import type { EthereumChains } from '../ethereum/chains';
import { createEosAccount } from './eosAccounts';
import { readTxs } from './history';
import type { State } from './state';

/** Where the payments for EOS accounts go. */
const REGISTRAR = '0x00000000000000000000000000000000000e0511';
const PRICE = '0.01';

export const getRegistrationTerms = ({ address }: { address: string }) => ({
  address,
  receiverAddress: REGISTRAR,
  needEth: Number(PRICE),
  gas: 60_000,
  quota: 1000,
  freeCreation: false,
});

/** Creates the accounts that have been paid for; the payment names the account and its keys. */
export async function registerPaidAccounts(state: State, { ethereum }: EthereumChains): Promise<void> {
  for (const { to, value, input, receipt } of await readTxs(ethereum)) {
    const isPaid = to === REGISTRAR && receipt.status === '0x1' && BigInt(value) >= parseEther(PRICE);
    if (!isPaid) continue;
    const text = new TextDecoder().decode(hexToBytes(input.slice(2)));
    const [name = '', owner = '', active = ''] = text.split('-');
    if (!state.eos.accounts.has(name)) createEosAccount(state, name, { owner, active });
  }
}

import { deriveAccount, openMnemonic, signTransaction } from '@/native/keyStore/chains';
import type { AccountSpec, SigningChainType, TxInputs } from '@/native/keyStore/chains/types';
import { TEST_PHRASE } from '../../local/network';

/** An account of the local network's phrase, with its key at hand. */
export async function openTestAccount<Chain extends SigningChainType>(
  spec: AccountSpec & { chainType: Chain },
) {
  const source = await openMnemonic(TEST_PHRASE);
  const account = deriveAccount(source, spec);
  const sign = (input: TxInputs[Chain]) => signTransaction<Chain>(source, account, input);
  return { ...account, source, sign };
}

export type TestAccount<Chain extends SigningChainType> = Awaited<ReturnType<typeof openTestAccount<Chain>>>;

import { isEosAccountName } from '@/base/addresses/addresses';
import { type ChainType, findByChain, isEos } from '@/base/chainTypes';
import { hasAccount } from '@/chains/eos/accounts';
import { isValidNSDomain } from './domains';
import { COIN_TYPES } from './resolveName';

/**
 * Whether a name service may be asked who is meant. EOS accounts are spelt like names of the web, whose owners are
 * others: the chain comes first, and while it doesn't answer nobody else does.
 */
export async function mayBeName(text: string, chainType: ChainType): Promise<boolean> {
  if (!findByChain(COIN_TYPES, chainType) || !isValidNSDomain(text)) return false;
  if (!isEos(chainType) || !isEosAccountName(text)) return true;
  return hasAccount(text).then(
    (isAccount) => !isAccount,
    () => false,
  );
}

import { toBN } from '@/base/math';
import type { SealedOf } from '@/wallet/signer/sealed';
import type { Deed, Facts } from './facts';
import { readFactsOffline } from './readFacts';

/** The network can ask for more by the time that the transaction is built. */
const FEE_LIMIT = 2;

const getChain = ({ input }: SealedOf) => ('chainId' in input ? input.chainId : undefined);

/** Contracts in place of their names, and no data of calls: a signature may go into them. */
const describe = (sealed: SealedOf, { deeds, chainId }: Facts): string =>
  JSON.stringify(
    [
      chainId ?? getChain(sealed),
      ...deeds.map((deed): Deed => (deed.kind === 'call' ? { ...deed, data: '' } : deed)),
    ],
    (key, value) => (key === 'asset' ? (value.contract ?? '') : value),
  );

/**
 * For what can't be built before the press, because a signature or the password goes into it. The seal that has been
 * shown is of the same without that; throws unless the later one reads alike.
 */
export function checkShown(built: SealedOf, shown: SealedOf | undefined): void {
  if (!shown) throw new Error('invalid_tx');
  const [later, earlier] = [readFactsOffline(built), readFactsOffline(shown)];
  if (describe(built, later) !== describe(shown, earlier)) throw new Error('invalid_tx');
  const limit = toBN(earlier.fee?.amount).times(FEE_LIMIT);
  if (later.fee && !toBN(later.fee.amount).lte(limit)) throw new Error('excessive_feeData');
}

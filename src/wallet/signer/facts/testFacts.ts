import type { TransactionOf } from '@/wallet/signer/requests';
import { seal } from '@/wallet/signer/seal';
import type { Facts } from './facts';
import { readFacts } from './readFacts';

/** What a transaction does whose tokens the wallet knows: nobody has to be asked. */
export const readTestFacts = (request: object): Facts => readFacts(seal(request as TransactionOf)) as Facts;

/*
 * Routes paths to lookups by chain and address: tokens, protocols or a contract search. Any other
 * path yields undefined.
 */
import { getProtocols } from './defi';
import type { MakeService } from './service';
import { getTokens, searchTokens } from './tokens';

/** Tokens and contracts of EVM networks. */
export const portfolio: MakeService = (context) => ({
  async get(path, query) {
    const address = query.get('address') ?? '';
    const chainId = query.get('chainId') ?? '';
    if (path === '/defi/tokens') return { data: await getTokens(context, chainId, address) };
    if (path === '/defi/protocols') return { status: 200, data: getProtocols(context, chainId, address) };
    if (path !== '/contract/search_contract') return undefined;
    // The address serves as search text; only the first match is returned, and no match gives an
    // error field instead of throwing.
    const [found] = searchTokens(context, chainId, address);
    return found ? { data: found } : { error: 'contract not found' };
  },
});

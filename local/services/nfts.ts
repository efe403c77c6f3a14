/*
 * Lists the collectibles an account holds by going through the known collections and asking the
 * chain about each item. Names, pictures and prices come from the local collection data; only
 * ownership comes from the contracts. A single item can be described without asking the chain, so
 * that answer says nothing about who holds it.
 */
import { AbiCoder } from 'ethers';
import { type Collection, collections, type EthereumChain } from '../ethereum/chains';
import type { MakeService } from './service';
import { findChain } from './tokens';

/**
 * Ignores case, since the same address may come with or without checksum capitals.
 */
export const findCollection = (address: string): Collection | undefined =>
  collections.find((collection) => collection.address.toLowerCase() === address.toLowerCase());

/**
 * An id that the collection lacks gets an empty name here, so callers pass ids they have taken
 * from the collection or checked.
 */
export function describeItem(url: string, { address, items }: Collection, tokenId: string) {
  const name = items[tokenId] ?? '';
  return {
    contractAddress: address,
    tokenId,
    name,
    contentType: 'image/svg+xml',
    contentUri: `${url}/images/${encodeURIComponent(name)}.svg`,
    priceUnit: 'ETH',
    finalPriceInfo: { amount: '0.25', amountUSD: '625', unit: 'ETH', label: 'floor_price' },
  };
}

/**
 * Call data begins with four bytes that select the method. This one takes the token id alone and
 * returns an owner; the next takes account and id and returns an amount.
 */
const OWNER_OF = '0x6352211e';
const BALANCE_OF = '0x00fdd58e';

/** Asks the contract itself, so that a collectible leaves the list as soon as it has left the account. */
async function isHeld(
  chain: EthereumChain,
  { address, ercType }: Collection,
  account: string,
  tokenId: string,
) {
  const isUnique = ercType === 'ERC721';
  const [types, values] = isUnique
    ? [['uint256'], [tokenId]]
    : [
        ['address', 'uint256'],
        [account, tokenId],
      ];
  // The encoded arguments lose their 0x to join the selector: 4 + 32 bytes for an ERC721 item, 4 +
  // 64 otherwise.
  const data = (isUnique ? OWNER_OF : BALANCE_OF) + AbiCoder.defaultAbiCoder().encode(types, values).slice(2);
  const answer = BigInt(await chain.request<string>('eth_call', [{ to: address, data }, 'latest']));
  // An owner is compared as a number, so the padding to 32 bytes and the case of the letters don't
  // matter.
  return isUnique ? answer === BigInt(account) : answer > 0n;
}

/** The collectibles that an account holds on the chain. */
export const nfts: MakeService = ({ url, chains }) => {
  async function listHeld(account: string, caip2: string) {
    const chain = findChain(chains, caip2);
    if (!chain) return [];
    const lists = collections.map(async (collection) => {
      const ids = Object.keys(collection.items);
      // The results keep the order of the ids, which the filter by index below depends on. One
      // failed call rejects the whole list.
      const held = await Promise.all(ids.map((tokenId) => isHeld(chain, collection, account, tokenId)));
      const { address: contractAddress, name, symbol, ercType } = collection;
      return {
        contractAddress,
        name,
        symbol,
        ercType,
        abiMethod: { standard: ercType, functions: {} },
        marketplaceIds: ['local'],
        nfts: ids
          .filter((_, index) => held[index])
          .map((tokenId) => ({ ...describeItem(url, collection, tokenId), caip2 })),
      };
    });
    return (await Promise.all(lists)).filter(({ nfts: own }) => own.length > 0);
  }

  return {
    methods: {
      'wallet.getNftContractList': async (query: { accountAddress: string; caip2: string }) => ({
        nftContractList: await listHeld(query.accountAddress, query.caip2),
        marketplaceMap: {
          local: {
            id: 'local',
            name: 'Local market',
            url: `${url}/hosts/sites/nft/$contractAddress/$tokenId`,
            logoUrl: `${url}/images/market.svg`,
          },
        },
      }),
      'wallet.getNftInfo'(query: { caip2: string; tokenId: string; contractAddress: string }) {
        const collection = findCollection(query.contractAddress);
        // Looks at own keys only, so an id such as "toString" isn't mistaken for an item.
        const isKnown = collection && Object.hasOwn(collection.items, query.tokenId);
        return isKnown ? { ...describeItem(url, collection, query.tokenId), caip2: query.caip2 } : undefined;
      },
    },
  };
};

import { isTestAccount } from '../ethereum/chains';
import type { MakeService } from './service';
import { findChain } from './tokens';

interface Collection {
  contractAddress: string;
  name: string;
  symbol: string;
  ercType: string;
  items: [tokenId: string, name: string][];
}

const collections: Collection[] = [
  {
    contractAddress: '0x1000000000000000000000000000000000000721',
    name: 'Paper Boats',
    symbol: 'BOAT',
    ercType: 'ERC721',
    items: [
      ['7', 'Boat of the North'],
      ['12', 'Boat in the Rain'],
      ['31', 'Boat at Night'],
    ],
  },
  {
    contractAddress: '0x1000000000000000000000000000000000001155',
    name: 'Garden Tools',
    symbol: 'TOOL',
    ercType: 'ERC1155',
    items: [['2', 'Watering can']],
  },
];

/** The NFTs of the test accounts. */
export const nfts: MakeService = ({ url, chains }) => {
  const describe = ({ items, ...contract }: Collection, caip2: string) => ({
    ...contract,
    abiMethod: { standard: contract.ercType, functions: {} },
    marketplaceIds: ['local'],
    nfts: items.map(([tokenId, name]) => ({
      contractAddress: contract.contractAddress,
      tokenId,
      name,
      caip2,
      contentType: 'image/svg+xml',
      contentUri: `${url}/images/${encodeURIComponent(name)}.svg`,
    })),
  });
  const list = (account: string, caip2: string) =>
    findChain(chains, caip2) && isTestAccount(account)
      ? collections.map((collection) => describe(collection, caip2))
      : [];

  return {
    methods: {
      'wallet.getNftContractList': ({
        accountAddress,
        caip2,
      }: {
        accountAddress: string;
        caip2: string;
      }) => ({
        nftContractList: list(accountAddress, caip2),
        marketplaceMap: {
          local: {
            id: 'local',
            name: 'Local market',
            url: `${url}/hosts/sites/nft/$contractAddress/$tokenId`,
            logoUrl: `${url}/images/market.svg`,
          },
        },
      }),
      'wallet.getNftInfo'(query: Record<'accountAddress' | 'caip2' | 'tokenId' | 'contractAddress', string>) {
        const items = list(query.accountAddress, query.caip2).flatMap(({ nfts: own }) => own);
        return items.find(
          ({ tokenId, contractAddress }) =>
            tokenId === query.tokenId && contractAddress === query.contractAddress,
        );
      },
    },
  };
};

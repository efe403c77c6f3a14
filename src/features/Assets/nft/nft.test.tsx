import { act, renderHook } from '@testing-library/react';
import { beforeEach, expect, test, vi } from 'vitest';
import { ALICE, BOB } from '@/store/wallets/testStore';
import { Account, type NftContract, NftMarketplace, NftService } from './NftService';
import { useNftContractList } from './useNftContractList';

const app = vi.hoisted(() => ({ get: vi.fn(), request: vi.fn(), address: '' }));
vi.mock('@/services/http/client', () => ({ jsonrpc: app }));
vi.mock('@/services/http/ethRpcClient', () => ({ ethRpcClient: app }));
vi.mock('@/services/http/hosts', () => ({ getWalletHost: () => 'https://wallet' }));
vi.mock('@/store/storeHooks', () => ({
  useCurrentWallet: () => ({ address: app.address }),
  useCurrentNetwork: () => ({ caip2: 'eip155:1' }),
}));

beforeEach(() => void vi.clearAllMocks());

const NFT = { contractAddress: '0x06012c8cf97BEaD5deAe237070F9587f8E7A266d', tokenId: '255' };
const TOKEN_ID = 'ff'.padStart(64, '0');
const wordOf = (address: string) => address.slice(2).padStart(64, '0');
const word = (address: string) => `0x${wordOf(address).toLowerCase()}`;
const ownKind = { standard: 'none', functions: { ownerOf: 'getApproved(uint256)' } };

test.each<[Partial<NftContract>, string, string, boolean, number]>([
  [{ ercType: 'ERC721' }, `0x6352211e${TOKEN_ID}`, word(ALICE), true, 0],
  [{ ercType: 'ERC721' }, `0x6352211e${TOKEN_ID}`, word(BOB), false, 0],
  [{ ercType: 'ERC721' }, `0x6352211e${TOKEN_ID}`, '0x', false, 0],
  // The last digits of the address alone.
  [{ ercType: 'ERC721' }, `0x6352211e${TOKEN_ID}`, `0x${ALICE.slice(-2)}`, false, 0],
  [{ ercType: 'ERC1155' }, `0x00fdd58e${wordOf(ALICE)}${TOKEN_ID}`, '0x2', true, 2],
  [{ ercType: 'ERC1155' }, `0x00fdd58e${wordOf(ALICE)}${TOKEN_ID}`, '0x0', false, 0],
  [{ ercType: 'ERC1155' }, `0x00fdd58e${wordOf(ALICE)}${TOKEN_ID}`, '0x', false, 0],
  [{ ercType: 'ERC721', abiMethod: ownKind }, `0x081812fc${TOKEN_ID}`, word(ALICE), true, 0],
])('asks a contract of %o who owns the NFT: %s, %s', async (contract, data, answer, isOwner, balance) => {
  app.request.mockResolvedValue(answer);
  const service = NftService.onlyOnChain(Account.fromWalletAddress(ALICE), 'eip155:1');
  const asked = service.verifyNftOwnership(NFT, { ...NFT, ...contract } as NftContract);
  expect(await asked).toEqual({ isOwner, balance });
  expect(app.request).toHaveBeenCalledWith('eth_call', [{ to: NFT.contractAddress, data }, 'latest']);
});

test.each([
  ['0xabc', '7', 'https://market/0xabc/7?id=$tokenId'],
  ['$&', '../../login?x=', 'https://market/%24%26/..%2F..%2Flogin%3Fx%3D?id=$tokenId'],
])("an NFT's page lies where the marketplace says: %s, %s", (contractAddress, tokenId, url) => {
  const market = new NftMarketplace(
    '1',
    'Market',
    'https://market/$contractAddress/$tokenId?id=$tokenId',
    '',
  );
  expect(market.buildNftUrl({ contractAddress, tokenId })).toBe(url);
});

test('a late answer for another account is dropped, and a failed refresh keeps the list', async () => {
  const answers = new Map<string, (contracts: string[]) => void>();
  app.get.mockImplementation(
    (_url, _method, [{ accountAddress }]) =>
      new Promise((resolve) => {
        answers.set(accountAddress, (contracts) =>
          resolve({
            nftContractList: contracts.map((contractAddress) => ({ contractAddress })),
            marketplaceMap: {
              good: { id: 'good', url: 'https://market' },
              bad: { url: 'javascript:alert(1)' },
            },
          }),
        );
      }),
  );
  app.address = ALICE;
  const { result, rerender } = renderHook(useNftContractList);
  app.address = BOB;
  rerender();
  await act(async () => answers.get(BOB)?.(['ofBob']));
  await act(async () => answers.get(ALICE)?.(['ofAlice']));
  const ofBob = {
    list: [{ contractAddress: 'ofBob' }],
    marketplaces: [expect.objectContaining({ id: 'good' })],
  };
  expect(result.current[0]).toEqual({ data: ofBob, loading: false, hasError: false });

  app.get.mockRejectedValue(new Error('network_request_failed'));
  await act(async () => result.current[1]());
  expect(result.current[0]).toEqual({ data: ofBob, loading: false, hasError: false });
  await act(async () => result.current[1]('hard'));
  expect(result.current[0]).toMatchObject({ data: { list: [] }, hasError: true });

  // A pull during a load that began anew: there is no list to keep.
  await act(async () => {
    void result.current[1]('hard');
    await result.current[1]();
  });
  expect(result.current[0]).toMatchObject({ loading: false, hasError: true });
});

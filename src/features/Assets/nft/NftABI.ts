import { Interface } from 'ethers/abi';
import { encodeAddress, encodeUint } from '@/chains/ethereum/callData';

/** A contract of its own kind: each function as a signature, for instance "keeperOf(uint256)". */
export interface AbiMethod {
  standard?: string;
  functions?: Partial<Record<string, string>>;
}

interface CallData {
  /** In hexadecimal. */
  result: string;
}

type WithToken = { nft: { tokenId: string | number } };

const OWNER_OF_METHOD_ID = '0x6352211e';
const BALANCE_OF_METHOD_ID = '0x00fdd58e';

/** The calls to NFT contracts. */
export const NftABI = {
  encodeOwnerOf: ({ nft }: WithToken): CallData => ({
    result: `${OWNER_OF_METHOD_ID}${encodeUint(nft.tokenId)}`,
  }),

  encodeBalanceOf: ({ nft, owner }: WithToken & { owner: string }): CallData => ({
    result: `${BALANCE_OF_METHOD_ID}${encodeAddress(owner)}${encodeUint(nft.tokenId)}`,
  }),

  encodeNonStandOwnerOf({ tokenId }: WithToken['nft'], { functions }: AbiMethod): CallData {
    const [method] = new Interface([`function ${functions?.ownerOf}`]).fragments;
    if (method?.type !== 'function') throw new Error('NFT owner method not supported');
    return { result: new Interface([method]).encodeFunctionData(method.format(), [tokenId]) };
  },
};

import { type FunctionFragment, Interface } from 'ethers/abi';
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
type Ends = { from: string; to: string };

function readMethod(signature = ''): FunctionFragment {
  const [method] = new Interface([`function ${signature}`]).fragments;
  if (method?.type !== 'function') throw new Error('NFT method not supported');
  return method as FunctionFragment;
}

const OWN_TRANSFERS = [
  'transfer(address,uint256)',
  'transferFrom(address,address,uint256)',
  'safeTransferFrom(address,address,uint256)',
  'transferPunk(address,uint256)',
];

function readTransfer(signature: string | undefined): FunctionFragment | undefined {
  try {
    const method = readMethod(signature);
    return OWN_TRANSFERS.includes(method.format('sighash')) ? method : undefined;
  } catch {
    return undefined;
  }
}

/** The encoder wants addresses in capitals to carry the checksum of one chain. */
const encodeCall = (method: FunctionFragment, values: (string | number | undefined)[]): CallData => ({
  result: new Interface([method]).encodeFunctionData(
    method,
    values.map((value) => String(value).toLowerCase()),
  ),
});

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
    return encodeCall(readMethod(functions?.ownerOf), [tokenId]);
  },

  /** Contracts that can't hold NFTs refuse this call, so that none gets lost in them. */
  encodeTransfer721: ({ from, to, nft }: Ends & WithToken): CallData =>
    encodeCall(readMethod('safeTransferFrom(address,address,uint256)'), [from, to, nft.tokenId]),

  /** The amount in digits, however many. */
  encodeTransfer1155: ({ from, to, nft, amount }: Ends & WithToken & { amount: string }): CallData =>
    encodeCall(readMethod('safeTransferFrom(address,address,uint256,uint256,bytes)'), [
      from,
      to,
      nft.tokenId,
      amount,
      '0x',
    ]),

  /** Methods that move one item at a time; whatever else a contract may offer could give away more. */
  encodeTransferNonStand(
    { from, to, value, tokenId }: Ends & { value: string; tokenId: string },
    { functions }: AbiMethod,
  ): CallData {
    const method = readTransfer(functions?.transfer);
    if (!method || value !== '1') throw new Error('tx not supported');
    return encodeCall(method, method.inputs.length > 2 ? [from, to, tokenId] : [to, tokenId]);
  },
};

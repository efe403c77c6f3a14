import { bech32 } from '@scure/base';
import { getAddress } from 'ethers/address';
import { decodeSS58, isFilecoinFormat } from '@/base/addresses/addressCodecs';
import {
  type BitcoinParameters,
  base58check,
  getBitcoinNetwork,
  hasOutputScript,
  LITECOIN_PARAMETERS,
} from '@/base/addresses/bitcoinFormat';
import { isValidAddress as isCashOrLegacyAddress } from '@/base/addresses/cashAddress';
import { parseAddress as parseNervosAddress } from '@/base/addresses/nervosAddress';
import type { NetworkKind } from '@/base/caip2';
import {
  type ChainType,
  chainTypes,
  ETHEREUM_GOERLI_CHAINID,
  ETHEREUM_MAINNET_CHAINID,
  isBitcoin,
  isEthereum,
} from '@/base/chainTypes';
import {
  ADDRESS_EOS,
  ADDRESS_ETH,
  ERC1155_TRANSFER_METHOD_ID,
  OMNI_ID,
  SAFE_TRANSFER_FROM_METHOD_ID,
  TRANSFER_FROM_METHOD_ID,
  TRANSFER_METHOD_ID,
} from '@/base/constants';
import { getCurrentNetwork } from '@/base/currentNetwork';
import { ellipsis } from '@/base/text';

type NetworkLike = { network: NetworkKind } | null;
type ChainTypeLike = ChainType | (string & {}) | null;

const isTestnet = (network: NetworkLike | undefined) =>
  (network ?? getCurrentNetwork())?.network === 'testnet';

/** A rule for texts; what a decoder refuses by an exception is no address. */
const rule =
  <More extends unknown[]>(accepts: (text: string, ...more: More) => boolean) =>
  (address: unknown, ...more: More): boolean => {
    if (typeof address !== 'string') return false;
    try {
      return accepts(address, ...more);
    } catch {
      return false;
    }
  };

const ETH_ADDRESS = /^(0x)?[0-9a-fA-F]{40}$/;

export const isETHAddress = rule((text) => ETH_ADDRESS.test(text.trim()) && Boolean(getAddress(text.trim())));

export const isBTCAddress = rule((text, parameters?: BitcoinParameters) =>
  hasOutputScript(text.trim(), parameters ?? getBitcoinNetwork(isTestnet(undefined) ? 'testnet' : 'mainnet')),
);

export const isBCHAddress = rule(isCashOrLegacyAddress);

export const isLTCAddress = rule((text, network?: NetworkLike) =>
  hasOutputScript(text.trim(), isTestnet(network) ? getBitcoinNetwork('testnet') : LITECOIN_PARAMETERS),
);

export const isEosAccountName = rule((text) => /^[a-z1-5.]{1,11}[a-z1-5]$/.test(text));

/** In bytes: those of a key and those that modules of the chain have. What goes to another length is lost. */
const COSMOS_LENGTHS = [20, 32];

export const isCosmosAddress = rule((text) => {
  // Validators and keys are written with longer beginnings, and nobody can spend what is sent there.
  if (!/^cosmos1/i.test(text)) return false;
  const { words } = bech32.decode(text as `${string}1${string}`, false);
  return COSMOS_LENGTHS.includes(bech32.fromWords(words).length);
});

export const isTronAddress = rule((text) => {
  if (/^41[0-9a-fA-F]{40}$/.test(text)) return true;
  const bytes = base58check.decode(text);
  return bytes.length === 21 && bytes[0] === 0x41;
});

export const isNervosAddress = rule((text, network?: NetworkLike) => {
  const address = text.trim();
  return address.startsWith(isTestnet(network) ? 'ckt' : 'ckb') && parseNervosAddress(address).length > 0;
});

const isSubstrateAddress = (text: string, start: RegExp) => start.test(text) && decodeSS58(text).length > 0;

export const isKusamaAddress = rule((text) => isSubstrateAddress(text.trim(), /^[a-z]/i));
export const isPolkadotAddress = rule((text) => isSubstrateAddress(text.trim(), /^1/));
export const isFilecoinAddress = rule((text) => isFilecoinFormat(text.trim()));
export const isTezosAddress = rule((text) => {
  const address = text.trim();
  return /^tz[123].{33}$/.test(address) && base58check.decode(address).length === 23;
});

export const isBech32Address = (address: string, chainType: ChainTypeLike | undefined): boolean =>
  isBitcoin(chainType) && /^bc1/i.test(address);

export const isEthMainnetOrGoerliWithChainId = (chainId: unknown): boolean =>
  [ETHEREUM_MAINNET_CHAINID, ETHEREUM_GOERLI_CHAINID].includes(Number(chainId));

const MAX_KNOWN_CHECKSUMS = 5000;
const knownChecksums = new Map<string, string>();

/** Record ids take this form at every turn, and hashing is slow on phones. */
function toEip55(address: string): string {
  const known = knownChecksums.get(address);
  if (known) return known;
  const checksummed = getAddress(address.toLowerCase());
  if (knownChecksums.size >= MAX_KNOWN_CHECKSUMS) knownChecksums.clear();
  knownChecksums.set(address, checksummed);
  return checksummed;
}

/** EIP-55 for a well-formed Ethereum address; everything else stays as it is. */
export function toChecksumAddress<T extends string | null | undefined>(
  address: T,
  chainType?: ChainTypeLike,
): T extends string ? string : T;
export function toChecksumAddress(address: string | null | undefined, chainType?: ChainTypeLike) {
  if (!isEthereum(chainType) || typeof address !== 'string') return address;
  const text = address.trim();
  return ETH_ADDRESS.test(text) ? toEip55(text) : address;
}

export function toChecksumAddressEllipsis(
  address: string,
  chainType?: ChainTypeLike,
  length?: number,
): string {
  const checksummed = toChecksumAddress(address, chainType);
  return length && length > 0 ? ellipsis(checksummed, length) : checksummed;
}

export const isChecksumEqual = (chainType: ChainTypeLike | undefined, a?: string | null, b?: string | null) =>
  toChecksumAddress(a, chainType) === toChecksumAddress(b, chainType);

const upperCase = (value: unknown) => (typeof value === 'string' ? value.toUpperCase() : '');
export const isUpperCaseEqual = (a: unknown, b: unknown): boolean => upperCase(a) === upperCase(b);

/** The address of an Ethereum contract, which the placeholder of the native coin is not. */
export const isToken = (address: unknown): boolean =>
  isETHAddress(address) && toChecksumAddress(address as string, chainTypes.ETHEREUM) !== ADDRESS_ETH;

export const isEosToken = (address: string): boolean => address.includes('@') && address !== ADDRESS_EOS;
export const isOmniToken = (address: unknown): boolean =>
  typeof address === 'string' && address.startsWith(OMNI_ID);

/** The number behind the first "_" of an Omni token's address. */
export const getPropertyIdFromAddress = (address: unknown): number | '' =>
  typeof address === 'string' ? Number(address.split('_')[1]) : '';

/** Which argument of a transfer call is the receiver, and how many words the call has at least. */
const transferCalls = [
  { methodId: TRANSFER_METHOD_ID, receiver: 0, words: 1 },
  { methodId: TRANSFER_FROM_METHOD_ID, receiver: 1, words: 3 },
  { methodId: SAFE_TRANSFER_FROM_METHOD_ID, receiver: 1, words: 3 },
  { methodId: ERC1155_TRANSFER_METHOD_ID, receiver: 1, words: 6 },
];
const METHOD_ID_LENGTH = 10;
const WORD_LENGTH = 64;

export interface ReceiverQuery {
  to: string;
  data?: string | null;
  chainType?: ChainTypeLike;
  nonStandNFTInfo?: { isNonStandNFT?: boolean; target?: string } | null;
}

/** The account that really receives value in a transaction: tokens are sent by calls to their contract. */
export function getReceiver({ to, data, chainType, nonStandNFTInfo }: ReceiverQuery): string {
  if (!isEthereum(chainType) || !data) return to;
  if (nonStandNFTInfo?.isNonStandNFT) return nonStandNFTInfo.target || to;

  const call = transferCalls.find(({ methodId }) => data.toLowerCase().startsWith(methodId));
  if (!call || data.length < METHOD_ID_LENGTH + call.words * WORD_LENGTH) return to;
  const end = METHOD_ID_LENGTH + (call.receiver + 1) * WORD_LENGTH;
  const receiver = `0x${data.slice(end - 40, end)}`;
  return ETH_ADDRESS.test(receiver) ? toChecksumAddress(receiver, chainType) : to;
}

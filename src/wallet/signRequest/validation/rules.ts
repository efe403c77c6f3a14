import { utf8ToBytes } from '@noble/hashes/utils.js';
import {
  isBech32Address,
  isBTCAddress,
  isCosmosAddress,
  isEosAccountName,
  isEosToken,
  isToken,
  isUpperCaseEqual,
} from '@/base/addresses/addresses';
import { isAddress } from '@/base/chains';
import { type ChainType, chainTypes, isBitcoin, isBitcoinCash, isEos, isEthereum } from '@/base/chainTypes';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_ETH, ADDRESS_KUSAMA, ADDRESS_POLKADOT } from '@/base/constants';
import { is } from '@/base/is';
import { type BigNumber, type Numeric, toBN } from '@/base/math';
import { isValidData } from '@/chains/ethereum/callData';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { getPriceLimit } from '@/chains/fees/feeLimit';
import { genAssetTokenId, genWalletId } from '@/store/models/ids';
import type { AssetTokenRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { selectStoredNetworkOfWallet } from '@/store/wallets/walletNetwork';
import { selectWalletById } from '@/store/wallets/walletSelectors';

type ChainId = number | string | null | undefined;

interface CosmosFee {
  amount?: { amount?: Numeric }[];
}

const MAX_WHOLE_NUMBER = 4_200_000_000;
const MAX_MEMO_BYTES = 256;

/** Pages write amounts in hexadecimal too. */
const readNumber = (value: unknown): BigNumber => toBN(value === '' ? null : (value as Numeric));
const orZero = (value: unknown): BigNumber => {
  const number = readNumber(value);
  return number.isNaN() ? toBN(0) : number;
};

const isBoundedWhole = (value: unknown) => {
  const number = readNumber(value).integerValue(1);
  return number.gte(0) && number.lte(MAX_WHOLE_NUMBER);
};

const isNonEmptyText = (value: unknown) => is.string(value) && value !== '';
const isNonEmptyList = (value: unknown) => Array.isArray(value) && value.length > 0;

function getChainTypeOf(address: string, chainType: ChainType): ChainType {
  if (isBTCAddress(address)) return chainTypes.BITCOIN;
  if (isEosAccountName(address)) return chainTypes.EOS;
  return isCosmosAddress(address) ? chainTypes.COSMOS : chainType;
}

/** The wallet's token on the named chain, else on the wallet's own network. */
export function findAssetTokenOfAddress(
  address: string,
  tokenAddress: string,
  chainType: ChainType = chainTypes.ETHEREUM,
  chainId?: ChainId,
): AssetTokenRecord | undefined {
  const walletChain = getChainTypeOf(address, chainType);
  const isNamed = isEthereum(walletChain) && !is.nil(chainId) && chainId !== '';
  const network = isNamed ? chainId : selectStoredNetworkOfWallet(genWalletId(walletChain, address))?.chainId;
  if (is.nil(network)) return undefined;
  const id = genAssetTokenId({
    chainId: network,
    chainType: walletChain,
    walletAddress: address,
    tokenAddress,
  });
  const token = selectAssetTokenById(id);
  return token?.address === tokenAddress ? token : undefined;
}

/** Of a token that the wallet doesn't list nothing is known; the network has the last word. */
const covers = (token: Pick<AssetTokenRecord, 'balance'> | undefined, cost: BigNumber) =>
  !token || orZero(token.balance).gte(cost);

const getGasCost = (gas: unknown, gasPrice: unknown, maxFeePerGas: unknown) =>
  orZero(gas).times(orZero(maxFeePerGas || gasPrice));

const getCosmosFee = (fee: unknown) => orZero((fee as CosmosFee | undefined)?.amount?.[0]?.amount);

const isOnCosmosTestnet = (from: string) =>
  selectNetworkByWallet(selectWalletById(genWalletId(chainTypes.COSMOS, from)))?.network === 'testnet';

interface FeeFields {
  gasPrice?: unknown;
  maxFeePerGas?: unknown;
  maxPriorityFeePerGas?: unknown;
}
const isEIP1559 = (fees: FeeFields) => isEIP1559Tx(fees);

/** What the fields of a sign request must fulfil; amounts and balances count in base units. */
export const rules = {
  isAddress,
  isBech32Address,
  isValidData,

  isSameFromAndTo(
    from: unknown,
    to: unknown,
    chainType: ChainType,
    amount?: unknown,
    protocol?: unknown,
  ): boolean {
    // A token on Bitcoin goes to the output that isn't the sender's: to another one than is meant.
    if (isEos(chainType) || (isBitcoin(chainType) && protocol !== 'OMNI')) return false;
    if (isEthereum(chainType) && readNumber(amount).isZero()) return false;
    return isUpperCaseEqual(from, to);
  },

  isValidAmount: (value: unknown) => readNumber(value).isFinite() && !readNumber(value).isNegative(),

  isSufficientTokenBalance(
    from: string,
    contractAddress: unknown,
    value: unknown,
    gas: unknown,
    gasPrice: unknown,
    maxFeePerGas: unknown,
    isFeeIncluded: boolean,
    chainId?: ChainId,
  ): boolean {
    const isOfContract = isToken(contractAddress);
    const tokenAddress = isOfContract ? (contractAddress as string) : ADDRESS_ETH;
    const fee = isFeeIncluded && !isOfContract ? getGasCost(gas, gasPrice, maxFeePerGas) : 0;
    const token = findAssetTokenOfAddress(from, tokenAddress, chainTypes.ETHEREUM, chainId);
    return covers(token, orZero(value).plus(fee));
  },

  isSufficientEthFee(
    from: string,
    gas: unknown,
    gasPrice: unknown,
    maxFeePerGas: unknown,
    feeToken?: Pick<AssetTokenRecord, 'balance'> | null,
    chainId?: ChainId,
  ): boolean {
    const token =
      feeToken && !is.nil(feeToken.balance)
        ? feeToken
        : findAssetTokenOfAddress(from, ADDRESS_ETH, chainTypes.ETHEREUM, chainId);
    return covers(token, getGasCost(gas, gasPrice, maxFeePerGas));
  },

  isSufficientEosBalance(amount: unknown, from: string, contractAddress: unknown): boolean {
    const isOther = is.string(contractAddress) && isEosToken(contractAddress);
    const token = findAssetTokenOfAddress(from, isOther ? contractAddress : ADDRESS_EOS, chainTypes.EOS);
    return covers(token, orZero(amount));
  },

  isSufficientCosmosFee(fee: unknown, from: string, contractAddress: unknown): boolean {
    const tokenAddress = isOnCosmosTestnet(from) ? (contractAddress as string) : ADDRESS_ATOM;
    return covers(findAssetTokenOfAddress(from, tokenAddress, chainTypes.COSMOS), getCosmosFee(fee));
  },

  isSufficientCosmosBalance(
    fee: unknown,
    from: string,
    contractAddress: unknown,
    amount: unknown,
    isFeeIncluded: boolean,
  ): boolean {
    const paysFee = contractAddress === ADDRESS_ATOM || isOnCosmosTestnet(from);
    const cost = orZero(amount).plus(isFeeIncluded && paysFee ? getCosmosFee(fee) : 0);
    return covers(findAssetTokenOfAddress(from, contractAddress as string, chainTypes.COSMOS), cost);
  },

  isSufficientSubstrateBalance(
    fee: unknown,
    tip: unknown,
    from: string,
    contractAddress: unknown,
    amount: unknown,
    chainType: ChainType,
  ): boolean {
    const isCoin = contractAddress === ADDRESS_KUSAMA || contractAddress === ADDRESS_POLKADOT;
    const cost = isCoin ? orZero(amount).plus(orZero(fee)).plus(orZero(tip)) : orZero(amount);
    return covers(findAssetTokenOfAddress(from, contractAddress as string, chainType), cost);
  },

  isValidGas: isBoundedWhole,
  isValidNonce: isBoundedWhole,
  isValidBitcoinFee: isBoundedWhole,
  isValidDecimal: (value: unknown) => isBoundedWhole(value) && readNumber(value).isInteger(),

  isValidFeeData(gasPrice: unknown, maxFeePerGas: unknown, maxPriorityFeePerGas: unknown): boolean {
    const isNew = isEIP1559({ gasPrice, maxFeePerGas, maxPriorityFeePerGas });
    const price = readNumber(isNew ? maxFeePerGas : gasPrice);
    return price.gt(0) && price.isInteger();
  },

  isLimitedFeeData(
    gasPrice: unknown,
    maxFeePerGas: unknown,
    maxPriorityFeePerGas: unknown,
    chainId?: ChainId,
  ): boolean {
    const isNew = isEIP1559({ gasPrice, maxFeePerGas, maxPriorityFeePerGas });
    return readNumber(isNew ? maxFeePerGas : gasPrice).lt(getPriceLimit(chainId));
  },

  /** The length counts a "0x". */
  isValidOpReturn(extra: unknown, chainType: ChainType): boolean {
    if (!extra) return true;
    const { opReturn } = extra as { opReturn?: unknown };
    const longest = isBitcoinCash(chainType) ? 440 : 160;
    return (
      is.string(opReturn) &&
      opReturn.length > 2 &&
      opReturn.length <= longest &&
      opReturn.length % 2 === 0 &&
      /^(0x)?[0-9a-f]+$/i.test(opReturn)
    );
  },

  isValidPassword: (password: unknown) => !is.empty(password),
  isValidChainType: (chainType: unknown) => is.string(chainType) && Object.hasOwn(chainTypes, chainType),
  isValidSymbol: isNonEmptyText,
  isValidMemo: (memo: unknown) => is.nil(memo) || utf8ToBytes(String(memo)).length <= MAX_MEMO_BYTES,
  isValidOutputs: isNonEmptyList,
  isValidChainId: (chainId: unknown, chainType: ChainType) =>
    isEos(chainType) ? is.string(chainId) : readNumber(chainId).isFinite(),
  isValidFileId: isNonEmptyText,
  isValidInternalUsed: (value: unknown) => Number(value) >= -1,
  isValidToSignMessage: isNonEmptyText,
  isValidToSignTypedData: isNonEmptyList,
  isValidSignature: (signature: unknown) => !is.empty(signature),
};

/*
 * Fills the transfer form from a payment URI. requestTransfer first lets findSender pick the
 * paying wallet and its network, stops with an alert when the URI is meant for another network,
 * and then has readPayment turn the chain's own parameter names into one common shape. The
 * sender's chain ID and address also serve to look up a token's decimals, so the sender must be
 * known before the payment is read. The result goes to handleTransferSend.
 */
import { isChecksumEqual, isEosToken, isOmniToken, isToken } from '@/base/addresses/addresses';
import { isAddressMatchNetwork } from '@/base/addresses/cashAddress';
import { isEqualChainId } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, chainTypes } from '@/base/chainTypes';
import { readEosAmount, toAmount } from '@/base/codes/amounts';
import type { Scheme } from '@/base/codes/scheme';
import { ADDRESS_ATOM, ADDRESS_EOS, ADDRESS_ETH } from '@/base/constants';
import { fromDecimalToUnit } from '@/base/format/numbers';
import { t } from '@/i18n/translate';
import { genAssetTokenId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { handleTransferSend } from '@/wallet/transfer/transfer';

export interface Sender {
  /** The wallet that pays; the URI may name one that isn't here. */
  address: string | undefined;
  chainId: NetworkRecord['chainId'] | undefined;
  network: NetworkRecord | undefined;
}

/**
 * The given wallet wins when it fits; otherwise the first wallet of the chain that does. With a
 * from parameter, fitting means having that address. The address is kept even when no wallet here
 * has it; chainId and network are then undefined.
 */
export function findSender(
  { chainType, params }: Pick<Scheme, 'chainType' | 'params'>,
  wallet: WalletRecord,
  network: NetworkRecord,
): Sender {
  const { from } = params;
  const isSender = (candidate: WalletRecord) =>
    candidate.chainType === chainType && (!from || isChecksumEqual(chainType, candidate.address, from));
  const sender = isSender(wallet) ? wallet : selectWalletsByChain(chainType as ChainType).find(isSender);
  // The given network belongs to the given wallet, so another sender needs its own looked up.
  const ownNetwork = sender && (sender === wallet ? network : selectNetworkByWallet(sender));
  return { address: from || sender?.address, chainId: ownNetwork?.chainId, network: ownNetwork };
}

/** What a URI asks to be paid, by the names that the transfer forms know. */
interface Payment {
  to: string | undefined;
  contractAddress: string;
  symbol: string;
  amount: string;
  decimal?: number | string;
  gas?: string;
  gasPrice?: string;
}

type Place = { chainId: NetworkRecord['chainId'] | undefined; from: string | undefined };

/**
 * A decimal parameter of one or two digits wins, so 999999999 is ignored. The native coin has a
 * fixed count; for a token the sender's own record decides, and undefined means that the count is
 * unknown.
 */
function findDecimals({ decimal = '' }: Record<string, string>, contract: string, { chainId, from }: Place) {
  if (/^\d{1,2}$/.test(decimal)) return Number(decimal);
  if (!isToken(contract)) return DEFAULT_TOKEN_LIST.ETHEREUM.decimal;
  const id = genAssetTokenId({
    chainId,
    chainType: chainTypes.ETHEREUM,
    walletAddress: from ?? '',
    tokenAddress: contract,
  });
  return selectAssetTokenById(id)?.decimal;
}

function readEthereum({ targetAddress, contractFunction, params }: Scheme, place: Place): Payment {
  // In a transfer call the URI's target is the token contract and the receiver stands in address:
  // uint256=1500000 for a token of 6 decimals gives 1.5 to that receiver.
  const isCall = contractFunction === 'transfer';
  const contractAddress = isCall ? targetAddress : params.contractAddress || ADDRESS_ETH;
  const units = isCall ? params.uint256 : params.value;
  const decimals = findDecimals(params, contractAddress, place);
  // Without decimals the units can't be converted, so the amount stays empty rather than wrong by
  // a power of ten.
  const converted = decimals === undefined ? '' : toAmount(fromDecimalToUnit(toAmount(units), decimals));
  return {
    to: isCall ? params.address : targetAddress,
    contractAddress,
    symbol: params.symbol || (isToken(contractAddress) ? '' : 'ETH'),
    amount: params.amount ? toAmount(params.amount) : converted,
    gas: params.gas || params.gasLimit,
    gasPrice: params.gasPrice,
  };
}

function readBitcoinLike({ chainType, targetAddress, params }: Scheme): Payment {
  // A contract address that is no Omni token is dropped along with its symbol, so the payment
  // stays one in the chain's coin.
  const isOmni = isOmniToken(params.contractAddress);
  const coin = DEFAULT_TOKEN_LIST[chainType === chainTypes.BITCOINCASH ? 'BITCOINCASH' : 'BITCOIN'];
  return {
    to: targetAddress,
    contractAddress: isOmni ? (params.contractAddress ?? '') : coin.address,
    symbol: isOmni ? (params.symbol ?? '') : coin.symbol,
    amount: toAmount(params.amount),
    decimal: coin.decimal,
  };
}

function readEos({ targetAddress, params }: Scheme): Payment {
  const contractAddress = params.contractAddress || ADDRESS_EOS;
  return {
    to: targetAddress,
    contractAddress,
    symbol: params.symbol || (isEosToken(contractAddress) ? '' : 'EOS'),
    amount: readEosAmount(params),
    decimal: params.decimal || 0,
  };
}

const readCosmos = ({ targetAddress, params }: Scheme): Payment => ({
  to: targetAddress,
  contractAddress: params.contractAddress || ADDRESS_ATOM,
  symbol: params.symbol || ADDRESS_ATOM.toUpperCase(),
  amount: toAmount(params.amount),
  gas: params.gas,
  gasPrice: params.gasPrice,
});

function readPayment(scheme: Scheme, place: Place): Payment {
  switch (scheme.chainType) {
    case chainTypes.ETHEREUM:
      return readEthereum(scheme, place);
    case chainTypes.EOS:
      return readEos(scheme);
    case chainTypes.COSMOS:
      return readCosmos(scheme);
    // Bitcoin and Bitcoin Cash land here, as does any chain without a case above.
    default:
      return readBitcoinLike(scheme);
  }
}

/** Opens the transfer form for a payment URI; false when the URI is for another network than the sender's. */
export function requestTransfer(scheme: Scheme, wallet: WalletRecord, network: NetworkRecord): boolean {
  const { chainType, targetAddress, params } = scheme;
  const sender = findSender(scheme, wallet, network);

  const isForeignAddress =
    chainType === chainTypes.BITCOINCASH &&
    !params.from &&
    !isAddressMatchNetwork(targetAddress, sender.network ?? network);
  const isForeignChain =
    scheme.chainId !== undefined &&
    sender.chainId !== undefined &&
    !isEqualChainId(scheme.chainId, sender.chainId);
  if (isForeignAddress || isForeignChain) {
    showAlert('', t('network_not_match'));
    return false;
  }

  const place = { chainId: sender.chainId ?? scheme.chainId, from: sender.address };
  // The order matters: params go in first, so that the values worked out here replace raw ones of
  // the same name, such as an amount written in the URI.
  handleTransferSend({
    ...params,
    chainType: chainType as ChainType,
    ...place,
    ...readPayment(scheme, place),
    pageFrom: 'Scanner',
  });
  return true;
}

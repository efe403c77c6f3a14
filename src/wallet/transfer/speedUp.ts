/*
 * Replaces an Ethereum or Filecoin transaction that has waited too long with one of the same nonce
 * and a higher fee. The checks decide whether a transaction qualifies, `getHigherFee` works out
 * the new fee from the old one and the current gears, and the parameter builders merge that fee
 * into the fields signed before. `speedTx` and `cancelTx` then go through `replaceTx`, which
 * signs, sends, links the old record to the new one and leaves the page. Callers fetch the fee
 * first and pass it in. Fees stay decimal strings in base units throughout, and are rounded up.
 */
import { isUpperCaseEqual } from '@/base/addresses/addresses';
import { isEthereumTransactionNeedUpgrade } from '@/base/caip2';
import { DEFAULT_TOKEN_LIST } from '@/base/chains';
import { type ChainType, chainTypes, isEthereum, isFilecoin } from '@/base/chainTypes';
import { ADDRESS_ETH, ADDRESS_FILECOIN } from '@/base/constants';
import { formatGasPrice as formatFeePerGas } from '@/base/format/fees';
import { formatAmount } from '@/base/format/numbers';
import { is } from '@/base/is';
import { BigNumber, type Numeric, RoundingMode, toBN } from '@/base/math';
import { chainClients } from '@/chains/chainClients';
import { isEIP1559Tx } from '@/chains/fees/eip1559';
import { feeGearsHub } from '@/chains/fees/feeGears';
import { fitToBalance } from '@/chains/fees/nodeFees';
import { calcFeeCap, FilecoinUnit } from '@/chains/filecoin/fees';
import { t } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import { updateFeeGears } from '@/store/localData/globalSetters';
import { genAssetTokenId } from '@/store/models/ids';
import type { FeeGears, NetworkRecord } from '@/store/models/types';
import { getTimestamp } from '@/store/serverTime';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { createSpeedupRelationship } from '@/store/transactions/nonce';
import { TxStatus } from '@/store/transactions/statuses';
import type { Tx } from '@/store/transactions/txRecord';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { showSuccess } from '@/ui/toast/successToast';
import type { NftTxContext, SendParams, SignedResult } from '@/wallet/senders/sendParams';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { PreviewParams, SignParams, SignResult } from '@/wallet/signRequest/signRequest';
import { transferSend } from '@/wallet/transfer/transferSend';

export const SPEED_ABLE_CHAIN_TYPES: readonly ChainType[] = [chainTypes.ETHEREUM, chainTypes.FILECOIN];
/**
 * `isTxCancelAble` also demands everything that speeding up does, so a chain listed only here
 * would never be cancellable.
 */
export const CANCEL_ABLE_CHAIN_TYPES: readonly ChainType[] = [chainTypes.ETHEREUM];

/** What nodes ask of a replacement, and a little more. */
export const SPEEDUP_FEE_TIMES = 1.11;
/**
 * Filecoin premiums are multiplied by this and then increased by one unit.
 */
const PREMIUM_TIMES = 1.25;
const FEE_CAP_TIMES = 1.1;

/** In seconds. */
const PENDING_LONG = 120;
/**
 * Enough for a plain transfer without data, which is what a cancellation is.
 */
const CANCEL_GAS = '21000';

/** In whole base units. */
export interface SpeedFee {
  /**
   * Set for Ethereum transactions with a single price. Those with a fee market set the next two
   * fields instead, and Filecoin messages the two after that.
   */
  gasPrice?: string;
  maxFeePerGas?: string;
  maxPriorityFeePerGas?: string;
  gasPremium?: string;
  gasFeeCap?: string;
  /**
   * Present only when the Filecoin gears came with a base fee. It is spread into the sign
   * parameters along with the rest of the fee.
   */
  baseFee?: string;
}

export type SpeedAction = 'SPEED_UP_TX' | 'CANCEL_TX';

/**
 * Null or undefined means that the nonce is not known yet, and then nothing can be replaced.
 */
type AccountNonce = number | string | null | undefined;

/**
 * Takes any value, so a record without a chain type simply gives false.
 */
const isOneOf = (list: readonly ChainType[]) => (chainType: unknown) => list.includes(chainType as ChainType);
export const isChainSpeedAble = isOneOf(SPEED_ABLE_CHAIN_TYPES);
export const isChainCancelAble = isOneOf(CANCEL_ABLE_CHAIN_TYPES);

/**
 * The comparison is strict: 120 seconds is not long enough, 121 is. An undefined timestamp becomes
 * NaN, which also compares as false.
 */
export const isTxPendingLongTime = (tx: Tx | null | undefined): boolean =>
  tx?.status === TxStatus.PENDING &&
  tx.direction === 'SEND' &&
  getTimestamp() - Number(tx.timestamp) > PENDING_LONG;

/** Only the account's next transaction can be replaced with effect: later ones wait for it. */
const isNext = ({ nonce }: Tx, accountNonce: AccountNonce) =>
  !is.nil(nonce) && !is.nil(accountNonce) && Number(nonce) === Number(accountNonce);

/**
 * The raw parameters are required because the replacement is built from them. This first check
 * also rules out a missing transaction, which is what makes the cast in the last line hold.
 */
export const isTxSpeedAble = (tx: Tx | null | undefined, accountNonce: AccountNonce): boolean =>
  Boolean(tx?.rawSignParams) &&
  isChainSpeedAble(tx?.chainType) &&
  isTxPendingLongTime(tx) &&
  isNext(tx as Tx, accountNonce);

/**
 * Beyond the rules for speeding up, the transaction must not have a successor yet, and must not go
 * to its own sender. A cancellation is itself a payment to the sender, so a waiting one can be
 * sped up but not cancelled again.
 */
export const isTxCancelAble = (tx: Tx | null | undefined, accountNonce: AccountNonce): boolean =>
  isChainCancelAble(tx?.chainType) &&
  isTxSpeedAble(tx, accountNonce) &&
  !tx?.speedTo &&
  tx?.address !== tx?.counterparty;

/**
 * Gives undefined for chains other than these two, so the caller has to check before calling the
 * result.
 */
export function genGetNonceFunc(chainType: ChainType): ((address: string) => Promise<number>) | undefined {
  if (isEthereum(chainType)) return (address) => chainClients.ETHEREUM.getNonce(address);
  return isFilecoin(chainType) ? (address) => chainClients.FILECOIN.getNonce(address) : undefined;
}

/**
 * Every chain that is not Filecoin gets the Ethereum signer, so the chain must have been checked
 * before.
 */
export const genSignFunc = (chainType: ChainType): typeof signFlowService.ethereumSignTransaction =>
  isFilecoin(chainType) ? signFlowService.filecoinSignTransaction : signFlowService.ethereumSignTransaction;

/** The message of a Filecoin transfer, else the transaction's own parameters. */
const getSignedFields = ({ chainType, rawSignParams }: Tx): Record<string, unknown> => {
  // Missing parameters count as empty. For Filecoin the fields of `input` are lifted to the top
  // level and win over outer ones of the same name. Both branches return a new object, so
  // top-level changes to it do not reach the stored transaction.
  const { input, ...fields } = rawSignParams ?? {};
  return isFilecoin(chainType) ? { ...fields, ...(input as object) } : { ...rawSignParams };
};

/**
 * Returns only the fee fields that belong to the transaction's kind, which is how `getHigherFee`
 * later tells the two Ethereum kinds apart. Other chains give undefined.
 */
export function getTxFee(tx: Tx): SpeedFee | undefined {
  const fields = getSignedFields(tx) as SpeedFee;
  const { gasPrice, maxFeePerGas, maxPriorityFeePerGas, gasPremium, gasFeeCap } = fields;
  if (isFilecoin(tx.chainType)) return { gasPremium, gasFeeCap };
  if (!isEthereum(tx.chainType)) return undefined;
  return isEIP1559Tx(fields) ? { maxFeePerGas, maxPriorityFeePerGas } : { gasPrice };
}

/** What one unit of gas costs, for people. */
export const formatFee = (fee: SpeedFee, chainType: ChainType): string =>
  isFilecoin(chainType)
    ? `${formatAmount(FilecoinUnit.AttoFIL(fee.gasFeeCap).toNanoFIL())} NanoFIL`
    : `${formatFeePerGas(fee.maxFeePerGas ?? fee.gasPrice)} GWEI`;

type ChainId = NetworkRecord['chainId'];

/** Without gears the raised fees stand alone. */
export async function fetchFeeGears(chainType: ChainType, chainId: ChainId): Promise<FeeGears> {
  try {
    // Awaited inside the `try`, so that a rejected request is caught here as well.
    const feeGears = await feeGearsHub.getFeeGears(chainType, chainId);
    updateFeeGears(feeGears, chainType, chainId);
    return feeGears;
  } catch {
    // With an empty list, reading the first gear gives undefined, and `raise` then counts the
    // current price as zero.
    return { gears: [], defaultGear: 0 };
  }
}

/**
 * Base units are whole: 9 * 1.11 = 9.99 becomes 10. Rounding down could drop a fee below the
 * required raise.
 */
const roundUp = (amount: BigNumber) => amount.integerValue(RoundingMode.ROUND_CEIL);
/**
 * `toFixed` never uses exponent notation, which `toString` does for large amounts.
 */
const toText = (amount: BigNumber) => amount.toFixed();

/** Raised by the factor, of nothing by one unit, and never below what others pay now. */
const raise = (fee: Numeric, times: number, current?: Numeric) =>
  roundUp(BigNumber.max(toBN(fee).times(times), toBN(fee).plus(1), toBN(current || 0)));

async function getHigherGasPrice(gasPrice: Numeric, chainId: ChainId): Promise<SpeedFee> {
  const { gears } = await fetchFeeGears(chainTypes.ETHEREUM, chainId);
  // Compares with the first gear, whatever `defaultGear` says. A price of 10 gwei gives 11.1
  // against a gear of 8, and 12 against a gear of 12.
  return { gasPrice: toText(raise(gasPrice, SPEEDUP_FEE_TIMES, gears[0]?.gasPrice)) };
}

/**
 * Raises both parts of an EIP-1559 fee separately, since either may lag behind the market on its
 * own.
 */
async function getHigherFeePerGas(tx: Tx): Promise<SpeedFee> {
  const { maxFeePerGas, maxPriorityFeePerGas, value, gas } = getSignedFields(tx) as SignParams;
  const chainId = tx.chainId ?? '';
  const feeGears = await fetchFeeGears(chainTypes.ETHEREUM, chainId);
  const payment = { chainId, from: tx.address ?? '', value, gas };
  // The spread passes a copy of the first gear, or an empty object when there are no gears. Value
  // and gas of the old transaction go along because the replacement spends the same.
  const gear = fitToBalance({ ...feeGears.gears[0] }, { feeGears, gearIndex: 0 }, payment);
  // A tip of 1 gwei grows to 1.11, but a gear of 1.5 wins. A tip of zero would stay zero under the
  // factor alone, so `raise` makes it one unit.
  const priorityFee = raise(maxPriorityFeePerGas, SPEEDUP_FEE_TIMES, gear.maxPriorityFeePerGas);
  const maxFee = raise(maxFeePerGas, SPEEDUP_FEE_TIMES, gear.maxFeePerGas);
  return {
    // Nodes refuse a priority fee above the whole.
    maxFeePerGas: toText(BigNumber.max(maxFee, priorityFee)),
    maxPriorityFeePerGas: toText(priorityFee),
  };
}

/**
 * Undefined when the store holds no FIL token for this address and chain.
 */
const getFilBalance = ({ chainId, address = '' }: Tx) => {
  const place = { chainType: chainTypes.FILECOIN, chainId, walletAddress: address };
  return selectAssetTokenById(genAssetTokenId({ ...place, tokenAddress: ADDRESS_FILECOIN }))?.balance;
};

/**
 * The premium is settled first because the cap has to cover it, and with gears the base fee too.
 * The old cap's own raise serves as a floor for the new one in either case.
 */
async function getHigherGasPremium(tx: Tx): Promise<SpeedFee> {
  const { gasPremium, gasFeeCap } = getTxFee(tx) ?? {};
  // A premium of 40 becomes 51. The extra unit raises even a premium of zero.
  const premium = roundUp(toBN(gasPremium).times(PREMIUM_TIMES).plus(1));
  const feeCap = raise(gasFeeCap, FEE_CAP_TIMES);
  const { gears, baseFee } = await fetchFeeGears(chainTypes.FILECOIN, tx.chainId ?? '');
  const [gear] = gears;
  // The cap still has to hold the premium: with both at 200, the premium becomes 251 while the cap
  // alone would reach only 220, so 251 is used for both.
  if (!baseFee || !gear) {
    return { gasPremium: toText(premium), gasFeeCap: toText(BigNumber.max(feeCap, premium)) };
  }
  // On Filecoin the gear's `gasPrice` is compared with the premium. Against a raised premium of
  // 51, a gear of 60 wins; a gear without a price counts as 1.
  const newPremium = roundUp(BigNumber.max(premium, toBN(gear.gasPrice ?? 1)));
  const { value, gasLimit } = getSignedFields(tx) as { value?: string; gasLimit?: Numeric };
  // What can go to gas is the balance less the value being sent. With a premium of 60 and a base
  // fee of 300, the price asked for is 360.
  const newCap = calcFeeCap({
    price: newPremium.plus(baseFee),
    baseFee,
    gasLimit,
    available: toBN(getFilBalance(tx)).minus(toBN(value)),
  });
  // The raised old cap remains the minimum, even if `calcFeeCap` returns less. In the example 360
  // beats 220.
  return {
    gasPremium: toText(newPremium),
    gasFeeCap: toText(roundUp(BigNumber.max(feeCap, newCap))),
    baseFee,
  };
}

/** The fee that a replacement of the transaction needs. */
export async function getHigherFee(tx: Tx): Promise<SpeedFee | undefined> {
  // Filecoin is handled first, so what follows deals with Ethereum fees, or with none at all for
  // other chains.
  if (isFilecoin(tx.chainType)) return getHigherGasPremium(tx);
  const fee = getTxFee(tx);
  if (!fee) return undefined;
  // `getTxFee` sets `maxFeePerGas` only for EIP-1559 transactions, so its presence picks the
  // matching calculation and the replacement keeps the same fee kind.
  return fee.maxFeePerGas ? getHigherFeePerGas(tx) : getHigherGasPrice(fee.gasPrice, tx.chainId ?? '');
}

interface SignFlowParams {
  signParams: SignParams;
  previewParams: PreviewParams;
}

/**
 * `fields` comes last, so a chain type or chain id among the signed fields wins over the one on
 * the record.
 */
const toSignParams = (tx: Tx, fields: object): SignParams => ({
  chainType: tx.chainType as ChainType,
  chainId: tx.chainId,
  ...fields,
});

/**
 * The fee is spread over the old fields, so only prices change while nonce, recipient and value
 * stay. The same nonce is what makes the network accept just one of the two transactions.
 */
export function getSpeedUpSignFlowParams(tx: Tx, fee: SpeedFee): SignFlowParams {
  const { address, contractAddress, decimal, memo, symbol } = tx as Tx & PreviewParams & SendParams;
  const nftTxContext = tx.nftTxContext as NftTxContext | undefined;
  return {
    signParams: toSignParams(tx, { ...getSignedFields(tx), ...fee }),
    previewParams: {
      orderInfo: t('more_fee_rate'),
      from: address as string,
      contractAddress,
      decimal,
      memo,
      symbol,
      isSpeeding: true,
      feeCustomizable: true,
      ...(nftTxContext && { nftTxContext, nonStandNFTInfo: nftTxContext.nonStandNFTInfo }),
    },
  };
}

/** A transaction with the same nonce that moves nothing. */
export function getCancelSignFlowParams(tx: Tx, fee: SpeedFee): SignFlowParams {
  const { address, memo } = tx;
  // The coin's own decimals and symbol are used, as the old transaction may have moved a token
  // while the cancellation moves none.
  const { decimal, symbol } = DEFAULT_TOKEN_LIST.ETHEREUM;
  // Used in both the sign and the preview parameters, so that what is shown matches what is
  // signed. Spread after the old fields, it overrides their recipient, value and data.
  const nothing = { to: address, value: 0, data: '' };
  // The gas of a plain transfer pays for no access list.
  const { accessList, ...fields } = getSignedFields(tx);
  return {
    signParams: toSignParams(tx, { ...fields, ...fee, ...nothing, gas: CANCEL_GAS }),
    previewParams: {
      orderInfo: t('cancel_tx'),
      from: address,
      ...nothing,
      amount: 0,
      contractAddress: ADDRESS_ETH,
      decimal,
      symbol,
      memo,
      isSpeeding: true,
      feeCustomizable: true,
    },
  };
}

/** Signs and sends the replacement of a transaction that waits; then `leave` runs, if the page is still there. */
function replaceTx(
  tx: Tx,
  { signParams, previewParams }: SignFlowParams,
  isPageOpen: () => boolean,
  leave: () => void,
): Promise<SignResult | undefined> {
  // Runs once signing is complete. The order matters: send, link the records, wait for the toast,
  // close the sheet, and only then leave.
  async function send(
    signedResult: SignedResult<'ETHEREUM' | 'FILECOIN'>,
    signedParams?: SignParams,
    isHardware?: true,
  ) {
    const closeSheet = signFlowService.holdSheet();
    // Values reported back by the signing win over those asked for, since the fee can be changed
    // in the sheet.
    const payParams = { ...signParams, ...signedParams, mode: 'transfer', is_speed: 1 } as SendParams;
    try {
      const hash = await transferSend(signedResult, payParams);
      // Linked only after a successful send, so a failed one leaves the old transaction without a
      // successor. The hash from signing is preferred, and the one from sending fills in when it
      // is missing.
      createSpeedupRelationship(tx, signedResult.hash || hash, payParams.contractAddress);
    } catch (error) {
      // The sheet of a hardware wallet tells the failure itself, and closes.
      if (isHardware) throw error;
      // Returning here skips the success toast, the tracking and the navigation.
      return showAlert('', (error as Error).message);
    }
    await new Promise<void>((resolve) => showSuccess(t('tx_send_success'), resolve));
    const { chainType, symbol } = tx;
    track('transfer_send_accelerate_success', { chainType, symbol });
    await closeSheet();
    // Sending and the toast take time, in which the user may have left. Without this check `pop`
    // would take away a different page.
    if (isPageOpen()) leave();
  }

  return genSignFunc(signParams.chainType)(signParams, previewParams, {
    previewType: 'PreviewTransfer',
    // The remaining arguments are the signed parameters and the hardware flag, passed on as they
    // come.
    onSignComplete: (signedResult, ...signed) =>
      send(signedResult as SignedResult<'ETHEREUM' | 'FILECOIN'>, ...signed),
    onSignCancel: () => {},
    // Otherwise nobody may pay themselves; this transaction is on its way already.
    skipValidFields: isUpperCaseEqual(tx.address, tx.counterparty) ? ['to'] : undefined,
  });
}

/**
 * One shape for both actions, so that a caller can pick either and call it the same way, although
 * speeding up does not use the network.
 */
type Replace = (
  tx: Tx,
  fee: SpeedFee,
  network: NetworkRecord,
  isPageOpen?: () => boolean,
) => Promise<SignResult | undefined>;

/**
 * A caller that does not tell whether its page is open is taken to be still on it, so the page is
 * popped.
 */
export const speedTx: Replace = (tx, fee, _network, isPageOpen = () => true) =>
  replaceTx(tx, getSpeedUpSignFlowParams(tx, fee), isPageOpen, () => NavigationService.pop());

/**
 * Shows the sender's native coin, even if the cancelled transaction was about a token, since that
 * is where the cancellation appears.
 */
function openCoinHistory({ chainType, chainId, address = '' }: Tx, { caip2 }: NetworkRecord): void {
  const { symbol } = DEFAULT_TOKEN_LIST.ETHEREUM;
  track('token_detail', { chainType: chainTypes.ETHEREUM, symbol, from: 'SignFlow-cancel', caip2 });
  const assetTokenId = genAssetTokenId({
    chainType: chainType as ChainType,
    chainId,
    walletAddress: address,
    tokenAddress: ADDRESS_ETH,
  });
  const assetToken = selectAssetTokenById(assetTokenId);
  // The account history takes the token itself, which may be undefined if the store lacks it. The
  // other screen takes the id, and a title that falls back to the coin's default symbol.
  NavigationService.navigate(
    isEthereumTransactionNeedUpgrade(caip2)
      ? { screen: 'AccountHistory', passProps: { assetToken } }
      : { screen: 'AssetTxsScreen', passProps: { assetTokenId, title: assetToken?.symbol ?? symbol } },
  );
}

export const cancelTx: Replace = (tx, fee, network, isPageOpen = () => true) =>
  replaceTx(tx, getCancelSignFlowParams(tx, fee), isPageOpen, () => openCoinHistory(tx, network));

const trackSpeedUp = ({ chainType, symbol }: Tx) =>
  track('transfer_record_list$accelerate', { chainType, symbol });

/** Opens the transaction's details, which begin the action at once. */
export function goToSpeedPreview(tx: Tx, action: SpeedAction): void {
  // Only navigates: the details screen receives the action and has to start it, so no fee is
  // fetched and nothing is signed here.
  NavigationService.navigate({ screen: 'TxDetailScreen', passProps: { tx, autoRunAction: action } });
  trackSpeedUp(tx);
}

/** The same for the transactions of the account history. */
export function goToSpeedPreviewForEthereum(tx: Tx, action: SpeedAction): void {
  const { caip2, txHash, walletAddress, address } = tx;
  // The account falls back to `address` when the record has no `walletAddress`.
  const txParams = { caip2, txHash, account: walletAddress ?? address };
  NavigationService.navigate({
    screen: 'TransactionDetail',
    passProps: { tx, autoRunAction: action, txParams },
  });
  trackSpeedUp(tx);
}

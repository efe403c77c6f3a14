import { chainTypes } from '@/base/chainTypes';
import { getKnownInfo } from '@/chains/eos/accounts';
import { getApi } from '@/chains/eos/broadcast';
import { getNode } from '@/chains/eos/node';
import { findBestPermission } from '@/chains/eos/permissions';
import {
  calcFee,
  FIRST_BALANCE_RAM,
  findShortResource,
  getResBalance,
  type Resources,
} from '@/chains/eos/resources';
import type { EosAction, EosTransaction } from '@/chains/providers/eosTransactions';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { showAlert } from '@/ui/dialog/showAlert';
import { showBottomConfirm } from '@/ui/dialog/showBottomConfirm';
import { icon } from '@/ui/icon/icon';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { getWalletAndAssetToken } from '@/wallet/transfer/transfer';

/** What the user is told of a transaction, and who makes it. */
export interface EosPayinfo extends Pick<PreviewParams, 'isBuy' | 'bytes' | 'previewAmount'> {
  /** The account that signs. */
  from: string;
  to?: string;
  amount?: string;
  memo?: string;
  /** The token's address. */
  contractAddress: string;
  chainId?: string | number;
  /** The permission to sign with: only "owner" makes a difference. */
  permission?: string;
  /** Checks of the sign flow to leave out. */
  skipValidFields?: SignFlowOptions['skipValidFields'];
  orderInfo?: string;
}

export type EosRequestedAction = Omit<EosAction, 'authorization'> & Partial<Pick<EosAction, 'authorization'>>;

export interface EosTxPayload {
  payinfo: EosPayinfo;
  actions: EosRequestedAction[];
}

export interface EosReadyPayload {
  payinfo: EosPayinfo;
  actions: EosAction[];
  publicKeys: string[];
}

/** `onSignCancel` also hears of what prevented the transaction, and of a user who doesn't go on after a warning. */
export type EosTxOptions = Pick<
  SignFlowOptions,
  'onSignComplete' | 'onSignCancel' | 'previewType' | 'asker'
> & {
  /** False when the page that wants the signature has gone. */
  isWanted?: () => boolean;
  /** The page that asks. */
  dappInfo?: { dappUrl: string; dappName?: string };
};

/** Lists the actions themselves: for requests of others, who could describe them falsely. */
const ACTIONS_PREVIEW = 'PreviewEosAction';

/** Adds the permission that the wallet can sign with, and its key. */
export function handleAuthority({ payinfo, actions }: EosTxPayload, wallet: WalletRecord): EosReadyPayload {
  const best = findBestPermission(wallet.permissions, wallet.publicKeys, payinfo.permission);
  if (!best) throw new Error(t('eos_account_permissions_unsatisfied'));
  const authorization = [{ actor: wallet.address, permission: best.permission }];
  return {
    payinfo,
    actions: actions.map((action) => ({ ...action, authorization: action.authorization ?? authorization })),
    publicKeys: [best.publicKey],
  };
}

/** The packed transaction in hexadecimal, and what it says. */
export async function getTxHex(actions: EosAction[]): Promise<{ txHex: string; tr: EosTransaction }> {
  const api = getApi();
  const txHex = await api.buildTransaction(actions);
  return { txHex, tr: await api.deserializeTransaction(txHex) };
}

export function getPreviewParams(payinfo: EosPayinfo) {
  const { selectedAssetToken, selectedWallet } = getWalletAndAssetToken(
    payinfo.chainId,
    chainTypes.EOS,
    payinfo.contractAddress,
    payinfo.from,
  );
  const { address: contractAddress, decimal, symbol } = selectedAssetToken;
  return {
    selectedAssetToken,
    selectedWallet,
    chainType: chainTypes.EOS,
    contractAddress,
    decimal,
    symbol,
    from: selectedWallet.address,
  };
}

interface Description {
  signParams: Omit<TransactionParams<'EOS'>, 'txHex' | 'publicKeys'>;
  previewParams: PreviewParams;
  skipValidFields?: SignFlowOptions['skipValidFields'];
}

/** For a request whose actions speak for themselves: nothing that the page says about them counts. */
function describeActions({ from }: EosPayinfo, { actions }: EosTransaction): Description {
  const receiver = actions[0]?.data.to;
  return {
    signParams: { chainType: chainTypes.EOS, from, to: receiver ? String(receiver) : undefined },
    previewParams: { from, noLocalTx: true, actions },
    skipValidFields: ['eosBalance'],
  };
}

function describePayment(payinfo: EosPayinfo): Description {
  const previewParams = { ...payinfo, ...getPreviewParams(payinfo) };
  const { from, chainType, symbol, amount, to, skipValidFields } = previewParams;
  return { signParams: { from, chainType, symbol, amount, to }, previewParams, skipValidFields };
}

/** Packs the transaction and opens the sign flow, without waiting for the signature. */
export async function showTransactionFlow(
  { payinfo, actions, publicKeys }: EosReadyPayload,
  {
    previewType = 'PreviewTransfer',
    dappInfo,
    asker,
    onSignComplete,
    onSignCancel,
    isWanted = () => true,
  }: EosTxOptions,
): Promise<void> {
  let isCancelled = false;
  const cancel = (error?: unknown) => {
    if (!isCancelled) onSignCancel?.(error);
    isCancelled = true;
  };
  const fail = (error: unknown) => {
    if (isWanted()) showAlert('showTransactionFlow error', String((error as Error | null)?.message ?? error));
    cancel(error);
  };
  try {
    const { txHex, tr } = await getTxHex(actions);
    if (!isWanted()) return cancel();
    const describe = previewType === ACTIONS_PREVIEW ? describeActions : describePayment;
    const { signParams, previewParams, skipValidFields } = describe(payinfo, tr);
    const packed = { txHex, tr, publicKeys };
    signFlowService
      .eosSignTransaction(
        { ...signParams, ...packed, chainId: payinfo.chainId, transactions: [{ txHex, publicKeys }] },
        { ...previewParams, ...packed, ...dappInfo },
        { previewType, asker, onSignComplete, onSignCancel: cancel, skipValidFields },
      )
      // A request that was refused before its sheet opened has told nobody but the user.
      .then((result) => result ?? cancel(), fail);
  } catch (error) {
    fail(error);
  }
}

export function toEosManage(walletId: string): void {
  NavigationService.navigate({ screen: 'EosManage', passProps: { walletId } });
}

interface WarningQuery {
  /** Of the actions. */
  names: string[];
  available: Resources;
  cost: Resources;
  walletId: string;
  payload: EosReadyPayload;
  options: EosTxOptions;
}

export type ResourceWarning =
  | { visible: false }
  | {
      visible: true;
      title: string;
      message: string;
      cancelText: string;
      confirmText: string;
      /** Goes on with the transaction. */
      onCancel: () => void;
      onConfirm: () => void;
    };

const STAKING = ['buyram', 'delegatebw'];
const UNSTAKING = ['sellram', 'undelegatebw'];
const RESERVE_FACTOR = 3;

/** What to tell the user before a transaction that the account has hardly the resources for. */
export function getResourceWarning(query: WarningQuery): ResourceWarning {
  const { names, available, cost, walletId, payload, options } = query;
  const [name = ''] = names;
  const onCancel = () => void showTransactionFlow(payload, options);
  const stop = { confirmText: t('understood'), onConfirm: () => options.onSignCancel?.() };
  const buy = {
    confirmText: t('buy_now'),
    onConfirm: () => {
      options.onSignCancel?.();
      toEosManage(walletId);
    },
  };

  const missing = findShortResource(available, cost, 1);
  if (missing) {
    const isStaking = STAKING.includes(name);
    const message = isStaking
      ? 'resource_$type_insufficient_to_any_operation'
      : 'resource_$type_insufficient';
    return {
      visible: true,
      title: t('insufficient_warning'),
      message: t(message, { type: t(missing) }),
      cancelText: t('continue'),
      onCancel,
      ...(isStaking || UNSTAKING.includes(name) ? stop : buy),
    };
  }
  if ([...STAKING, ...UNSTAKING, 'updateauth'].includes(name)) return { visible: false };

  const scarce = findShortResource(available, cost, RESERVE_FACTOR);
  if (!scarce) return { visible: false };
  return {
    visible: true,
    title: t('insufficient_reminder'),
    message: t('resource_$type_running_out', { type: t(scarce) }),
    cancelText: t('later'),
    onCancel,
    ...buy,
  };
}

/** The bytes that payments to receivers without the token fill; none where the node doesn't tell. */
async function countNewBalances(actions: EosRequestedAction[]): Promise<number> {
  const bytes = actions.map(async ({ name, account, data }) => {
    const symbol = String(data.quantity).split(' ')[1];
    if (name !== 'transfer' || !symbol) return 0;
    const held = await getNode().get_currency_balance(account, String(data.to), symbol);
    return held.length > 0 ? 0 : FIRST_BALANCE_RAM;
  });
  return Promise.all(bytes).then(
    (each) => each.reduce<number>((sum, one) => sum + one, 0),
    () => 0,
  );
}

/** The way of every EOS transaction to the sign flow; done when that or a warning before it has been opened. */
export async function handleTransaction(
  request: EosTxPayload,
  options: EosTxOptions,
  chainId: string | number,
): Promise<void> {
  const { contractAddress, from } = request.payinfo;
  const { selectedWallet: wallet } = getWalletAndAssetToken(chainId, chainTypes.EOS, contractAddress, from);
  const payload = handleAuthority({ ...request, payinfo: { ...request.payinfo, chainId } }, wallet);
  const names = payload.actions.map(({ name }) => name);
  const accountInfo = getKnownInfo(wallet);
  const cost = calcFee(names);
  if (accountInfo) cost.ram += await countNewBalances(payload.actions);
  if (options.isWanted?.() === false) return void options.onSignCancel?.();
  const warning: ResourceWarning = accountInfo
    ? getResourceWarning({
        names,
        available: getResBalance(accountInfo),
        cost,
        walletId: wallet.id,
        payload,
        options,
      })
    : { visible: false };
  if (!warning.visible) return showTransactionFlow(payload, options);

  const { title, message, cancelText, confirmText, onCancel, onConfirm } = warning;
  showBottomConfirm({
    title,
    message,
    icon: icon.warningTip,
    leftButton: { title: cancelText },
    rightButton: { title: confirmText },
    onCancel,
    onConfirm,
    onDismiss: () => options.onSignCancel?.(),
  });
}

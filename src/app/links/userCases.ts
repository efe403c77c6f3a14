/*
 * Carries out what a URI asks for: runUserCase looks up the scheme's user case in userCaseTask and
 * calls its handler with the scheme, its source, a wallet and a network. A typical handler reports
 * to analytics and opens a screen with parameters from the URI. Payments and exchange orders go on
 * to their own modules, message signing to signFlowService. Refusals show an alert or a text
 * screen. The table also holds an action for offline requests, whose handler takes plain
 * parameters instead of a scheme.
 */
import { findSender, requestTransfer } from '@/app/links/payment';
import type { ImportMode } from '@/base/chains';
import { type ChainType, chainTypes, isEthereum } from '@/base/chainTypes';
import { readEosAmount } from '@/base/codes/amounts';
import { CASE_IDS, type CaseId } from '@/base/codes/caseIds';
import { type ActionName, isIncompatible } from '@/base/codes/offlineSigning';
import { withoutQuery } from '@/base/codes/query';
import type { Scheme } from '@/base/codes/scheme';
import { ADDRESS_BTC, ADDRESS_EOS } from '@/base/constants';
import { messageOf } from '@/base/text';
import { isValidURL } from '@/base/validators';
import { t, tt } from '@/i18n/translate';
import { track } from '@/services/analytics/analytics';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { KEYSTORE, MNEMONIC, PRIVATE, WATCHING } from '@/store/wallets/sources';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { isTypedDataMethod } from '@/wallet/signer/seal';
import { signFlowService } from '@/wallet/signRequest/signFlowService';
import { getWalletAndAssetToken } from '@/wallet/transfer/transfer';
import { navigateToFillOrderByJsonData } from './exchangeOrder';
import { openLinked } from './openLinked';

/** A valid URI names its chain. */
type ValidScheme = Scheme & { chainType: ChainType };

type Handler<Request> = (
  request: Request,
  /** Where the URI came from, for analytics. */
  from: string | undefined,
  wallet: WalletRecord,
  network: NetworkRecord,
) => unknown;

/**
 * Mapping over CaseId and ActionName makes the compiler demand a handler for each ID, so a new one
 * can't be forgotten.
 */
type UserCaseTask = { pay: Handler<Scheme> } & Record<Exclude<CaseId, 'pay'>, Handler<ValidScheme>> &
  Record<ActionName, Handler<Record<string, string>>>;

const report = (scheme: string, from: string | undefined, more?: object) =>
  track('scan_result', { scheme, from, ...more });

const showText = (text: string) =>
  NavigationService.navigate({ screen: 'QRCodePlantText', passProps: { text } });

/** The phones at both ends of an offline signature must run versions that understand each other. */
function refuseVersion(): false {
  showText(t('qrcode_is_incompatible_please_update_wallet_to_same_version'));
  return false;
}

function importWallet({ chainType, subUserCaseId, params }: ValidScheme, from?: string) {
  // A sub ID outside this table leaves mode undefined, and the screen opens without a preset one.
  const modes: Record<string, ImportMode> = {
    [CASE_IDS.importWallet.subs.keystore]: KEYSTORE,
    [CASE_IDS.importWallet.subs.mnemonic]: MNEMONIC,
    [CASE_IDS.importWallet.subs.privateKey]: PRIVATE,
    [CASE_IDS.importWallet.subs.watch]: WATCHING,
  };
  report('ImportWallet', from);
  // The content may be a private key or a mnemonic, so it goes to the screen and not into the
  // report.
  const passProps = { chainType, mode: modes[subUserCaseId], content: params.value };
  NavigationService.navigate({ screen: 'WalletImport', passProps });
}

function addContact({ chainType, params }: Scheme, from?: string) {
  report('AddContact', from);
  NavigationService.navigate({ screen: 'ContactNew', passProps: { chainType, address: params.address } });
}

/** Resolves to the reason why the order can't be filled, which the user has seen then. */
async function takeOrder({ params }: Scheme, from?: string) {
  report('TakerOrder', from);
  try {
    // Missing data is read as an empty text, which is no JSON and gives invalid_format.
    const reason = await navigateToFillOrderByJsonData(params.data ?? '');
    if (reason) showAlert('', t(reason));
    return reason;
  } catch (error) {
    // For a thrown error, such as pairs that fail to load, the user sees its message, while the
    // caller gets a fixed reason.
    showAlert('', tt(messageOf(error)));
    return 'unsupported_pair';
  }
}

function browseDapp({ params: { url = '', name = '' } }: Scheme, from?: string) {
  if (!isValidURL(url)) return showAlert('', t('invalid_url'));
  // A query such as key=1 may hold a secret, so it is cut off for analytics but kept for the page.
  report('DApp', from, { url: withoutQuery(url) });
  NavigationService.navigate({ screen: 'DappView', passProps: { url, title: name } });
}

function readTypedData(text: string): object | undefined {
  try {
    const data: unknown = JSON.parse(text);
    // The type of null is "object" too, so null needs its own test. A hash starting with 0x is no
    // JSON and ends in the catch.
    return typeof data === 'object' && data !== null ? data : undefined;
  } catch {
    return undefined;
  }
}

async function signMessage({ chainType, targetAddress, params }: ValidScheme) {
  if (chainType !== 'ETHEREUM') return showAlert('', t('invalid_chainType'));
  const i18Text = {
    offlineQRCode: { title: t('personal_sign'), content: t('scan_offline_code_or_import_signature') },
  };
  const message = {
    chainType,
    address: targetAddress,
    message: params.message ?? '',
  };
  // Usually their hash is all that the code holds.
  const typedData = isTypedDataMethod(params.signMethod) ? readTypedData(message.message) : undefined;
  try {
    // The await inside the try is needed: a bare return would hand a rejected promise to the
    // caller and skip the alert.
    return await signFlowService.ethereumPersonalSign(message, typedData && { typedData }, {
      isCold: true,
      signMethod: params.signMethod,
      previewType: typedData ? 'PreviewSignTypedData' : 'PreviewPersonalSign',
      onSignComplete: signFlowService.hide,
      onSignCancel: () => {},
      i18Text,
    });
  } catch (error) {
    // Another request is being signed.
    return showAlert('', tt(messageOf(error)));
  }
}

function proveWallet({ chainType, targetAddress, params }: ValidScheme) {
  if (isIncompatible(params.minVersion)) return refuseVersion();
  // Parameters are texts, and Boolean("false") is true, so the word false needs its own test.
  const passProps = {
    dataString: params.data,
    address: targetAddress,
    chainType,
    isAddWatch: Boolean(params.isAddWatch) && params.isAddWatch !== 'false',
  };
  NavigationService.navigate({ screen: 'SignedAddColdWalletOffline', passProps });
}

/**
 * A Bitcoin URI without an amount or outputs gets an empty text and the text of an empty list; its
 * fee fields may stay undefined. A chain with no branch gets an empty object.
 */
function readOfflineTransfer({ chainType, chainId, targetAddress, params }: Scheme): object {
  const base = { chainId, chainType, from: params.from, to: targetAddress };
  if (chainType === chainTypes.BITCOIN) {
    return {
      ...base,
      amount: params.amount ?? '',
      decimal: 8,
      contractAddress: ADDRESS_BTC,
      symbol: params.symbol || 'BTC',
      outputs: params.outputs ?? '[]',
      feeSize: params.feeSize,
      feePrice: params.feePrice,
      internalUsed: params.internalUsed,
    };
  }
  if (chainType === chainTypes.EOS) {
    const amount = readEosAmount(params);
    return { ...base, amount, symbol: 'EOS', decimal: 0, contractAddress: ADDRESS_EOS };
  }
  return {};
}

function signTransfer(scheme: ValidScheme) {
  // Ethereum transfers to be signed offline come through offlineSignTransaction; one in a URI is
  // answered with the version text.
  if (isEthereum(scheme.chainType)) return refuseVersion();
  if (scheme.chainType === chainTypes.COSMOS) {
    showText(t('not_support'));
    return false;
  }
  openLinked('TransferOffline', { payParams: readOfflineTransfer(scheme) });
}

function sign(scheme: ValidScheme, from?: string) {
  const { personalSign, typedData, transaction } = CASE_IDS.sign.subs;
  report('Sign', from);
  // An unknown sub ID is reported and then does nothing.
  switch (scheme.subUserCaseId) {
    case personalSign:
      return signMessage(scheme);
    case typedData:
      return proveWallet(scheme);
    case transaction:
      return signTransfer(scheme);
  }
}

const createEosAccount: Handler<ValidScheme> = (scheme, from, wallet, network) => {
  const { ownerKey, activeKey, accountName } = scheme.params;
  const sender = findSender(scheme, wallet, network);
  // A chain named in the URI wins over the sender's own.
  const chainId = scheme.chainId ?? sender.chainId;
  const { chainType } = scheme;
  const account = {
    symbol: 'EOS',
    decimal: 0,
    contractAddress: ADDRESS_EOS,
    ownerKey,
    activeKey,
    accountName,
  };
  try {
    // When this throws, the catch shows the message. The screen and the plain report come after
    // it, so a failed lookup opens nothing and is reported once, with its message.
    const found = getWalletAndAssetToken(chainId, chainType, ADDRESS_EOS, sender.address);
    // The lookup's result is spread last and so wins over account fields with the same name.
    const passProps = { payParams: { chainId, chainType, ...account, ...found } };
    NavigationService.navigate({ screen: 'EosNewAccountForm', passProps });
    report('NewEosAccount', from);
  } catch (error) {
    const message = messageOf(error);
    report('NewEosAccount', from, { message });
    showAlert('', message);
  }
};

/** What the app does for a URI, by the id of its user case, and for a scanned request, by its action. */
export const userCaseTask: UserCaseTask = {
  import: importWallet,
  contact: addContact,
  pay: (scheme, from, wallet, network) => {
    report('Transfer', from);
    return requestTransfer(scheme, wallet, network);
  },
  taker: takeOrder,
  sign,
  dapp_browser: browseDapp,
  tx_browser: () => {},
  token_info: () => {},
  new_eos_account: createEosAccount,
  offlineSignTransaction: (params) => {
    // Requests for other chains are dropped without a message.
    if (!isEthereum(params.chainType)) return;
    if (isIncompatible(params.minVersion)) return refuseVersion();
    openLinked('TransferOffline', { payParams: params });
  },
};

/**
 * The guard narrows the chain type for the handlers; for an invalid scheme runUserCase yields
 * false and calls no handler.
 */
const isValid = (scheme: Scheme): scheme is ValidScheme => !scheme.invalid;

/** Does what a valid URI asks for. */
export const runUserCase: Handler<Scheme> = (scheme, ...context) =>
  isValid(scheme) && userCaseTask[scheme.userCaseId as CaseId](scheme, ...context);

/*
 * Serves login and payment requests that come as a simplewallet link or as the JSON text of a
 * code. The static methods recognise and parse the input, and making the object starts the work at
 * once: handleInput runs serve, which logs in or pays, and then reports the outcome. A payment
 * asked for by a code has its result posted to the callback, while a request from a link ends by
 * opening the callback with the result in its parameters. Failures travel as thrown errors up to
 * handleInput, which turns them into a result number and an alert.
 */
import { isAppLink } from '@/base/appLinks';
import type { ChainType } from '@/base/chainTypes';
import { doNothing } from '@/base/errorReporter';
import { is } from '@/base/is';
import { addParams, getParamsObject } from '@/base/url';
import { toFields } from '@/features/Dapp/bridge/payload';
import { showWalletSwitcher } from '@/features/sheets/walletSelector/walletSwitcher';
import { t, tt } from '@/i18n/translate';
import { openUrl } from '@/platform/linking';
import { delay } from '@/services/tasks/tasks';
import { genAssetTokenId } from '@/store/models/ids';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { selectAssetTokenById } from '@/store/tokens/tokenSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { Toast } from '@/ui/toast/Toast';
import type { SendError } from '@/wallet/senders/SendDispatcher';
import { getWallet } from '@/wallet/transfer/transfer';
import { getEosAccounts } from './accounts';
import { DAppFlowBase } from './DAppFlowBase';
import type { FlowOptions } from './DAppFlowRegistry';
import {
  makeLoginRequest,
  makePaymentRequest,
  postLogin,
  postResult,
  readSimpleWalletRequest,
  type SimpleWalletRequest,
} from './simpleWallet';

/**
 * What the two parsers return and the constructor takes. The payload stays unknown until
 * readSimpleWalletRequest has checked it.
 */
interface Input {
  payload: unknown;
  options?: FlowOptions;
  /** From a link, so that the app which has opened it waits for its callback. */
  isAppScheme?: boolean;
}

const APP_SCHEME = 'simplewallet://eos.io';
/** The scanner or the screen of a link has to close first. */
const SWITCHER_DELAY = 200;

/** Sites write it with capitals too. */
const toKind = (action: string) => action.toLowerCase();

/**
 * These numbers leave the app as `result`, in the posted outcome of a payment and in the link back
 * to an app.
 */
const results = { success: 1, canceled: 0, failed: 2 } as const;

/**
 * Anything can be thrown, so a missing error or message has to pass through here without a second
 * throw.
 */
const isCanceled = (error: unknown) =>
  toFields({ message: (error as Error)?.message }).message === 'user_canceled';
/** A payment can arrive though its broadcast went unanswered: whoever is told that it has failed has it paid again. */
const isUnknown = (error: unknown) => (error as Partial<SendError> | undefined)?.isUnknown === true;
/**
 * Cancelling gives 0 and any other error 2. Callers test isUnknown first, since an unanswered
 * broadcast must not be reported as failed.
 */
const toResult = (error: unknown) => (isCanceled(error) ? results.canceled : results.failed);

/**
 * Text that isn't JSON gives undefined instead of an error, so that isDAppProtocol can try
 * whatever string was scanned.
 */
function parseJson(text: string | null): unknown {
  try {
    return JSON.parse(text ?? '');
  } catch {
    return undefined;
  }
}

/** Logs the user in to an EOS site that runs outside the app, or pays there. */
export class SimpleWalletFlow extends DAppFlowBase {
  /**
   * Picks the way back: true lets invokeAppCallback run, false lets sendTransferCallback run,
   * never both.
   */
  private readonly isAppScheme: boolean;

  static parseAppScheme(link: string, options?: FlowOptions): Input {
    return { isAppScheme: true, payload: parseJson(getParamsObject(link).get('param')), options };
  }

  /**
   * Undefined for text that isn't JSON, which makes isDAppProtocol answer false.
   */
  static parseQRCodeScheme(text: string, options?: FlowOptions): Input | undefined {
    const payload = parseJson(text);
    return payload === undefined ? undefined : { payload, options };
  }

  /**
   * Input that isn't a string is taken as parsed already and comes back unchanged.
   */
  static normalizeInput(input: unknown, options?: FlowOptions): unknown {
    if (!is.string(input)) return input;
    return input.startsWith(APP_SCHEME)
      ? SimpleWalletFlow.parseAppScheme(input, options)
      : SimpleWalletFlow.parseQRCodeScheme(input, options);
  }

  /**
   * Parses the input in full to judge it, and the registry then calls normalizeInput again for the
   * constructor. Both have to read the input the same way.
   */
  static isDAppProtocol(input: unknown, options?: FlowOptions): boolean {
    const { payload } = toFields(SimpleWalletFlow.normalizeInput(input, options));
    return readSimpleWalletRequest(payload) !== undefined;
  }

  constructor({ payload, options, isAppScheme = false }: Input & { options: FlowOptions }) {
    // The cast holds because the registry makes this object only after isDAppProtocol has found a
    // readable request in the same input.
    const request = readSimpleWalletRequest(payload) as SimpleWalletRequest;
    // A request for 'ethereum' gives 'ETHEREUM'; one that names no chain is for EOS.
    const chainType = (request.chainType?.toUpperCase() ?? 'EOS') as ChainType;
    // The order of the spread matters: a dappUrl among the options replaces the default, but the
    // options can't replace flowType or chainType.
    super({ dappUrl: '', ...options, flowType: 'simpleWallet', chainType });
    this.isAppScheme = isAppScheme;
    // Has to come after isAppScheme is set, because the work started here reads it to choose the
    // callback. Nobody awaits the promise, so handleInput deals with the errors of serve itself.
    void this.handleInput(request);
  }

  private async handleInput(payload: SimpleWalletRequest): Promise<void> {
    try {
      await this.serve(payload);
    } catch (error) {
      // With an unknown outcome the other app is told nothing, yet the user still gets the alert
      // below.
      if (!isUnknown(error)) await this.invokeAppCallback(payload, toResult(error));
      await Toast.hide();
      // Whoever has left the sheet knows it.
      if (!isCanceled(error)) showAlert(null, tt((error as Error).message));
      return;
    }
    await Toast.hide();
    Toast.success(t(toKind(payload.action) === 'login' ? 'login_success' : 'send_success'));
    await this.invokeAppCallback(payload, results.success);
  }

  private async serve(payload: SimpleWalletRequest): Promise<void> {
    const { action, expired } = payload;
    const kind = toKind(action);
    // `expired` counts seconds and Date.now() milliseconds: 1700000000 becomes 1700000000000
    // before they are compared. A request without it doesn't expire.
    if (!is.nil(expired) && Date.now() > Number(expired) * 1000) throw new Error('qrcode_is_expired');
    if (kind === 'login') await this.login(payload);
    else if (kind === 'transfer') await this.pay(payload);
    else throw new Error(`API ${action} is invalid.`);
  }

  private async login(payload: SimpleWalletRequest): Promise<void> {
    // Taken once, in whole seconds, because the signed request and the posted login must carry the
    // same time. 1700000000499 ms gives '1700000000', one millisecond more gives '1700000001'.
    const timestamp = String(Math.round(Date.now() / 1000));
    await delay(SWITCHER_DELAY);
    const wallet = await showWalletSwitcher({ chainType: this.chainType });
    const account = wallet.address;
    if (!account) throw new Error('no wallet selected');

    // Every chain other than ETHEREUM takes the EOS way of signing.
    const action = this.chainType === 'ETHEREUM' ? 'ethereumPersonalSign' : 'eosSignMessage';
    const { signResult } = await this.sign(action, makeLoginRequest(payload, wallet, timestamp));
    Toast.loading(t('logining'));
    await postLogin(payload, { timestamp, sign: toFields(signResult).sign, account });
  }

  private async pay(payload: SimpleWalletRequest): Promise<void> {
    try {
      // A payer named by the request wins. Otherwise it is the first EOS account, which is the
      // current wallet's when that is an EOS one, as getEosAccounts puts it first.
      const payer = getWallet('EOS', payload.from ?? getEosAccounts(this.currentWallet.address)[0]);
      const signed = await this.sign('eosSignTransaction', await makePaymentRequest(payload, payer));
      const txID = await this.send(signed);
      await this.sendTransferCallback(payload, { result: results.success, txID });
      this.showPayments(payload, payer);
    } catch (error) {
      // Covers a cancelled or failed signature as well as a refused broadcast, so the site isn't
      // left waiting.
      if (!isUnknown(error)) await this.sendTransferCallback(payload, { result: toResult(error) });
      // Thrown on so that handleInput can alert the user and skip its success message.
      throw error;
    }
  }

  private showPayments({ symbol = '', contract }: SimpleWalletRequest, payer: WalletRecord): void {
    const assetTokenId = genAssetTokenId({
      chainId: selectNetworkByWallet(payer).chainId,
      chainType: 'EOS',
      walletAddress: payer.address,
      tokenAddress: `${symbol.toUpperCase()}@${contract}`,
    });
    // The user stays on the current screen when the store has no such token.
    if (!selectAssetTokenById(assetTokenId)) return;
    NavigationService.navigate({ screen: 'EosAssetTxsScreen', passProps: { title: symbol, assetTokenId } });
  }

  /** A site that has shown a code learns the outcome of a payment at its server. */
  private async sendTransferCallback({ callback }: SimpleWalletRequest, result: object): Promise<void> {
    // A failed post is swallowed on purpose. Thrown after a payment that went through, it would
    // land in the catch of pay, which would report the payment as failed.
    if (!this.isAppScheme && callback) await postResult(callback, result).catch(doNothing);
  }

  /** Returns to the app whose link was opened. One that led back here could ask without end. */
  private async invokeAppCallback({ action, callback }: SimpleWalletRequest, result: number): Promise<void> {
    if (!this.isAppScheme || !callback || isAppLink(callback)) return;
    // `action` goes back as the request spelled it, capitals included, next to a result such as 1.
    const url = addParams({ url: callback, params: { action, result } });
    await openUrl(url).catch(() => showAlert(t('cant_open_link'), url));
  }
}

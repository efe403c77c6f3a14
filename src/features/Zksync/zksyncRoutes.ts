/*
 * Opens the screens of a zkSync account and puts together the parameters they take. Deposits and
 * withdrawals share `openForm`, which packs the token and the wallet into `payParams`, while
 * transfers and the history get both directly. `waitForSheet` opens nothing: it is a pause of 300
 * ms for callers to await between two screens.
 */
import type { ChainId } from '@/base/caip2';
import type { ChainType } from '@/base/chainTypes';
import { t } from '@/i18n/translate';
import { delay } from '@/services/tasks/tasks';
import type { ZksyncToken } from '@/store/localData/featureRecords';
import type { WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { NavigationService } from '@/ui/navigation/NavigationService';
import { getZkConfig } from './zkConfig';

/** The pages and sheets of a zkSync account go away before the next one comes. */
const SHEET_MS = 300;
export const waitForSheet = () => delay(SHEET_MS);

export interface ZksyncPayParams {
  from: string;
  gas: string;
  gasPrice: string;
  decimal: number;
  selectedAssetToken: ZksyncToken;
  selectedWallet: WalletRecord;
}

/** The parameters of the forms between Ethereum and zkSync. */
export interface FormParams {
  /** For the header. */
  title: string;
  payParams: ZksyncPayParams;
  /** Of the wallet, of zkSync and of the token, which the form looks up itself. */
  chainType?: ChainType;
  chainId?: ChainId;
  symbol?: string;
}

/**
 * The title is a text with a gap for the symbol, so the key must be one of the two that have it.
 */
function openForm(
  screen: 'ZkDeposit' | 'ZkWithdraw',
  titleKey: 'deposit_$symbol' | 'withdraw_$symbol',
  token: ZksyncToken,
  wallet: WalletRecord,
) {
  const { symbol, decimal } = token;
  const payParams: ZksyncPayParams = {
    from: wallet.address,
    gas: '',
    gasPrice: '',
    decimal,
    selectedAssetToken: token,
    selectedWallet: wallet,
  };
  // `chainId` is that of the matching entry in `zkConfig`: a wallet on chain 1 passes 1, while one
  // on chain 56 passes 5, since `getZkConfig` falls back to goerli.
  NavigationService.navigateWithoutThrottle({
    screen,
    passProps: {
      title: t(titleKey, { symbol }),
      payParams,
      chainType: wallet.chainType,
      chainId: getZkConfig(selectNetworkByWallet(wallet).chainId).chainId,
      symbol,
    },
  });
}

/**
 * The token's balance is the one on zkSync, but a deposit spends from Ethereum, so the form must
 * not take it for what is available. The override has to follow the spread.
 */
export const openDeposit = (token: ZksyncToken, wallet: WalletRecord) =>
  openForm('ZkDeposit', 'deposit_$symbol', { ...token, balance: '' }, wallet);

/**
 * Keeps the zkSync balance, which is what a withdrawal spends.
 */
export const openWithdraw = (token: ZksyncToken, wallet: WalletRecord) =>
  openForm('ZkWithdraw', 'withdraw_$symbol', { ...token }, wallet);

export const openTransfer = (token: ZksyncToken, wallet: WalletRecord) =>
  NavigationService.navigateWithoutThrottle({
    screen: 'ZkTransfer',
    passProps: { title: t('transfer_$symbol', { symbol: token.symbol }), token, wallet },
  });

export const openHistory = (token: ZksyncToken, wallet: WalletRecord) =>
  NavigationService.navigateWithoutThrottle({
    screen: 'ZkHistory',
    passProps: { title: token.symbol, token, wallet },
  });

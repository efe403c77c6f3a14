import { useEffect, useRef, useState } from 'react';
import { useSelector } from 'react-redux';
import { isEqualChainId } from '@/base/caip2';
import { doNothing } from '@/base/errorReporter';
import { eventBus } from '@/base/eventBus';
import { messageOf } from '@/base/text';
import { describeContracts } from '@/features/Exchange/orders/signing/exchangeContracts';
import { SendOrderModes } from '@/features/Exchange/rules/sendOrderModes';
import { markBiometryTip } from '@/features/SignFlow/biometryTip';
import { MASK_OUT_MS, useMask } from '@/features/SignFlow/SignSheet';
import { getSafetyMode, SafetyMode } from '@/features/SignFlow/safetyMode';
import { t, tt } from '@/i18n/translate';
import { selectQuandrelStore } from '@/services/exchange/quandrelStore';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import { getTimestamp } from '@/store/serverTime';
import type { RootState } from '@/store/state';
import { selectCurrentWallet, selectWalletById } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { Toast } from '@/ui/toast/Toast';
import { askForOrder, type Offer } from './askForOrder';
import { type MinerFee, readMinerFee } from './minerFee';
import type { QuandrelSignFlowParams } from './types';
import { useExpiry } from './useExpiry';

/** The scenes of the sheet. */
export const OrderSignRouteKey = {
  orderPreview: 0,
  approvePreview: 1,
  approveDetail: 2,
  orderStatus: 3,
} as const;
export type OrderSignRouteKey = (typeof OrderSignRouteKey)[keyof typeof OrderSignRouteKey];

/** The exchange's time for an answer, but never past the order's own. */
function getLifetime({ order }: Offer): number {
  const { mmOrderExpirationSeconds } = selectQuandrelStore();
  const ownTime = Number(order.expirationTimeSeconds) - getTimestamp();
  return Number.isNaN(ownTime) ? mmOrderExpirationSeconds : Math.min(mmOrderExpirationSeconds, ownTime);
}

/** The wallet and the network that the order is for. */
function useOwner() {
  const [opening] = useState(() => {
    const wallet = selectCurrentWallet();
    return { wallet, network: selectNetworkByWallet(wallet) };
  });
  const latest = useSelector((state: RootState) => selectWalletById(state, opening.wallet.id));
  return {
    wallet: latest ?? opening.wallet,
    network: opening.network,
    /** A request of a site, for one, can switch both beneath the open sheet. */
    isCurrent() {
      const current = selectCurrentWallet();
      const { chainId } = selectNetworkByWallet(current);
      return current.id === opening.wallet.id && isEqualChainId(chainId, opening.network.chainId);
    },
  };
}

/** The sheet of one order, from the question for it to the end. `hideScreen` takes the route away. */
export function useOrderSheet(params: QuandrelSignFlowParams, hideScreen: () => void) {
  const { isCurrent, ...owner } = useOwner();
  const { wallet } = owner;
  const safetyMode = getSafetyMode(wallet);
  const expiry = useExpiry();
  const { mask, fadeOut } = useMask();
  const [routeKey, setRouteKey] = useState<OrderSignRouteKey>(OrderSignRouteKey.orderPreview);
  const [offer, setOffer] = useState<Offer>();
  const [minerFee, setMinerFee] = useState<MinerFee>({});
  const [executeTxHash, setExecuteTxHash] = useState('');
  const [isConfirming, setIsConfirming] = useState(false);
  const [loadingStatus, setLoadingStatus] = useState<'initial' | 'signing'>('initial');

  const isLocked = useRef(false);
  const isClosed = useRef(false);
  const end = useRef(() => {
    isClosed.current = true;
    end.current = doNothing;
    params.onSignCancel();
  });

  const leave = () => {
    if (isClosed.current) return;
    isClosed.current = true;
    fadeOut();
    setTimeout(() => {
      hideScreen();
      markBiometryTip(wallet);
      end.current();
    }, MASK_OUT_MS);
  };

  const close = () => {
    if (safetyMode !== SafetyMode.torvi || loadingStatus !== 'signing') return leave();
    showAlert(t('exit_the_signature'), t('please_exit_the_torvi_confirmation'), [
      { text: t('cancel'), style: 'cancel' },
      { text: t('confirm'), onPress: leave },
    ]);
  };
  const latest = useRef({ close });
  latest.current = { close };

  const open = useRef(async () => {
    const fail = (key: string) => {
      latest.current.close();
      void Toast.hide(() => showAlert(null, tt(key)));
    };
    const hasQuote = await params.isNewOrderResponded().catch(() => false);
    if (isClosed.current) return;
    if (!hasQuote) return fail(params.getRefusal() ?? 'quandrel_network_request_failed');

    const answer = await askForOrder(params, owner, () => isClosed.current).catch((refusal) => {
      params.onSignInterrupted();
      fail(messageOf(refusal));
    });
    if (!answer) return latest.current.close();
    setOffer(answer);
    expiry.start(getLifetime(answer));
    if (params.sendOrderMode === SendOrderModes.SendOrderBySelf) {
      readMinerFee(answer, params, setMinerFee).catch(doNothing);
    }
  });

  useEffect(() => {
    void open.current();
    const handleHide = () => latest.current.close();
    eventBus.once('SignFlow/hide', handleHide);
    return () => {
      eventBus.removeListener('SignFlow/hide', handleHide);
      end.current();
    };
  }, []);

  return {
    params,
    ...owner,
    safetyMode,
    mask,
    routeKey,
    offer,
    minerFee,
    executeTxHash,
    isConfirming,
    loadingStatus,
    secondsLeft: expiry.seconds,
    isOrderExpired: expiry.isOver,
    close,
    expire: expiry.expire,
    jumpTo(next: OrderSignRouteKey) {
      expiry.resume();
      setRouteKey(next);
    },
    setLoadingStatus,
    /** False while an earlier press is being served. */
    lock() {
      if (isLocked.current) return false;
      isLocked.current = true;
      setIsConfirming(true);
      return true;
    },
    unlock() {
      isLocked.current = false;
      setIsConfirming(false);
    },
    isClosed: () => isClosed.current,
    /** An offer holds for one wallet and for the contracts that it was made for. */
    isExpired() {
      const isOther = offer && offer.contracts !== describeContracts();
      if (isOther || !isCurrent()) expiry.expire();
      return expiry.isExpired();
    },
    showStatus(hash: string) {
      setExecuteTxHash(hash);
      setRouteKey(OrderSignRouteKey.orderStatus);
    },
  };
}

export type OrderSheet = ReturnType<typeof useOrderSheet>;

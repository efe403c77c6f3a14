import { type ReactNode, useEffect, useRef, useState } from 'react';
import { View, type ViewStyle } from 'react-native';
import { useSelector } from 'react-redux';
import { isEthereum } from '@/base/chainTypes';
import { eventBus } from '@/base/eventBus';
import { genWalletId } from '@/store/models/ids';
import type { NetworkRecord, WalletRecord } from '@/store/models/types';
import { selectNetworkByWallet } from '@/store/networks/selectNetwork';
import type { RootState } from '@/store/state';
import { isTorviWallet, isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletById } from '@/store/wallets/walletSelectors';
import { UnexpectedSheet } from '@/ui/modal/TouchPause';
import { useScreenHandlers } from '@/ui/navigation/withScreenComponent';
import { findEthereumNetwork } from '@/wallet/signRequest/requestNetwork';
import type { SignParams } from '@/wallet/signRequest/signParams';
import { isTransactionMode } from '@/wallet/signRequest/signRequest';
import { markBiometryTip } from './biometryTip';
import type { SignFlowHandle, SignFlowRequest, StepRenderer } from './flowTypes';
import { MASK_OUT_MS, SignSheet, useMask } from './SignSheet';
import { DisconnectLink } from './steps/DisconnectLink';

/** A message names its signer itself. */
function getSenderId({ signMode, signParams, previewParams }: SignFlowRequest): string {
  const { chainType, address } = signParams;
  const { from } = previewParams;
  const signer = isTransactionMode(signMode) ? (from ?? address) : (address ?? from);
  return genWalletId(chainType, signer ?? '');
}

/** An Ethereum request names its network, which need not be the one that its sender uses. */
function findNetwork(request: SignFlowRequest): NetworkRecord {
  const { chainType, chainId } = request.signParams;
  const isNamed = isEthereum(chainType) && chainId !== undefined && chainId !== null && chainId !== '';
  if (!isNamed) return selectNetworkByWallet(selectWalletById(getSenderId(request)) ?? { chainType });
  // A cold device may not know the network that it signs for.
  return findEthereumNetwork(chainId) ?? ({ chainId, chainType } as NetworkRecord);
}

/** The sheet of one request: its steps, its wallet, its network and its end. */
export function useSignFlow<Step extends string, Params extends SignParams = SignParams>(
  request: SignFlowRequest<Params>,
  steps: readonly [Step, ...Step[]],
): SignFlowHandle<Step, Params> {
  const [step, setStep] = useState<Step>(steps[0]);
  const [walletId, setWalletId] = useState(() => getSenderId(request));
  const wallet = useSelector((state: RootState) => selectWalletById(state, walletId)) ?? undefined;
  const [network] = useState(() => findNetwork(request));
  const { mask, fadeOut } = useMask();

  const closing = useRef<ReturnType<typeof setTimeout>>(undefined);
  const isClosing = useRef(false);
  const guard = useRef<((close: () => void) => void) | null>(null);

  const closeNow = () => {
    if (isClosing.current) return;
    isClosing.current = true;
    fadeOut();
    closing.current = setTimeout(() => request.options.onSignCancel?.(), MASK_OUT_MS);
  };
  const close = () => {
    if (guard.current && !isClosing.current) guard.current(closeNow);
    else closeNow();
  };

  const jumpTo = (name: string) => {
    markBiometryTip(selectWalletById(getSenderId(request)));
    const target = steps.find((key) => key === name);
    if (target) setStep(target);
    else close();
  };
  const goBack = () => {
    markBiometryTip(selectWalletById(getSenderId(request)));
    if (step === steps[0]) close();
    else setStep(steps[0]);
  };

  const latest = useRef({ close, goBack });
  latest.current = { close, goBack };
  useEffect(() => {
    isClosing.current = false;
    const handleHide = () => latest.current.close();
    eventBus.on('SignFlow/hide', handleHide);
    return () => {
      eventBus.removeListener('SignFlow/hide', handleHide);
      clearTimeout(closing.current);
      // The route has gone, or serves another request.
      isClosing.current = true;
    };
  }, []);

  useScreenHandlers({
    onBackHandlerEvent: () => {
      latest.current.goBack();
      return true;
    },
  });

  return {
    request,
    steps,
    step,
    index: steps.indexOf(step),
    wallet,
    switchWallet: (next: WalletRecord) => setWalletId(next.id),
    network,
    isWatching: isWatchingWallet(wallet?.source),
    isTorvi: isTorviWallet(wallet?.source),
    jumpTo,
    goBack,
    close,
    isClosing: () => isClosing.current,
    setCloseGuard: (next) => {
      guard.current = next;
    },
    mask,
  };
}

interface Props<Step extends string> {
  flow: SignFlowHandle<Step>;
  /** The first step lives as long as the sheet; the others are made anew whenever they show. */
  steps: Record<Step, StepRenderer>;
  /** Keeps a preview that will fill the screen small while it loads. */
  isLoading?: boolean;
}

/** The sheet at the bottom of the screen, with one step at a time. */
export function SignFlowBase<Step extends string>({ flow, steps, isLoading }: Props<Step>) {
  const { step, request, goBack, mask } = flow;
  const first = flow.steps[0] as Step;
  const { previewType, asker } = request.options;
  const isFullScreen = previewType === 'PreviewSubstrateSignPayload' && !isLoading;
  const disconnect = () => {
    asker?.disconnect?.();
    flow.close();
  };
  const sheet = (
    <SignSheet mask={mask} isFullScreen={isFullScreen} onEscape={goBack}>
      <Page isShown={step === first}>{steps[first]()}</Page>
      {step !== first && <Page isShown>{steps[step]()}</Page>}
      {step === first && asker?.disconnect ? <DisconnectLink onPress={disconnect} /> : null}
    </SignSheet>
  );
  return asker ? <UnexpectedSheet>{sheet}</UnexpectedSheet> : sheet;
}

const Page = ({ isShown, children }: { isShown: boolean; children: ReactNode }) => (
  <View style={isShown ? styles.page : styles.hidden}>{children}</View>
);

const styles = {
  // Grows with the sheet, but as a page with much text also makes the sheet grow.
  page: { flexGrow: 1, flexShrink: 1 },
  hidden: { display: 'none' },
} satisfies Record<string, ViewStyle>;

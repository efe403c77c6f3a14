import type { ComponentType, ReactNode } from 'react';
import type { Animated } from 'react-native';
import type { ChainType } from '@/base/chainTypes';
import type { Numeric } from '@/base/math';
import type { FilecoinFees } from '@/chains/filecoin/fees';
import type { TronTransaction } from '@/chains/providers/tronTransactions';
import type { OnChangeFee } from '@/features/Transfer/fee/types';
import type { FeeGears, NetworkRecord, WalletRecord } from '@/store/models/types';
import type { SendParams } from '@/wallet/senders/sendParams';
import type { Facts } from '@/wallet/signer/facts/facts';
import type { Signature } from '@/wallet/signer/sealed';
import type { DevicePlace } from '@/wallet/signer/signer';
import type { Authentication } from '@/wallet/signer/signInput';
import type { ApproveAndSwap } from '@/wallet/signRequest/approveAndSwap';
import type { SignParams } from '@/wallet/signRequest/signParams';
import type { PreviewParams, SignFlowOptions, SignMode } from '@/wallet/signRequest/signRequest';

/** Texts of a request in place of a QR step's own. */
export type StepText = NonNullable<NonNullable<SignFlowOptions['i18Text']>['onlineQRCode']>;

/** One request as the entry service hands it to the sheet. Its id is the key of the flow that serves it. */
export interface SignFlowRequest<Params = SignParams> {
  requestId: number;
  /** Empty where a flow signs in several. */
  signMode: SignMode | '';
  signParams: Params;
  previewParams: PreviewParams;
  options: SignFlowOptions;
}

/**
 * A flow is a function component that serves one request:
 *
 *     export function SomeFlow({ request, Preview }: SignFlowProps) {
 *       const flow = useSignFlow(request, ['preview', 'password', 'onlineQRCode', 'onlineQRReader']);
 *       const signing = useSigning(flow, { getTask, getOnlineUrlScheme, symbol, decimal });
 *       return (
 *         <SignFlowBase
 *           flow={flow}
 *           steps={{
 *             preview: () => <Preview {...fields} {...signing.getPreviewProps(t('confirm'))} />,
 *             password: signing.renderPassword,
 *             ...
 *           }}
 *         />
 *       );
 *     }
 *
 * It is registered in `flows/flowRegistry.ts` under its sign mode.
 */
export interface SignFlowProps<Params = SignParams> {
  request: SignFlowRequest<Params>;
  Preview: PreviewComponent;
}
export type SignFlowComponent = ComponentType<SignFlowProps>;
export type FlowRegistry = { [Mode in SignMode]?: ComponentType<SignFlowProps<SignParams<Mode>>> };

/** What the sheet gives to its flow. `Step` names the steps, the first of which shows first. */
export interface SignFlowHandle<Step extends string = string, Params = SignParams> {
  request: SignFlowRequest<Params>;
  steps: readonly Step[];
  step: Step;
  /** That of the shown step: steps draw a close icon for 0, else a back icon. */
  index: number;
  /** The signing wallet as the store holds it now. */
  wallet: WalletRecord | undefined;
  /** Another sender; steps and network stay. */
  switchWallet: (wallet: WalletRecord) => void;
  /** The one network of this request, from the opening of the sheet to the signature. */
  network: NetworkRecord;
  isWatching: boolean;
  isTorvi: boolean;
  /** A step that the flow doesn't have closes the sheet. */
  jumpTo: (step: string) => void;
  /** To the first step; from there it closes the sheet. */
  goBack: () => void;
  /** Cancels the request, unless it has been completed. */
  close: () => void;
  /** True from the moment the sheet begins to close: what arrives later must not be used. */
  isClosing: () => boolean;
  /** Runs in place of a close, with the close itself, until it is taken back by `null`. */
  setCloseGuard: (guard: ((close: () => void) => void) | null) => void;
  /** The opacity of the layer behind the sheet. */
  mask: Animated.Value;
}

export type StepRenderer = () => ReactNode;

/** What the press of the confirm button signs. */
export interface SigningTask {
  /** Travels with the signature. */
  signParams: SendParams;
  sign: (authentication: Authentication) => Promise<Signature>;
  signOnDevice: (place: DevicePlace) => Promise<Signature>;
}

/** What a flow of an online mode tells `useSigning`. */
export interface SigningSource {
  /** Of the seal that is on the sheet. Rejects where that must not be signed any more. */
  getTask: () => Promise<SigningTask | undefined> | SigningTask | undefined;
  /** The request as a watch wallet shows it to the cold device. */
  getOnlineUrlScheme?: () => string | undefined;
  /** As the preview shows them. */
  symbol?: string;
  decimal?: number;
  /** Takes the scanned signature of a cold device in place of the request's completion. */
  onScanned?: (signResult: { sign: string }, signed: SendParams) => unknown;
}

/** The part of the preview's properties that belongs to the confirmation. */
export interface ConfirmProps {
  handleConfirm: () => void;
  handleCancel: () => void;
  jumpTo: (step: string) => void;
  confirmText?: string;
  confirmColor?: string;
  /** The signature is being made or used. */
  loading?: boolean;
  /** Ends a request that can't be signed, while the preview says why. */
  onRefuse?: (error: Error) => unknown;
}

/** Tells what is wrong with the password, for the step to show; other failures have been told in a dialog. */
export type PasswordHandler = (password: string) => Promise<string | undefined>;

export interface Signing {
  /** Confirms the preview: goes on to the device, the cold device, the biometric prompt or the password. */
  handlePreviewConfirm: () => void;
  /** The text is for wallets that the phone signs for; a hardware wallet has its own. */
  getPreviewProps: (confirmText: string) => ConfirmProps;
  renderPassword: StepRenderer;
  renderOnlineQRCode: StepRenderer;
  renderOnlineQRReader: StepRenderer;
}

/**
 * Every field of the request, and over them what the flow has loaded or the user has changed. Previews are
 * registered in `previews/previewRegistry.ts` under the `previewType` of the request's options.
 */
export interface PreviewProps extends ConfirmProps, Omit<PreviewParams, 'mode'>, FilecoinFees {
  /** What the signature will do. Whatever else is known of a request are somebody's words. */
  facts?: Facts;
  /** A page, a peer, a link or a code asks, not the app itself. */
  isForeign?: boolean;
  chainType: ChainType;
  /** The fields that are signed: those above can cover them. */
  signParams?: SignParams | ApproveAndSwap;
  /** The network that the request is signed for. */
  currentNetwork?: NetworkRecord;
  walletName?: string;
  message?: string;
  logo?: string;
  gas?: Numeric;
  originGas?: Numeric;
  gasPrice?: Numeric;
  maxFeePerGas?: Numeric;
  maxPriorityFeePerGas?: Numeric;
  baseFee?: Numeric;
  feeGears?: FeeGears;
  customized?: boolean;
  onChangeFee?: OnChangeFee;
  /** Replaces the call data that will be signed. */
  onChangeData?: (data: string) => void;
  /** Replaces the Tron transaction that will be signed. */
  onRawTxChange?: (rawTx: TronTransaction) => void;
}
export type PreviewComponent = ComponentType<PreviewProps>;
export type PreviewRegistry = Record<string, PreviewComponent>;

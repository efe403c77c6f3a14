import { useMemo, useRef, useState } from 'react';
import { isArbitrum } from '@/base/caip2';
import { isCosmos } from '@/base/chainTypes';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import type { SignFlowProps, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { RefusedRequest } from '@/features/SignFlow/previews/RefusedRequest';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { useSecurityGate } from '@/features/SignFlow/security/useSecurityGate';
import { ApproveDetail } from '@/features/SignFlow/steps/ApproveDetail';
import { PendingSelector } from '@/features/SignFlow/steps/PendingSelector';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { TextWarnning } from '@/features/SignFlow/steps/TextWarnning';
import { toTask } from '@/features/SignFlow/steps/useSigner';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { WalletSwitcher } from '@/features/SignFlow/steps/WalletSwitcher';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import { findMainPayment } from '@/wallet/signer/facts/facts';
import { checkScannedTransaction } from '@/wallet/signer/scannedTransaction';
import { seal } from '@/wallet/signer/seal';
import type { SealedTransactionOf } from '@/wallet/signer/sealed';
import { getOnlineUrlScheme, getSignParams, type Transaction } from '@/wallet/signer/signParameters';
import type { TransactionParams } from '@/wallet/signRequest/signParams';
import type { SignFlowOptions } from '@/wallet/signRequest/signRequest';
import { findBlockingTx, goToSpeedTx } from './pendingTransactions';
import { useFacts } from './useFacts';
import { useTransaction } from './useTransaction';

const commonSteps = ['preview', 'password', 'onlineQRCode', 'onlineQRReader'] as const;
type Step = (typeof commonSteps)[number] | 'walletSwitcher' | 'approveDetail';

function getSteps({ signParams, previewParams }: SignFlowRequest<TransactionParams>): [Step, ...Step[]] {
  const steps: [Step, ...Step[]] = [...commonSteps];
  if (signParams.chainType !== 'ETHEREUM') return steps;
  if (previewParams.senderCustomizable) steps.push('walletSwitcher');
  if (isERC20TokenApprove(signParams.data)) steps.push('approveDetail');
  return steps;
}

function sealTransaction(transaction: Transaction): { sealed?: SealedTransactionOf; error?: Error } {
  try {
    const request = getSignParams(transaction);
    return request ? { sealed: seal(request) } : {};
  } catch (error) {
    return { error: error as Error };
  }
}

/** Shows a transaction and signs it; for a watch wallet a cold device does. */
export function OnlineTransactionFlow({ request, Preview }: SignFlowProps<TransactionParams>) {
  const flow = useSignFlow(request, getSteps(request));
  const { wallet, network, isWatching, jumpTo, close } = flow;
  const { signParams, previewParams, options } = request;
  const { chainType } = signParams;

  /** Its signature has been handed over. */
  const [isSigned, setIsSigned] = useState(false);
  const transaction = useTransaction(flow, isSigned);
  const { fields, totalFee, feeGears, blockingTx, problem, isComplete, change } = transaction;

  const sealing = useMemo(
    () => (wallet && isComplete ? sealTransaction({ request, wallet, network, fields }) : {}),
    [request, wallet, network, fields, isComplete],
  );
  const { facts, error = sealing.error } = useFacts(sealing.sealed);
  const securityGate = useSecurityGate(flow, facts);
  // Fees go on moving while the user types the password: what counts is what the confirmed preview showed.
  const onSheet = { fields, facts, sealed: sealing.sealed };
  const confirmed = useRef(onSheet);
  const getConfirmed = (signer: WalletRecord) => ({
    request,
    wallet: signer,
    network,
    fields: confirmed.current.fields,
  });

  const handOver: SignFlowOptions['onSignComplete'] = async (signResult, signed, ...rest) => {
    setIsSigned(true);
    // The record of a payment says what was signed, not what was said of it.
    const payment = confirmed.current.facts && findMainPayment(confirmed.current.facts);
    const failure = await options.onSignComplete?.(signResult, signed && { ...signed, payment }, ...rest);
    const isNonceTaken = (failure as { key?: string } | undefined)?.key === 'nonce_too_low';
    if (isNonceTaken && !flow.isClosing()) {
      setIsSigned(false);
      transaction.renewNonce();
      jumpTo('preview');
    }
    return failure;
  };

  // What travels with the signature names the network that it is for.
  const shownParams = { ...previewParams, ...(totalFee && { fee: totalFee }), chainId: network.chainId };
  const signing = useSigning(
    {
      ...flow,
      request: { ...request, previewParams: shownParams, options: { ...options, onSignComplete: handOver } },
    },
    {
      getTask: async () => {
        const { sealed, fields: shown } = confirmed.current;
        if (!wallet || !sealed) return undefined;
        if (await transaction.isFeeAbsurd(shown)) throw new Error('excessive_feeData');
        const isReplacing = isSigned || Boolean(previewParams.isSpeeding);
        // Another payment can have been sent with this nonce since the preview was confirmed.
        if (!isReplacing && findBlockingTx(wallet, network, shown)) {
          throw new Error('cannot_transfer_cause_pending_tx_exist');
        }
        return toTask(sealed);
      },
      getOnlineUrlScheme: () => wallet && getOnlineUrlScheme(getConfirmed(wallet), feeGears),
      symbol: fields.symbol,
      decimal: fields.decimal,
      onScanned: (signResult, signParams) => {
        const { sealed } = confirmed.current;
        if (sealed?.chainType !== 'ETHEREUM') throw new Error('invalid_chainType');
        checkScannedTransaction(signResult.sign, sealed, wallet?.address);
        return handOver(signResult, signParams);
      },
    },
  );

  const confirm = async (goOn: () => void) => {
    confirmed.current = onSheet;
    if (await transaction.isFeeAbsurd(fields)) showAlert(null, t('excessive_feeData'));
    else if (!flow.isClosing() && confirmed.current === onSheet) goOn();
  };

  const renderPreview = () => {
    const confirmProps = signing.getPreviewProps(t(wallet?.enableDK ? 'confirm' : 'next'));
    const leaveWith =
      <Args extends unknown[]>(go: (...args: Args) => void) =>
      (...args: Args) => {
        confirmed.current = onSheet;
        go(...args);
      };
    return (
      <Preview
        {...signParams}
        {...shownParams}
        {...fields}
        facts={facts}
        isForeign={Boolean(options.asker)}
        signParams={signParams}
        from={wallet?.address ?? previewParams.from}
        walletName={wallet?.name}
        feeGears={feeGears}
        baseFeePerGas={feeGears?.baseFeePerGas}
        currentNetwork={network}
        onChangeFee={transaction.changeFee}
        onChangeData={(data) => change({ data })}
        onRawTxChange={(tronRawTx) => change({ tronRawTx })}
        {...confirmProps}
        onRefuse={options._rejectFn}
        handleConfirm={() => void confirm(confirmProps.handleConfirm)}
        jumpTo={leaveWith(jumpTo)}
      />
    );
  };

  const renderGuard = () => {
    if (problem) return <TextWarnning text={problem} handleCancel={close} />;
    if (error) return <RefusedRequest handleCancel={close} onRefuse={options._rejectFn} />;
    if (!facts) return <PreviewLoading handleCancel={close} />;
    if (!blockingTx || previewParams.isSpeeding) return securityGate;
    if (isCosmos(chainType) || isArbitrum(network.caip2)) {
      return <TextWarnning text={t('cannot_transfer_cause_pending_tx_exist')} handleCancel={close} />;
    }
    return (
      <PendingSelector
        nonce={fields.nonce}
        onSpeedTx={() => void goToSpeedTx(blockingTx, network)}
        onIncreaseNonce={transaction.increaseNonce}
        handleCancel={close}
      />
    );
  };

  const switchWallet = (next: WalletRecord) => {
    if (next.id !== wallet?.id) {
      transaction.startAnew(next.address);
      flow.switchWallet(next);
    }
    jumpTo('preview');
  };

  const guard = renderGuard();
  return (
    <SignFlowBase
      flow={flow}
      isLoading={guard !== null}
      steps={{
        preview: () => guard ?? renderPreview(),
        password: signing.renderPassword,
        onlineQRCode: () => isWatching && signing.renderOnlineQRCode(),
        onlineQRReader: () => isWatching && signing.renderOnlineQRReader(),
        walletSwitcher: () => (
          <WalletSwitcher
            data={selectWalletsByChain(chainType).filter(({ source }) => !isWatchingWallet(source))}
            walletAddress={wallet?.address}
            tokenAddress={previewParams.contractAddress}
            chainId={network.chainId}
            handleConfirm={switchWallet}
            handleCancel={() => jumpTo('preview')}
          />
        ),
        approveDetail: () => (
          <ApproveDetail
            data={fields.data}
            originData={signParams.chainType === 'ETHEREUM' ? signParams.data : undefined}
            symbol={fields.symbol}
            decimal={fields.decimal}
            currentNetwork={network}
            onChangeData={(data) => change({ data })}
            handleCancel={() => jumpTo('preview')}
          />
        ),
      }}
    />
  );
}

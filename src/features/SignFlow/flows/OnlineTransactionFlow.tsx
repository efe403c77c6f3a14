import { useRef, useState } from 'react';
import { isArbitrum } from '@/base/caip2';
import { isCosmos, isEthereum } from '@/base/chainTypes';
import { isERC20TokenApprove } from '@/chains/ethereum/callData';
import type { SignFlowProps, SignFlowRequest } from '@/features/SignFlow/flowTypes';
import { SignFlowBase, useSignFlow } from '@/features/SignFlow/SignFlowBase';
import { ApproveDetail } from '@/features/SignFlow/steps/ApproveDetail';
import { PendingSelector } from '@/features/SignFlow/steps/PendingSelector';
import { PreviewLoading } from '@/features/SignFlow/steps/PreviewLoading';
import { TextWarnning } from '@/features/SignFlow/steps/TextWarnning';
import { useSigning } from '@/features/SignFlow/steps/useSigning';
import { WalletSwitcher } from '@/features/SignFlow/steps/WalletSwitcher';
import { t } from '@/i18n/translate';
import type { WalletRecord } from '@/store/models/types';
import { isWatchingWallet } from '@/store/wallets/sources';
import { selectWalletsByChain } from '@/store/wallets/walletSelectors';
import { showAlert } from '@/ui/dialog/showAlert';
import type { SignFlowOptions, SignParams } from '@/wallet/signRequest/signRequest';
import { findBlockingTx, goToSpeedTx } from './pendingTransactions';
import { checkScannedTransaction } from './scannedTransaction';
import { getOnlineUrlScheme, getSignParams } from './signParameters';
import { useTransaction } from './useTransaction';

const commonSteps = ['preview', 'password', 'onlineQRCode', 'onlineQRReader'] as const;
type Step = (typeof commonSteps)[number] | 'walletSwitcher' | 'approveDetail';

function getSteps({ signParams, previewParams }: SignFlowRequest): [Step, ...Step[]] {
  const steps: [Step, ...Step[]] = [...commonSteps];
  if (!isEthereum(signParams.chainType)) return steps;
  if (previewParams.senderCustomizable) steps.push('walletSwitcher');
  if (isERC20TokenApprove(signParams.data)) steps.push('approveDetail');
  return steps;
}

/** Shows a transaction and signs it; for a watch wallet a cold device does. */
export function OnlineTransactionFlow({ request, Preview }: SignFlowProps) {
  const flow = useSignFlow<Step>(request, getSteps(request));
  const { wallet, network, isWatching, jumpTo, close } = flow;
  const { signParams, previewParams, options } = request;
  const { chainType } = signParams;

  /** Its signature has been handed over. */
  const [isSigned, setIsSigned] = useState(false);
  const transaction = useTransaction(flow, isSigned);
  const { fields, totalFee, feeGears, blockingTx, problem, isComplete, change } = transaction;
  const [isAddressPassed, setIsAddressPassed] = useState(false);

  // Fees go on moving while the user types the password: what counts is what the confirmed preview showed.
  const confirmed = useRef(fields);
  const getConfirmed = (signer: WalletRecord) => ({
    request,
    wallet: signer,
    network,
    fields: confirmed.current,
  });

  const handOver: SignFlowOptions['onSignComplete'] = async (...answer) => {
    setIsSigned(true);
    const failure = await options.onSignComplete?.(...answer);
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
      getSignParams: async () => {
        if (!wallet) return undefined;
        if (await transaction.isFeeAbsurd(confirmed.current)) throw new Error('excessive_feeData');
        const isReplacing = isSigned || Boolean(previewParams.isSpeeding);
        // Another payment can have been sent with this nonce since the preview was confirmed.
        if (!isReplacing && findBlockingTx(wallet, network, confirmed.current)) {
          throw new Error('cannot_transfer_cause_pending_tx_exist');
        }
        return getSignParams(getConfirmed(wallet));
      },
      getOnlineUrlScheme: () => wallet && getOnlineUrlScheme(getConfirmed(wallet), feeGears),
      symbol: fields.symbol,
      decimal: fields.decimal,
      onScanned: (signResult, signParams) => {
        const signed = signParams.rawSignParams as SignParams;
        checkScannedTransaction(signResult.sign, signed, wallet?.address);
        return handOver(signResult, signParams);
      },
    },
  );

  const confirm = async (goOn: () => void) => {
    confirmed.current = fields;
    if (await transaction.isFeeAbsurd(fields)) showAlert(null, t('excessive_feeData'));
    else if (!flow.isClosing() && confirmed.current === fields) goOn();
  };

  const renderPreview = () => {
    const confirmProps = signing.getPreviewProps(t(wallet?.enableDK ? 'confirm' : 'next'));
    const leaveWith =
      <Args extends unknown[]>(go: (...args: Args) => void) =>
      (...args: Args) => {
        confirmed.current = fields;
        go(...args);
      };
    return (
      <Preview
        {...signParams}
        {...shownParams}
        {...fields}
        signParams={{ ...signParams, ...fields }}
        from={wallet?.address ?? previewParams.from}
        walletName={wallet?.name}
        feeGears={feeGears}
        baseFeePerGas={feeGears?.baseFeePerGas}
        currentNetwork={network}
        isAddressPassed={isAddressPassed}
        onAddressPass={() => setIsAddressPassed(true)}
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
    if (!isComplete) return <PreviewLoading handleCancel={close} />;
    if (!blockingTx) return null;
    if (isCosmos(chainType) || isArbitrum(network.caip2)) {
      return <TextWarnning text={t('cannot_transfer_cause_pending_tx_exist')} handleCancel={close} />;
    }
    if (previewParams.isSpeeding) return null;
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
            originData={signParams.data}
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

import { useLayoutEffect, useRef } from 'react';
import { useSelector } from 'react-redux';
import { toBN } from '@/base/math';
import { isEIP1559Supported, TX_ENVELOPE_TYPES } from '@/chains/fees/eip1559';
import { EIP1559FeeRow } from '@/features/Transfer/chains/EIP1559FeeRow';
import { checkGas } from '@/features/Transfer/chains/ethereumForm';
import { getSpeed } from '@/features/Transfer/chains/ethereumRequest';
import { GasStationTip } from '@/features/Transfer/chains/GasStationTip';
import { useEIP1559Fee } from '@/features/Transfer/chains/useEIP1559Fee';
import { FeePreviewEthereum } from '@/features/Transfer/fee/gearPreviews';
import type { FeePreviewHandle, GasPriceOptions } from '@/features/Transfer/fee/types';
import { getTransferHeader, type TransferHeader } from '@/features/Transfer/transferScreen';
import { t } from '@/i18n/translate';
import { selectFeeGearsByChain } from '@/store/localData/globalSelectors';
import type { NetworkRecord } from '@/store/models/types';
import type { RootState } from '@/store/state';
import { type ScreenProps, withScreenComponent } from '@/ui/navigation/withScreenComponent';
import { NftTransferPage } from './NftTransferPage';
import { type NftFormProps, useNftTransfer } from './useNftTransfer';

interface Props extends ScreenProps, NftFormProps, TransferHeader {
  currentNetwork: NetworkRecord;
  /** How many pieces the wallet holds, which the form asks itself. */
  balance?: number;
}

const refill = () => {};

/** For networks with priority fees. */
function FormEIP1559({ payParams, nft, contract }: NftFormProps) {
  const transfer = useNftTransfer({ payParams, nft, contract });
  const { form, gas, findProblem, ask } = transfer;
  const fee = useEIP1559Fee(form, gas);

  const prepare = async () => {
    const getQuestions = () => [!fee.hasCustomGas() && gas.refresh(), fee.load()];
    return fee.hasCustomGas() || checkGas(form, { refill, getQuestions });
  };
  const sign = () => {
    const { gearIndex, ...rates } = fee.getRates();
    return transfer.sign({
      signParams: { type: TX_ENVELOPE_TYPES.EIP1559, gas: fee.getGas(), ...rates },
      previewParams: { speed: getSpeed(fee.feeGears, gearIndex), gearIndex },
    });
  };

  return (
    <NftTransferPage
      nft={nft}
      contract={contract}
      transfer={transfer}
      onNext={() => form.next({ findProblem, ask, prepare, sign })}
      fee={<EIP1559FeeRow form={form} fee={fee} />}
    >
      <GasStationTip form={form} gas={fee.gas} maxFeePerGas={fee.maxFeePerGas} />
    </NftTransferPage>
  );
}

/** For networks with one gas price. */
function FormLegacy({ payParams, nft, contract }: NftFormProps) {
  const transfer = useNftTransfer({ payParams, nft, contract });
  const { form, gas, findProblem, ask } = transfer;
  const { wallet, network, token } = form;
  const feeGears = useSelector((state: RootState) =>
    selectFeeGearsByChain(state, wallet.chainType, network.chainId),
  );
  const preview = useRef<FeePreviewHandle<GasPriceOptions>>(null);
  const getGasPrice = () => toBN(preview.current?.feeOptions()?.currentGasPrice ?? 0);

  const next = () =>
    form.next({
      loadFee: preview.current?.load,
      findProblem: () => findProblem() ?? (getGasPrice().gt(0) ? undefined : t('invalid_gasPrice')),
      ask,
      prepare: () =>
        checkGas(form, { refill, getQuestions: () => [gas.refresh(), preview.current?.refresh()] }),
      sign: () =>
        transfer.sign({
          signParams: { gas: gas.getEstimate().limit, gasPrice: getGasPrice().toFixed() },
          previewParams: { speed: preview.current?.feeOptions()?.speed },
        }),
    });

  return (
    <NftTransferPage
      nft={nft}
      contract={contract}
      transfer={transfer}
      onNext={next}
      fee={
        <FeePreviewEthereum
          ref={preview}
          gas={gas.estimateGas}
          selectedAssetToken={token}
          chainId={network.chainId}
          feeGears={feeGears}
        />
      }
    />
  );
}

function Screen({ navigation, route, currentNetwork, payParams, nft, contract }: Props) {
  useLayoutEffect(() => {
    if (route) navigation?.setOptions(getTransferHeader(route));
  }, [navigation, route]);
  const { chainType, chainId } = currentNetwork;
  const Form = isEIP1559Supported(chainType, chainId) ? FormEIP1559 : FormLegacy;
  return <Form payParams={payParams} nft={nft} contract={contract} />;
}

/** Sends an NFT of the current wallet. */
export const TransferNFT = withScreenComponent(Object.assign(Screen, { displayName: 'TransferNFT' }));

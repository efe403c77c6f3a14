import { useState } from 'react';
import { isEqualChainId, MAINNET_CHAIN_ID } from '@/base/caip2';
import { type Numeric, toBN } from '@/base/math';
import { GrayScalesGate } from '@/features/Common/grayScale/GrayScalesGate';
import { AssetExchangeEntryModal } from '@/features/sheets/exchangeEntry/AssetExchangeEntryModal';
import { FormLink } from '@/features/Transfer/TransferLayout';
import type { TransferForm } from '@/features/Transfer/useTransferForm';
import { t } from '@/i18n/translate';
import { useIsInReview } from '@/store/storeHooks';

const PATH = 'AssetsTab.TxDetailScreen.TransferEthereum.GasStationTip';

interface Props {
  form: TransferForm;
  gas: Numeric;
  maxFeePerGas?: Numeric;
}

/** Offers to get ether where there is too little of it for the fee. */
export function GasStationTip({ form: { network, mainToken }, gas, maxFeePerGas }: Props) {
  const isInReview = useIsInReview();
  const [isOpen, setIsOpen] = useState(false);
  const isOffered = !isInReview && isEqualChainId(network.chainId, MAINNET_CHAIN_ID);
  const isLacking = toBN(mainToken?.balance).lt(toBN(gas).times(toBN(maxFeePerGas)));
  if (!isOffered || !isLacking || !mainToken) return null;
  return (
    <GrayScalesGate path={PATH} hidden>
      <FormLink title={t('quickly_recharge_miner_fee')} onPress={() => setIsOpen(true)} />
      <AssetExchangeEntryModal
        visible={isOpen}
        assetToken={mainToken}
        source="transfer"
        exchangeReversed
        handleClose={() => setIsOpen(false)}
      />
    </GrayScalesGate>
  );
}

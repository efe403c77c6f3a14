import { useState } from 'react';
import { captureException } from '@/base/errorReporter';
import type { BigNumber } from '@/base/math';
import { shortenAddress } from '@/base/url';
import { buildApproveTxAsync } from '@/chains/tron/client';
import type { PreviewProps } from '@/features/SignFlow/flowTypes';
import { askAllowance } from '@/features/SignFlow/steps/askAllowance';
import { validAmountDecimals } from '@/features/Transfer/transferRules';
import { t } from '@/i18n/translate';
import { Image } from '@/ui/icon/Image';
import { icon, StyleSheet } from '@/ui/style';
import { Toast } from '@/ui/toast/Toast';
import {
  type Facts,
  formatFeeLimit,
  isUnlimited,
  type Payment,
  type Right,
} from '@/wallet/signer/facts/facts';
import { ApproveFrame } from './ApproveFrame';
import { formatAllowance } from './describeDeed';
import { ForeignWords } from './ForeignWords';

interface Props {
  preview: PreviewProps;
  facts: Facts;
  right: Right;
  /** Go along with it. */
  coins: Payment[];
}

/** Who may spend how much of a Tron token from now on. */
export function PreviewTronApprove({ preview, facts, right, coins }: Props) {
  const { dappLogo, dappName, from = '', onRawTxChange } = preview;
  const [isBuilding, setIsBuilding] = useState(false);
  // Who changes the amount to nothing can still change it back.
  const [isCancel] = useState(Boolean(right.isEnd));
  const { holder, asset, amount } = right;
  const { symbol, decimal, contract = '' } = asset;
  const isPiece = decimal === null && amount !== undefined && !isUnlimited(right);

  const change = async (next: BigNumber) => {
    setIsBuilding(true);
    const toast = Toast.loading(t('loading'));
    try {
      onRawTxChange?.(await buildApproveTxAsync({ contract, from, spender: holder, amount: next }));
    } catch (error) {
      captureException(error);
    } finally {
      toast.hide();
      setIsBuilding(false);
    }
  };

  const names = { domain: shortenAddress(preview.dappUrl ?? ''), token: symbol };
  return (
    <ApproveFrame
      preview={preview}
      isCancel={isCancel}
      // Until it is there, the old amount would be signed.
      isConfirmDisabled={isBuilding}
      asker={<Image source={dappLogo ? { uri: dappLogo } : icon.defaultTokenLogo} style={styles.logo} />}
      description={t(
        isCancel ? '$domain_request_cancel_$token_allowance' : '$domain_request_$token_allowance',
        names,
      )}
      rows={[
        { key: t('allowance_address'), value: holder },
        {
          key: isPiece ? 'Token ID' : t('allowance_amount'),
          value: isPiece ? amount : formatAllowance(right),
          isEditable: !isCancel && !right.change && Boolean(decimal),
          onPress: () =>
            askAllowance(
              decimal ?? 0,
              (next) => void change(next),
              (text) => validAmountDecimals(text, decimal ?? 0),
            ),
        },
        { key: t('network_fee'), value: t('need_to_consume_few_resource') },
        ...(facts.fee ? [{ key: t('miner_fee'), value: `0 ~ ${formatFeeLimit(facts.fee)}` }] : []),
        ...(facts.memo ? [{ key: t('memo'), value: facts.memo }] : []),
      ]}
      others={coins}
    >
      <ForeignWords name={dappName} />
    </ApproveFrame>
  );
}

const styles = StyleSheet.create({
  logo: { alignSelf: 'center', width: 56, height: 56, marginBottom: 12, borderRadius: 28 },
});
